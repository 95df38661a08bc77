/*
 * Plays gift streaks and like totals into the engine and checks which clips, sounds and scenes
 * come out. Events are built by roses, sent as running steps with step or as counted gifts with
 * finish and fallSilent, and the results are read back with stage.take, which also empties them.
 * Time moves only when a test ticks the stage's clock. Rules and stage are new for each test, but
 * the running streak is shared by the whole file and is not reset: finish is what opens the next
 * one.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { setImmediate as settle } from 'node:timers/promises';
import { db, gifts, overlayChannels, sounds, triggerRules, videos } from '../../../app/server/store/index.ts';
import type { LiveEvent } from '../../../app/types/live.ts';
import { Stage } from '../../support/engine-stage.ts';

gifts.upsertMany([{ id: '5655', name: 'Rose', diamond_count: 1, image_url: '/rose.png' }]);
const clip = videos.create({ filename: 'a.webm', original_name: 'a.webm' });
const clap = sounds.create({ filename: 'clap.mp3', original_name: 'clap.mp3' });
const effects = overlayChannels.getDefault()!.id;
const deck = overlayChannels.create('Deck', 'deck').id;

const BY_HAND = {
  manual: true,
  ruleId: null,
  videoUrl: '/uploads/b.webm',
  videoName: 'b',
  volume: 100,
  eventType: 'deck',
  eventValue: null,
  user: 'Deck',
};

let stage: Stage;
beforeEach(() => {
  db.exec('DELETE FROM trigger_rules');
  stage = new Stage();
});

/**
 * A plain rule plays the clip for a Rose. The fields come last, so a test can turn it into a
 * sound, a scene or another event type.
 */
const rule = (name: string, fields: object = {}) => {
  const { id } = triggerRules.create({
    name,
    event_type: 'gift',
    event_value: 'Rose',
    video_id: clip.id,
    ...fields,
  });
  return id;
};

/** The running streak, as the reader tells of it. */
let running = { streak: 1, countedBefore: 0 };
/**
 * The chuoi and the streak number stay the same through a streak, and this is what lets the engine
 * see several messages as one. The spread of running takes its values at the moment of the call,
 * so finish must send before it moves on.
 */
const roses = (repeatCount: number): LiveEvent =>
  stage.engine.tagEvent({
    type: 'gift',
    value: 'Rose',
    user: 'An',
    meta: { giftId: '5655', repeatCount, chuoi: 'An|5655', ...running },
  });
/**
 * A step carries the total of the streak so far, including gifts that were counted before a
 * silence.
 */
const step = (total: number) => stage.engine.buocCombo(roses(total));
/**
 * The number given here is what has not been counted yet. After step(3), fallSilent(3), step(5)
 * and fallSilent(2), a finish(1) ends a streak of 3 + 2 + 1 = 6.
 */
const finish = (gifts: number) => {
  stage.engine.handleEvent(roses(gifts));
  running = { streak: running.streak + 1, countedBefore: 0 };
};
/** The gifts are counted, and the streak may run on. */
const fallSilent = (gifts: number) => {
  stage.engine.handleEvent(roses(gifts));
  // The streak number stays, so the next step still belongs to it; only the part already counted
  // grows.
  running.countedBefore += gifts;
};

/** How many clips of each rule play or wait; all of them run out. */
function clipsByRule(): Record<number, number> {
  // An hour is enough for the waiting clips to go on air one after another, each of them sending
  // its own play.
  stage.clock.tick(60 * 60_000);
  const counts: Record<number, number> = {};
  for (const { payload } of stage.take('play')) counts[payload.ruleId] = (counts[payload.ruleId] ?? 0) + 1;
  return counts;
}

test('a streak shows its effect with the first gift and queues every repetition once', () => {
  rule('rain', { repeat_combo: true });
  step(1);
  const [first] = stage.take('play');
  assert.deepEqual(
    [first!.to, first!.payload.videoUrl, first!.payload.soCombo],
    [`overlay:${effects}`, '/uploads/a.webm', 1],
  );
  step(3);
  finish(6);
  stage.clock.tick(60_000);
  const later = stage.take('play').map(({ payload }) => payload);
  // One clip is already out. The step to 3 adds two and the end at 6 adds three, each marked with
  // the total that queued it, so six gifts make six clips.
  assert.deepEqual(
    later.map(({ soCombo }) => soCombo),
    [3, 3, 6, 6, 6],
  );
  assert.ok(later.every(({ eventId }) => eventId === first!.payload.eventId));
  assert.notEqual(roses(1).eventId, first!.payload.eventId, 'the next streak is a new event');
});

