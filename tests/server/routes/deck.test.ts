/*
 * Drives the deck routes over HTTP against a staged engine and checks three things after a
 * request: the reply, the rows in the store, and the events that the stage recorded. One stage,
 * one clip and the first overlay of each kind serve all the tests, while tiles and recorded events
 * are cleared before each one. Reading events takes them off the record, so where a test reads
 * them decides what the next count covers. The data-folder import stands first because modules are
 * evaluated in import order, ahead of the store.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { createDeckRouter } from '../../../app/server/routes/deck.ts';
import { deckSlots, overlayChannels, videos } from '../../../app/server/store/index.ts';
import { openApi } from '../../support/api-bench.ts';
import { Stage } from '../../support/engine-stage.ts';

const stage = new Stage();
const { call } = await openApi({ '/api/deck': createDeckRouter(stage.engine, stage.io) });
const clip = videos.create({ filename: 'a.webm', original_name: 'Pháo hoa.webm' });
const [deck] = overlayChannels.listByKind('deck');
const [effect] = overlayChannels.listByKind('effect');

// Without tiles left over, the first new tile of a test gets position 0 again. The bare take()
// drops events of every name.
beforeEach(() => {
  for (const { id } of deckSlots.list()) deckSlots.delete(id);
  stage.take();
});

/**
 * Two requests, and each announces a change, so a test that counts changes has to drain them after
 * building its tiles.
 */
const newTile = async (fields = {}) => {
  const { data } = await call('POST /api/deck');
  return (await call(`PUT /api/deck/${data.id}`, fields)).data;
};
const changes = () => stage.take('deck-changed').length;

test('a new tile stands last, on the first deck overlay, and every change is announced', async () => {
  const { status, data } = await call('POST /api/deck');
  assert.deepEqual(
    [status, data.position, data.channel_id, data.thumbnail_crop, data.video_id],
    [201, 0, deck!.id, 'auto', null],
  );
  assert.equal((await call('POST /api/deck')).data.position, 1);
  assert.deepEqual((await call(`PUT /api/deck/${data.id}`)).data, data, 'nothing asked, nothing changed');
  assert.deepEqual((await call('DELETE /api/deck/999')).data, { ok: true });
  // Two creations, an update without fields and the deletion of an unknown tile: the last two
  // announce a change although no row differs.
  assert.equal(changes(), 4);
});

test('a tile keeps what it is given, and a refused change leaves it as it was', async () => {
  // Trimming comes first, then a cut to 40 characters counted by code point: 39 letters and the
  // emoji stay, the b goes. Counting UTF-16 units would split the emoji, which takes two.
  const label = `  ${'a'.repeat(39)}😀b `;
  const tile = await newTile({ video_id: clip.id, volume: 50.5, color: 'rose', label });
  assert.deepEqual(
    [tile.video_filename, tile.volume, tile.color, tile.label],
    ['a.webm', 50.5, 'rose', `${'a'.repeat(39)}😀`],
  );
  changes();
  // Values are not coerced: true is no id and '50' is no volume. The row with the effect overlay
  // and volume 101 shows that the overlay is checked before the volume; the last row pairs a good
  // volume with a bad label, so storing field by field would show up in the comparison below.
  const refusals = [
    [{ video_id: 99 }, 'video_id không hợp lệ'],
    [{ video_id: true }, 'video_id không hợp lệ'],
    [{ channel_id: { id: 1 } }, 'channel_id không hợp lệ'],
    [{ channel_id: effect!.id, volume: 101 }, 'Ô Tapdesk phải phát trên overlay Tapdesk'],
    [{ volume: '50' }, 'volume phải từ 0 đến 100'],
    [{ volume: null }, 'volume phải từ 0 đến 100'],
    [{ thumbnail_percent: -1 }, 'thumbnail_percent phải từ 0 đến 100'],
    [{ thumbnail_crop: 'left' }, 'thumbnail_crop không hợp lệ'],
    [{ display_mode: 'x' }, 'display_mode không hợp lệ'],
    [{ color: 'red' }, 'color không hợp lệ'],
    [{ volume: 1, label: 7 }, 'label không hợp lệ'],
  ] as const;
  for (const [fields, error] of refusals) {
    const reply = await call(`PUT /api/deck/${tile.id}`, fields);
    assert.deepEqual(reply, { status: 400, data: { error } }, JSON.stringify(fields));
  }
  assert.deepEqual(deckSlots.get(tile.id), tile);
  // An unknown tile is answered before its fields are looked at; otherwise the bad volume would
  // give 400.
  assert.equal((await call('PUT /api/deck/999', { volume: 'x' })).status, 404);
  assert.equal(changes(), 0);
  // A label that is blank after trimming is stored as null, not as an empty string.
  assert.equal((await call(`PUT /api/deck/${tile.id}`, { label: '  ' })).data.label, null);
});

