/*
 * Sends requests to the sound routes and checks the replies, the stored rows, the files on disk
 * and the messages collected by the stage. The helpers upload a file or make a tile, and messages
 * are read by taking them off the stage, so a second reading counts from zero. The bare import
 * stands first so that it is evaluated before the store modules. Tiles, playing sounds and
 * messages are cleared between tests, while uploaded files and their rows stay.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { existsSync, readdirSync } from 'node:fs';
import { beforeEach, test } from 'node:test';
import { UPLOADS_DIR } from '../../../app/server/core/paths.ts';
import { uploadPath } from '../../../app/server/core/upload.ts';
import { createSoundsRouter } from '../../../app/server/routes/sounds.ts';
import { overlayChannels, soundSlots, sounds } from '../../../app/server/store/index.ts';
import { openApi } from '../../support/api-bench.ts';
import { Stage } from '../../support/engine-stage.ts';
import { formOf } from '../../support/requests.ts';

const stage = new Stage();
stage.open('loa-may');
const { call } = await openApi({ '/api/sounds': createSoundsRouter(stage.engine, stage.io) });
const [deck] = overlayChannels.listByKind('deck');
const [effect] = overlayChannels.listByKind('effect');

// The take comes last: messages left by stopping the sounds would otherwise be counted by the test
// that follows.
beforeEach(() => {
  stage.engine.stopAllSounds();
  for (const { id } of soundSlots.list()) soundSlots.delete(id);
  stage.take();
});

/**
 * The bytes are the same in all uploads, so tests that need two different sounds rely on the
 * server giving a new id per upload, not per content.
 */
const upload = (name: string, type = 'audio/mpeg', fields = {}) =>
  call('POST /api/sounds/tep', formOf({ sound: new File(['tiếng'], name, { type }), ...fields }));
/**
 * A tile is born empty and gets its fields from a second request, so the result is the reply to
 * the PUT, with joined values such as channel_slug.
 */
const newTile = async (fields = {}) => {
  const { data } = await call('POST /api/sounds');
  return (await call(`PUT /api/sounds/${data.id}`, fields)).data;
};
/**
 * Reading empties the count, so a bare call to this serves to forget what happened so far.
 */
const changes = () => stage.take('sounds-changed').length;

test('files are taken by type or by extension, and videos for their sound', async () => {
  // Either the type or the extension is enough: a.ogg passes although its type says nothing about
  // sound. The stored extension is not copied blindly from the name, since trang.html sent as
  // audio/mpeg ends in .mp3.
  for (const [name, type, extension] of [
    ['Vỗ tay.MP3', 'audio/mpeg', 'mp3'],
    ['a.ogg', 'application/octet-stream', 'ogg'],
    ['clip.mov', 'video/quicktime', 'mov'],
    ['trang.html', 'audio/mpeg', 'mp3'],
  ] as const) {
    const { status, data } = await upload(name, type);
    assert.deepEqual([status, data.original_name], [201, name]);
    assert.ok(data.filename.endsWith(`.${extension}`), data.filename);
  }
  // Counted after the four accepted uploads, so that both refusals below can be shown to leave
  // nothing in the folder.
  const stored = readdirSync(UPLOADS_DIR).length;
  const refused = await upload('phim.mkv', 'video/x-matroska');
  assert.equal(refused.status, 400);
  assert.match(refused.data.error, /^Chỉ chấp nhận file âm thanh/);
  assert.deepEqual(await call('POST /api/sounds/tep', new FormData()), {
    status: 400,
    data: { error: 'Thiếu file âm thanh' },
  });
  assert.equal(readdirSync(UPLOADS_DIR).length, stored);
  // A file that is merely added to the library alters no tile, hence no message.
  assert.equal(changes(), 0);
});

// start_ms and end_ms are positions within one file. Naming the same file again keeps 12000 to
// 19000, another file resets them to 0 and null, and times sent together with the new file win
// over that reset.
test('a cut belongs to its file', async () => {
  const [first, second] = [(await upload('a.mp3')).data, (await upload('b.mp3')).data];
  const tile = await newTile({ sound_id: first.id, start_ms: 12_000, end_ms: 19_000 });
  const cutAfter = async (fields: object) => {
    const { data } = await call(`PUT /api/sounds/${tile.id}`, fields);
    return [data.start_ms, data.end_ms];
  };
  assert.deepEqual(await cutAfter({ sound_id: first.id, volume: 5 }), [12_000, 19_000]);
  assert.deepEqual(await cutAfter({ sound_id: second.id }), [0, null]);
  assert.deepEqual(await cutAfter({ sound_id: first.id, start_ms: 500, end_ms: 2500 }), [500, 2500]);
  // Drops the messages of the edits above, so that the 1 below belongs to the upload alone.
  changes();
  // With slotId the upload also puts the file on that tile; the cut of 500 to 2500 belonged to the
  // previous file and goes back to 0 and null.
  const { data: third } = await upload('c.mp3', 'audio/mpeg', { slotId: tile.id });
  const { sound_id, start_ms, end_ms } = soundSlots.get(tile.id)!;
  assert.deepEqual([sound_id, start_ms, end_ms, changes()], [third.id, 0, null, 1]);
  // An unknown tile does not spoil the upload: the file is kept and nothing is announced.
  assert.equal((await upload('d.mp3', 'audio/mpeg', { slotId: 999 })).status, 201);
  assert.equal(changes(), 0);
});

