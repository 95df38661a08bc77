import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { GAME_CONTENT } from '../../stand-ins/cloud/donations.ts';
import { Refusal } from '../../stand-ins/cloud/service.ts';
import { clearRoad, DonationStage } from '../../support/donation-stage.ts';

/**
 * The donate returned here belongs to this first start, so a test that restarts reads stage.donate
 * afterwards. The book is the one of the account an.
 */
function open() {
  const stage = new DonationStage().start();
  return { stage, donate: stage.donate, clock: stage.clock, book: stage.books.an };
}

test('invalid events are passed over, stale ones expire, and the first fresh one plays', async () => {
  const { stage, clock, book } = open();
  book.pay({ id: 'small', amount: 9999 });
  // One millisecond past ten minutes, so it is just stale. The next one expires at this very
  // moment, which already counts as over.
  book.pay({ id: 'old', paidAt: new Date(clock.now() - 600_001).toISOString() });
  book.pay({ id: 'over', expiresAt: clock.now() });
  // The slash must survive in an id that also goes into request paths. The name ends in an
  // invisible control character, which is dropped while the 59 flowers, two UTF-16 units each,
  // stay whole.
  book.pay({ id: 'a/b', donorName: `${'🌸'.repeat(59)}\u202E`, paidAmount: 120_000 });
  book.pay({ id: 'next' });
  const page = stage.openPage('obs');
  await clock.pass(0);
  const { id, paidAmount, donorName } = page.last.active!;
  assert.deepEqual([id, paidAmount, donorName], ['a/b', 120_000, '🌸'.repeat(59)]);
  assert.deepEqual(
    book.entries.map(({ status }) => status),
    ['waiting', 'expired', 'expired', 'started', 'waiting'],
  );
});

test('the donor page is read once after a start and a sign-in, and again after a failure', async () => {
  const { stage, clock } = open();
  stage.page = { appearance: { theme: 'chua' } };
  // Empties the log as it counts, so each figure covers only the time since the last call.
  const readings = () => stage.requests.splice(0).filter(route => route === 'config').length;
  stage.road = async () => Promise.reject(new Error('Không kết nối được.'));
  await clock.pass(8000);
  // Two failed readings in 8 s show the retry, and until one succeeds the look stays at velmora.
  // After the success a full minute brings no further reading.
  assert.deepEqual([readings(), stage.donate.page.look.bo], [2, 'velmora']);
  stage.road = clearRoad;
  await clock.pass(60_000);
  assert.deepEqual([readings(), stage.donate.page.look.bo], [1, 'chua']);
  stage.username = 'binh';
  stage.page = { appearance: { theme: 'tet' } };
  await clock.pass(60_000);
  assert.deepEqual([readings(), stage.donate.page.look.bo], [1, 'tet']);
  stage.start();
  await clock.pass(60_000);
  assert.equal(readings(), 1);
});

test('a sign-out leaves the look of the overlay and its Top, and nothing else of the account', async () => {
  const { stage, donate, clock, book } = open();
  stage.page = { slug: 'an', appearance: { theme: 'tet', avatar: 'https://pictures.example/an.webp' } };
  let page = stage.openPage('obs');
  donate.controls({ ticker: { enabled: false, x: 12 }, card: { scale: 1.5 } });
  book.pay({ id: 'a' });
  // Long enough for the Top to be read again after the payment, so there is a row to keep.
  await clock.pass(70_000);
  // Reads page and stage.donate at each call, so the same function serves after the restart, when
  // page is another object.
  const look = () => {
    const { bo, ticker, card, amLuong, top } = page.last;
    return { ...stage.donate.page.look, bo, ticker, card, amLuong, top };
  };
  const before = look();
  assert.deepEqual([before.bo, before.top.length], ['tet', 1]);
  stage.username = null;
  await clock.pass(4000);
  assert.deepEqual(look(), before);
  // Nobody is signed in at this start, so the look can only come from what was stored before.
  page = stage.start().openPage('obs');
  assert.deepEqual(look(), before);
  const { enabled, history, account } = stage.donate.state();
  assert.deepEqual([enabled, history, account], [false, [], null]);
});

