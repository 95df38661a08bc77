// One gift has many names: TikTok's page, the catalogue and both name tables may each call it differently,
// and all of them must meet the name that the streamer typed.
import { oncePer } from '../../common/once-per.ts';
import type { LiveEvent } from '../../types/live.ts';
import type { CatalogueGift } from '../../types/rows.ts';
import { gifts } from '../store/index.ts';
import { TEN_GOC, TEN_VIET } from './gift-names.ts';

/** Accents stay: "Hoa hồng" and "Hoa hong" are two names. */
export const chuanTen = (value: unknown): string =>
  String(value ?? '')
    .trim()
    .toLowerCase();

// The English table goes first; object keys that are whole numbers come in rising order.
const idsByName = Map.groupBy(
  [...Object.entries(TEN_GOC), ...Object.entries(TEN_VIET)].map(([id, name]) => ({
    id,
    key: chuanTen(name),
  })),
  entry => entry.key,
);

const rowOfGiftId = oncePer(({ meta }: LiveEvent): CatalogueGift | null =>
  meta?.giftId ? (gifts.get(meta.giftId) ?? null) : null,
);

/** Every normalised name that the event's gift may carry. */
export const tenCuaQua = oncePer((evt: LiveEvent): ReadonlySet<string> => {
  const { value, meta } = evt;
  const id = meta?.giftId;
  const known = id ? [rowOfGiftId(evt)?.name, TEN_GOC[id], TEN_VIET[id]] : [];
  return new Set([value, ...known].map(chuanTen).filter(name => name !== ''));
});

/** The catalogue's row for a gift name in any language; of several gifts with that name the cheapest. */
export function timQuaTheoTen(name: string): CatalogueGift | null {
  const exact = gifts.findByName(name);
  if (exact) return exact;
  for (const { id } of idsByName.get(chuanTen(name)) ?? []) {
    const row = gifts.get(id);
    if (row) return row;
  }
  return null;
}

/** The catalogue's row for the gift of an event: by its id, else by its name. */
export const quaCuaSuKien = oncePer(
  (evt: LiveEvent): CatalogueGift | null =>
    rowOfGiftId(evt) ?? (evt.value ? timQuaTheoTen(String(evt.value)) : null),
);
