// What the banner makes of a turn: its levels, tiers, texts and pictures.

import { catChu } from '../../../common/clean.ts';
import { clamp } from '../../../common/numbers.ts';
import {
  ANH_CHU_MAC_DINH,
  SAMPLE_AVATAR,
  SAMPLE_SENDER,
  tierBadge,
} from '../../../common/room-entry/artwork.ts';
import { BAC_TIM_DOI, bacTimDoi, type Tier } from '../../../common/room-entry/tiers.ts';
import { withoutAt } from '../../../common/tiktok-id.ts';
import type { LevelUpBannerTurn } from '../../../types/room-entry-preview.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

export interface TierLook {
  ten: string;
  nhan: string;
  mauChinh: string;
  mauTia: string;
  /** The rank-frame set that rings the viewer's picture: 1 gold, 2 silver, 3 bronze. */
  khungTop: number;
  soPhaoHoa: number;
  soHatTim: number;
}

/**
 * The tier's name is taken from BAC_TIM_DOI, so a row of the table below gives only what the
 * banner adds to it.
 */
const look = (
  tier: Tier,
  nhan: string,
  mauChinh: string,
  mauTia: string,
  khungTop: number,
  soPhaoHoa: number,
  soHatTim: number,
): TierLook => ({ ten: BAC_TIM_DOI[tier].ten, nhan, mauChinh, mauTia, khungTop, soPhaoHoa, soHatTim });

export const THONG_TIN_BAC: Record<Tier, TierLook> = {
  1: look(1, 'THĂNG CẤP TIM ĐỘI · BẬC 1', '#ffad55', '#ffe59e', 3, 2, 24),
  2: look(2, 'THĂNG CẤP TIM ĐỘI · BẬC 2', '#ffd155', '#fff3b8', 1, 3, 34),
  3: look(3, 'VINH DANH TIM ĐỘI · BẬC 3', '#ff477e', '#ffc2d1', 1, 4, 44),
  4: look(4, 'THĂNG HẠNG QUÝ TỘC · BẬC 4', '#ff5ce1', '#ffd6f5', 1, 5, 54),
  5: look(5, 'ĐẠI THỐNG LĨNH TIM ĐỘI · BẬC 5', '#c084fc', '#ede0ff', 2, 6, 68),
  6: look(6, '👑 ĐẾ VƯƠNG TIM ĐỘI TỐI THƯỢNG · BẬC 6 👑', '#ffd859', '#fff6bf', 1, 8, 85),
};

/**
 * What is not a number, and 0 too, becomes 1; the rest is held between 1 and 6, so 9 gives the
 * badge of tier 6.
 */
export const anhTimBac = (tier: number): string => tierBadge(clamp(Number(tier) || 1, 1, 6));

/** The course of one performance. */
export interface Rise {
  isJoin: boolean;
  oldLevel: number;
  newLevel: number;
  oldTier: Tier;
  newTier: Tier;
  /** A join, or a step into the next tier. */
  dotPhaBac: boolean;
  look: TierLook;
  /** When the heart bursts. */
  burstMs: number;
}

/**
 * Number() turns null and '' into 0, which readRise would take for a join, so both are caught
 * first and count as unknown. '3.7' gives 3, and 'abc' gives undefined.
 */
function levelOf(value: unknown): number | undefined {
  const level = value == null || value === '' ? Number.NaN : Math.floor(Number(value));
  return Number.isNaN(level) ? undefined : level;
}

export function readRise(turn: LevelUpBannerTurn): Rise {
  // The 20 stands in only when no level can be read. An old level gets no default here, because
  // readRise must tell "unknown" from 0.
  const [from, to = 20] = [levelOf(turn.capCu), levelOf(turn.capMoi ?? turn.capTimDoi)];
  // A known old level of 0 or less is a join even without the flag; an unknown one is not.
  const isJoin = turn.giaNhap === true || to === 1 || (from !== undefined && from <= 0);
  const newLevel = isJoin ? 1 : clamp(to, 2, 100);
  // The old level ends at least one below the new, so the banner shows a climb whatever came in:
  // from 12 to 8 is shown as 7 to 8. The new level is at least 2 here, which keeps the range from
  // 1 to newLevel - 1 from turning over.
  const oldLevel = isJoin ? 0 : clamp(from ?? newLevel - 1, 1, newLevel - 1);
  const [oldTier, newTier] = [bacTimDoi(oldLevel), bacTimDoi(newLevel)];
  // The look is a fresh copy, so a join can put in its own counts without changing the shared
  // table. For other turns the spread of false adds nothing.
  return {
    isJoin,
    oldLevel,
    newLevel,
    oldTier,
    newTier,
    dotPhaBac: isJoin || newTier > oldTier,
    look: { ...THONG_TIN_BAC[newTier], ...(isJoin && { soPhaoHoa: 7, soHatTim: 80 }) },
    burstMs: isJoin ? 1520 : 880,
  };
}

