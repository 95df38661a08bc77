/*
 * Exercises the control routes for switches, volume, skipping and the gift log against a staged
 * engine. A helper puts the same event into the log and the clip queue, and the routes then act on
 * both. Engine, log and stage are shared by the tests, so everything is emptied before each one,
 * and messages to the overlays are read back from the stage.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { GiftLog } from '../../../app/server/gifts/gift-log.ts';
import { tiktokConnection } from '../../../app/server/live/reader.ts';
import { createControlsRouter } from '../../../app/server/routes/controls.ts';
import { overlayChannels } from '../../../app/server/store/index.ts';
import type { QueueItem } from '../../../app/types/playback.ts';
import { openApi } from '../../support/api-bench.ts';
import { Stage } from '../../support/engine-stage.ts';

const stage = new Stage();
const { engine, io } = stage;
const giftLog = new GiftLog(io, engine);
const { call } = await openApi({ '/api/controls': createControlsRouter(engine, tiktokConnection, giftLog) });
const channelId = overlayChannels.getDefault()!.id;
const room = `overlay:${channelId}`;

/** A gift in the log and its clip in the queue. */
function gift(user: string): number {
  // Tagging gives the event its id, which then ties the row in the log to the clip in the queue.
  const event = engine.tagEvent({ type: 'gift', value: 'Rose', user, meta: {} });
  giftLog.add(event);
  engine.enqueueDefault({
    videoUrl: '/uploads/a.webm',
    videoName: user,
    eventId: event.eventId,
  } as QueueItem);
  return event.eventId!;
}

// The recorded messages are taken last, so that those sent by the two clearing calls are dropped
// as well.
beforeEach(() => {
  engine.clearAll();
  giftLog.clear(null);
  stage.take();
});

test('a switch turns on JSON true and false alone, a volume on numbers from 0 to 100', async () => {
  // 100.4 is accepted and becomes 100, while 101 is refused further down. A volume may come as a
  // numeric string, but a switch may not come as the string "true".
  const accepted: [string, object, object][] = [
    ['effects', { enabled: false }, { effectsEnabled: false }],
    ['effects', { enabled: true }, { effectsEnabled: true }],
    ['lan-luot', { lanLuot: false }, { lanLuot: false }],
    ['pause', { paused: false }, { paused: false }],
    ['master-volume', { volume: 100.4 }, { masterVolume: 100 }],
    ['master-volume', { volume: '50' }, { masterVolume: 50 }],
  ];
  for (const [route, body, data] of accepted) {
    assert.deepEqual(await call(`POST /api/controls/${route}`, body), { status: 200, data });
  }
  // Null and an empty string would both turn into 0 through Number, so without a check of their
  // own they would silently mute the sound.
  const refused: [string, object | undefined, string][] = [
    ['effects', { enabled: 'true' }, 'enabled phải là true hoặc false'],
    ['pause', undefined, 'paused phải là true hoặc false'],
    ['master-volume', { volume: null }, 'volume phải từ 0 đến 100'],
    ['master-volume', { volume: '' }, 'volume phải từ 0 đến 100'],
    ['master-volume', { volume: 101 }, 'volume phải từ 0 đến 100'],
    ['bo-qua', { channelId: 1.5 }, 'Overlay không hợp lệ'],
    ['stop-event', { eventId: 0 }, 'eventId không hợp lệ'],
  ];
  for (const [route, body, error] of refused) {
    assert.deepEqual(await call(`POST /api/controls/${route}`, body), { status: 400, data: { error } });
  }
  const { data } = await call('GET /api/controls');
  // The state is still that of the last accepted calls, so no refused request changed anything.
  assert.deepEqual([data.effectsEnabled, data.masterVolume, data.authEnabled], [true, 50, false]);
});

test('skipping a clip shows the channel as it is afterwards', async () => {
  gift('An');
  gift('Binh');
  const skip = (dangChay?: string) => call('POST /api/controls/bo-qua', { channelId, dangChay });
  // The caller may name the clip it believes is playing. If that is no longer the one, nothing is
  // skipped, so a late press does not cost the next clip.
  assert.deepEqual((await skip('the one before')).data.boQua, false);
  // The calls are awaited one by one: the first skips An and brings up Binh, the second leaves the
  // channel empty, and the third finds nothing to skip.
  const [first, second, third] = [await skip(), await skip(), await skip()].map(({ data }) => data);
  assert.deepEqual([first.boQua, first.dangChay, first.cho], [true, 'Binh', 0]);
  assert.deepEqual([second.boQua, second.dangChay], [true, null]);
  assert.equal(third.boQua, false);
});

test('a row of the gift log takes its effects along, the whole log those of every overlay', async () => {
  const [an, binh] = [gift('An'), gift('Binh')];
  const { data } = await call('GET /api/controls/gift-log');
  // Only An's clip plays; Binh's waits behind it in the queue.
  assert.deepEqual(data.activeEventIds, [an]);
  const row = data.entries.find(({ eventIds }: { eventIds: number[] }) => eventIds.includes(binh));
  const remove = () => call(`DELETE /api/controls/gift-log/${row.id}`);
  // The clip had not started yet, but taking it out of the queue counts as stopped too.
  assert.deepEqual((await remove()).data, { ok: true, stopped: 1 });
  assert.deepEqual(await remove(), { status: 404, data: { error: 'Không tìm thấy dòng nhật ký' } });

  // Drops the messages caused by removing the row, so that only those of the two clearings are
  // counted.
  stage.take();
  assert.deepEqual((await call('DELETE /api/controls/gift-log')).data, { ok: true, cleared: 1 });
  assert.deepEqual((await call('DELETE /api/controls/gift-log')).data, { ok: true, cleared: 0 });
  // One stop for each request: clips may still be running when the log has no rows left, so an
  // empty log must not skip the message.
  assert.equal(stage.take('stop').filter(({ to }) => to === room).length, 2, 'also with an empty log');
});
