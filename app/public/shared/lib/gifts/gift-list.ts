// What pages do with the list of gifts: group it by name, find a chosen gift again, write its price.
import { boDau } from '../../../../common/fold-text.ts';
import { oncePer } from '../../../../common/once-per.ts';
import type { GiftRow } from '../../../../types/rows.ts';

/** A gift that the user chose; old settings remember only the name. */
export interface GiftPick {
  id: string | null;
  ten: string;
}

/** All gifts of one name; the other fields are the first one's. */
export interface GiftGroup extends GiftRow {
  minPrice: number | null;
  maxPrice: number | null;
}

/** Several gifts share a name at different prices, and rules that match by name take them as one. */
export function nhomTheoTen(gifts: readonly GiftRow[]): GiftGroup[] {
  const groups = new Map<string, GiftGroup>();
  for (const gift of gifts) {
    const price = gift.diamond_count;
    const group = groups.get(gift.name);
    if (!group) {
      groups.set(gift.name, { ...gift, minPrice: price, maxPrice: price });
      continue;
    }
    if (price != null) {
      group.minPrice = Math.min(group.minPrice ?? price, price);
      group.maxPrice = Math.max(group.maxPrice ?? price, price);
    }
    group.image_url ||= gift.image_url;
  }
  return [...groups.values()];
}

/** "5", "1–399", or nothing for a price not learnt yet. The coin is drawn by the tile. */
export function nhanGia(gift: GiftRow | GiftGroup): string {
  const lowest = 'minPrice' in gift ? gift.minPrice : gift.diamond_count;
  const highest = 'maxPrice' in gift ? gift.maxPrice : gift.diamond_count;
  if (lowest == null) return '';
  return lowest === highest ? String(lowest) : `${lowest}–${highest}`;
}

/** The name and the other names of a gift, folded. */
export const foldedNames = oncePer((gift: GiftRow): string[] =>
  [gift.name, ...(gift.ten_khac ?? [])].map(boDau),
);

/** The catalogue's row of a chosen gift: by id, else by any of its names, one with a picture first. */
export function timQua(catalogue: readonly GiftRow[], pick: { id?: unknown; ten?: unknown }): GiftRow | null {
  if (!Array.isArray(catalogue)) return null;
  const id = String(pick?.id ?? '');
  const byId = id && catalogue.find(gift => String(gift.id) === id);
  if (byId) return byId;
  const name = boDau(pick?.ten).trim();
  if (!name) return null;
  const named = catalogue.filter(gift => foldedNames(gift).includes(name));
  return named.find(gift => gift.image_url) ?? named[0] ?? null;
}