test('nothing is asked for without an output, with the switch off, or during a pause', async () => {
  const { stage, donate, clock, book } = open();
  book.pay();
  const preview = stage.openPage('preview', { xemTruoc: true });
  await clock.pass(8000);
  donate.controls({ enabled: false });
  stage.openPage('obs');
  await clock.pass(8000);
  donate.controls({ enabled: true, paused: true });
  await clock.pass(8000);
  // Three stretches of 8 s, each with a different reason to hold back, and a paid donation waiting
  // throughout. The page settings and the Top are still read, but nothing is claimed.
  assert.deepEqual(stage.requests, ['config', 'top']);
  donate.controls({ paused: false });
  await clock.pass(0);
  // The preview shows the donation that runs on obs, yet gets no permission, no sound and no
  // token, so it cannot report an end.
  const { active, allowed, audioAllowed, playbackToken } = preview.last;
  assert.deepEqual([active?.type, allowed, audioAllowed, playbackToken], ['thanks', false, false, null]);
});

test('an end counts only from the output, with its token, in time and outside a pause', async () => {
  const { stage, donate, clock, book } = open();
  book.pay({ id: 'a' });
  const page = stage.openPage('obs');
  stage.openPage('second');
  await clock.pass(4000);
  donate.controls({ paused: true });
  await clock.pass(60_000);
  assert.equal(page.report(), false);
  donate.controls({ paused: false });
  // Play so far is 4000 + 7400 = 11,400 ms, as the minute of pause does not count. That is still
  // too early, and 100 ms more makes the report acceptable.
  await clock.pass(7400);
  assert.equal(page.report(), false);
  await clock.pass(100);
  // The second page has the right token but is not the output, and the next call has the right
  // page but a wrong token. Neither attempt spoils the valid report that follows.
  assert.equal(donate.ended('second', { eventId: 'a', playbackToken: page.last.playbackToken }), false);
  assert.equal(donate.ended('obs', { eventId: 'a', playbackToken: 'old' }), false);
  assert.equal(page.report(), true);
  assert.ok(stage.requests.includes('heartbeat'));
});

test('an item that nobody reports expires 35 s after its frame', async () => {
  const { stage, clock, book } = open();
  book.pay({ id: 'a' });
  stage.openPage('obs');
  // The frame of 12 s and the 35 s of grace end at exactly 47,000 ms, where the item still stands.
  // The next 750 ms give the periodic watch time to find it overdue.
  await clock.pass(47_000);
  assert.deepEqual(stage.history(), []);
  await clock.pass(750);
  assert.deepEqual(stage.history(), ['a expired']);
});

test('the next donation does not wait for the report of a page that is off air, unless that still reads', async () => {
  const { stage, clock, book } = open();
  book.pay({ id: 'a' });
  book.pay({ id: 'b', tts: true });
  book.pay({ id: 'c' });
  const [first, second] = ['first scene', 'second scene'].map(id => stage.openPage(id, { inObs: true }));
  second!.show(false);
  await clock.pass(0);
  first!.show(false);
  // The 12 s of a are over, but with both scenes off air nothing moves on. Only when the second
  // scene shows does a expire and b begin there.
  await clock.pass(13_000);
  assert.deepEqual(stage.history(), []);
  second!.show(true);
  await clock.pass(750);
  assert.deepEqual([stage.history(), second!.last.active?.id], [['a expired'], 'b']);
  second!.show(false);
  first!.show(true);
  // b has a voice, so after 20 s on a hidden page it is neither expired nor replaced by c, and
  // that page's report still counts.
  await clock.pass(20_000);
  assert.equal(second!.report(), true);
});

