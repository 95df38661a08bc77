/*
 * Checks the queues that send clips to the overlay pages: what frees a channel, who goes first and
 * what the pages are told. Tests fill a channel with queue, play the part of the pages by
 * reporting lengths, ends and failures, and move the clock where no report comes. The helpers
 * played and told read the messages sent since the last look and remove them, so their order
 * within a test matters. Play ids run on across the channels of a stage, which is why a test can
 * name them in advance.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, describe, test } from 'node:test';
import type { PageSocket } from '../../../app/server/core/event-channel.ts';
import type { PagePlace } from '../../../app/server/core/page-standing.ts';
import { db, overlayChannels } from '../../../app/server/store/index.ts';
import type { QueueItem } from '../../../app/types/playback.ts';
import { Stage } from '../../support/engine-stage.ts';

const one = overlayChannels.getDefault()!.id;
const two = overlayChannels.create('Hai').id;
const deck = overlayChannels.create('Deck', 'deck').id;

let stage: Stage;
beforeEach(() => {
  stage = new Stage();
  // Without this the clips of two channels would wait for each other; the test about turns
  // switches it on.
  stage.engine.setLanLuot(false);
});

const clip = (name: string, more: Partial<QueueItem> = {}): QueueItem => ({
  ruleId: null,
  manual: false,
  videoUrl: `/uploads/${name}.webm`,
  videoName: name,
  volume: 100,
  eventType: 'gift',
  eventValue: null,
  user: 'An',
  ...more,
});

/**
 * The channel is set last, so one shared item such as test1 can be queued anywhere. The copy
 * leaves the item itself unchanged.
 */
const queue = (channelId: number, ...items: (string | QueueItem)[]) => {
  for (const item of items) {
    stage.engine.enqueueDefault({ ...(typeof item === 'string' ? clip(item) : item), channelId });
  }
};
const test1 = clip('test', { manual: true });

/** The clips that went on air since the last look. */
const played = () => stage.take('play').map(({ payload }) => payload.videoName);

/** What the pages of the channels were told, in short. */
const told = () =>
  stage
    .take('play', 'stop', 'resume', 'playback-stopped')
    .map(({ to, event, payload }) => `${to} ${event} ${payload?.playId ?? ''}`.trim());

