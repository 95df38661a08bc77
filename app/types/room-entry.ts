// Room entry effects: the configuration, what the engine gives the pages to play, and what the pages tell each other.
import type { FromLive, LedgerPeriodKind, TitleBadge, ViewerInfo } from './live.ts';

export type RoomEntryRuleType =
  'user' | `top-${1 | 2 | 3 | 4}` | 'ho-ve' | 'super-fan' | 'cap' | 'tim-doi' | 'tat-ca' | 'len-cap';

/** What a rule plays: its frame, its clip, or both. */
export type RoomEntryDisplay = 'khung' | 'video' | 'ca-hai';

export type TopSet = 'tu-linh' | 'rong-con';

export interface RoomEntryRule {
  id: string;
  ten: string;
  bat: boolean;
  loai: RoomEntryRuleType;
  /** The lowest level matched; a tier rule's tier. */
  tu: number | null;
  /** The highest level matched; null is no upper bound. */
  den: number | null;
  users: string[];
  hien: RoomEntryDisplay;
  khung: string;
  videoId: number | null;
  /** The second at which the clip starts. */
  videoTu: number;
  /** Which part of the clip's picture shows in the band: 0 its top, 100 its bottom. */
  videoY: number;
  videoAmLuong: number;
  /** Seconds of the clip that play. */
  videoDai: number;
  loiChao: string;
  /** Top rules only. */
  kieuTop?: TopSet;
}

/** The banner's own centre, distance from the bottom (both in per cent) and scale; null follows the name frame. */
export interface BannerPlace {
  x: number | null;
  cach: number | null;
  co: number | null;
}

export interface LevelUpOptions extends BannerPlace {
  bat: boolean;
  /** Level-ups go ahead of every waiting entry. */
  uuTien: boolean;
  amThanh: boolean;
  hienChuPhong: boolean;
  tenDoi: string;
}

/** Where things stand on the picture, in per cent of it. */
export interface RoomEntryLayout {
  /** Height of the clip band. */
  vungVideo: number;
  /** The band's soft upper edge, in per cent of the band. */
  vienMo: number;
  cheDoVideo: 'phu' | 'gon';
  /** From the bottom of the picture to the bottom of the name frame. */
  khungCach: number;
  khungX: number;
  /** A scale, 1 by default. */
  khungCo: number;
}

export interface RoomEntryConfig extends RoomEntryLayout {
  bat: boolean;
  /** Minutes before the same viewer is greeted again. */
  choLaiPhut: number;
  /** Stored for older versions; each rule has a volume of its own. */
  amThanh: boolean;
  hienTimDoi: boolean;
  hienHoVe: boolean;
  hienSuperFan: boolean;
  kyTop: LedgerPeriodKind;
  thangCap: LevelUpOptions;
  /** The ids of the library clips that rules may choose from. */
  kho: number[];
  quyTac: RoomEntryRule[];
  // Which migrations have run.
  daCoLuatDacBiet: boolean;
  tiktokV2: boolean;
  daCoLenCap: boolean;
  bangPhuV3: true;
}

/** A rule as typed: the server cleans every field and names a rule that has no id. */
export type RoomEntryRuleDraft = { [Field in keyof RoomEntryRule]?: unknown };

export type RoomEntryPatch = Partial<Omit<RoomEntryConfig, 'thangCap' | 'quyTac'>> & {
  thangCap?: Partial<LevelUpOptions>;
  quyTac?: RoomEntryRuleDraft[];
};

/** A viewer with their coins and rank in the current Top period, once the engine has looked them up. */
export interface RankedViewer extends ViewerInfo {
  xu?: number;
  hangTop?: number;
}

export interface RoomEntryClip {
  url: string;
  tu: number;
  dai: number;
  y: number;
  am: number;
  luatId: string;
}

interface Turn extends FromLive {
  id: string;
  /** A higher number plays first. */
  uuTien: number;
  luat: string;
  nguoi: string;
  avatar: string | null;
  video: RoomEntryClip | null;
  /** A test from the settings panel. */
  thu?: true;
}

/** The titles that show as plates under a frame. */
export interface ViewerTitles {
  timDoi: ViewerInfo['timDoi'] | null;
  hoVe: TitleBadge | null;
  superFan: TitleBadge | null;
}

export interface RoomEntryPayload extends Turn, ViewerTitles {
  loai?: undefined;
  loiChao: string;
  khung: string | null;
  /** The rank whose Top frame plays, 0 for none. */
  khungTop: number;
  kieuTop: TopSet | null;
  capTang: number;
  capTimDoi: number;
  xu: { so: number; ky: string } | null;
  hangTop: number;
}

export interface LevelUpPayload extends Turn {
  loai: 'len-cap';
  capCu: number;
  capMoi: number;
  bac: number;
  diemTimDoi: number | null;
  tenDoi: string;
  amThanh: boolean;
  /** The host's picture, when it is to show under the viewer's. */
  chuPhong: string | null;
  giaNhap: boolean;
  avatarChuPhong: string | null;
  tenChuPhong: string;
}

export type RoomEntryTurn = RoomEntryPayload | LevelUpPayload;

export interface RecentViewerRow {
  luc: number;
  ten: string;
  id: string;
  capTang: number;
  capTimDoi: number;
  diemTimDoi?: number | null;
  hoVe?: boolean;
  superFan?: boolean;
  xu?: number;
  hangTop?: number;
  /** Level-ups only: "19 → 20" or "gia nhập". */
  lenCap?: string;
  /** The name of the rule that matched. */
  luat: string | null;
}

export interface TopCoinBoard {
  ky: LedgerPeriodKind;
  nhan: string;
  ngan: string;
  ds: { khoa: string; ten: string | null; id: string | null; avatar: string | null; xu: number }[];
}

export interface RoomHost {
  id: string;
  ten: string;
  avatar: string | null;
}

export interface PoolClip {
  id: number;
  filename: string;
  ten: string;
  /** Not in the main library. */
  rieng: boolean;
}

export interface RoomEntryState {
  config: RoomEntryConfig;
  chuPhong: RoomHost | null;
  /** The ids of the name frames on disk. */
  khung: string[];
  ganDay: RecentViewerRow[];
  khoVideo: PoolClip[];
  topXu: TopCoinBoard;
}

export interface EntryTestReply {
  luat: string | null;
  luot: RoomEntryPayload | null;
}

export interface LevelUpTestReply {
  luat: string | null;
  luot: LevelUpPayload | null;
  /** The tier or the whole banner is switched off. */
  tat?: boolean;
  loi?: string;
}

export interface RoomEntryMessages {
  'vao-phong': RoomEntryState;
  'vao-phong-luot': RoomEntryTurn;
  'vao-phong-gan-day': RecentViewerRow[];
  'vao-phong-top-xu': TopCoinBoard;
}

export interface RoomEntryReports {
  /** A level-up banner comes on stage or has left it; the temple holds its own effects back meanwhile. */
  'tim-doi-dien': { dang: boolean };
}
