/*
 * Serves the sound board: its tiles, the library of files behind them and the buttons that play
 * and stop. Rows come from the store and the playing state from the engine, and reading the board
 * joins the two. Routes that change a tile write first and then emit `sounds-changed`, so a client
 * that reads again on that event finds the new state. An edit passes all its checks before its one
 * write.
 */
import { rmSync } from 'node:fs';
import { extname } from 'node:path';
import { type Request, Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { FADE_MAX_MS, readId } from '../../common/numbers.ts';
import { COLORS } from '../../common/tiles.ts';
import type { SoundBoardInfo } from '../../types/playback.ts';
import type { SoundSlot, SoundTile } from '../../types/rows.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { ALLOWED_AUDIO_EXTENSIONS, storageName } from '../core/file-names.ts';
import { bodyOf, UserError } from '../core/http.ts';
import { fileOf, receiveFile, uploadPath } from '../core/upload.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import { soundSlots, sounds } from '../store/index.ts';
import {
  channelChecks,
  checkFields,
  cleanLabel,
  type FieldCheck,
  isNullOr,
  isNullOrIn,
  isOneOf,
  isWholeWithin,
  LABEL_CHECK,
  VOLUME_CHECK,
} from './tile-fields.ts';
import { ganRouteDoiViTri } from './tile-swap.ts';

/** Videos that are taken for their sound; the player ignores the picture. */
const VIDEO_LAY_TIENG = ['.mp4', '.webm', '.mov', '.m4v'];

/** A cut belongs to its file: in another one it would land in the middle of a line, or past the end. */
const RESET_KHOANG_PHAT = { start_ms: 0, end_ms: null };

/**
 * Keeps the dot and lowers the case, which is how the extension lists here are written: `Song.MP4`
 * gives `.mp4`.
 */
const extensionOf = (name: string): string => extname(name).toLowerCase();
const isVideoForSound = (name: string): boolean => VIDEO_LAY_TIENG.includes(extensionOf(name));

const receiveSound = receiveFile({
  field: 'sound',
  maxMegabytes: 300,
  // Browsers declare some .ogg and .m4a files as video or as plain bytes: the extension counts too.
  accepts: ({ mimetype, originalname: name }) =>
    mimetype.startsWith('audio/') || ALLOWED_AUDIO_EXTENSIONS.has(extensionOf(name)) || isVideoForSound(name),
  refusal: 'Chỉ chấp nhận file âm thanh (mp3, wav, ogg, m4a…) hoặc video (mp4, webm, mov) để lấy tiếng',
  // The kind follows the extension alone: a `.webm` that was declared as audio is still named as a
  // video.
  storedName: name => storageName(name, isVideoForSound(name) ? 'video' : 'audio'),
});

/**
 * Whole and not negative is the real rule; the upper bound only keeps the number exact.
 */
const isMs = isWholeWithin(0, Number.MAX_SAFE_INTEGER);
const isFade = isWholeWithin(0, FADE_MAX_MS);

/**
 * A field that is left out passes, so a request may hold just what it changes. `channel_id` is
 * tested twice, first that the row exists and then that it is of the right kind.
 */
const CHECKS: FieldCheck[] = [
  ['sound_id', isNullOrIn(sounds), 'sound_id không hợp lệ'],
  ...channelChecks('Ô âm thanh phải phát trên overlay Tapdesk'),
  VOLUME_CHECK,
  ['color', isOneOf(COLORS), 'color không hợp lệ'],
  LABEL_CHECK,
  ['lap', isOneOf([true, false]), 'lap phải là true hoặc false'],
  ['loai', isOneOf(['sfx', 'music']), 'loai phải là sfx hoặc music'],
  ['bam_lai', isOneOf(['tam-dung', 'dung']), 'bam_lai phải là tam-dung hoặc dung'],
  ['start_ms', isMs, 'start_ms phải là số mili giây không âm'],
  ['end_ms', isNullOr(isMs), 'end_ms phải là số mili giây không âm hoặc null'],
];
/**
 * Kept apart because they run after the cut is checked: of a bad cut and a bad fade, the cut is
 * reported.
 */
const FADE_CHECKS: FieldCheck[] = [
  ['fade_in_ms', isFade, `fade_in_ms phải từ 0 đến ${FADE_MAX_MS} ms`],
  ['fade_out_ms', isFade, `fade_out_ms phải từ 0 đến ${FADE_MAX_MS} ms`],
];

/** Only against itself: the server does not know how long the file is. */
function checkTrim(tile: SoundSlot, body: Fields): void {
  // The request is laid over the stored tile, so that one end sent alone is measured against the
  // other as stored. With 5000 to 9000 stored, an `end_ms` of 4000 is refused. A null end has
  // nothing to be compared with.
  const { start_ms, end_ms } = { ...tile, ...body } as SoundSlot;
  if (end_ms !== null && end_ms <= start_ms) {
    throw new UserError(400, 'Điểm kết thúc phải nằm sau điểm bắt đầu');
  }
}

function tileOf(req: Request): SoundSlot {
  const tile = soundSlots.get(readId(req.params['id']));
  if (!tile) throw new UserError(404, 'Không tìm thấy ô');
  return tile;
}

function tilesWithMarks(engine: TriggerEngine): SoundTile[] {
  const playing = engine.getPlayingSoundIds();
  const paused = engine.getPausedSoundIds();
  return soundSlots.list().map(tile => ({
    ...tile,
    is_playing: playing.includes(tile.id),
    is_paused: paused.includes(tile.id),
  }));
}

function soundsOfRules(engine: TriggerEngine) {
  // Tiles and rules share the engine's id lists; the negative ids are the ones that belong to
  // rules.
  const ofRules = (ids: number[]) => ids.filter(id => id < 0);
  return { ids: ofRules(engine.getPlayingSoundIds()), paused: ofRules(engine.getPausedSoundIds()) };
}

function update(req: Request): SoundSlot | null {
  const tile = tileOf(req);
  const body = bodyOf(req);
  // Must come before `checkTrim`, which compares the two ends as numbers and trusts that they are.
  checkFields(body, CHECKS);
  checkTrim(tile, body);
  checkFields(body, FADE_CHECKS);
  const { sound_id = tile.sound_id, start_ms, end_ms } = body;
  // The old cut is dropped only when the file really changes and the request names neither end.
  // Sending the same `sound_id` again keeps it, and ends sent along with a new file are used.
  const isOtherFile = sound_id !== tile.sound_id && start_ms === undefined && end_ms === undefined;
  return soundSlots.update(tile.id, {
    ...body,
    label: cleanLabel(body['label']),
    ...(isOtherFile && RESET_KHOANG_PHAT),
  } as Partial<SoundSlot>);
}

/** Removes a file of the library that nothing plays any more. */
function removeFile(req: Request): void {
  const file = sounds.get(readId(req.params['id']));
  if (!file) throw new UserError(404, 'Không tìm thấy file');
  if (sounds.dangDungBoi(file.id) > 0) {
    throw new UserError(400, 'Còn ô âm thanh hoặc luật hiệu ứng tự động đang dùng file này.');
  }
  // With `force` a file that is already gone is no error, so its row can still be removed. Any
  // other failure throws before the row is deleted, and the entry stays in the library.
  rmSync(uploadPath(file.filename), { force: true });
  sounds.delete(file.id);
}

function createSoundFilesRouter(announceTiles: () => void): Router {
  const router = Router();
  router.post('/', receiveSound, (req, res) => {
    const { filename, originalname } = fileOf(req, 'Thiếu file âm thanh');
    // The row comes first, since the tile below needs its id.
    const file = sounds.create({ filename, original_name: originalname });
    // The usual road: the user clicked an empty tile and picked this file for it.
    const tileId = readId(bodyOf(req)['slotId']);
    // When no tile was updated, the upload still succeeds: the file stays in the library and
    // nothing is announced.
    if (soundSlots.update(tileId, { sound_id: file.id, ...RESET_KHOANG_PHAT })) announceTiles();
    res.status(201).json(file);
  });
  router.delete('/:id', (req, res) => {
    removeFile(req);
    res.json({ ok: true });
  });
  return router;
}

/** The sound library and the tiles of the sound board. What sounds is the engine's business, and it announces it. */
export function createSoundsRouter(triggerEngine: TriggerEngine, io: EventChannel): Router {
  const router = Router();
  const announce = () => io.emit('sounds-changed');

  router.get('/', (_req, res) => {
    const slots = tilesWithMarks(triggerEngine);
    const board: SoundBoardInfo = {
      slots,
      nhac: triggerEngine.trangThaiNhac(),
      files: sounds.list(),
      ruleSounds: soundsOfRules(triggerEngine),
    };
    res.json(board);
  });
  router.use('/tep', createSoundFilesRouter(announce));
  router.post('/', (_req, res) => {
    const tile = soundSlots.create();
    announce();
    res.status(201).json(tile);
  });
  ganRouteDoiViTri(router, soundSlots, announce);
  router.post('/nhac', (_req, res) => {
    res.json({ ok: true, ...triggerEngine.batTatNhac() });
  });
  router.post('/tat-het', (_req, res) => {
    triggerEngine.stopAllSounds();
    res.json({ ok: true });
  });
  router.put('/:id', (req, res) => {
    const tile = update(req);
    announce();
    res.json(tile);
  });
  router.delete('/:id', (req, res) => {
    // The tile is not looked up first, so this route has no 404 of its own.
    const id = readId(req.params['id']);
    triggerEngine.stopSound(id); // else it would play to its end without a tile to stop it by
    soundSlots.delete(id);
    announce();
    res.json({ ok: true });
  });
  router.post('/:id/bam', (req, res) => {
    const result = triggerEngine.bamSound(tileOf(req));
    // The engine reports a refused press as a value and not as an exception; here it becomes a 400
    // with the engine's own sentence.
    if ('error' in result) throw new UserError(400, result.error);
    res.json({ ok: true, playing: result.playing, paused: false });
  });
  return router;
}
