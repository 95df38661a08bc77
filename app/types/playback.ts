// Clips and sounds on their way from the rule engine to the pages that play them.
import type { FromLive, GiftLogEntry, TikTokAccountState } from './live.ts';
import type { SoundFile, SoundTile } from './rows.ts';

/** One clip waiting or playing on an overlay channel. */
export interface QueueItem extends FromLive {
  ruleId: number | null;
  /** Pressed by hand: never held by Pause or by take-turns. */
  manual: boolean;
  channelId?: number | null;
  eventId?: number | null;
  /** The deck tile that was pressed. */
  slotId?: number;
  videoUrl: string;
  videoName: string;
  volume: number;
  eventType: string;
  eventValue: string | number | null;
  user: string;
  /** The streak key of a gift that belongs to one. */
  combo?: string | null;
  quaId?: string | null;
  quaTen?: string | null;
  soCombo?: number;
  /** Order of queuing over all channels. */
  xepLuc?: number;
}

export interface PlayMessage extends QueueItem {
  /** The page quotes this serial in every report about the clip. */
  playId: number;
  masterVolume: number;
}

export interface PlaySoundMessage {
  playId: number;
  /** The tile's id; the negative rule id for a rule's sound. */
  slotId: number;
  soundUrl: string;
  volume: number;
  masterVolume: number;
  startMs: number;
  endMs: number | null;
  fadeInMs: number;
  fadeOutMs: number;
  /** The connections of the pages that also play it when they are seen only later: music has to be heard somewhere. */
  waitsOn: string[];
  lap: boolean;
}

/** A sound that a page plays, or holds paused. */
export interface SoundOnPage {
  slotId: number;
  playId: number;
  paused: boolean;
  /** Until its end, or the end of one round; null when the file does not tell. */
  secondsLeft: number | null;
}

export interface PlaybackActivity {
  at: number;
  channelId: number;
  playId: number;
  slotId: number | null;
  eventId: number | null;
  channelName: string;
  videoName: string;
  source: string;
  user: string;
}

export interface PlaybackStopped {
  channelId: number;
  /** null for a waiting clip that is dropped unplayed. */
  playId: number | null;
  slotId: number | null;
  eventId: number | null;
}

/** "keu": music plays; "dung": all music is paused; null: there is none. */
export type MusicState = 'keu' | 'dung' | null;

export interface SoundsPlaying {
  ids: number[];
  paused: number[];
  nhac: MusicState;
}

/** Remaining effect time of one gift over every channel. */
export interface GiftTime {
  giftId: string | null;
  ten: string | null;
  conMs: number;
  dangChayMs: number;
}

export interface ControlsState {
  effectsEnabled: boolean;
  lanLuot: boolean;
  paused: boolean;
  masterVolume: number;
}

/** The reply of GET /api/controls. */
export interface ControlsInfo extends ControlsState {
  /** The setup pages ask for a login. */
  authEnabled: boolean;
  /** As last seen: a new look waits for Chrome, and has a route of its own. Null when nothing is known. */
  account: TikTokAccountState | null;
}

/** A clip on air that an event of the room has started. */
export interface ActivePlay {
  playId: number;
  eventId: number;
}

/** The reply of GET /api/controls/gift-log. */
export interface GiftLogInfo {
  /** Newest first. */
  entries: GiftLogEntry[];
  username: string | null;
  /** One id for each clip on air. */
  activeEventIds: number[];
  activePlays: ActivePlay[];
}

/** The reply of GET /api/sounds. */
export interface SoundBoardInfo {
  slots: SoundTile[];
  nhac: MusicState;
  /** The sounds of rules, which belong to no tile. */
  ruleSounds: Pick<SoundsPlaying, 'ids' | 'paused'>;
  /** The sound library, the newest first. */
  files: SoundFile[];
}

/** What one overlay channel does now. */
export interface ChannelView {
  channelId: number;
  /** The name of the clip on air. */
  dangChay: string | null;
  /** How many clips wait. */
  cho: number;
  paused: boolean;
  effectsEnabled: boolean;
}

/** The open pages of one overlay channel. */
export interface OverlayListeners {
  channelId: number;
  count: number;
  danhSach: { ten: string; ip: string }[];
}