test('a change among tied rules does not begin the streak again', () => {
  // Both rules match equally well, so one is drawn for the streak. That choice has to hold: 10 + 1
  // + 1 = 12 clips from the same rule, though the other one goes and returns in between.
  const [stays, goes] = [rule('one', { repeat_combo: true }), rule('two', { repeat_combo: true })];
  step(10);
  triggerRules.setEnabled(goes, false);
  step(11);
  triggerRules.setEnabled(goes, true);
  finish(12);
  assert.deepEqual(clipsByRule(), { [stays]: 12 });
});

test('an import in the middle of a streak does not begin it again', () => {
  const before = rule('rain', { repeat_combo: true });
  step(3);
  // Importing gives the rule a new id. The three clips queued under the old id stay, and the new
  // rule adds just the missing 5 - 3 = 2 instead of starting from the first gift.
  triggerRules.delete(before);
  const after = rule('rain', { repeat_combo: true });
  finish(5);
  assert.deepEqual(clipsByRule(), { [before]: 3, [after]: 2 });
});

test('a value range joins a streak at its end and runs in full', () => {
  const [named, range] = [rule('named'), rule('range', { event_type: 'gift_range', event_value: '5-' })];
  // The step to 5 already lies in the range 5-, but a range is judged by the final value, so it
  // waits for finish. The named rule does not play a second time there.
  step(1);
  step(5);
  finish(6);
  assert.deepEqual(clipsByRule(), { [named]: 1, [range]: 1 });
});

test('a rule rests after its streak, not within it', () => {
  const id = rule('rests', { repeat_combo: true, cooldown_seconds: 30 });
  // Three clips come from the first streak despite the rest of 30 seconds. The single gift right
  // after it gets nothing, the one after 31 seconds gets one, which makes 4.
  step(1);
  finish(3);
  finish(1);
  stage.clock.tick(31_000);
  finish(1);
  assert.deepEqual(clipsByRule(), { [id]: 4 });
});

test('a streak lengthens the stay of an OBS scene, and OBS may be away', () => {
  rule('scene', { hanh_dong: 'obs_canh', obs_canh: 'Party', obs_giay: 5, repeat_combo: true });
  step(1);
  // Two further repetitions are sent as a continuation (noiTiep), since the first was already
  // shown by the step.
  finish(3);
  stage.engine.setPaused(true);
  finish(1);
  // A forced event passes the pause that swallowed the gift before it, and its 50 repetitions are
  // cut to 20.
  stage.engine.handleEvent(roses(50), { force: true });
  assert.deepEqual(stage.scenes, [
    ['Party', 5, { lan: 1, noiTiep: false, tran: 20 }],
    ['Party', 5, { lan: 2, noiTiep: true, tran: 20 }],
    ['Party', 5, { lan: 20, noiTiep: false, tran: 20 }],
  ]);
});

test('the sound of a rule repeats one after the other, at most 20 times ahead', () => {
  const id = rule('clap', { hanh_dong: 'am_thanh', sound_id: clap.id, repeat_combo: true });
  stage.open('loa-may');
  finish(3);
  finish(40);
  const played = stage.take('play-sound').map(({ to, payload }) => [to, payload.slotId, payload.playId]);
  // Sounds of rules use the negative rule id as their slot. Although 43 repetitions were asked
  // for, one is sent; the next goes out when the end of the current one is reported.
  assert.deepEqual(played, [['loa-may', -id, 1]]);
  for (let playId = 1; playId <= 30; playId += 1) stage.engine.onSoundEnded(-id, playId);
  // The limit covers what waits, not one streak: 2 left from the first streak and 18 of the
  // second. The ten reports beyond that find nothing to end.
  assert.equal(stage.take('play-sound').length, 20);
  assert.deepEqual(stage.engine.getPlayingSoundIds(), []);
});

test('a rule sounds neither while paused nor after it was removed', () => {
  const id = rule('clap', { hanh_dong: 'am_thanh', sound_id: clap.id, repeat_combo: true });
  finish(3);
  stage.engine.setPaused(true);
  stage.engine.onSoundEnded(-id, 1);
  finish(1);
  // Neither the repetition due after the reported end nor the gift during the pause may sound, so
  // the first play is still the only one.
  assert.equal(stage.take('play-sound').length, 1);
  stage.engine.setPaused(false);
  finish(1);
  assert.equal(stage.engine.boLuat(id), true);
  assert.equal(stage.take('stop-sound').length, 1);
});

