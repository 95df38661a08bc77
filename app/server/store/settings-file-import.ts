// Reads a settings export file back in, whole or not at all. Preview and import judge each entry alike.
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { clampVolume, clampWhole, readNumber } from '../../common/numbers.ts';
import { APP_TAG, FORMAT_VERSION } from '../../common/settings-file.ts';
import type { ChannelKind, DeckSlot } from '../../types/rows.ts';
import type { ImportPreview, ImportResult, UsableCount } from '../../types/settings-file.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { isUnreadable } from '../core/http.ts';
import { db } from './db.ts';
import { deckSlots } from './deck-slots.ts';
import { overlayChannels } from './overlay-channels.ts';
import { settings } from './settings.ts';
import { FEATURE_SETTINGS, PORTABLE_SETTINGS } from './settings-file.ts';
import { FileMatcher } from './settings-file-matcher.ts';
import { withOwnClips } from './settings-file-room-entry.ts';
import { type RuleFields, triggerRules } from './trigger-rules.ts';

/** Why a document may not be imported, in the user's words, or null. */
export function validate(data: unknown): string | null {
  if (!isFields(data) || isUnreadable(data)) return 'File không đọc được.';
  if (data['app'] !== APP_TAG) return 'File này không phải cài đặt của Velmora.';
  const version = data['formatVersion'];
  if (readNumber(version) > FORMAT_VERSION) {
    return `File thuộc định dạng đời sau (v${version}). Hãy cập nhật app rồi nhập lại.`;
  }
  return null;
}

/** The action of a rule entry; null when this machine lacks the file that it needs. */
function actionOf(entry: Fields, files: FileMatcher): RuleFields | null {
  const { hanhDong } = entry;
  if (hanhDong === 'obs_canh') {
    return { hanh_dong: hanhDong, obs_canh: entry['obsCanh'], obs_giay: entry['obsGiay'] };
  }
  if (hanhDong === 'am_thanh') {
    const sound_id = files.soundId(entry['sound']);
    if (sound_id === null) return null;
    return {
      hanh_dong: hanhDong,
      sound_id,
      am_tu_ms: entry['amTuMs'],
      am_den_ms: entry['amDenMs'],
      am_fade_vao_ms: entry['amFadeVaoMs'],
      am_fade_ra_ms: entry['amFadeRaMs'],
    };
  }
  const video_id = files.videoId(entry['video']);
  return video_id === null ? null : { hanh_dong: 'video', video_id };
}

/** A tile without its clip is kept, empty, so that the grid keeps its shape. */
function clipOfTile(entry: Fields, files: FileMatcher): { video_id: number | null; lacksClip: boolean } {
  const video_id = files.videoId(entry['video']);
  return { video_id, lacksClip: video_id === null && Boolean(entry['video']) };
}

function countUsable(entries: unknown, isUsable: (entry: Fields) => boolean): UsableCount | null {
  if (!Array.isArray(entries)) return null;
  return { tong: entries.length, dungDuoc: entries.map(asFields).filter(isUsable).length };
}

/** The room-entry configuration with this machine's clips; a file from before they travelled goes in as it is. */
function roomEntryOf(data: Fields, files: FileMatcher): unknown {
  const config = data['vaoPhong'];
  const refs = data['vaoPhongVideo'];
  if (!isFields(config) || !isFields(refs)) return config;
  return withOwnClips(config, id => files.videoId(refs[String(id)], 'vao-phong'));
}

export function previewImport(data: Fields): ImportPreview {
  const { exportedAt, overlayChannels: channels, likeboard, lopPhu } = data;
  const files = new FileMatcher('preview');
  const rules = countUsable(data['triggerRules'], entry => actionOf(entry, files) !== null);
  const tiles = countUsable(data['deckSlots'], entry => !clipOfTile(entry, files).lacksClip);
  roomEntryOf(data, files); // for the names of the clips that it lacks
  return {
    exportedAt: typeof exportedAt === 'string' ? exportedAt : null,
    overlayChannels: Array.isArray(channels) ? channels.length : 0,
    triggerRules: rules,
    deckSlots: tiles,
    videoThieu: [...files.missing],
    coLikeboard: Boolean(likeboard || lopPhu),
  };
}

type ChannelFor = (kind: ChannelKind, index: unknown) => number | null;

