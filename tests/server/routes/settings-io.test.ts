/*
 * Exports set-ups and imports them again over HTTP, on the same database or on one altered to look
 * like another machine. Documents refer to clips and sounds by file names and to overlays by their
 * place in the document's own list, so most checks concern how these references find rows again.
 * Replies, stored rows and emitted events are compared. Tables are emptied before each test, but
 * files written to the uploads folder stay, which is why file names differ between tests.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, test } from 'node:test';
import type { EventChannel } from '../../../app/server/core/event-channel.ts';
import { UPLOADS_DIR } from '../../../app/server/core/paths.ts';
import { createSettingsIoRouter } from '../../../app/server/routes/settings-io.ts';
import {
  db,
  deckSlots,
  overlayChannels,
  settings,
  sounds,
  triggerRules,
  videos,
} from '../../../app/server/store/index.ts';
import { datSauKhiNhap } from '../../../app/server/store/settings-file-import.ts';
import type { SettingsExportFile } from '../../../app/types/settings-file.ts';
import { openApi } from '../../support/api-bench.ts';

const emitted: string[] = [];
/**
 * Only emit is provided. push returns the new length, so the comparison yields true, as a
 * successful emit would.
 */
const io = { emit: (event: string) => emitted.push(event) > 0 } as unknown as EventChannel;
const api = await openApi({ '/api/settings': createSettingsIoRouter(io) });

// Overlays 1 and 2 stay: they are the effect and the deck overlay that the tests below rely on.
beforeEach(() => {
  emitted.length = 0;
  db.exec(`
    DELETE FROM trigger_rules; DELETE FROM deck_slots; DELETE FROM videos; DELETE FROM sounds;
    DELETE FROM overlay_channels WHERE id > 2;
    DELETE FROM settings WHERE key IN ('likeboard_config', 'lop_phu', 'vong_quay', 'vao_phong');
  `);
});

/**
 * Creates just the row; no file is written, so an export gives such a clip a size of null.
 */
const newVideo = (name: string) => videos.create({ filename: `${name}-stored.mp4`, original_name: name }).id;
const newTile = (fields: object) => deckSlots.update(deckSlots.create().id, fields)!;

async function download(parts = ''): Promise<SettingsExportFile> {
  return (await api.call(`GET /api/settings/export${parts && `?parts=${parts}`}`)).data;
}

const load = (document: object) => api.call('POST /api/settings/import', document);

/** What a rule does, without the ids that every import deals anew. */
const effects = () =>
  triggerRules.list().map(rule => ({
    ...rule,
    id: 0,
    created_at: '',
    last_triggered_at: null,
  }));

test('a set-up exported and imported on the same machine is the same afterwards', async () => {
  const video_id = newVideo('mua.mp4');
  const sound_id = sounds.create({ filename: 's.mp3', original_name: 'S.mp3' }).id;
  const channel = overlayChannels.create('Góc trái');
  triggerRules.create({
    name: 'Clip',
    event_type: 'gift',
    event_value: 'Rose',
    video_id,
    channel_id: channel.id,
  });
  triggerRules.create({
    event_type: 'like',
    event_value: 100,
    hanh_dong: 'obs_canh',
    obs_canh: 'A',
    obs_giay: 2.5,
  });
  // Zero and false are set on purpose: a check for truthiness on the way out or in would replace
  // them with defaults.
  triggerRules.create({
    event_type: 'gift_range',
    event_value: '5-',
    hanh_dong: 'am_thanh',
    sound_id,
    am_tu_ms: 10,
    am_den_ms: 20,
    am_fade_vao_ms: 0,
    enabled: false,
    repeat_combo: true,
    nguoi_choi: 'user:lan',
  });
  const rules = effects();
  const tiles = [newTile({ video_id, label: 'Mưa' }), newTile({}), newTile({ volume: 0 })];
  // Deleting the middle tile leaves a gap in the positions, which the import closes: the last tile
  // returns at position 1.
  deckSlots.delete(tiles[1]!.id);

  const file = await download();
  const { status, data } = await load(file);
  // No overlay is created, since the existing ones are recognised.
  assert.deepEqual([status, data], [200, { kenh: 0, luat: 3, o: 2, boQua: 0, videoThieu: [] }]);
  assert.deepEqual(effects(), rules);
  assert.deepEqual(
    deckSlots.list().map(tile => [tile.position, tile.video_id, tile.label, tile.volume]),
    [
      [0, video_id, 'Mưa', 100],
      [1, null, null, 0],
    ],
  );
  // One announcement covers the whole import, not one for each tile.
  assert.deepEqual(emitted, ['deck-changed']);
});

