// What the jar's cards decide before they save.
import { MOST_GAME_GIFTS } from '../../../common/jar/game-gifts.ts';
import { clamp, roundTo } from '../../../common/numbers.ts';
import type { JarGameGift } from '../../../types/jar.ts';
import type { PickedGift, SampleGift } from '../../../types/layers-preview.ts';
import type { GiftRow } from '../../../types/rows.ts';

export const GIFT_SIZES = { min: 0.6, max: 30 };

/** The steps widen at 3 and at 10, and both ways walk the same ladder. */
export function nextGiftSize(size: number, way: -1 | 1): number {
  const ahead = size + way * 0.01;
  const step = ahead < 3 ? 0.1 : ahead < 10 ? 0.5 : 1;
  return roundTo(clamp(size + way * step, GIFT_SIZES.min, GIFT_SIZES.max), 1);
}

export const gameGiftOf = ({ giftId, ten, anh, kimCuong }: PickedGift): JarGameGift => ({
  giftId,
  ten: ten || 'Quà',
  anh,
  kimCuong: Math.max(1, kimCuong ?? 1),
});

export const isSameGift = (a: JarGameGift, b: JarGameGift): boolean =>
  a.ten === b.ten || (a.giftId !== null && a.giftId === b.giftId);

/** Why a side's list cannot take the gift, if it cannot. */
export function refusalToAdd(list: readonly JarGameGift[], gift: JarGameGift): string | undefined {
  if (list.some(entry => isSameGift(entry, gift))) return 'Món quà này đã có trong danh sách';
  return list.length >= MOST_GAME_GIFTS ? `Tối đa ${MOST_GAME_GIFTS} món quà mỗi phe` : undefined;
}

/** A dozen gifts from cheap to dear, so that a trial shows beads of many sizes. */
export function samplesOf(
  catalogue: readonly Pick<GiftRow, 'name' | 'diamond_count' | 'image_url'>[],
): SampleGift[] {
  const rows = catalogue
    .filter(row => row.image_url)
    .sort((a, b) => (a.diamond_count ?? 0) - (b.diamond_count ?? 0));
  const step = Math.max(1, Math.floor(rows.length / 10));
  return rows
    .filter((_, index) => index % step === 0)
    .slice(0, 12)
    .map(row => ({ anh: row.image_url, k: row.diamond_count || 1, ten: row.name }));
}
