// The rows of the database, column by column, as the server reads them and the routes answer them.

/** 0 or 1: the database has no booleans. */
export type Flag = 0 | 1;

/** UTC, to the second, without a zone mark: "2026-09-23 14:05:09". */
export type DatabaseTime = string;

/** One clip of the video library. */
export interface LibraryVideo {
  id: number;
  filename: string;
  original_name: string;
  created_at: DatabaseTime;
  display_name: string | null;
  store_slug: string | null;
  /** 0 for a clip from the effects store, null for the user's own upload: test for null, never for truth. */
  store_gia: number | null;
  /** null is the main library; other names are private stores of one feature. */
  kho: string | null;
}

/**
 * A clip as the library lists it. `picture` is the format of its picture, as the file names it ("avc1", "hvc1"), and
 * empty when there is none; it is missing until the file has been read.
 */
export type ListedVideo = LibraryVideo & { picture?: string };

/** The reply to an upload; `trung`: the library held this very clip already, and kept the old one. */
export type UploadedClip = ListedVideo & { trung?: boolean };

export type RuleAction = 'video' | 'obs_canh' | 'am_thanh';

/** One automatic rule: what happens in the room, and what the stream shows for it. */
export interface TriggerRule {
  id: number;
  name: string | null;
  event_type: string;
  event_value: string | null;
  hanh_dong: RuleAction;
  video_id: number | null;
  channel_id: number | null;
  obs_canh: string | null;
  obs_giay: number;
  cooldown_seconds: number;
  volume: number;
  repeat_combo: Flag;
  enabled: Flag;
  last_triggered_at: DatabaseTime | null;
  created_at: DatabaseTime;
  sound_id: number | null;
  am_tu_ms: number;
  am_den_ms: number | null;
  am_fade_vao_ms: number;
  am_fade_ra_ms: number;
  nguoi_choi: string;
}

/** The names of what a rule points at; null where it points at nothing. */
export interface RuleTargets {
  video_filename: string | null;
  video_original_name: string | null;
  video_display_name: string | null;
  channel_slug: string | null;
  sound_filename: string | null;
  sound_original_name: string | null;
  sound_display_name: string | null;
}

/** An enabled rule as the rule engine works with it. */
export type EnabledRule = TriggerRule & RuleTargets;

/** A rule as the rule table lists it. */
export type ListedRule = EnabledRule & { channel_name: string | null };

export type ChannelKind = 'effect' | 'deck';

/** One overlay page for an OBS browser source. */
export interface OverlayChannel {
  id: number;
  name: string;
  kind: ChannelKind;
  slug: string;
  created_at: DatabaseTime;
}

export type TileColor = 'slate' | 'emerald' | 'sky' | 'violet' | 'amber' | 'rose' | 'teal' | 'zinc';
export type ThumbnailCrop = 'bottom' | 'center' | 'top' | 'contain' | 'auto';

/** One tile of the video deck, with the names of its clip and channel. */
export interface DeckSlot {
  id: number;
  position: number;
  video_id: number | null;
  channel_id: number | null;
  label: string | null;
  created_at: DatabaseTime;
  volume: number;
  thumbnail_percent: number;
  thumbnail_crop: ThumbnailCrop;
  display_mode: 'thumbnail' | 'text';
  color: TileColor;
  video_filename: string | null;
  video_original_name: string | null;
  video_display_name: string | null;
  channel_name: string | null;
}

/** A tile as GET /api/deck lists it; other replies leave out the mark. */
export type DeckTile = DeckSlot & { is_playing?: boolean };

/** One file of the sound library. */
export interface SoundFile {
  id: number;
  filename: string;
  original_name: string;
  display_name: string | null;
  created_at: DatabaseTime;
}

/** One tile of the sound board, with the names of its file and channel. */
export interface SoundSlot {
  id: number;
  position: number;
  sound_id: number | null;
  /** null plays on this machine's own speakers. */
  channel_id: number | null;
  label: string | null;
  color: TileColor;
  volume: number;
  created_at: DatabaseTime;
  start_ms: number;
  end_ms: number | null;
  fade_in_ms: number;
  fade_out_ms: number;
  lap: Flag;
  loai: 'sfx' | 'music';
  bam_lai: 'tam-dung' | 'dung';
  sound_filename: string | null;
  sound_original_name: string | null;
  sound_display_name: string | null;
  channel_slug: string | null;
}

/** A tile as GET /api/sounds lists it; other replies leave out the marks. */
export type SoundTile = SoundSlot & { is_playing?: boolean; is_paused?: boolean };

/** One gift of TikTok's catalogue. A missing price is null; 0 is a free gift. */
export interface CatalogueGift {
  id: string;
  name: string;
  diamond_count: number | null;
  image_url: string | null;
  updated_at: DatabaseTime;
}

/** A gift as GET /api/gifts lists it, cheapest first. */
export interface GiftRow extends CatalogueGift {
  /** Its other names: the one stored on this machine and the English one. */
  ten_khac?: string[];
}