test('a donation that has begun is shown to its end however old it grows, but not after a forgotten pause', async () => {
  const { stage, donate, clock, book } = open();
  // Both have 5 s left of the ten minutes. a begins at once and is kept, while b is still waiting
  // when its time runs out.
  for (const id of ['a', 'b']) book.pay({ id, paidAt: new Date(clock.now() - 595_000).toISOString() });
  const page = stage.openPage('obs');
  await clock.pass(5000);
  donate.controls({ paused: true });
  await clock.pass(599_000);
  donate.controls({ paused: false });
  await clock.pass(8000);
  assert.equal(page.report(), true);
  await clock.pass(0);
  // The newest entry comes first: b was found stale only after a had made room.
  assert.deepEqual(stage.history(), ['b expired', 'a completed']);

  book.pay({ id: 'c' });
  await clock.pass(4000);
  donate.controls({ paused: true });
  // The earlier pause of 599 s was survived. This one passes ten minutes, and c expires although
  // it had begun.
  await clock.pass(601_000);
  assert.equal(stage.history()[0], 'c expired');
});

test('a wrong or changed date of this machine neither expires a donation nor holds it on air', async () => {
  const { stage, clock, book } = open();
  // Eleven minutes is more than the ten a donation may wait, so judging its age by this machine's
  // date would expire it at once.
  clock.jump(11 * 60_000);
  book.pay({ id: 'a' });
  book.pay({ id: 'b' });
  const page = stage.openPage('obs');
  await clock.pass(4000);
  // An end reckoned by the date would now be an hour away. The report is accepted after 4000 +
  // 8000 ms of steady time all the same.
  clock.jump(-60 * 60_000);
  await clock.pass(8000);
  assert.equal(page.report(), true);
  await clock.pass(0);
  assert.deepEqual([stage.history(), page.last.active?.id], [['a completed'], 'b']);
});

test('a donation held over a restart is judged by the cloud, whose time is not known yet', async () => {
  const { stage, clock, book } = open();
  book.pay({ id: 'a' });
  const answer = stage.delayAnswer('ack started', new Error('Không kết nối được.'));
  stage.openPage('obs');
  await clock.pass(1000);
  answer();
  // The start was never confirmed, and the date is now wrong by more than the age limit. After the
  // restart the donation is neither shown nor expired at first; it plays once the cloud has been
  // asked.
  clock.jump(11 * 60_000);
  stage.start();
  assert.equal(stage.openPage('obs').last.active, null);
  await clock.pass(4000);
  assert.deepEqual([stage.history(), stage.donate.state().active?.id], [[], 'a']);
});

/**
 * Each row gives the answer to the start request, whether a skip comes before that answer, and the
 * history that must result. A row without a refusal gets a success.
 */
const WHILE_STARTING = [
  { name: 'a lost lease leaves no trace', refusal: 409, history: [] },
  { name: 'a claim that is gone expires', refusal: 410, history: ['a expired'] },
  { name: 'a late refusal does not undo a skip', refusal: 410, skip: true, history: ['a skipped'] },
  { name: 'a late success does not revive a skipped item', skip: true, history: ['a skipped'] },
];
for (const { name, refusal, skip, history } of WHILE_STARTING)
  test(`at the start, ${name}`, async () => {
    const { stage, donate, clock, book } = open();
    book.pay({ id: 'a' });
    const answer = stage.delayAnswer('ack started', refusal ? new Refusal(refusal, 'Không.') : undefined);
    const page = stage.openPage('obs');
    await clock.pass(1000);
    if (skip) donate.skip();
    answer();
    await clock.pass(0);
    assert.deepEqual(stage.history(), history);
    // Looks at each package sent and not just the last, as an item shown for a moment before its
    // start was confirmed would be an error too.
    assert.ok(page.packages.every(({ active }) => active === null));
  });

