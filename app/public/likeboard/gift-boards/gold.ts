import { cellsOf } from '../../../common/layers/cells.ts';
import type { GiftList, OverlayLayersState } from '../../../types/layers.ts';

/** The cells of a list that are always gold. A tie keeps the leader among `before`, so the gold does not jump. */
export function tinhVang(list: GiftList, { config, tong }: OverlayLayersState, before: string[]): string[] {
  const cells = cellsOf(list);
  if (config.qua.noiBat === 'chon') return cells.filter(cell => cell.vang).map(cell => cell.id);
  if (config.qua.noiBat !== 'dan-dau') return [];
  const worth = (id: string) => tong[id]?.giaTri ?? 0;
  const ids = cells.map(cell => cell.id);
  const highest = Math.max(0, ...ids.map(worth));
  const leaders = highest > 0 ? ids.filter(id => worth(id) === highest) : [];
  return [...leaders.filter(id => before.includes(id)), ...leaders].slice(0, 1);
}
