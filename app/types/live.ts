// What the TikTok LIVE reader tells the rest of the server.

export type LiveEventType = 'gift' | 'like' | 'follow' | 'share' | 'subscribe';

/** What is known of the viewer who caused an event; the player filter of the rules reads it. */
export interface PlayerMeta {
  /** The @ID without "@", or null. */
  uniqueId?: string | null;
  /** Fan-club level, 0 when unknown. */
  capTimDoi?: number;
  superFan?: boolean;
}

export interface LiveEventMeta extends PlayerMeta {
  /** Units that this event adds; in a running streak, the total so far. */
  repeatCount?: number;
  giftId?: string;
  avatar?: string | null;
  userId?: string | null;
  /** The key that every step of a gift streak shares with the event that closes it. */
  chuoi?: string;
  /** The streak's number: two streaks may come under one key. */
  streak?: number;
  /** Gifts of this streak that earlier events have told of: it ran on after a silence. */
  countedBefore?: number;
  /** This viewer's likes in one message. */
  likeCount?: number;
  /** Added by the rule engine's tagging: picture and price of one gift. */
  giftImage?: string | null;
  diamonds?: number | null;
  /** A test fire, not a real viewer. */
  thu?: boolean;
}

/** One counted happening in the room, in the shape that every module understands. */
export interface LiveEvent {
  /** A test event may carry any type. */
  type: LiveEventType | (string & {});
  /** gift: its name; like: the room's running total; otherwise null. */
  value: string | number | null;
  user: string;
  meta: LiveEventMeta;
  /** Given by the rule engine before anybody else sees the event. */
  eventId?: number;
}

export interface TitleBadge {
  anh: string | null;
}

/** A viewer who enters the room. */
export interface ViewerInfo {
  ten: string;
  /** The @ID without "@", "" when unknown. */
  id: string;
  userId: string | null;
  avatar: string | null;
  /** TikTok gifter level, 0 when unknown. */
  capTang: number;
  /** Fan-club level, 0 when unknown. */
  capTimDoi: number;
  timDoi: { cap: number; diem: number | null; anh: string | null };
  tenDoi: string;
  hoVe: TitleBadge | null;
  superFan: TitleBadge | null;
}

/** A viewer joined the fan club or rose a level in it. */
export interface FanLevelUp {
  nx: ViewerInfo;
  capMoi: number;
  capCu?: number;
}

export interface RoomOwner {
  id: string;
  ten: string;
  avatar: string | null;
  nguon: string;
}

export interface LiveComment {
  text: string;
  uniqueId: string | null;
  userId: string | null;
  ten: string;
  avatar: string | null;
}

export type ReaderStatusName =
  'idle' | 'connecting' | 'connected' | 'reconnecting' | 'waiting' | 'error' | 'disconnected';

export interface ReaderStatus {
  status: ReaderStatusName;
  username: string | null;
  /** The line shown under the status. */
  error: string | null;
  browserSource: 'app-chrome' | 'user-chrome' | null;
  chromeHidden: boolean;
  retryInSeconds: number | null;
  watching: boolean;
  watchTries: number;
  /** Milliseconds since the epoch. */
  watchSince: number | null;
}

/** Whose LIVE a connect has found. After a short drop it is the same one as before. */
export interface LiveStart {
  username: string | null;
  /** Another streamer's than the last one. */
  isOther: boolean;
  /** Another streamer's, or the first after a long silence. */
  isNew: boolean;
  /** The silence was too long for the same LIVE, or it is another streamer's. */
  isNextLive: boolean;
}

/** What an event of the room has set off, and what may have to wait for its turn. */
export interface FromLive {
  /** By the number of the connect after which it came; none for what was started by hand. */
  session?: number | undefined;
}

/** A LIVE is over. What its sessions, those before this number, have left waiting is not for the next one's viewers. */
export interface LiveOver {
  before: number;
}

/** What the reader emits, by event name; listeners run inside the reader's own message handling. */
export interface ReaderEvents {
  status: [ReaderStatus];
  'live-over': [LiveOver];
  'session-start': [LiveStart];
  'gifts-updated': [{ count: number }];
  'combo-buoc': [LiveEvent];
  event: [LiveEvent];
  member: [ViewerInfo];
  'len-cap-tim-doi': [FanLevelUp];
  'chu-phong': [RoomOwner];
  'binh-luan': [LiveComment];
}

/** The reply of GET /api/connection. */
export interface ConnectionInfo extends ReaderStatus {
  savedUsername: string;
  chrome: {
    chromePath: string | null;
    owned: boolean;
    hidden: boolean;
    port: number;
    profileDir: string;
    hiddenPref: boolean;
    autoReconnect: boolean;
    autoWatch: boolean;
  };
}

/** The body of a test fire; every field may be left out. */
export interface TestFireRequest {
  event_type?: string | null;
  event_value?: string | number | null;
  gift_id?: string | null;
  repeat_count?: number | null;
  video_id?: number | null;
  channel_id?: number | null;
  volume?: number | null;
  obs_canh?: string | null;
  obs_giay?: number | null;
  rule_id?: number | null;
}

export interface TikTokAccountState {
  running: boolean;
  /** null: Chrome is off, but its profile has been used. */
  loggedIn: boolean | null;
  username: string | null;
}

/** One row of the live gift log. */
export interface GiftLogEntry {
  id: number;
  eventIds: number[];
  type: string;
  user: string;
  avatar: string | null;
  giftKey: string;
  giftName: string | null;
  giftImage: string | null;
  count: number;
  /** Price of one unit in diamonds; null when unknown, 0 for a free gift. */
  unit: number | null;
  value: number | null;
  at: number;
  lastAt: number;
}

/** What the coin ledger counts by: the week of the month, or the month. */
export type LedgerPeriodKind = 'tuan' | 'thang';

export interface LedgerPeriod {
  /** "2026-11-T2" or "2026-11". */
  ma: string;
  nhan: string;
  ngan: string;
  /** Week of the month, 1 to 4; a month has none. */
  tuan?: number;
}
