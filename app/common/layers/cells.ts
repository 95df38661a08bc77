// What the overlay and its admin page both read from a layout.
import type { GiftCell, GiftList, OverlayLayersState } from '../../types/layers.ts';

export const DEFAULT_BOARD_TITLE = 'BXH Tap Tap';

export const cellsOf = (list: Pick<GiftList, 'o'>): GiftCell[] => list.o.filter(cell => cell !== null);

/** The columns or rows that a list has along the way it scrolls. */
export const scrollSpan = ({ cuon, cot, hang }: GiftList): number => (cuon === 'doc' ? hang : cot);

export interface FoundCell {
  list: GiftList;
  index: number;
  cell: GiftCell;
}

export function timO(lists: readonly GiftList[], id: string | null): FoundCell | undefined {
  for (const list of lists) {
    const index = list.o.findIndex(cell => cell?.id === id);
    if (index >= 0) return { list, index, cell: list.o[index]! };
  }
  return undefined;
}

export const cellText = ({ nhan, ten }: GiftCell): string => nhan || ten || 'Quà';

/** The number under a cell. */
export const cellNumber = ({ config, tong }: OverlayLayersState, id: string): number =>
  tong[id]?.[config.qua.so === 'so-luong' ? 'soLuong' : 'giaTri'] ?? 0;