test('a pause pressed while the start is under way keeps the whole frame', async () => {
  const { stage, donate, clock, book } = open();
  book.pay();
  const answer = stage.delayAnswer('ack started');
  const page = stage.openPage('obs');
  await clock.pass(1000);
  donate.controls({ paused: true });
  answer();
  await clock.pass(60_000);
  donate.controls({ paused: false });
  // The clock has not moved since the pause ended, so the frame begins at that moment and none of
  // it was used up by the minute before.
  assert.equal(page.last.active?.startedAt, clock.steady());
});

test('what is about to start waits for an overlay that reloads, or whose scene goes off air', async () => {
  const { stage, donate, clock, book } = open();
  book.pay();
  let answer = stage.delayAnswer('ack started');
  stage.openPage('before');
  await clock.pass(100);
  // The confirmation arrives while no page is there to show the donation. It is held, and starts
  // with sound when the next page registers.
  donate.unregister('before');
  answer();
  await clock.pass(100);
  const page = stage.openPage('after');
  await clock.pass(0);
  assert.deepEqual([page.last.audioAllowed, page.last.active?.startedAt], [true, clock.steady()]);

  donate.skip();
  book.pay({ id: 'b' });
  answer = stage.delayAnswer('ack started');
  await clock.pass(4000);
  page.show(false);
  answer();
  await clock.pass(3 * 60_000); // longer than a lease lasts unless it is kept
  assert.equal(donate.state().active, null);
  page.show(true);
  await clock.pass(0);
  assert.deepEqual([page.last.active?.id, page.last.active?.startedAt], ['b', clock.steady()]);
  // One request for each of the two donations: the held start is not confirmed a second time when
  // the scene returns.
  assert.equal(stage.requests.filter(route => route === 'ack started').length, 2);
});

test('what is paid while the scene is off air waits in the cloud, and plays when it is back', async () => {
  const { stage, clock, book } = open();
  const copy = stage.openPage('a browser tab in front');
  const obs = stage.openPage('obs', { inObs: true });
  obs.show(false);
  for (const id of ['a', 'b']) book.pay({ id });
  obs.beats = false; // as good as: its timers run once a minute
  // Seven minutes leave both donations within their ten. The hidden page is still counted as
  // present despite its silence, and the visible tab does not take its place.
  await clock.pass(7 * 60_000);
  assert.ok(!stage.requests.includes('claim'));
  assert.deepEqual([stage.donate.state().rendererReady, stage.donate.state().isOffAir], [true, true]);

  obs.beats = true;
  obs.show(true);
  for (const id of ['a', 'b']) {
    await clock.pass(0);
    assert.deepEqual([obs.last.active?.id, obs.last.allowed, copy.last.allowed], [id, true, false]);
    await clock.pass(12_000);
    assert.equal(obs.report(), true);
  }
  await clock.pass(0);
  assert.deepEqual(stage.history(), ['b completed', 'a completed']);
});

test('a donation begins where it is seen, and stays there', async () => {
  const { stage, donate, clock, book } = open();
  const [tab, obs, other] = ['tab', 'obs', 'second scene'].map(id =>
    stage.openPage(id, { inObs: id !== 'tab' }),
  );
  other!.show(false);
  const outputs = () => [tab, obs, other].map(page => page!.last.allowed);
  for (const id of ['a', 'b', 'c']) book.pay({ id });
  await clock.pass(4000);
  assert.deepEqual(outputs(), [false, true, false]);
  obs!.show(false);
  other!.show(true);
  await clock.pass(1000);
  // The running donation stays with obs although that scene is now hidden and the other is
  // visible. The skip lets the next one choose anew.
  assert.deepEqual(outputs(), [false, true, false]);
  donate.skip();
  await clock.pass(0);
  assert.deepEqual(outputs(), [false, false, true]);
  obs!.show(true); // an equal changes nothing
  donate.skip();
  await clock.pass(0);
  assert.deepEqual(outputs(), [false, false, true]);

  for (const id of ['obs', 'second scene']) donate.unregister(id);
  assert.equal(tab!.last.allowed, true);
  // With both OBS pages gone the tab was the output, but a page inside OBS ranks higher and takes
  // over as soon as it opens.
  assert.equal(stage.openPage('loaded anew', { inObs: true }).last.allowed, true, 'the tab only stood in');
});