test('clip rules and tiles are written in the form that every version reads', async () => {
  mkdirSync(UPLOADS_DIR, { recursive: true });
  writeFileSync(join(UPLOADS_DIR, 'mua-stored.mp4'), 'abc');
  const video_id = newVideo('mua');
  triggerRules.create({ name: 'Clip', event_type: 'follow', video_id, channel_id: 1 });
  newTile({ video_id });
  // The list of parts is trimmed, stripped of duplicates and cleared of unknown names, leaving
  // deck and triggers.
  const file = await download('deck,%20triggers,deck,odd');
  const video = { filename: 'mua-stored.mp4', originalName: 'mua', bytes: 3 };
  // The channel numbers are indexes into overlayChannels, not ids: overlay 1 becomes 0 and overlay
  // 2 becomes 1. The comparison is strict, so a clip rule may not carry an extra field such as
  // hanhDong. The time of export is copied from the reply because it cannot be predicted.
  assert.deepEqual(file, {
    app: 'Morvantine Live',
    formatVersion: 1,
    exportedAt: file.exportedAt,
    parts: ['deck', 'triggers'],
    overlayChannels: [
      { name: 'Hiệu ứng 1', kind: 'effect', slug: 'hieuung1' },
      { name: 'Video 1', kind: 'deck', slug: 'video1' },
    ],
    videos: [video],
    triggerRules: [
      {
        name: 'Clip',
        eventType: 'follow',
        eventValue: null,
        cooldownSeconds: 0,
        volume: 100,
        enabled: 1,
        repeatCombo: 0,
        nguoiChoi: '',
        channel: 0,
        video,
      },
    ],
    deckSlots: [
      {
        position: 0,
        label: null,
        volume: 100,
        thumbnailPercent: 80,
        thumbnailCrop: 'auto',
        displayMode: 'thumbnail',
        color: 'slate',
        channel: 1,
        video,
      },
    ],
  });
});

test('on another machine references find their files by name, and what is missing is named once', async () => {
  newVideo('other.mp4');
  // Both clips bear the original name 'twice'. A reference to 'a-stored' matches this one by its
  // stored name; 'b-stored' matches neither, so the original name decides and the later upload is
  // chosen.
  const copied = videos.create({ filename: 'a-stored', original_name: 'twice' }).id;
  const uploadedAgain = videos.create({ filename: 'new-name', original_name: 'twice' }).id;
  const ref = (filename: string, originalName: string) => ({ filename, originalName });
  const gone = ref('x', 'gone.mp4');
  // 'Hiệu ứng 1' exists so far only as an effect overlay, so its deck namesake has to be created,
  // as does 'Mới'. Three rules lack a usable file: one names a lost clip, one has no clip and one
  // names a lost sound. The scene rule needs none.
  const document = {
    app: 'Morvantine Live',
    overlayChannels: [
      { name: 'Video 1', kind: 'deck' },
      { name: 'Hiệu ứng 1', kind: 'deck' },
      { name: 'Mới' },
    ],
    triggerRules: [
      { eventType: 'follow', video: ref('a-stored', 'twice'), channel: 0 },
      { eventType: 'follow', video: ref('b-stored', 'twice'), channel: 9, enabled: 1 },
      { eventType: 'follow', video: gone },
      { eventType: 'follow', video: null },
      { eventType: 'follow', hanhDong: 'obs_canh', obsCanh: 'A' },
      { eventType: 'follow', hanhDong: 'am_thanh', sound: ref('y', 'gone.mp3') },
    ],
    deckSlots: [{ video: gone, channel: 2 }, { channel: 1 }],
    vaoPhong: { quyTac: [{ videoId: 1, ten: 'x' }, { videoId: 2 }, { videoId: null }, {}], kho: [1, 2, 3] },
    vaoPhongVideo: { 1: ref('a-stored', 'twice'), 2: gone },
  };
  const { data: preview } = await api.call('POST /api/settings/import/preview', document);
  // gone.mp4 is referred to by a rule, a tile and the room-entry map, yet is listed once.
  const videoThieu = ['gone.mp4', 'gone.mp3'];
  assert.deepEqual(preview, {
    exportedAt: null,
    overlayChannels: 3,
    triggerRules: { tong: 6, dungDuoc: 3 },
    deckSlots: { tong: 2, dungDuoc: 1 },
    videoThieu,
    coLikeboard: false,
  });
  // Both tiles are created although one has lost its clip. The 4 in boQua agrees with the preview:
  // 6 − 3 rules and 2 − 1 tiles.
  assert.deepEqual((await load(document)).data, { kenh: 2, luat: 3, o: 2, boQua: 4, videoThieu });

  const idOf = (name: string) => overlayChannels.list().find(channel => channel.name === name)!.id;
  const rules = triggerRules.list();
  // The first rule points to a deck overlay and the second to index 9, which does not exist. Both
  // end up on 'Mới', the one overlay in the document not marked as a deck. A rule without the
  // enabled field comes in switched off.
  assert.deepEqual(
    rules.map(({ video_id, channel_id, enabled }) => [video_id, channel_id, enabled]),
    [
      [copied, idOf('Mới'), 0],
      [uploadedAgain, idOf('Mới'), 1],
      [null, null, 0],
    ],
  );
  // The name now belongs to an effect overlay and a deck overlay, so the search is limited to
  // decks. The other tile pointed to 'Mới', which is no deck, and lands on overlay 2.
  const deckOfThatName = overlayChannels.listByKind('deck').find(({ name }) => name === 'Hiệu ứng 1');
  assert.deepEqual(
    deckSlots.list().map(({ video_id, channel_id }) => [video_id, channel_id]),
    [
      [null, 2],
      [null, deckOfThatName?.id],
    ],
  );
  // Ids are translated through vaoPhongVideo. In a rule a lost clip becomes null, whereas in kho
  // it is dropped, along with 3, which the map does not contain.
  assert.deepEqual(JSON.parse(settings.get('vao_phong')!), {
    quyTac: [{ videoId: copied, ten: 'x' }, { videoId: null }, { videoId: null }, {}],
    kho: [copied],
  });
});