test('a value range takes a streak as one that fell silent in between', () => {
  const range = (name: string, event_value: string) => rule(name, { event_type: 'gift_range', event_value });
  const [most, some] = [range('most', '5-'), range('some', '1-4')];
  step(3);
  // Three gifts are worth 3 and meet the range 1-4. With the next two the streak is worth 5 and
  // meets 5-, which two gifts alone would not reach. The last gift stays in 5- and plays nothing
  // more.
  fallSilent(3);
  step(5);
  fallSilent(2);
  finish(1);
  assert.deepEqual(clipsByRule(), { [some]: 1, [most]: 1 });
});

test('a streak that ran on after a silence goes on where it was', () => {
  const id = rule('rain', { repeat_combo: true });
  step(3);
  fallSilent(3);
  step(5);
  fallSilent(2);
  // The step to 5 and the silence after it speak of the same gifts, so these are not queued twice:
  // 3 + 2 + 1 = 6.
  finish(1); // a late end, which told of six
  assert.deepEqual(clipsByRule(), { [id]: 6 });
  step(1);
  finish(2);
  assert.deepEqual(clipsByRule(), { [id]: 2 });
});

test('a like milestone plays once in one LIVE, whatever becomes of connection, rules and server', async () => {
  const HOUR = 60 * 60_000;
  const addRule = () => rule('likes', { event_type: 'like', event_value: '1000' });
  const id = addRule();
  const played: [string, number][] = [];
  // Sends the totals both to the live session and to the engine, then notes how many clips came
  // out. The event loop gets a turn before the clock moves on by ten seconds.
  const note = async (what: string, ...totals: number[]) => {
    for (const value of totals) {
      const like: LiveEvent = { type: 'like', value, user: 'An', meta: {} };
      stage.live.hear(like);
      stage.engine.handleEvent(like);
    }
    await settle();
    stage.clock.tick(10_000);
    played.push([what, stage.take('play').length]);
  };
  stage.live.start('lan');
  await note('passed', 999, 1000, 1001);
  // The spelling of the name differs only in case, which must not make it another streamer with
  // milestones of its own.
  stage.live.start('Lan');
  await note('reconnected', 1500);
  triggerRules.delete(id);
  // The new rule has another id but the same milestone, which still counts as played.
  addRule();
  await note('imported', 1600);
  // A new stage keeps nothing in memory, so what was already reached has to come from the store.
  stage = new Stage();
  stage.live.start('lan');
  await note('restarted', 1700);
  // Lower totals between higher ones are no new LIVE by themselves: within one connection 400, 900
  // and 0 come and go.
  await note('two totals in turn', 400, 1700, 900, 0, 1700);
  stage.clock.tick(HOUR);
  stage.live.start('lan');
  await note('back after an hour', 0, 1800);
  stage.live.start('lan');
  // After a new connection a total of 15, far below 1800, does mean a new LIVE, and 1000 plays
  // again.
  await note('the next LIVE, begun at once', 15, 1000);
  // Here no new connection helps. Thirty small totals that climb one by one show that the count
  // has started over.
  await note('another one on the same page', ...Array.from({ length: 30 }, (_, i) => i + 1), 1000, 12_000);
  stage.clock.tick(HOUR);
  stage.live.start('lan');
  await note('one after an hour, read late', 11_000);
  stage.clock.tick(10 * HOUR);
  stage.live.start('lan');
  // The total is higher than the last one, as in a running LIVE, so the ten hours between them
  // have to decide.
  await note('one on the next day with more likes', 13_000);
  stage.live.start('minh');
  await note('another streamer', 15_000);
  assert.deepEqual(played, [
    ['passed', 1],
    ['reconnected', 0],
    ['imported', 0],
    ['restarted', 0],
    ['two totals in turn', 0],
    ['back after an hour', 0],
    ['the next LIVE, begun at once', 1],
    ['another one on the same page', 1],
    ['one after an hour, read late', 1],
    ['one on the next day with more likes', 1],
    ['another streamer', 1],
  ]);
});

test('what a LIVE has left waiting plays when it goes on, and never in the next one', () => {
  const [MINUTE, HOUR] = [60_000, 60 * 60_000];
  const id = rule('rain', { repeat_combo: true });
  const hear = (total: number) => stage.live.hear({ type: 'like', value: total, user: 'An', meta: {} });
  const played = [];
  for (const [what, gapMs, username, likes] of [
    ['three minutes without a line', 3 * MINUTE, 'lan', 5001],
    ['an hour without a line', HOUR, 'lan', 5001],
    ['the same in a room that tells two like totals in turn', HOUR, 'lan', 3400],
    ['the next LIVE, ten minutes later', 10 * MINUTE, 'lan', 12],
    ['the next LIVE, an hour later', HOUR, 'lan', 12],
    ['the next evening', 20 * HOUR, 'lan', 9000],
    ['another streamer', 0, 'minh', 9000],
  ] as const) {
    stage = new Stage();
    stage.live.start('lan');
    hear(5000);
    stage.engine.setPaused(true);
    finish(3);
    stage.clock.tick(gapMs);
    stage.live.start(username);
    // This gift arrives before any like total has told which LIVE it belongs to. It must survive
    // in both cases: 3 + 1 = 4 when the old LIVE goes on, 1 when it does not.
    finish(1);
    hear(likes);
    stage.engine.setPaused(false);
    played.push([what, clipsByRule()[id]]);
    stage.live.start('lan');
  }
  assert.deepEqual(played, [
    ['three minutes without a line', 4],
    ['an hour without a line', 4],
    ['the same in a room that tells two like totals in turn', 4],
    ['the next LIVE, ten minutes later', 1],
    ['the next LIVE, an hour later', 1],
    ['the next evening', 1],
    ['another streamer', 1],
  ]);
});

