// The search that every gift field understands: a name with or without its marks, a price, a price range.
import { boDau } from '../../../../common/fold-text.ts';

/** null finds everything. */
export type GiftQuery = { tu: number; den: number } | { chu: string } | null;

/** Whatever a page lists as a gift: prices come under several names. */
export interface SearchableGift {
  name?: string | null;
  ten_khac?: readonly string[] | null;
  min?: number | null;
  max?: number | null;
  minPrice?: number | null;
  maxPrice?: number | null;
  diamond_count?: number | null;
  kimCuong?: number | null;
}

export const SEARCH_HINT = 'Tìm tên quà, hoặc gõ số xu (vd 99, 10-99)…';

const NUMBER = '[0-9][0-9.,\\s]*';
const ONE_PRICE = new RegExp(`^${NUMBER}$`);
const PRICE_RANGE = new RegExp(`^(${NUMBER})[-–~]\\s*(${NUMBER})?$`);

/** Dots, commas and blanks only group the digits: "1.000" is a thousand. */
const priceOf = (digits: string): number => Number(digits.replace(/[.,\s]/g, ''));

export function doc(search: unknown): GiftQuery {
  const text = String(search ?? '').trim();
  if (!text) return null;
  if (ONE_PRICE.test(text)) return { tu: priceOf(text), den: priceOf(text) };
  const range = PRICE_RANGE.exec(text);
  if (!range) return { chu: boDau(text) };
  const from = priceOf(range[1]!);
  const to = range[2] ? priceOf(range[2]) : Number.POSITIVE_INFINITY;
  return { tu: Math.min(from, to), den: Math.max(from, to) };
}

/** Parse the text once with `doc` when many gifts are asked. */
export function khop(gift: SearchableGift | null | undefined, search: GiftQuery | string): boolean {
  const query = typeof search === 'string' ? doc(search) : search;
  if (!query || !gift) return true;
  if ('chu' in query) return boDau([gift.name ?? '', ...(gift.ten_khac ?? [])].join(' ')).includes(query.chu);
  const low = gift.min ?? gift.minPrice ?? gift.diamond_count ?? gift.kimCuong;
  const high = gift.max ?? gift.maxPrice ?? gift.diamond_count ?? gift.kimCuong;
  return Number.isFinite(low) && high! >= query.tu && low! <= query.den;
}