test('a frozen output is replaced, silently and with a new token, and comes back last', async () => {
  const { stage, donate, clock, book } = open();
  // A full minute, so the same donation is still running through the whole change of output.
  book.pay({ durationMs: 60_000 });
  const [first, second] = [stage.openPage('first'), stage.openPage('second')];
  await clock.pass(0);
  const { playbackToken } = first.last;
  first.beats = false;
  // Just past 15 s of silence, after which the first page no longer counts as the output.
  await clock.pass(15_001);
  donate.heartbeat('second'); // finds the change before the watch does
  await clock.pass(750);
  assert.deepEqual([second.last.allowed, second.last.audioAllowed], [true, false]);
  assert.ok(second.last.playbackToken && second.last.playbackToken !== playbackToken);

  donate.heartbeat('first');
  assert.equal(first.last.allowed, false);
  donate.heartbeat('stranger');
  // The returning page is put behind the one that replaced it, and a heartbeat from an id that
  // never registered adds no viewer.
  assert.deepEqual([...donate.viewers.keys()], ['second', 'first']);
  donate.unregister('second');
  assert.equal(first.last.allowed, true);
});

for (const type of ['quiz', 'mystery'] as const)
  test(`the answer of a ${type} reaches the pages at 60 %, and the history keeps it`, async () => {
    const { stage, donate, clock, book } = open();
    const { options, result } = GAME_CONTENT.mystery;
    // correctIndex is added only to what is paid. The pages are compared with the options without
    // it, so the 3 must not reach them under that name, even after the reveal.
    book.pay({ type, options: { ...(options as object), correctIndex: 3 }, result });
    const page = stage.openPage('obs');
    // The 60 % point lies within the next 750 ms. Until then a quiz shows its options without the
    // result, and a mystery shows neither.
    await clock.pass(10_700);
    assert.deepEqual(
      [page.last.active?.options, page.last.active?.result],
      [type === 'quiz' ? options : {}, undefined],
    );
    await clock.pass(750);
    assert.deepEqual([page.last.active?.options, page.last.active?.result], [options, result]);
    assert.deepEqual(donate.skip().history[0]?.hoi, { ...(options as object), dung: 3 });
  });

test('a damaged record never stops the start, and the history keeps 300 entries', async () => {
  const { stage, donate, clock, book } = open();
  const key = donate.account.key();
  assert.match(key, /^donate_v1_[0-9a-f]{32}$/);
  // Cut-off JSON must end as an error in the state, not as an exception from start().
  stage.stored.set(key, '{"history":');
  assert.equal(stage.start().donate.state().error, 'Không đọc được lịch sử donate cục bộ.');

  const history = [
    null,
    ...Array.from({ length: 300 }, (_, index) => ({ id: `h${index}`, status: 'completed' })),
  ];
  // Each part is damaged in its own way: a null entry, an active item without an id, and a number
  // for the acks. The 300 sound entries and the newly expired a make 301, so the oldest, h0, falls
  // out and h1 is last.
  stage.stored.set(key, JSON.stringify({ history, active: { phase: 'playing' }, acks: 7 }));
  book.pay({ id: 'a', paidAt: 0 });
  stage.start().openPage('obs');
  await clock.pass(0);
  const kept = stage.history();
  assert.deepEqual([kept.length, kept[0], kept.at(-1)], [300, 'a expired', 'h1 completed']);
});

