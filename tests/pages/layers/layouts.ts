// Small layouts for the tests of the screen overlay and its admin page.
import { FIXED_BLOCKS, khoiMacDinhDs } from '../../../app/common/layers/blocks.ts';
import { cauHinhMacDinh, DEFAULT_SCROLLING } from '../../../app/common/layers/defaults.ts';
import type { GiftCell, GiftList, GiftListOptions, OverlayLayersState } from '../../../app/types/layers.ts';

export const cellOf = (id: string, fields: Partial<GiftCell> = {}): GiftCell => ({
  ...{ id, giftId: `gift-${id}`, ten: id.toUpperCase(), nhan: '', anh: null, kimCuong: 1, vang: false },
  ...fields,
});

/** "ab. c.." is two rows of three slots with the cells a, b and c. */
export function listOf(slots: string, fields: Partial<GiftList> = {}): GiftList {
  const rows = slots.split(' ');
  const o = [...rows.join('')].map(id => (id === '.' ? null : cellOf(id)));
  const size = { cot: rows[0]!.length, hang: rows.length };
  return { id: 'ds1', ten: 'Thực đơn', kieu: 'luoi', ...size, ...DEFAULT_SCROLLING, o, ...fields };
}

export const slotsOf = ({ o, cot }: Pick<GiftList, 'o' | 'cot'>): string =>
  o.map((cell, index) => `${index > 0 && index % cot === 0 ? ' ' : ''}${cell?.id ?? '.'}`).join('');

/** Nothing but these lists is shown; each total is that many gifts of ten diamonds. */
export function stateOf(
  danhSach: GiftList[],
  gifts: Record<string, number> = {},
  options: Partial<GiftListOptions> = {},
): OverlayLayersState {
  const config = { ...cauHinhMacDinh(), danhSach };
  Object.assign(config.qua, options);
  for (const id of FIXED_BLOCKS) config.khoi[id].hien = false;
  for (const [index, { id }] of danhSach.entries()) config.khoi[id] = khoiMacDinhDs(index);
  const totals = Object.entries(gifts).map(([id, soLuong]) => [id, { soLuong, giaTri: soLuong * 10 }]);
  return { config, tong: Object.fromEntries(totals) };
}