/** Channels of the same kind and name are taken for one, and among several the one with the same slug. */
function importChannels(entries: unknown, result: ImportResult): ChannelFor {
  const known = overlayChannels.list();
  const mapped = (Array.isArray(entries) ? entries : []).map(entry => {
    const { name, slug, kind: givenKind } = asFields(entry);
    const kind = givenKind === 'deck' ? 'deck' : 'effect';
    const namesakes = known.filter(channel => channel.kind === kind && channel.name === String(name));
    const existing = namesakes.find(channel => channel.slug === slug) ?? namesakes.at(-1);
    if (existing) return existing;
    const created = overlayChannels.create(name as string, kind);
    known.push({ ...created, name: String(name) });
    result.kenh += 1;
    return created;
  });
  return (kind, index) => {
    const named = typeof index === 'number' ? mapped[index] : undefined;
    const channel = named?.kind === kind ? named : mapped.find(other => other.kind === kind);
    return (channel ?? overlayChannels.firstOfKind(kind))?.id ?? null;
  };
}

function importRules(
  entries: unknown[],
  channelFor: ChannelFor,
  files: FileMatcher,
  result: ImportResult,
): void {
  for (const rule of triggerRules.list()) triggerRules.delete(rule.id);
  const usable = entries.map(asFields).flatMap(entry => {
    const action = actionOf(entry, files);
    return action ? [{ entry, action }] : [];
  });
  // The file begins with the newest rule, so it is made last: the rule table looks as it did.
  for (const { entry, action } of usable.toReversed()) {
    triggerRules.create({
      ...action,
      name: entry['name'],
      event_type: entry['eventType'],
      event_value: entry['eventValue'],
      channel_id: channelFor('effect', entry['channel']),
      cooldown_seconds: entry['cooldownSeconds'],
      volume: entry['volume'],
      enabled: Boolean(entry['enabled']),
      repeat_combo: entry['repeatCombo'],
      nguoi_choi: entry['nguoiChoi'],
    });
  }
  result.luat += usable.length;
  result.boQua += entries.length - usable.length;
}

function importTiles(
  entries: unknown[],
  channelFor: ChannelFor,
  files: FileMatcher,
  result: ImportResult,
): void {
  for (const tile of deckSlots.list()) deckSlots.delete(tile.id);
  for (const entry of entries.map(asFields)) {
    const { video_id, lacksClip } = clipOfTile(entry, files);
    if (lacksClip) result.boQua += 1;
    deckSlots.update(deckSlots.create().id, {
      video_id,
      channel_id: channelFor('deck', entry['channel']),
      volume: clampVolume(entry['volume']),
      thumbnail_percent: clampWhole(entry['thumbnailPercent'], 0, 100, 80),
      label: (entry['label'] ?? null) as DeckSlot['label'],
      thumbnail_crop: (entry['thumbnailCrop'] ?? 'auto') as DeckSlot['thumbnail_crop'],
      display_mode: (entry['displayMode'] ?? 'thumbnail') as DeckSlot['display_mode'],
      color: (entry['color'] ?? 'slate') as DeckSlot['color'],
    });
    result.o += 1;
  }
}

/** Stored as the file gives them: each feature cleans its own configuration when it loads it. */
function importSettings(data: Fields, files: FileMatcher): void {
  if (data['likeboard']) settings.set('likeboard_config', JSON.stringify(data['likeboard']));
  const features: Fields = { ...data, vaoPhong: roomEntryOf(data, files) };
  for (const [key, stored] of Object.entries(FEATURE_SETTINGS)) {
    if (isFields(features[key])) settings.set(stored, JSON.stringify(features[key]));
  }
  const switches = asFields(data['settings']);
  for (const key of PORTABLE_SETTINGS) {
    const value = switches[key];
    if (value !== undefined && value !== null) settings.set(key, String(value));
  }
}

const importAll = db.transaction((data: Fields): ImportResult => {
  const result: ImportResult = { kenh: 0, luat: 0, o: 0, boQua: 0, videoThieu: [] };
  const files = new FileMatcher('import');
  const channelFor = importChannels(data['overlayChannels'], result);
  const { triggerRules: rules, deckSlots: tiles } = data;
  if (Array.isArray(rules)) importRules(rules, channelFor, files, result);
  if (Array.isArray(tiles)) importTiles(tiles, channelFor, files, result);
  importSettings(data, files);
  return { ...result, videoThieu: [...files.missing] };
});

let afterImport = () => {};

/** Sets the one function that makes modules read their configuration again after an import. */
export function datSauKhiNhap(reload: () => void): void {
  afterImport = reload;
}

/** Throws when the database refuses a write; nothing of the document is left then. */
export function applyImport(data: Fields, io: Pick<EventChannel, 'emit'>): ImportResult {
  const result = importAll(data);
  io.emit('deck-changed');
  try {
    afterImport();
  } catch (error) {
    console.error('[nhap-cai-dat]', error); // the import is on disk, and the next start reads it
  }
  return result;
}
