// The four tiers of the jar game: the dearer the gift, the greater the character and the more it may move.
import type { JarGameLevel, JarGameSide, JarGameTier } from '../../types/jar.ts';

interface Tier {
  fromCoins: number;
  /** Coins that one turn may move. */
  budget: number;
  stealChance: number;
  beads: [min: number, max: number];
  /**
   * A title and a weight exponent for each side; the key is the side's own name, so a side can
   * index the tier directly.
   */
  trom: [title: string, weightExponent: number];
  cuu: [title: string, weightExponent: number];
}

export const TIERS: Record<JarGameLevel, Tier> = {
  1: {
    fromCoins: 1,
    budget: 10,
    stealChance: 0.72,
    beads: [1, 1],
    trom: ['Leon Đeo Mặt Nạ', -0.9],
    cuu: ['Hạc Giấy Tinh Linh', -0.25],
  },
  2: {
    fromCoins: 10,
    budget: 100,
    stealChance: 0.9,
    beads: [1, 2],
    trom: ['Điệp Viên Corgi', 0.25],
    cuu: ['Corgi Thiên Thần', 0.45],
  },
  3: {
    fromCoins: 100,
    budget: 500,
    stealChance: 0.98,
    beads: [2, 3],
    trom: ['Boss Leon Bắn Tiền', 0.85],
    cuu: ['Thiên Nga Thánh Quang', 1],
  },
  4: {
    fromCoins: 500,
    budget: 2000,
    stealChance: 1,
    beads: [3, 4],
    trom: ['Leon & Sư Tử Galaxy', 1.45],
    cuu: ['Phượng Hoàng Tối Cao', 1.55],
  },
};

/**
 * Tries the dearest tier first, so the first threshold reached is the highest: 99 coins give tier
 * 2, 100 give tier 3. Whatever reaches none, such as 0 or NaN, falls to tier 1.
 */
export const tierOfCoins = (coins: number): JarGameLevel =>
  ([4, 3, 2] as const).find(level => coins >= TIERS[level].fromCoins) ?? 1;

/**
 * The side picks its tuple through the computed key `[phe]`. For 'cuu' and 250 coins this gives
 * tier 3 with chance 0.98, 2 to 3 beads and exponent 1.
 */
export function capTroChoi(phe: JarGameSide, tongXu: number): JarGameTier {
  const cap = tierOfCoins(tongXu);
  const {
    stealChance,
    beads,
    [phe]: [danhHieu, muTrongSo],
  } = TIERS[cap];
  return { cap, danhHieu, tiLeThanhCong: stealChance, minVien: beads[0], maxVien: beads[1], muTrongSo };
}