test('a tile takes only what it can play', async () => {
  // The start of 2000 matters further down: end_ms 1000 is refused although it is sent alone,
  // because it is compared with the stored start.
  const tile = await newTile({ start_ms: 2000, lap: true, loai: 'music', channel_id: deck!.id });
  assert.deepEqual([tile.lap, tile.loai, tile.channel_slug], [1, 'music', deck!.slug]);
  // Requests must send lap as a boolean even though the row holds 1. The unknown ids are 99, so
  // this file must stay below that many sounds and channels.
  const refusals = [
    [{ sound_id: 99 }, 'sound_id không hợp lệ'],
    [{ channel_id: 99 }, 'channel_id không hợp lệ'],
    [{ channel_id: effect!.id }, 'Ô âm thanh phải phát trên overlay Tapdesk'],
    [{ lap: 1 }, 'lap phải là true hoặc false'],
    [{ loai: 'nhac' }, 'loai phải là sfx hoặc music'],
    [{ bam_lai: null }, 'bam_lai phải là tam-dung hoặc dung'],
    [{ start_ms: 0.5 }, 'start_ms phải là số mili giây không âm'],
    [{ end_ms: -1 }, 'end_ms phải là số mili giây không âm hoặc null'],
    [{ end_ms: 1000 }, 'Điểm kết thúc phải nằm sau điểm bắt đầu'],
    [{ fade_in_ms: 100.5 }, 'fade_in_ms phải từ 0 đến 5000 ms'],
    [{ volume: 1, fade_out_ms: 5001 }, 'fade_out_ms phải từ 0 đến 5000 ms'],
  ] as const;
  for (const [fields, error] of refusals) {
    const reply = await call(`PUT /api/sounds/${tile.id}`, fields);
    assert.deepEqual(reply, { status: 400, data: { error } }, JSON.stringify(fields));
  }
  // Comparing the whole row proves that a refused request saves nothing, not even its valid part,
  // such as volume 1 sent beside a fade of 5001.
  assert.deepEqual(soundSlots.get(tile.id), tile);
  assert.equal((await call(`PUT /api/sounds/${tile.id}`, { channel_id: null })).data.channel_slug, null);
});

test('tiles, music button and stop-all act on what sounds, and the list shows it', async () => {
  const file = (await upload('a.mp3')).data;
  const music = await newTile({ sound_id: file.id, loai: 'music' });
  const effectTile = await newTile({ sound_id: file.id });
  const empty = await newTile();
  const press = (id: number) => call(`POST /api/sounds/${id}/bam`);
  // Sums up the list in one line: a mark per tile in the order music, effect, empty, then nhac.
  // For example, 'playing playing - keu'.
  const marks = async () => {
    const { data } = await call('GET /api/sounds');
    const shown = data.slots.map((tile: { is_playing: boolean; is_paused: boolean }) =>
      tile.is_playing ? 'playing' : tile.is_paused ? 'paused' : '-',
    );
    return [...shown, data.nhac].join(' ');
  };

  assert.deepEqual(await press(empty.id), { status: 400, data: { error: 'Ô này chưa có file âm thanh.' } });
  assert.deepEqual((await press(music.id)).data, { ok: true, playing: true, paused: false });
  await press(effectTile.id);
  assert.equal(await marks(), 'playing playing - keu');
  // The music button pauses the music tile and leaves the effect sounding; the next press resumes
  // it and reports in chayTiep how many went on.
  assert.deepEqual((await call('POST /api/sounds/nhac')).data, { ok: true, tamDung: true });
  assert.equal(await marks(), 'paused playing - dung');
  assert.deepEqual((await call('POST /api/sounds/nhac')).data, { ok: true, tamDung: false, chayTiep: 1 });
  // A press on a music tile that sounds ends it instead of pausing it, as this tile was made
  // without a bam_lai of its own.
  assert.deepEqual((await press(music.id)).data, { ok: true, playing: false, paused: false });
  assert.deepEqual((await call('POST /api/sounds/tat-het')).data, { ok: true });
  assert.equal(await marks(), '- - - ');
});

test('a deleted tile falls silent; its file goes only when nothing uses it', async () => {
  const file = (await upload('a.mp3')).data;
  const tile = await newTile({ sound_id: file.id });
  await call(`POST /api/sounds/${tile.id}/bam`);
  // Refused while the tile still points at the file, so the tile has to go first.
  const inUse = await call(`DELETE /api/sounds/tep/${file.id}`);
  assert.equal(inUse.data.error, 'Còn ô âm thanh hoặc luật hiệu ứng tự động đang dùng file này.');
  await call(`DELETE /api/sounds/${tile.id}`);
  // Deleting the tile cuts its sound at once, without a fade, but leaves the file in the folder.
  assert.equal(stage.take('stop-sound')[0]!.payload.fadeMs, 0);
  assert.ok(existsSync(uploadPath(file.filename)));
  assert.deepEqual((await call(`DELETE /api/sounds/tep/${file.id}`)).data, { ok: true });
  assert.ok(!existsSync(uploadPath(file.filename)));
  assert.equal(sounds.get(file.id), undefined);
  assert.equal((await call(`DELETE /api/sounds/tep/${file.id}`)).status, 404);
});
