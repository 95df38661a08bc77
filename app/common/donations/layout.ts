// Where the card and the ticker stand and how loud the overlay is. A field that is no number gives its default.
import type { CardPlacement, DonateVolumes, TickerPlacement } from '../../types/donations.ts';
import { soTrongKhoang } from '../clean.ts';
import { asFields } from '../fields.ts';
import { roundTo } from '../numbers.ts';

/**
 * A list is read as its text, so [30] counts as "30". Null and blank text are 0 and not the
 * fallback: a width of null becomes 20, its minimum, not 70. Rounding comes last and cannot leave
 * the range, since the limits used here lie on the steps themselves.
 */
const inSteps = (value: unknown, min: number, max: number, fallback: number, decimals: number): number =>
  roundTo(soTrongKhoang(Array.isArray(value) ? String(value) : value, min, max, fallback), decimals);

/**
 * Only a missing `enabled` defaults to true; null, 1 or "true" switch the ticker off.
 */
export function cleanTicker(value?: unknown): TickerPlacement {
  const { enabled = true, x, y, width, scale } = asFields(value);
  return {
    enabled: enabled === true,
    x: inSteps(x, 0, 100, 50, 1),
    y: inSteps(y, 0, 95, 3, 1),
    width: inSteps(width, 20, 100, 70, 1),
    scale: inSteps(scale, 0.6, 2, 1, 2),
  };
}

export function cleanCard(value?: unknown): CardPlacement {
  const { x, y, scale } = asFields(value);
  return {
    x: inSteps(x, 0, 100, 50, 1),
    y: inSteps(y, 0, 100, 50, 1),
    scale: inSteps(scale, 0.4, 1.6, 1, 2),
  };
}

export function cleanAmLuong(value?: unknown): DonateVolumes {
  const { giong, chuong } = asFields(value);
  return { giong: inSteps(giong, 0, 200, 100, 0), chuong: inSteps(chuong, 0, 200, 100, 0) };
}