test('a gift of the next LIVE stays when its connection breaks before the first like total', () => {
  const id = rule('rain', { repeat_combo: true });
  const hear = (total: number) => stage.live.hear({ type: 'like', value: total, user: 'An', meta: {} });
  stage.live.start('lan');
  hear(5000);
  stage.engine.setPaused(true);
  finish(3);
  stage.clock.tick(10 * 60_000);
  stage.live.start('lan');
  finish(2);
  // The two gifts came with the first of these connections. Breaking it must not turn them into
  // leftovers of the old LIVE, whose three clips go once the total of 12 is heard.
  for (let reconnects = 0; reconnects < 2; reconnects++) stage.live.start('lan');
  hear(12);
  stage.engine.setPaused(false);
  assert.equal(clipsByRule()[id], 2);
});

test('what waits after a LIVE is given up before the next one is found', () => {
  const id = rule('rain', { repeat_combo: true });
  // When the end is noted after one hour the clips are kept, after three hours they are dropped.
  // No new connection is needed for that.
  const left = [1, 3].map(hours => {
    stage = new Stage();
    stage.live.start('lan');
    stage.engine.setPaused(true);
    finish(3);
    stage.clock.tick(hours * 60 * 60_000);
    stage.live.noteEnd();
    stage.engine.setPaused(false);
    return clipsByRule()[id] ?? 0;
  });
  assert.deepEqual(left, [3, 0]);
});

test('the next LIVE cuts the clip of the last one and the repetitions of its sound, but nothing played by hand', () => {
  rule('rain', { repeat_combo: true });
  rule('clap', { hanh_dong: 'am_thanh', sound_id: clap.id, repeat_combo: true });
  stage.live.start('lan');
  finish(3);
  stage.engine.enqueueDefault(BY_HAND);
  // Throws away what went out before the change of streamer, so that the list below holds just
  // what is sent from then on.
  stage.take();
  stage.live.start('minh');
  stage.clock.tick(60 * 60_000);
  const sent = stage.take('play', 'play-sound').map(({ event, payload }) => [event, payload.manual]);
  assert.deepEqual(sent, [['play', true]]);
});

test('effects off ends what rules have started and nothing else', () => {
  rule('rain', { repeat_combo: true });
  rule('clap', { hanh_dong: 'am_thanh', sound_id: clap.id });
  // This press gets play id 1 and the clip of the streak id 2, which is how the stop messages
  // below tell them apart.
  stage.engine.playNow(deck, { ...BY_HAND, slotId: 7 });
  step(3);
  stage.take();
  stage.engine.setEffectsEnabled(false);
  step(4);
  finish(5);
  const sent = stage.take('play', 'stop', 'playback-stopped', 'stop-sound', 'effects-state');
  assert.deepEqual(
    sent.map(({ to, event, payload }) => [to, event, payload?.playId ?? null]),
    [
      [`overlay:${effects}`, 'stop', null],
      ['*', 'playback-stopped', 2],
      ['*', 'playback-stopped', null],
      ['*', 'playback-stopped', null],
      ['loa-may', 'stop-sound', 1],
      ['*', 'effects-state', null],
    ],
  );
  assert.deepEqual(stage.engine.getActiveSlotIds(), [7]);
});

test('tagging gives a gift its picture and price, and keeps what it has', () => {
  const unknown: LiveEvent = { type: 'gift', value: '?', user: 'An', meta: { diamonds: 9 } };
  // The Rose is found by its id and gets the stored picture and price. The unknown gift has no
  // picture, and the 9 diamonds it brought are not overwritten.
  assert.deepEqual(
    [roses(1).meta, stage.engine.tagEvent(unknown).meta].map(({ giftImage, diamonds }) => [
      giftImage,
      diamonds,
    ]),
    [
      ['/rose.png', 1],
      [null, 9],
    ],
  );
});
