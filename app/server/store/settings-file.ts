// Writes the settings export file. Nothing of a login is ever in it.
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { APP_TAG, EXPORT_PARTS, FORMAT_VERSION } from '../../common/settings-file.ts';
import type { DeckSlot, ListedRule } from '../../types/rows.ts';
import type {
  ExportedRule,
  ExportedTile,
  ExportPart,
  SettingsExportFile,
  VideoRef,
} from '../../types/settings-file.ts';
import { UPLOADS_DIR } from '../core/paths.ts';
import { deckSlots } from './deck-slots.ts';
import { overlayChannels } from './overlay-channels.ts';
import { docJson, settings } from './settings.ts';
import { clipsOfRoomEntry } from './settings-file-room-entry.ts';
import { triggerRules } from './trigger-rules.ts';
import { videos } from './videos.ts';

/** The switches that make sense on another machine; the TikTok user does not. */
export const PORTABLE_SETTINGS = ['chrome_hidden', 'auto_reconnect', 'auto_watch'];

/** Configurations of single features that travel as they are stored: key in the file, key in the store. */
export const FEATURE_SETTINGS = { lopPhu: 'lop_phu', vongQuay: 'vong_quay', vaoPhong: 'vao_phong' } as const;

/**
 * Any failure of the stat gives null, so one lost file does not stop the whole export.
 */
function fileBytes(filename: string): number | null {
  try {
    return statSync(join(UPLOADS_DIR, filename)).size;
  } catch {
    return null; // the file is gone, its row is not
  }
}

/**
 * A null filename means that the rule or tile names no file, and the reference is null too. A file
 * that has only gone from the folder keeps its reference, with null bytes. The original name falls
 * back to the stored one, so the import can still list a clip that it lacks by name.
 */
const fileRef = (filename: string | null, originalName: string | null): VideoRef | null =>
  filename === null ? null : { filename, originalName: originalName ?? filename, bytes: fileBytes(filename) };

/** What only a scene rule or a sound rule has. */
function actionKeys(rule: ListedRule): Partial<ExportedRule> {
  switch (rule.hanh_dong) {
    // A clip rule writes no `hanhDong`: the import takes an entry without one for a clip rule.
    case 'video':
      return {};
    case 'obs_canh':
      return { hanhDong: 'obs_canh', obsCanh: rule.obs_canh, obsGiay: rule.obs_giay };
    case 'am_thanh':
      return {
        hanhDong: 'am_thanh',
        sound: fileRef(rule.sound_filename, rule.sound_original_name),
        amTuMs: rule.am_tu_ms,
        amDenMs: rule.am_den_ms,
        amFadeVaoMs: rule.am_fade_vao_ms,
        amFadeRaMs: rule.am_fade_ra_ms,
      };
  }
}

/**
 * Turns a channel id into its place in the file's `overlayChannels`, because ids mean other
 * channels on another machine.
 */
type ChannelIndex = (id: number | null) => number | null;

const exportRule = (rule: ListedRule, channelIndex: ChannelIndex): ExportedRule => ({
  name: rule.name,
  eventType: rule.event_type,
  eventValue: rule.event_value,
  cooldownSeconds: rule.cooldown_seconds,
  volume: rule.volume,
  enabled: rule.enabled,
  repeatCombo: rule.repeat_combo,
  nguoiChoi: rule.nguoi_choi,
  channel: channelIndex(rule.channel_id),
  video: fileRef(rule.video_filename, rule.video_original_name),
  ...actionKeys(rule),
});

const exportTile = (tile: DeckSlot, channelIndex: ChannelIndex): ExportedTile => ({
  position: tile.position,
  label: tile.label,
  volume: tile.volume,
  thumbnailPercent: tile.thumbnail_percent,
  thumbnailCrop: tile.thumbnail_crop,
  displayMode: tile.display_mode,
  color: tile.color,
  channel: channelIndex(tile.channel_id),
  video: fileRef(tile.video_filename, tile.video_original_name),
});

/**
 * Clip ids inside the room-entry configuration stay as stored, and `vaoPhongVideo` says which file
 * each one meant: a rule with videoId 7 travels with a reference under the key "7". The import
 * looks each id up there.
 */
function exportFeatures(): Partial<SettingsExportFile> {
  const features: Partial<SettingsExportFile> = { likeboard: docJson('likeboard_config') };
  for (const [key, stored] of Object.entries(FEATURE_SETTINGS)) {
    const config = docJson(stored);
    // A feature that was never stored gets no key, and the import then leaves the other machine's
    // configuration alone.
    if (config !== null) features[key as keyof typeof FEATURE_SETTINGS] = config;
  }
  const clips = clipsOfRoomEntry(features.vaoPhong);
  if (clips.length === 0) return features;
  // An id without a row gets no reference, so the import finds no clip for it.
  const known = clips.map(id => videos.get(id)).filter(video => video !== undefined);
  const refs = known.map(video => [video.id, fileRef(video.filename, video.original_name)]);
  return { ...features, vaoPhongVideo: Object.fromEntries(refs) };
}

function exportSwitches(): Record<string, string> {
  // A switch that nobody has stored reads as null and is left out, so the importing machine keeps
  // its own state for it.
  const stored = PORTABLE_SETTINGS.map(key => [key, settings.get(key)]);
  return Object.fromEntries(stored.filter(([, value]) => value !== null));
}

/**
 * Channels and videos go into every file, whatever parts are chosen. A part that is not chosen
 * must have no key at all, not an empty list: the import deletes the present rules or tiles as
 * soon as it finds an array.
 */
export function buildExport(parts: readonly ExportPart[] = EXPORT_PARTS): SettingsExportFile {
  const channels = overlayChannels.list();
  // Must search the same list that is written below, as the number is a place in it. Effect
  // channels come first: with effect channel 5 and deck channel 2, id 5 becomes 0 and id 2 becomes
  // 1. A null or unknown id becomes null, for which the import takes the first channel of the
  // fitting kind.
  const channelIndex: ChannelIndex = id => {
    const index = channels.findIndex(channel => channel.id === id);
    return index < 0 ? null : index;
  };
  const chosen = new Set(parts);
  return {
    app: APP_TAG,
    formatVersion: FORMAT_VERSION,
    exportedAt: new Date().toISOString(),
    parts: [...chosen],
    overlayChannels: channels.map(({ name, kind, slug }) => ({ name, kind, slug })),
    videos: videos.list().map(video => fileRef(video.filename, video.original_name)!),
    ...(chosen.has('triggers') && {
      triggerRules: triggerRules.list().map(rule => exportRule(rule, channelIndex)),
    }),
    ...(chosen.has('deck') && { deckSlots: deckSlots.list().map(tile => exportTile(tile, channelIndex)) }),
    ...(chosen.has('likeboard') && exportFeatures()),
    ...(chosen.has('settings') && { settings: exportSwitches() }),
  };
}