test('tests rotate, step through the temple tiers, and end by a timely report or after 40 s', async () => {
  const { stage, donate, clock } = open();
  const page = stage.openPage('obs');
  stage.road = async () => ({ config: { appearance: { theme: 'chua' }, bank: { accountNumber: '123' } } });
  await donate.page.config();
  donate.topChua = () => [];
  // thu() stands first in the array because it has to run before page.last is read. Each call
  // replaces the test before it without waiting for an end.
  const fired = [1, 2, 3].map(() => [
    donate.thu().thu.type,
    page.last.active?.amount,
    page.last.active?.chucVu,
  ]);
  assert.deepEqual(fired, [
    ['quiz', 10_000, 'Phật tổ'],
    ['voice', 20_000, 'Trụ trì'],
    ['thanks', 50_000, 'Đại sư'],
  ]);
  const { allowed, thuTieng, top, profile, active } = page.last;
  // A test plays its sound through thuTieng while allowed stays false, so it does not pass for a
  // real donation.
  assert.deepEqual([allowed, thuTieng, top[0]?.kc, Object.keys(profile!)], [false, true, 657, ['congDuc']]);
  await clock.pass(9000);
  assert.equal(donate.thuXong(active?.id), false);
  await clock.pass(1000);
  assert.equal(donate.thuXong(active?.id), true);
  // Nobody reports this one. After 40 s it is gone without a trace in the history, and the look is
  // still chua after a restart.
  donate.thu('quiz');
  await clock.pass(40_000);
  assert.deepEqual(
    [page.last.active, stage.history(), stage.start().donate.page.look.bo],
    [null, [], 'chua'],
  );
});

test('a voice is fetched once, and again after a failure', async () => {
  const { stage, donate, clock, book } = open();
  book.pay({ id: 'a', tts: true });
  stage.openPage('obs');
  await clock.pass(0);
  await assert.rejects(donate.tiengDoc('other'), { status: 404 });
  // The call at the end releases the answer at once, so the next voice request fails without
  // waiting for the clock.
  stage.delayAnswer('tieng', new Error('Không tải được giọng đọc.'))();
  await assert.rejects(donate.tiengDoc('a'));
  const voices = await Promise.all([donate.tiengDoc('a'), donate.tiengDoc('a')]);
  assert.deepEqual(voices.map(String), ['/events/a/tieng', '/events/a/tieng']);
  // One request for the failure and one shared by the two simultaneous calls. The unknown id was
  // turned away without asking the cloud.
  assert.equal(stage.requests.filter(route => route === 'tieng').length, 2);
  assert.throws(() => donate.thu(), /Đang phát một lượt donate thật/);
});

test('the Top keeps the first 20 sound rows, and the same answer sends nothing', async () => {
  const { stage, clock } = open();
  // The three rows without a name are dropped, which leaves 22. The first 20 of those are kept,
  // beginning with n3, and the amount '5' becomes a number.
  const rows = Array.from({ length: 25 }, (_, index) => ({
    name: index < 3 ? null : `n${index}`,
    amount: '5',
  }));
  stage.road = async (route, reach) => (route === 'top' ? { top: rows } : reach());
  const page = stage.openPage('preview', { xemTruoc: true });
  await clock.pass(130_000);
  assert.deepEqual(
    [page.packages.length, page.last.top.length, page.last.top[0]],
    [3, 20, { name: 'n3', amount: 5 }],
  );
  assert.deepEqual(
    stage.requests.filter(route => route !== 'config'),
    ['top', 'top', 'top'],
  );
});

test('a donation does not wait for the Top, and a late answer does not undo a newer Top', async () => {
  const { stage, clock, book } = open();
  // Holds back only the first answer for the Top; the reading a minute later comes through.
  const lateAnswer = stage.delayAnswer('top');
  book.pay({ id: 'a', donorName: 'Lan' });
  const page = stage.openPage('obs');
  await clock.pass(0);
  assert.equal(page.last.active?.id, 'a');
  book.pay({ donorName: 'Minh' });
  await clock.pass(64_000);
  // This answer belongs to a request made before Minh had paid, and arriving last it must not
  // replace the newer list.
  lateAnswer();
  await clock.pass(0);
  assert.deepEqual(
    page.last.top.map(({ name }) => name),
    ['Lan', 'Minh'],
  );
});