describe('the queue always goes on', () => {
  test('a report counts once, and only for the clip that it is about', () => {
    stage.open(`overlay:${one}`);
    queue(one, 'a', 'b', 'c', 'd');
    const { engine } = stage;
    // The first report ends clip 1 and puts b on air. The second one and the length of 0 seconds
    // still speak of clip 1, so b must remain even after five seconds.
    engine.onPlaybackEnded(one, 1);
    engine.onPlaybackEnded(one, 1); // the second OBS source
    engine.setPlaybackDuration(one, 0, 1);
    stage.clock.tick(5000);
    assert.deepEqual(played(), ['a', 'b']);
    // A report without an id counts for whatever is on air, here b.
    engine.onPlaybackEnded(one);
    assert.deepEqual(played(), ['c']);
  });

  test('reports about channels where nothing ever played leave no trace', () => {
    stage.engine.onPlaybackEnded(9999);
    stage.engine.clearAll();
    assert.equal(
      stage.take().some(({ to, payload }) => to === 'overlay:9999' || payload?.channelId === 9999),
      false,
    );
  });

  const silences: [string, (engine: Stage['engine']) => void, number][] = [
    ['a page that never reports', () => {}, 600_000],
    ['a page that reports the length but no end', engine => engine.setPlaybackDuration(one, 7, 1), 9000],
    ['an unreadable length', engine => engine.setPlaybackDuration(one, Number.NaN, 1), 600_000],
  ];
  for (const [name, report, freedAfterMs] of silences) {
    test(`${name} holds the channel for ${freedAfterMs / 1000} s`, () => {
      stage.open(`overlay:${one}`);
      queue(one, 'a', 'b');
      report(stage.engine);
      // One millisecond before the limit the first clip must still hold the channel, and the next
      // tick must free it. This pins the limit exactly.
      stage.clock.tick(freedAfterMs - 1);
      assert.deepEqual(played(), ['a']);
      stage.clock.tick(1);
      assert.deepEqual(played(), ['b']);
    });
  }

  test('a clip that a busy machine plays late keeps the channel for as long as it still needs', () => {
    stage.open(`overlay:${one}`);
    queue(one, clip('a', { quaTen: 'Rose' }), 'b');
    stage.engine.setPlaybackDuration(one, 5, 1);
    stage.clock.tick(6000);
    // After six seconds the page says that four are left. From there the channel is held for 4 + 2
    // = 6 seconds, not freed at second 7 as the first report of the length implied.
    stage.engine.setPlaybackDuration(one, 5, 1, { secondsLeft: 4 });
    assert.equal(stage.take('qua-dem').at(-1)!.payload.ds[0].conMs, 4000);
    stage.clock.tick(5999);
    assert.deepEqual(played(), ['a']);
    stage.clock.tick(1);
    assert.deepEqual(played(), ['b']);
  });

  test('a clip that OBS cannot load while it is off air holds the channel no longer than a copy needs for it', () => {
    for (const page of ['obs', 'tab']) stage.open(`overlay:${one}`, page);
    // The page counts as an OBS source through the data of its socket; the other page has no such
    // mark.
    stage.io.sockets.sockets.set('obs', { data: { inObs: true } } as PageSocket);
    queue(one, 'a', 'b');
    stage.engine.setPlaybackDuration(one, 5, 1, { page: 'tab' });
    // A failure in OBS does not end the clip at once, as the other page still plays it. The
    // channel is freed after 15 seconds, ten more than the length of the clip.
    stage.engine.onPlaybackFailed(one, 1, 'obs', false);
    stage.clock.tick(14_999);
    assert.deepEqual(played(), ['a']);
    stage.clock.tick(1);
    assert.deepEqual(played(), ['b']);
  });

  test('a preview that cannot play the clips does not use them up while no source is there', () => {
    const enterAs = (id: string, place: PagePlace) => {
      stage.open(`overlay:${one}`, id);
      stage.io.sockets.sockets.set(id, { data: place } as PageSocket);
    };
    // A page that cannot play a clip reports the failure and then an end as well. Neither may free
    // the channel when it comes from the preview alone.
    const fail = (playId: number, page: string) => {
      stage.engine.onPlaybackFailed(one, playId, page, false);
      stage.engine.onPlaybackEnded(one, playId, page);
    };
    enterAs('preview', { xemTruoc: true });
    queue(one, 'a', 'b', 'c');
    stage.clock.tick(1000);
    fail(1, 'preview');
    // With the second that has passed this makes 8 seconds, the same time a clip gets without a
    // page.
    stage.clock.tick(6999);
    assert.deepEqual(played(), ['a']);
    stage.clock.tick(1);
    assert.deepEqual(played(), ['b']);
    stage.engine.onPlaybackEnded(one, 2);
    enterAs('obs', { inObs: true });
    queue(one, 'd');
    stage.engine.onPlaybackEnded(one, 3);
    // With a source present its failure does count, so clip 4 is given up at once and the channel
    // is free.
    for (const page of ['obs', 'preview']) fail(4, page);
    assert.equal(stage.engine.kenhDangBan(one), false);
  });

  test('a picture whose end nobody reported does not stay', () => {
    stage.open(`overlay:${one}`);
    queue(one, 'a', 'b');
    stage.engine.setPlaybackDuration(one, 5, 1);
    stage.clock.tick(7000);
    stage.engine.setPlaybackDuration(one, 5, 2);
    // Clip b frees the channel after 5 + 2 seconds, but its picture may still stand on a page that
    // hangs. The stop that wipes it follows ten seconds later, at 17.
    stage.clock.tick(16_999);
    assert.deepEqual(stage.take('stop'), []);
    stage.clock.tick(1);
    assert.equal(stage.take('stop').length, 1);
  });

  test('the wipe after an unreported end spares a clip that has come since', () => {
    stage.open(`overlay:${one}`);
    queue(one, 'a');
    stage.engine.setPlaybackDuration(one, 5, 1);
    stage.clock.tick(7000);
    // Queued right after a gave up the channel, so b is on air when the wipe for a falls due. A
    // stop would now hit the wrong clip.
    queue(one, 'b');
    stage.clock.tick(60_000);
    assert.deepEqual(stage.take('stop'), []);
  });

  test('without a page a clip takes 8 s, also after its last page has left', () => {
    queue(one, 'a', 'b', 'c');
    stage.clock.tick(8000);
    assert.deepEqual(played(), ['a', 'b']);
    stage.open(`overlay:${one}`);
    stage.engine.onPlaybackEnded(one);
    stage.close(one);
    stage.clock.tick(7999);
    // While a page was open c could have stayed longer without a report. With the last page gone
    // nobody can report its end, and the 8 seconds apply.
    assert.deepEqual(played(), ['c']);
    assert.ok(stage.engine.kenhDangBan(one));
    stage.clock.tick(1);
    assert.equal(stage.engine.kenhDangBan(one), false);
  });
});

/** A page enters the room of a channel and says which clip it still shows. */
const enter = (channelId: number, id: string, shown?: { playId: number; videoUrl: string }) => {
  stage.open(`overlay:${channelId}`, id);
  stage.engine.dongBoOverlay({ id, data: {}, emit() {} } as unknown as PageSocket, channelId, shown);
};
/**
 * The first clip of a new stage has the id 1, and the address is the one that clip builds for a.
 */
