// How the panel names rules, their frames and their displays.
import { FRAME_NAMES } from '../../../common/room-entry/frame-names.ts';
import { isOrdinary, showsClip, topRankOf } from '../../../common/room-entry/rules.ts';
import { BAC_TIM_DOI } from '../../../common/room-entry/tiers.ts';
import type { PoolClip, RoomEntryConfig, RoomEntryRule } from '../../../types/room-entry.ts';

export const LOAI: Record<string, string> = {
  user: 'Dành riêng @ID',
  cap: 'Cấp TikTok',
  'tim-doi': 'Cấp tim đội',
  'tat-ca': 'Mọi người',
};

const HIEN = { khung: 'Khung', video: 'Video', 'ca-hai': 'Khung + Video' };

/** A tier's banner always shows. */
const HIEN_LEN_CAP = { khung: HIEN.khung, 'ca-hai': HIEN['ca-hai'] };

export const TOP_SETS = { 'tu-linh': 'Tứ Linh', 'rong-con': 'Rồng Con ✨ mới' };

/**
 * Indexed by rank minus one, as is RONG_CON: rank 1 reads the first name and rank 4 the last, so
 * the order of both lists matters.
 */
const TU_LINH = ['Thần Long', 'Phượng Hoàng', 'Ngọc Kỳ Lân', 'Linh Quy'];
const RONG_CON = ['Rồng Con Hoàng Kim', 'Rồng Con Bạch Lam', 'Rồng Con Hồng Ngọc', 'Rồng Con Ngọc Lục'];

/**
 * The choices depend on the rule's kind. For 'len-cap' there is no 'video' entry, so looking that
 * display up gives undefined.
 */
export const displaysOf = ({ loai }: RoomEntryRule): Record<string, string> =>
  loai === 'len-cap' ? HIEN_LEN_CAP : HIEN;

export const frameName = (id: string): string => FRAME_NAMES[id] ?? id;

export function khungCoSan(rule: RoomEntryRule): string {
  // Expects a rule that has a rank from 1 to 4. Rank 2 gives index 1, which is Phượng Hoàng or
  // Rồng Con Bạch Lam.
  const index = topRankOf(rule) - 1;
  const name = rule.kieuTop === 'rong-con' ? `Rồng Con — ${RONG_CON[index]}` : `Tứ Linh — ${TU_LINH[index]}`;
  return `Khung ${name} (tên + số xu người xem viết lên dải tên)`;
}

export const bannerDescription = (tier: number): string =>
  tier === 0
    ? 'Hai avatar người gửi + chủ phòng hợp nhất thành trái tim đội, rồi khung “Đã trở thành thành viên đội của …”'
    : `Băng rôn chúc mừng Bậc ${tier} — tên, ảnh đại diện, cấp cũ ➔ cấp mới viết lên băng rôn`;

export function titleOf(rule: RoomEntryRule, position: number): string {
  const rank = topRankOf(rule);
  // The position counts from zero, so an unnamed rule in first place reads "Luật 1". An empty name
  // counts as unnamed.
  return rank ? `Top ${rank} — ${TU_LINH[rank - 1]}` : rule.ten || `Luật ${position + 1}`;
}

function tomTat(rule: RoomEntryRule, period: RoomEntryConfig['kyTop']): string {
  const { loai, users, tu, den } = rule;
  const rank = topRankOf(rule);
  // Rank goes first, so a ranked rule is described by its standing whatever its kind.
  if (rank) return `Hạng ${rank} theo xu ${period === 'thang' ? 'tháng' : 'tuần'} này`;
  if (loai === 'user') return users.map(id => `@${id}`).join(', ') || 'Chưa có @ID nào';
  if (loai === 'tat-ca') return 'Mọi người vào phòng';
  // Here tu is the tier reached, and 0 stands for the very first heart, so it must not be looked
  // up as a tier.
  if (loai === 'len-cap') return tu ? `Lên tới ${BAC_TIM_DOI[tu]?.nhan}` : 'Thả tim đội lần đầu (Lv. 0 ➔ 1)';
  // A null upper bound means open-ended: from 20 with null reads "Cấp TikTok từ 20 trở lên", while
  // 20 and 30 read "Cấp TikTok 20–30".
  return den === null ? `${LOAI[loai]} từ ${tu} trở lên` : `${LOAI[loai]} ${tu}–${den}`;
}

export function subtitleOf(rule: RoomEntryRule, period: RoomEntryConfig['kyTop'], clip?: PoolClip): string {
  const clipName = !isOrdinary(rule) && showsClip(rule) && clip?.ten;
  // Parts may be missing: LOAI has no entry for 'len-cap', and clipName is false or undefined
  // without a clip to name. The filter drops them so that no stray separator remains.
  return [LOAI[rule.loai], tomTat(rule, period), displaysOf(rule)[rule.hien], clipName]
    .filter(Boolean)
    .join(' · ');
}