/**
 * The join must be tested first: its dotPhaBac is true as well, and it would otherwise get the
 * tier headline.
 */
function headlines({ isJoin, dotPhaBac, newTier, look }: Rise): [ribbon: string, corner: string] {
  if (isJoin) return ['💖 CHÀO MỪNG THÀNH VIÊN MỚI GIA NHẬP TIM ĐỘI 💖', 'GIA NHẬP ĐỘI!'];
  if (dotPhaBac)
    return [`👑 ĐỘT PHÁ BẬC ${newTier} · ${look.ten.toUpperCase()} 👑`, `ĐỘT PHÁ BẬC ${newTier}!`];
  return [`✨ ${look.nhan} ✨`, 'LEVEL UP!'];
}

/**
 * A join also takes the first branch, since its dotPhaBac is true. A missing score arrives as NaN
 * and, like 0, leads to the congratulation instead of a line of points.
 */
function caption({ dotPhaBac, oldTier, newLevel, look }: Rise, score: number): string {
  if (dotPhaBac) return `Tiến hoá huy hiệu: ${THONG_TIN_BAC[oldTier].ten} ➔ ${look.ten}!`;
  return score
    ? `Điểm thân mật Tim Đội: ${formatNumber(score)} điểm`
    : `Chúc mừng đạt Cấp ${newLevel} Tim Đội!`;
}

/** By the id of the element that shows each. */
export function bannerTexts(turn: LevelUpBannerTurn, rise: Rise): Record<string, string> {
  const name = catChu((turn.ten || turn.nguoi || '').trim(), 50) || 'Tovelin';
  const club = catChu((turn.tenDoi || 'Tim Đội Morvantine').trim(), 40);
  // Without a host name, the club's name serves with its leading "Tim Đội" taken off: "Tim Đội
  // Lan" gives "Lan". A club called just "Tim Đội" leaves nothing, hence the last fallback.
  const hostName = turn.tenChuPhong || club.replace(/^\s*tim đội\s*/i, '') || 'Morvantine';
  const host = catChu(withoutAt(hostName.trim()), 40);
  const [ribbon, corner] = headlines(rise);
  return {
    'tc-ten-thanh-vien': name,
    'tc-ten-doi': club,
    'tc-so-cu': String(rise.oldLevel),
    'tc-so-moi': String(rise.newLevel),
    'tc-chu-cap-cu': `Cấp ${rise.oldLevel}`,
    'tc-chu-cap-moi': `Cấp ${rise.newLevel}`,
    'tc-danh-hieu-bac': `· ${rise.look.ten}`,
    'tc-ruy-bang-tren': ribbon,
    'tc-nhan-levelup': corner,
    'tc-mo-ta-diem': caption(rise, Number(turn.diemTimDoi ?? turn.diem)),
    'tc-bay-nhan-trai': name,
    'tc-bay-nhan-phai': `👑 ${host}`,
    'tc-gn-ten': name,
    'tc-gn-ten-chu': host,
  };
}

/** The two who meet in a join. */
export function joinPictures({ avatar, avatarChuPhong, chuPhong }: LevelUpBannerTurn) {
  // The sample is known by the end of its address, so it is also found when a longer address leads
  // up to it.
  return {
    sender: !avatar || avatar.endsWith(SAMPLE_AVATAR) ? SAMPLE_SENDER : avatar,
    host: avatarChuPhong || chuPhong || ANH_CHU_MAC_DINH,
  };
}
