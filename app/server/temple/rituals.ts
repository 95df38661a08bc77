/*
 * Multiplies a gift event's price by its streak, and builds the ceremony effect whose rank and
 * `doc` flag follow from the coins alone.
 */
import { bacNghiLe } from '../../common/temple/construction.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { TempleEffectBody, TempleEffectFields } from '../../types/temple.ts';
import { floorWithin } from './text.ts';

/** The coins of a whole streak; 0 when its price is unknown. */
export function xuCua({ meta }: LiveEvent): number {
  // A missing count is taken as 1, so 5 coins repeated 3 times give 15.
  const coins = floorWithin(meta.diamonds, 0, Number.MAX_VALUE) * floorWithin(meta.repeatCount, 1);
  // A product beyond the safe integers counts as 0 too.
  return Number.isSafeInteger(coins) ? coins : 0;
}

/**
 * A `docTu` of 0 turns `doc` off for every gift.
 */
export const ritualFor = (
  gift: Omit<TempleEffectFields['nghi-le'], 'bac' | 'doc'>,
  docTu: number,
): TempleEffectBody<'nghi-le'> => ({
  loai: 'nghi-le',
  bac: bacNghiLe(gift.xu),
  ...gift,
  doc: docTu > 0 && gift.xu >= docTu,
});