const comeBack = () => enter(one, 'back', { playId: 1, videoUrl: '/uploads/a.webm' });
const loadAnew = () => {
  stage.close(one);
  enter(one, 'new');
};

const interruptions: [what: string, lengthS: number, happens: () => void, freedAfterS: number][] = [
  ['whose line was gone', 20, comeBack, 22],
  ['whose line was gone', 900, comeBack, 902],
  ['that was told to run on', 20, () => stage.engine.setPaused(false), 22],
  ['that was loaded anew', 20, loadAnew, 5 + 20 + 10],
];
for (const [what, lengthS, happens, freedAfterS] of interruptions) {
  test(`a page ${what} in mid-clip and then hangs holds a clip of ${lengthS} s for ${freedAfterS} s`, () => {
    enter(one, `overlay:${one}`);
    queue(one, 'a', 'b');
    stage.engine.setPlaybackDuration(one, lengthS);
    stage.clock.tick(5000);
    happens();
    // Five seconds are already over, and the limit counts from the start of the clip.
    stage.clock.tick((freedAfterS - 5) * 1000 - 1);
    assert.equal(stage.engine.trangThaiKenh(one).dangChay, 'a');
    stage.clock.tick(1);
    assert.equal(stage.engine.trangThaiKenh(one).dangChay, 'b');
  });
}

test('a clip starts again for those who came before its only page was missed, unless it has run out', () => {
  const room = `overlay:${one}`;
  stage.open(room, 'lost on the way');
  queue(one, 'a', 'b');
  stage.engine.setPlaybackDuration(one, 5);
  stage.open(room, 'the same, back again');
  stage.clock.tick(4000);
  // The page that went first had the clip, while the other joined in the middle of it. So a is
  // sent again for the one that remains.
  stage.close(one, 'lost on the way');
  assert.deepEqual(played(), ['a', 'a']);
  stage.open(room, 'a third time');
  // Five seconds after the restart the clip has run its full length. When the page leaves now, the
  // queue goes on with b instead of a third start.
  stage.clock.tick(5000);
  stage.close(one, 'the same, back again');
  assert.deepEqual(played(), ['b']);
});

test('a deck press cuts the clip on air and goes before those that wait', () => {
  queue(deck, 'a', 'b');
  stage.take();
  stage.engine.playNow(deck, clip('pressed', { manual: true, slotId: 3 }));
  // The end of the clip that was cut arrives late. It must not end the pressed one, which is
  // already on air as number 2.
  stage.engine.onPlaybackEnded(deck, 1);
  const room = `overlay:${deck}`;
  assert.deepEqual(told(), [`${room} stop`, '* playback-stopped 1', `${room} play 2`]);
  assert.deepEqual(stage.engine.getActiveSlotIds(), [3]);
  // The press did not use up the queue: b was passed over and comes next.
  stage.engine.stop(deck);
  assert.equal(stage.engine.trangThaiKenh(deck).dangChay, 'b');
});

test('Pause clears every effect picture and holds the automatic clips; hand plays pass', () => {
  queue(one, 'on air', 'held');
  queue(deck, 'deck');
  stage.take();
  stage.engine.setPaused(true);
  // The effect channel without a clip gets a stop too, while the deck hears nothing.
  assert.deepEqual(told(), [`overlay:${one} stop`, '* playback-stopped 1', `overlay:${two} stop`]);
  queue(one, 'held too', test1);
  assert.deepEqual(played(), ['test']);
  stage.engine.setPaused(false);
  // No automatic clip starts yet, because the test clip queued by hand still holds the channel for
  // its 8 seconds. The two that were held follow, 8 seconds apart.
  assert.deepEqual(told(), [`overlay:${one} resume`]);
  stage.clock.tick(16_000);
  assert.deepEqual(played(), ['held', 'held too']);
});

test('take-turns plays one automatic clip at a time in the order of queuing; hand plays pass', () => {
  stage.engine.setLanLuot(true);
  queue(one, 'A1');
  queue(two, 'B1');
  queue(one, 'A2');
  queue(two, test1);
  assert.deepEqual(played(), ['A1', 'test']);
  // The end of the hand play frees its channel, but B1 must go on waiting: A1 is still on air and
  // holds the turn.
  stage.engine.onPlaybackEnded(two, 2);
  stage.clock.tick(8000);
  assert.deepEqual(played(), ['B1']);
  stage.clock.tick(8000);
  assert.deepEqual(played(), ['A2']);
  queue(two, 'B2');
  // B2 waits for A2 on the other channel. Switching turns off has to start it at once, not with
  // the next report.
  stage.engine.setLanLuot(false);
  assert.deepEqual(played(), ['B2']);
});

