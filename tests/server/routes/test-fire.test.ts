/*
 * Fires test events, first by building them directly and then through the connection route, and
 * checks what reaches the stage, the gift log and the two listeners. The body decides what plays:
 * a named clip, a named rule, or else the matching rules. The listeners, the gift log and the
 * stored rules are shared by all tests and are not reset, so the order of the tests matters.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { testEvent } from '../../../app/server/engine/test-fire.ts';
import { GiftLog } from '../../../app/server/gifts/gift-log.ts';
import { tiktokConnection } from '../../../app/server/live/reader.ts';
import { createConnectionRouter } from '../../../app/server/routes/connection.ts';
import { sounds, triggerRules, videos } from '../../../app/server/store/index.ts';
import type { LiveEvent } from '../../../app/types/live.ts';
import { openApi } from '../../support/api-bench.ts';
import { Stage } from '../../support/engine-stage.ts';

const stage = new Stage();
const giftLog = new GiftLog(stage.io, stage.engine);
/** What the screen overlay and the wheel heard. */
const heard: unknown[] = [];
/**
 * Passed twice to the router, in both listener places, so one fired event adds two entries to
 * heard.
 */
const block = { nhanSuKien: (event: LiveEvent) => void heard.push(event.value) };
const { call } = await openApi({
  '/api/connection': createConnectionRouter(tiktokConnection, stage.engine, giftLog, block, block),
});
const fire = async (body: object) => (await call('POST /api/connection/test', body)).data;

const clip = videos.create({ filename: 'clip.webm', original_name: 'Clip.webm' });
const sound = sounds.create({ filename: 'ding.mp3', original_name: 'Ding.mp3' });
const ROSE = { event_type: 'gift', event_value: 'Rose', gift_id: '5655' };

beforeEach(() => {
  stage.engine.clearAll();
  stage.take();
});

// Anything that gives no positive number counts as 1, fractions are rounded (2.5 becomes 3) and
// 9999 is the ceiling.
test('one event carries the whole count', () => {
  const counts = ['abc', 0, -3, undefined, 2.5, '7', 100_000].map(
    repeat_count => testEvent({ repeat_count }).meta.repeatCount,
  );
  assert.deepEqual(counts, [1, 1, 1, 1, 3, 7, 9999]);
  // Only the gift with a count above one gets a chuoi; a single gift and a like with count 5 go
  // without.
  const keys = [
    { ...ROSE, repeat_count: 5 },
    { ...ROSE, repeat_count: 1 },
    { event_type: 'like', event_value: 100, repeat_count: 5 },
  ].map(request => testEvent(request).meta.chuoi?.slice(0, 4));
  assert.deepEqual(keys, ['thu|', undefined, undefined]);
  // An empty type falls back to 'test' and a gift_id of 0 is dropped. The strict comparison also
  // fails on keys that are present but undefined, so meta must hold exactly these two.
  const { type, value, meta } = testEvent({ event_type: '', event_value: null, gift_id: 0 });
  assert.deepEqual({ type, value, meta }, { type: 'test', value: null, meta: { repeatCount: 1, thu: true } });
});

test('a clip that is named plays at once, whatever the rules and the other fields say', async () => {
  // Volume 0 has to arrive as 0 and not be taken for a missing value, and the scene named beside
  // the clip must not be switched to.
  assert.deepEqual(await fire({ ...ROSE, video_id: clip.id, obs_canh: 'Game', volume: 0 }), { ok: true });
  const [{ payload } = { payload: null }] = stage.take('play');
  assert.deepEqual([payload.videoUrl, payload.volume, payload.manual], ['/uploads/clip.webm', 0, true]);
  assert.equal(stage.scenes.length, 0);

  // The press shows in the logs even when its clip is gone.
  assert.deepEqual(await fire({ ...ROSE, video_id: 999 }), { error: 'video_id không hợp lệ' });
  assert.equal(stage.take('live-event').length, 2);
  // Both presses of the same gift fall into one log entry, and heard holds four names: two events
  // times two listeners. A test that fires earlier would upset these numbers.
  assert.equal(giftLog.getState().entries[0]?.count, 2);
  assert.deepEqual(heard, ['Rose', 'Rose', 'Rose', 'Rose']);
});

test('a sound rule plays, also a disabled one, and says when it has no file', async () => {
  // Disabled rules are chosen here so that they play when named by rule_id and do not answer the
  // plain Rose event of the last test.
  const rule = { event_type: 'gift', event_value: 'Rose', hanh_dong: 'am_thanh', enabled: false };
  const full = triggerRules.create({ ...rule, sound_id: sound.id });
  // A null video_id or obs_canh counts as not given, so the choice falls to rule_id.
  assert.deepEqual(await fire({ ...ROSE, rule_id: full.id, video_id: null, obs_canh: null }), { ok: true });
  assert.equal(stage.take('play-sound')[0]?.payload.soundUrl, '/uploads/ding.mp3');
  const empty = triggerRules.create(rule);
  assert.deepEqual(await fire({ ...ROSE, rule_id: empty.id }), { error: 'Ô này chưa có file âm thanh.' });
});

test('otherwise the rules decide, also while effects are off and paused; a scene needs OBS', async () => {
  triggerRules.create({ event_type: 'gift', event_value: 'Rose', video_id: clip.id });
  // Both switches would hold back ordinary effects, yet the test event must still play once. This
  // test does not switch them back, so keep that in mind when adding one below it.
  stage.engine.setEffectsEnabled(false);
  stage.engine.setPaused(true);
  await fire({ ...ROSE, obs_canh: '' });
  assert.equal(stage.take('play').length, 1);
  assert.deepEqual(await fire({ ...ROSE, obs_canh: 'Game' }), { error: 'Chưa kết nối OBS' });
});
