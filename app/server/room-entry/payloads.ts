// What the overlay is given to play, and the rows that tell the panel who came.
import { catChu, taoMa } from '../../common/clean.ts';
import { LOI_CHAO_GOC, showsClip, showsFrame, topRankOf } from '../../common/room-entry/rules.ts';
import { bacTimDoi } from '../../common/room-entry/tiers.ts';
import type { TitleBadge, ViewerInfo } from '../../types/live.ts';
import type {
  LevelUpPayload,
  RankedViewer,
  RecentViewerRow,
  RoomEntryClip,
  RoomEntryConfig,
  RoomEntryPayload,
  RoomEntryRule,
  RoomHost,
} from '../../types/room-entry.ts';
import { uuTienLenCap, uuTienLuat } from './choice.ts';
import type { VideoLookup } from './migrations.ts';

const LONGEST_NAME = 60;

/** What a payload is made of beside its rule and its viewer. */
export interface PayloadSources {
  readonly config: RoomEntryConfig;
  layVideo: VideoLookup;
  /**
   * Read only for a Top rule, to label the coin total; a missing `ngan` is sent as an empty
   * string.
   */
  kyTop(): { ngan?: string };
  chuPhong(): RoomHost | null;
}

/**
 * A rise from 0 to 1 is a joining rather than a level-up, and both the payload and the panel row
 * word it so.
 */
export interface LevelRise {
  capCu: number;
  capMoi: number;
}

/**
 * Null on any of three grounds: the rule does not show a clip, it names none, or the lookup finds
 * no row. Callers take null as "play without a clip".
 */
function clipOf(rule: RoomEntryRule, { layVideo }: PayloadSources): RoomEntryClip | null {
  const row = showsClip(rule) && rule.videoId !== null && layVideo(rule.videoId);
  if (!row) return null;
  const { videoTu: tu, videoDai: dai, videoY: y, videoAmLuong: am, id: luatId } = rule;
  // The file name is encoded because a character such as # or ? would cut the path short: `a
  // b#1.webm` becomes `a%20b%231.webm`.
  return { url: `/uploads/${encodeURIComponent(row.filename)}`, tu, dai, y, am, luatId };
}

const whoAndWhy = (rule: RoomEntryRule, { ten, avatar }: ViewerInfo) => ({
  luat: rule.ten,
  nguoi: catChu(ten, LONGEST_NAME) || 'Ai đó',
  avatar: avatar || null,
});

/**
 * Null means no badge or a switch that is off. A badge without a picture still yields an object,
 * so it can be shown.
 */
const title = (isShown: boolean, badge: TitleBadge | null): TitleBadge | null =>
  isShown && badge ? { anh: badge.anh } : null;

/** Null when there is nothing to show: a rule of a clip alone, and the clip is gone. */
export function taoLuot(
  rule: RoomEntryRule,
  viewer: RankedViewer,
  sources: PayloadSources,
): RoomEntryPayload | null {
  const video = clipOf(rule, sources);
  const khungTop = showsFrame(rule) ? topRankOf(rule) : 0;
  // At most one of `khung` and `khungTop` is set: a Top rule is drawn by its rank, so its own
  // `khung` is passed over. An empty frame name becomes null too.
  const khung = (showsFrame(rule) && !khungTop && rule.khung) || null;
  if (!khung && !khungTop && !video) return null;
  const { hienTimDoi, hienHoVe, hienSuperFan } = sources.config;
  const { capTang, capTimDoi, timDoi } = viewer;
  return {
    id: taoMa('v'),
    uuTien: uuTienLuat(rule, viewer),
    ...whoAndWhy(rule, viewer),
    loiChao: rule.loiChao || LOI_CHAO_GOC,
    khung,
    khungTop,
    kieuTop: khungTop ? (rule.kieuTop ?? 'tu-linh') : null,
    video,
    capTang,
    capTimDoi,
    timDoi:
      hienTimDoi && capTimDoi > 0 ? { cap: capTimDoi, diem: timDoi.diem || null, anh: timDoi.anh } : null,
    hoVe: title(hienHoVe, viewer.hoVe),
    superFan: title(hienSuperFan, viewer.superFan),
    xu: topRankOf(rule) ? { so: viewer.xu ?? 0, ky: sources.kyTop().ngan ?? '' } : null,
    hangTop: viewer.hangTop ?? 0,
  };
}

/**
 * Unlike `taoLuot` this never gives null, since the level-up banner plays even when the clip is
 * missing.
 */
export function taoLuotLenCap(
  rule: RoomEntryRule,
  viewer: ViewerInfo,
  { capCu, capMoi }: LevelRise,
  sources: PayloadSources,
): LevelUpPayload {
  const options = sources.config.thangCap;
  const host = sources.chuPhong();
  // Sent twice below: `chuPhong` obeys the `hienChuPhong` switch, `avatarChuPhong` carries the
  // picture regardless.
  const hostPicture = host?.avatar ?? null;
  return {
    id: taoMa('v'),
    loai: 'len-cap',
    uuTien: uuTienLenCap(options, capMoi),
    ...whoAndWhy(rule, viewer),
    capCu,
    capMoi,
    bac: bacTimDoi(capMoi),
    diemTimDoi: viewer.timDoi.diem || null,
    tenDoi: options.tenDoi || viewer.tenDoi || 'Tim Đội',
    amThanh: options.amThanh,
    chuPhong: options.hienChuPhong ? hostPicture : null,
    giaNhap: capCu <= 0 && capMoi === 1,
    avatarChuPhong: hostPicture,
    tenChuPhong: host?.ten || host?.id || '',
    video: clipOf(rule, sources),
  };
}

/**
 * No rule stays null, so the panel can tell "nothing matched" from a rule that merely has no name.
 */
export const nameOfRule = (rule: RoomEntryRule | null): string | null =>
  rule && (rule.ten || '(luật không tên)');

type Row = Omit<RecentViewerRow, 'luc'>;

const rowOf = ({ ten, id, capTang }: ViewerInfo) => ({ ten: catChu(ten, LONGEST_NAME), id, capTang });

/**
 * The badges are those the viewer has, whatever the switches in the configuration hide on the
 * overlay.
 */
export const entryRow = (viewer: RankedViewer, rule: RoomEntryRule | null): Row => ({
  ...rowOf(viewer),
  capTimDoi: viewer.capTimDoi,
  diemTimDoi: viewer.timDoi.diem || null,
  hoVe: Boolean(viewer.hoVe),
  superFan: Boolean(viewer.superFan),
  xu: viewer.xu ?? 0,
  hangTop: viewer.hangTop ?? 0,
  luat: nameOfRule(rule),
});

/**
 * The level comes from the rise, not from the viewer. A rise from 4 to 5 reads `4 → 5`; reaching
 * level 1 reads as a joining.
 */
export const levelUpRow = (
  viewer: ViewerInfo,
  { capCu, capMoi }: LevelRise,
  rule: RoomEntryRule | null,
): Row => ({
  ...rowOf(viewer),
  capTimDoi: capMoi,
  lenCap: capMoi === 1 ? 'gia nhập' : `${capCu} → ${capMoi}`,
  luat: nameOfRule(rule),
});