test('a removed rule or event leaves every channel, which goes on with the next clip', () => {
  const removals = [
    [{ ruleId: 5 }, () => stage.engine.boLuat(5)],
    [{ eventId: 5 }, () => stage.engine.stopEvent(5)],
  ] as const;
  for (const [mark, remove] of removals) {
    stage = new Stage();
    queue(one, clip('a', mark), clip('b', mark), 'c');
    queue(two, 'd', clip('e', mark));
    stage.take();
    assert.equal(remove(), true);
    // The two marked clips that wait are given up first and have no id. Then a is cut and c
    // follows as number 3, since d on the other channel took 2 and plays on.
    assert.deepEqual(told(), [
      '* playback-stopped',
      '* playback-stopped',
      `overlay:${one} stop`,
      '* playback-stopped 1',
      `overlay:${one} play 3`,
    ]);
    // The return value tells whether there was anything to remove, and a second call is silent.
    assert.equal(remove(), false);
    assert.deepEqual(told(), []);
  }
});

test('what a deleted overlay still owed plays where its rules play now', () => {
  const gone = overlayChannels.create('Ba').id;
  queue(gone, clip('on air', { ruleId: 1 }), clip('waiting', { ruleId: 1 }), test1);
  overlayChannels.delete(gone);
  // Drops the first play on the old channel from the record, so that the clip seen below is a new
  // start.
  played();
  stage.engine.channelGone(gone);
  stage.clock.tick(60_000);
  assert.deepEqual(
    stage.take('play').map(({ to, payload }) => [to, payload.videoName]),
    [
      [`overlay:${one}`, 'on air'],
      [`overlay:${one}`, 'waiting'],
    ],
  );
});

test('stopping everything reaches the pages of idle channels too', () => {
  queue(two, 'a', 'b');
  stage.take();
  stage.engine.clearAll();
  // Ten minutes more show that nothing is sent later, neither a waiting clip nor a second stop.
  stage.clock.tick(600_000);
  const everyRoom = overlayChannels.list().map(({ id }) => `overlay:${id} stop`);
  assert.deepEqual(told().sort(), ['* playback-stopped', '* playback-stopped 1', ...everyRoom.sort()]);
});

test('the remaining time of a gift counts its clip on air and those that wait', () => {
  const rose = { quaId: '5655', quaTen: 'Rose' };
  queue(one, clip('long', rose), clip('unknown', rose), 'no gift');
  stage.engine.setPlaybackDuration(one, 10, 1);
  // Six of ten seconds are left of the long clip. The waiting one has no known length and counts
  // as 6 seconds, which gives 12 for the Rose.
  stage.clock.tick(4000);
  queue(two, clip('other', { quaTen: 'Lion' }));
  assert.deepEqual(stage.take('qua-dem').at(-1)!.payload.ds, [
    { giftId: '5655', ten: 'Rose', conMs: 12_000, dangChayMs: 6000 },
    { giftId: null, ten: 'Lion', conMs: 6000, dangChayMs: 6000 },
  ]);
  stage.engine.clearAll();
  stage.engine.clearAll();
  const reports = stage.take('qua-dem').map(({ payload }) => payload.ds.length);
  // The first call empties the channels one by one: after the first, one gift is left, after the
  // second none. The second call finds nothing to change and reports nothing.
  assert.deepEqual(reports, [1, 0], 'that nothing is left is said once');
});

test('the switches work also while nothing can be stored', t => {
  queue(one, 'a', 'b');
  stage.take();
  // SQLite now refuses writes on this connection, which the whole file shares. It has to be undone
  // even if the test fails, hence the hook.
  db.pragma('query_only = 1'); // as with a full disk
  t.after(() => db.pragma('query_only = 0'));
  stage.engine.setMasterVolume(0);
  stage.engine.setLanLuot(true);
  stage.engine.setEffectsEnabled(false);
  assert.equal(stage.engine.trangThaiKenh(one).dangChay, null);
  assert.deepEqual(
    stage.take('master-volume', 'lan-luot-state', 'effects-state').map(({ payload }) => payload),
    [{ volume: 0 }, { lanLuot: true }, { enabled: false }],
  );
});

test('the master volume is kept within its limits and outlives a restart', () => {
  // Fractions are rounded, 150 is cut to 100 and an unreadable value gives 100. Zero is a valid
  // volume and must not be taken for a missing one, here or when a new stage reads it back.
  assert.deepEqual(
    [49.6, 150, 'loud', 0].map(value => stage.engine.setMasterVolume(value)),
    [50, 100, 100, 0],
  );
  assert.equal(new Stage().engine.getControls().masterVolume, 0);
});
