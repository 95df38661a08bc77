// Cleaners of what viewers and the cloud send. The cloud refuses half characters, so texts are cut by code points.
import { catChu, soTrongKhoang } from '../../common/clean.ts';
import { TIKTOK_RE, withoutAt } from '../../common/tiktok-id.ts';

export const chu = (value: unknown, length: number): string =>
  typeof value === 'string' ? catChu(value.trim(), length) : '';

/** Like `chu` for what may also come as a number: a code, an id. */
export const labelOf = (value: unknown, length: number): string =>
  chu(typeof value === 'number' ? String(value) : value, length);

/** One line without control characters. */
export const lineOf = (value: unknown, length: number): string =>
  catChu(
    labelOf(value, Number.MAX_SAFE_INTEGER)
      .replace(/[\p{Cc}\s]+/gu, ' ')
      .trim(),
    length,
  );

/** Rounded down into the limits; what is no number gives the lower one. */
export const floorWithin = (value: unknown, min: number, max = Number.MAX_SAFE_INTEGER): number =>
  Math.floor(soTrongKhoang(value, min, max, min));

export const lowerVi = (text: string): string => text.toLocaleLowerCase('vi');

export function tiktokIdCua(value: unknown): string | null {
  const id = withoutAt(labelOf(value, 100)).toLowerCase();
  return TIKTOK_RE.test(id) ? id : null;
}

export const webPicture = (value: unknown): string | null =>
  typeof value === 'string' && /^https?:\/\//i.test(value) ? value.slice(0, 600) : null;

export const timeOf = (value: unknown): number | null => (Number.isFinite(value) ? (value as number) : null);
