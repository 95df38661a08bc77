/*
 * Checks the overlay's rules as plain calls, with no browser: when an item is shown and its end
 * reported, and what the games, texts and samples make of their input. openPage joins a Playback
 * to a fake clock that gives the server's time, while the page reads the same clock shifted by
 * aheadMs. A test sends a package, moves the clock and looks at the reports this brings. The later
 * tests need no page and compare results with fixed values.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  diceCount,
  dieFace,
  duckPlace,
  wheelAngle,
  wheelSlices,
} from '../../../app/public/donate-overlay/card/games.ts';
import { loiBo } from '../../../app/public/donate-overlay/card/theme-texts.ts';
import { Look } from '../../../app/public/donate-overlay/play/look.ts';
import { Playback } from '../../../app/public/donate-overlay/play/playback.ts';
import { SampleLoop } from '../../../app/public/donate-overlay/play/sample.ts';
import type { DonatePlayback } from '../../../app/types/donations.ts';
import { itemOf, packageOf } from '../../support/donation-packages.ts';
import { FakeClock } from '../../support/fake-clock.ts';

function openPage({ preview = false, aheadMs = 0 } = {}) {
  const clock = new FakeClock();
  const reports: object[] = [];
  // Both kinds of report go into one list and are told apart by shape: eventId with playbackToken,
  // or id alone.
  const keep = (report: object) => reports.push(report);
  const playback = new Playback({ preview, now: () => clock.now() + aheadMs, ended: keep, testEnded: keep });
  return {
    playback,
    send: (fields: Partial<DonatePlayback> = {}) =>
      playback.take(packageOf(itemOf(), { serverNow: clock.now(), ...fields })),
    reportsAfter(ms: number) {
      clock.tick(ms);
      playback.reportIfOver();
      // Emptying the list makes a call return just the reports since the last one, and 0 ms asks
      // again without moving time.
      return reports.splice(0);
    },
  };
}

test("the end is reported once, by the server's clock", () => {
  for (const aheadMs of [3000, -3_600_000]) {
    const { send, reportsAfter } = openPage({ aheadMs });
    send();
    // The item lasts 12,000 ms: nothing at 11,999, the report one millisecond later, and no second
    // one after that.
    assert.deepEqual([11_999, 1, 1000].map(reportsAfter), [
      [],
      [{ eventId: 'first', playbackToken: 'token' }],
      [],
    ]);
  }
});

test('a report waits until the server knows the page again, and carries the new token', () => {
  const { playback, send, reportsAfter } = openPage();
  send();
  playback.connectionLost();
  assert.deepEqual(reportsAfter(13_000), []);
  send({ playbackToken: 'renewed' });
  assert.deepEqual(reportsAfter(0), [{ eventId: 'first', playbackToken: 'renewed' }]);
});

test('a page that thaws, and reports before the server has taken it back, reports with its new token', () => {
  const { send, reportsAfter } = openPage();
  send();
  assert.equal(reportsAfter(20_000).length, 1);
  send();
  assert.deepEqual(reportsAfter(0), []);
  // The report belongs to the token: the same token again brings no second one, a new token does.
  send({ playbackToken: 'renewed' });
  assert.deepEqual(reportsAfter(0), [{ eventId: 'first', playbackToken: 'renewed' }]);
});

test('who shows an item, and who reports it', () => {
  for (const [preview, fields, shows, reports] of [
    [false, { allowed: false }, false, []],
    [true, { allowed: false }, true, []],
    [false, { allowed: false, thu: true }, true, []],
    [false, { allowed: false, thu: true, thuTieng: true }, true, [{ id: 'first' }]],
    [false, { active: itemOf({ paused: true }) }, true, []],
  ] as const) {
    const { playback, send, reportsAfter } = openPage({ preview });
    send(fields);
    assert.deepEqual([playback.item !== null, reportsAfter(12_000)], [shows, reports]);
  }
});

test('games make do with odd options and results', () => {
  const lists = [
    { wheelItems: ['a'], customSlice: 'x' },
    { customSlice: { name: 'x' } },
    { wheelItems: ['a', {}] },
  ];
  // One item is too few for a wheel, so eight default slices come instead. A custom slice counts
  // when it has a name, and an item without text gets the default one.
  assert.deepEqual(
    lists.map(wheelSlices).map(slices => `${slices.length} ${slices.at(-1)}`),
    ['8 Bất ngờ', '9 x', '2 Bất ngờ'],
  );
  // Index 11 is held to the last of 8 slices, whose middle is at 7.5 × 45 = 337.5 degrees; six
  // turns less that are 1822.5.
  assert.deepEqual(
    [0.64, 0.65].map(progress => wheelAngle(8, { index: 11 }, progress, true)),
    [0, 1822.5],
  );
  assert.equal(wheelAngle(4, {}, 0.72, false), 2115);
  // Zero counts as not given and yields 2, while 7 and -1 are brought to the nearer limit, 3 and
  // 1.
  assert.deepEqual(
    [7, 0, 'x', -1].map(count => diceCount({ diceCount: count })),
    [3, 2, 2, 1],
  );
  assert.deepEqual(
    [0, 1, 2].map(die => dieFace({ dice: [0, 6] }, die)),
    ['?', '⚅', '?'],
  );
  assert.deepEqual(
    [0, 1, 2].map(lane => duckPlace(lane, 1, 1)),
    [72, 85, 66],
  );
});

test('a tier name gets its icon unless it has an emoji of its own', () => {
  const look = new Look();
  const item = itemOf({ amount: 10_000, type: 'duck', chucVu: ' Đại sư ' });
  assert.deepEqual([loiBo(item, look)['cd-ten'], loiBo(item, look)['donor-chuc-vu']], ['🪵 Công đức +1', '']);
  Object.assign(look.drafts, {
    bo: 'chua',
    congDuc: { muc: look.merit.muc.map(({ tu }) => ({ tu, ten: 'Sen 🌷' })) },
  });
  const texts = loiBo(item, look);
  assert.deepEqual(
    [texts['cd-ten'], texts['donor-chuc-vu'], texts['effect-label']],
    ['Sen 🌷', '🏅 Đại sư', 'Đường đua vịt'],
  );
});

test('a sample begins when it is chosen, also just after the start of the server', () => {
  const sample = new SampleLoop();
  const startAt = (now: number) => sample.itemAt(now).startedAt;
  assert.deepEqual([3000, 4000].map(startAt), [3000, 3000]);
  sample.choose('quiz');
  // The choice itself carries no time; the next call of itemAt sets the start.
  assert.equal(startAt(5000), 5000);
});
