// The cards' defaults, and the cleaning that every write and load passes.
import { chon, soNguyen } from '../../common/clean.ts';
import { asFields, type Fields } from '../../common/fields.ts';
import { CARD_SIZE, LOWEST_RANK, MOST_CARDS, TEXT_LENGTHS } from '../../common/honour/cards.ts';
import type { ShippedFrameCode } from '../../common/honour/shipped-frames.ts';
import type { HonourCard, HonourConfig } from '../../types/honour.ts';
import { KHUNG_CO_SAN } from './catalogue.ts';
import { handleOf, textOf } from './values.ts';

/**
 * What cleaning needs from outside: the frame codes that a card may name, and a source of ids.
 * lamSach asks newId again until an id is free, so repeated calls must not keep giving the same
 * one.
 */
export interface Cleaning {
  frameCodes: string[];
  newId(): string;
}

const PODIUM_FRAMES: ShippedFrameCode[] = ['hoa-long-de-vuong', 'thien-than-bach-kim', 'hac-ung-hoang-kim'];
const FRAME_BELOW_PODIUM: ShippedFrameCode = 'tu-phuong-ma-thuat';

/**
 * Ranks beyond the podium list share one frame: rank 4 reads index 3, finds nothing and gets
 * FRAME_BELOW_PODIUM.
 */
export const theMacDinh = (rank: number): HonourCard => ({
  id: `top${rank}`,
  ten: `Top ${rank}`,
  bat: true,
  cheDo: 'tu-dong',
  nguon: 'phien',
  hang: rank,
  tiktokId: '',
  tenHien: '',
  nhan: `TOP ${rank}`,
  duoi: 'xu',
  khung: PODIUM_FRAMES[rank - 1] ?? FRAME_BELOW_PODIUM,
  boCuc: 'doc',
  co: CARD_SIZE.usual,
});

export const defaultConfig = (): HonourConfig => ({ bat: true, the: [1, 2, 3].map(theMacDinh) });

/** What is not given comes from the previous card, and without one from the default card of rank 1. */
export function lamSachThe(
  given: unknown,
  { frameCodes, newId }: Cleaning,
  previous?: HonourCard,
): HonourCard {
  // Later spreads win, so a field counts as not given only when its key is absent. A key that is
  // present with a bad value hides the previous card's value, and the cleaning below then uses its
  // own fallback.
  const card: Partial<Record<keyof HonourCard, unknown>> = {
    ...theMacDinh(1),
    ...previous,
    ...asFields(given),
  };
  return {
    id: textOf(card.id, TEXT_LENGTHS.id) || newId(),
    ten: textOf(card.ten, TEXT_LENGTHS.ten) || 'Thẻ',
    bat: card.bat !== false,
    cheDo: card.cheDo === 'tay' ? 'tay' : 'tu-dong',
    nguon: chon(card.nguon, ['tuan', 'thang'] as const, 'phien' as const),
    hang: soNguyen(card.hang, 1, LOWEST_RANK, 1),
    tiktokId: handleOf(card.tiktokId),
    tenHien: textOf(card.tenHien, TEXT_LENGTHS.tenHien),
    nhan: textOf(card.nhan, TEXT_LENGTHS.nhan),
    duoi: chon(card.duoi, ['nhan', 'ca-hai', 'khong'] as const, 'xu' as const),
    khung: chon(card.khung, frameCodes, KHUNG_CO_SAN[0].ma),
    boCuc: card.boCuc === 'ngang' ? 'ngang' : 'doc',
    co: soNguyen(card.co, CARD_SIZE.min, CARD_SIZE.max, CARD_SIZE.usual),
    kieuKhung: card.kieuKhung === 'tinh' ? 'tinh' : 'dong',
  };
}

export function lamSach({ bat, the: given }: Fields, cleaning: Cleaning): HonourConfig {
  // An empty list stays empty; only something that is not a list brings back the three default
  // cards.
  const cards: unknown[] = Array.isArray(given) ? given.slice(0, MOST_CARDS) : defaultConfig().the;
  const the = cards.map(card => lamSachThe(card, cleaning));
  // The first holder of an id keeps it and later ones are renamed. Two cards sent without ids both
  // start as top1, so the second gets a new id.
  const taken = new Set<string>();
  for (const card of the) {
    while (taken.has(card.id)) card.id = cleaning.newId();
    taken.add(card.id);
  }
  return { bat: bat !== false, the };
}