test('the room-entry configuration travels with the clips that it names', async () => {
  const id = newVideo('vip.mp4');
  // 9999 has no clip, so it gets no entry in the exported map.
  settings.set('vao_phong', JSON.stringify({ quyTac: [{ videoId: id }], kho: [id, 9999] }));
  // A stored value that is not valid JSON leaves its key out of the export instead of making it
  // fail. A likeboard that was asked for but never set is written as null.
  settings.set('lop_phu', '{broken');
  settings.set('auto_watch', '1');
  const file = await download('likeboard,settings');
  const { vaoPhongVideo, likeboard, settings: switches } = file;
  assert.deepEqual(
    { vaoPhongVideo, likeboard, switches, hasLayers: 'lopPhu' in file },
    {
      vaoPhongVideo: { [id]: { filename: 'vip.mp4-stored.mp4', originalName: 'vip.mp4', bytes: null } },
      likeboard: null,
      switches: { auto_watch: '1' },
      hasLayers: false,
    },
  );
});

test('a part that is absent is left alone, an empty list clears it, and a failed reload undoes nothing', async t => {
  t.mock.method(console, 'error', () => {});
  triggerRules.create({ event_type: 'follow', video_id: newVideo('a') });
  newTile({});
  // The hook runs after an import. Its error must neither reach the caller nor undo what has been
  // stored.
  datSauKhiNhap(() => {
    throw new Error('reload failed');
  });
  // An object in place of the tile list counts as absent, so the tile survives, while the empty
  // rule list clears the rules. The text given for vongQuay is ignored.
  await load({ app: 'Morvantine Live', deckSlots: {}, triggerRules: [], likeboard: { a: 1 }, vongQuay: 'x' });
  assert.deepEqual([triggerRules.list().length, deckSlots.list().length], [0, 1]);
  assert.deepEqual([settings.get('likeboard_config'), settings.get('vong_quay')], ['{"a":1}', null]);
});

test('a foreign or newer file is refused, and a broken one leaves everything as it was', async () => {
  const app = 'Morvantine Live';
  // The name in the second case cannot be turned into a string, which still counts as an
  // unreadable file. The last two pass the opening checks and fail while being stored; both carry
  // a rule list that replaces the present rules, so the surviving rule shows that everything is
  // rolled back.
  const cases: [document: object, status: number, error: RegExp][] = [
    [[], 400, /^File không đọc được\.$/],
    [{ app, overlayChannels: [{ name: { toString: 1 } }] }, 400, /^File không đọc được\.$/],
    [{}, 400, /^File này không phải cài đặt của Velmora\.$/],
    [
      { app, formatVersion: 2 },
      400,
      /^File thuộc định dạng đời sau \(v2\)\. Hãy cập nhật app rồi nhập lại\.$/,
    ],
    [{ app, triggerRules: [], overlayChannels: [{}] }, 500, /^Nhập thất bại: ./],
    [{ app, triggerRules: [{ hanhDong: 'obs_canh' }] }, 500, /^Nhập thất bại: .*event_type/],
  ];
  triggerRules.create({ event_type: 'follow', video_id: newVideo('a') });
  for (const [document, status, error] of cases) {
    const reply = await load(document);
    assert.equal(reply.status, status);
    assert.match(reply.data.error, error);
  }
  assert.equal(triggerRules.list().length, 1);
  // A failed import tells the pages nothing.
  assert.deepEqual(emitted, []);
});

