// What each cell of the gift lists has received in this session.
import { amountOf } from '../../common/clean.ts';
import { type Fields, isFields } from '../../common/fields.ts';
import { cellsOf } from '../../common/layers/cells.ts';
import type { GiftCell, GiftCellTotal, OverlayLayoutConfig } from '../../types/layers.ts';

export const tatCaO = (config: OverlayLayoutConfig): GiftCell[] => config.danhSach.flatMap(cellsOf);

export class CellTotals {
  private readonly totals = new Map<string, GiftCellTotal>();

  cong(cellId: string, count: number, diamonds: number): void {
    const { giaTri = 0, soLuong = 0 } = this.totals.get(cellId) ?? {};
    this.totals.set(cellId, { giaTri: giaTri + diamonds, soLuong: soLuong + count });
  }

  /** Whether there was anything to clear. */
  clear(): boolean {
    const hadTotals = this.totals.size > 0;
    this.totals.clear();
    return hadTotals;
  }

  /** A cell that is gone, or counts another gift now, starts again; one that moved or has a new label does not. */
  follow(before: GiftCell[], now: GiftCell[]): void {
    const cellsNow = new Map(now.map(cell => [cell.id, cell]));
    for (const { id, giftId, ten } of before) {
      const cell = cellsNow.get(id);
      if (cell?.giftId !== giftId || cell.ten !== ten) this.totals.delete(id);
    }
  }

  restore(stored: Fields, cells: GiftCell[]): void {
    for (const { id } of cells) {
      const total = stored[id];
      if (!isFields(total)) continue;
      this.totals.set(id, { giaTri: amountOf(total['giaTri']), soLuong: amountOf(total['soLuong']) });
    }
  }

  byCell(): Record<string, GiftCellTotal> {
    return Object.fromEntries(this.totals);
  }
}
