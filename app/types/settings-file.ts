// The settings export file, also used as the cloud backup: a whole effect set-up without its clip files.
import type { ChannelKind, DeckSlot, Flag } from './rows.ts';

export type ExportPart = 'triggers' | 'deck' | 'likeboard' | 'settings';

/** A clip or sound of the library; ids differ between machines, so the file's names stand for it. */
export interface VideoRef {
  /** The stored name: found again when the user copied the uploads folder. */
  filename: string;
  /** The name as uploaded: found again when the user uploaded the file anew. */
  originalName: string;
  bytes: number | null;
}

export interface ExportedChannel {
  name: string;
  kind: ChannelKind;
  slug: string;
}

export interface ExportedRule {
  name: string | null;
  eventType: string;
  eventValue: string | null;
  cooldownSeconds: number;
  volume: number;
  enabled: Flag;
  repeatCombo: Flag;
  nguoiChoi: string;
  /** Place in the file's channel list. */
  channel: number | null;
  video: VideoRef | null;
  /** This and the keys below stand only where the rule switches a scene or plays a sound. */
  hanhDong?: 'obs_canh' | 'am_thanh';
  obsCanh?: string | null;
  obsGiay?: number;
  sound?: VideoRef | null;
  amTuMs?: number;
  amDenMs?: number | null;
  amFadeVaoMs?: number;
  amFadeRaMs?: number;
}

export interface ExportedTile {
  position: number;
  label: string | null;
  volume: number;
  thumbnailPercent: number;
  thumbnailCrop: DeckSlot['thumbnail_crop'];
  displayMode: DeckSlot['display_mode'];
  color: DeckSlot['color'];
  channel: number | null;
  video: VideoRef | null;
}

/** A part that was not chosen is absent; an empty list clears that part at the import. */
export interface SettingsExportFile {
  app: string;
  formatVersion: number;
  exportedAt: string;
  parts: ExportPart[];
  overlayChannels: ExportedChannel[];
  videos: VideoRef[];
  triggerRules?: ExportedRule[];
  deckSlots?: ExportedTile[];
  likeboard?: unknown;
  lopPhu?: unknown;
  vongQuay?: unknown;
  vaoPhong?: unknown;
  /** The clips that the room-entry configuration names, by their ids in it. */
  vaoPhongVideo?: Record<string, VideoRef>;
  settings?: Record<string, string>;
}

/** How many entries there are, and how many of them will work on this machine. */
export interface UsableCount {
  tong: number;
  dungDuoc: number;
}

export interface ImportPreview {
  exportedAt: string | null;
  overlayChannels: number;
  triggerRules: UsableCount | null;
  deckSlots: UsableCount | null;
  videoThieu: string[];
  coLikeboard: boolean;
}

export interface ImportResult {
  kenh: number;
  luat: number;
  o: number;
  boQua: number;
  videoThieu: string[];
}