test('the download carries its parts and the date in its name', async () => {
  // The tag names the recognised parts; if none is recognised, the name is 'tat-ca'. The day is
  // taken in UTC.
  for (const [query, tag] of [
    ['?parts=deck,triggers', 'deck-triggers'],
    ['?parts=odd', 'tat-ca'],
  ]) {
    const { headers } = await fetch(`${api.url}/api/settings/export${query}`);
    const date = new Date().toISOString().slice(0, 10);
    assert.equal(headers.get('content-disposition'), `attachment; filename="vzl-${tag}-${date}.json"`);
  }
});

test('a copied uploads folder is enough on a new machine; the preview makes no row', async () => {
  const video_id = newVideo('chép.mp4');
  const pooled = videos.create({ filename: 'pool.webm', original_name: 'Kho.webm', kho: 'vao-phong' }).id;
  const sound_id = sounds.create({ filename: 'copied.mp3', original_name: 'Chuông.mp3' }).id;
  // This stored name leads out of the uploads folder. The file is really written there below, so
  // its absence after the import is due to its place, not to a missing file.
  const outside = videos.create({ filename: '../outside.mp4', original_name: 'ngoài.mp4' }).id;
  // Two rules share one clip, which has to come back as a single row.
  for (const id of [video_id, video_id, outside]) triggerRules.create({ event_type: 'follow', video_id: id });
  triggerRules.create({ event_type: 'share', hanh_dong: 'am_thanh', sound_id });
  settings.set('vao_phong', JSON.stringify({ kho: [pooled] }));
  mkdirSync(UPLOADS_DIR, { recursive: true });
  for (const { filename } of [...videos.list(), ...sounds.list()])
    writeFileSync(join(UPLOADS_DIR, filename), 'x');
  const document = await download();
  // The rows go but the files stay, as on a new machine that received only the folder.
  db.exec('DELETE FROM trigger_rules; DELETE FROM videos; DELETE FROM sounds');

  const { data: preview } = await api.call('POST /api/settings/import/preview', document);
  // The clips count as usable because their files are on disk, yet the preview creates no rows for
  // them.
  assert.deepEqual([preview.triggerRules, videos.list()], [{ tong: 4, dungDuoc: 3 }, []]);
  const { data } = await load(document);
  assert.deepEqual([data.luat, data.videoThieu], [3, ['ngoài.mp4']]);
  // Clips regain their original names, and the pooled one its kho value, although only the files
  // were left.
  assert.deepEqual(
    [
      ...videos.list().map(row => `${row.original_name} ${row.kho}`),
      ...sounds.list().map(row => row.original_name),
    ],
    ['Kho.webm vao-phong', 'chép.mp4 null', 'Chuông.mp3'],
  );
});

test('a copied file is meant before another clip or sound of the same name', async () => {
  const download1 = { filename: 'one.mp4', original_name: 'download.mp4' };
  triggerRules.create({ event_type: 'follow', video_id: videos.create(download1).id });
  triggerRules.create({ event_type: 'share', hanh_dong: 'am_thanh', sound_id: sounds.create(download1).id });
  mkdirSync(UPLOADS_DIR, { recursive: true });
  writeFileSync(join(UPLOADS_DIR, 'one.mp4'), 'x');
  const document = await download();
  // After this, one.mp4 exists only on disk, while the library offers other rows under the same
  // original name. The stored file name has to win over the original name, for clips and sounds
  // alike.
  db.exec('DELETE FROM trigger_rules; DELETE FROM videos; DELETE FROM sounds');
  for (const library of [videos, sounds])
    library.create({ filename: 'other.mp4', original_name: 'download.mp4' });

  await load(document);
  const files = triggerRules.list().map(rule => rule.video_filename ?? rule.sound_filename);
  assert.deepEqual(files, ['one.mp4', 'one.mp4']);
});

test('rules stay on their overlays when two overlays bear one name', async () => {
  const video_id = newVideo('a.mp4');
  // With equal names, matching by name alone would put both rules on one overlay.
  const channels = [overlayChannels.create('Trùng').id, overlayChannels.create('Trùng').id];
  for (const channel_id of channels) triggerRules.create({ event_type: 'follow', video_id, channel_id });
  await load(await download());
  assert.deepEqual(
    triggerRules.list().map(rule => rule.channel_id),
    channels.toReversed(),
  );
});