test('a press cuts to its clip at once and a stop ends it', async () => {
  const empty = await newTile();
  const nowhere = await newTile({ video_id: clip.id, channel_id: null });
  const first = await newTile({ video_id: clip.id, label: 'Mở màn', volume: 40 });
  const second = await newTile({ video_id: clip.id });
  for (const [tile, error] of [
    [empty, 'Ô này chưa gán video'],
    [nowhere, 'Ô này chưa chọn overlay'],
  ]) {
    assert.deepEqual(await call(`POST /api/deck/${tile.id}/play`), { status: 400, data: { error } });
  }
  stage.open(`overlay:${deck!.id}`);
  // A paused engine does not hold back a press: the play event is still expected below.
  stage.engine.setPaused(true);
  const onAir = async () => {
    const { data } = await call('GET /api/deck');
    return data.flatMap((tile: { id: number; is_playing: boolean }) => (tile.is_playing ? tile.id : []));
  };

  assert.deepEqual((await call(`POST /api/deck/${first.id}/play`)).data, { ok: true });
  // The tile's label is sent as the name; the second tile has none and falls back to the clip's
  // original name.
  const { playId, masterVolume, ...item } = stage.take('play')[0]!.payload;
  assert.deepEqual(
    [item.videoUrl, item.videoName, item.volume, item.slotId, item.manual, item.user],
    ['/uploads/a.webm', 'Mở màn', 40, first.id, true, 'Deck'],
  );
  await call(`POST /api/deck/${second.id}/play`);
  // The second press replaces the first clip rather than queueing behind it.
  assert.deepEqual(await onAir(), [second.id]);
  assert.equal(stage.take('play')[0]!.payload.videoName, 'Pháo hoa.webm');

  stage.take();
  // The first tile is stopped while the second one's clip is on air, and that clip ends: a stop
  // acts on the overlay, not just on the tile's own clip.
  assert.deepEqual((await call(`POST /api/deck/${first.id}/stop`)).data, { ok: true });
  assert.deepEqual(await onAir(), []);
  assert.equal(stage.take('stop').length, 1);
  assert.equal(changes(), 0);
});

test('a stop finds the clip of a tile that has moved to another overlay', async () => {
  const other = overlayChannels.create('Hai', 'deck');
  const tile = await newTile({ video_id: clip.id });
  await call(`POST /api/deck/${tile.id}/play`);
  // The clip is still running on the old overlay when the tile moves, so a stop that looked only
  // at the tile's present overlay would miss it.
  await call(`PUT /api/deck/${tile.id}`, { channel_id: other.id });
  await call(`POST /api/deck/${tile.id}/stop`);
  assert.deepEqual(stage.engine.getActiveSlotIds(), []);
});

test('two tiles change places', async () => {
  const tiles = [await newTile(), await newTile(), await newTile()];
  const [a, b, c] = tiles.map(({ id }) => id);
  changes();
  assert.deepEqual((await call('POST /api/deck/swap', { from: a, to: c })).data, { ok: true });
  assert.deepEqual(
    deckSlots.list().map(({ id, position }) => [id, position]),
    [
      [c, 0],
      [b, 1],
      [a, 2],
    ],
  );
  // Swapping a tile with itself succeeds and is announced too, hence two changes in all.
  assert.equal((await call('POST /api/deck/swap', { from: a, to: a })).status, 200);
  assert.equal(changes(), 2);
  // An id sent as a string is refused even though it names an existing tile.
  for (const [from, status, error] of [
    [String(a), 400, 'Ô không hợp lệ'],
    [999, 404, 'Không tìm thấy ô'],
  ]) {
    assert.deepEqual(await call('POST /api/deck/swap', { from, to: b }), { status, data: { error } });
  }
});
