// What the controls of a gift list make of it. Each gives the fields to save, or nothing when it cannot be done.
import { cellsOf, scrollSpan } from '../../../common/layers/cells.ts';
import { GIOI_HAN } from '../../../common/layers/limits.ts';
import { clamp } from '../../../common/numbers.ts';
import type { GiftList } from '../../../types/layers.ts';

const { TOI_DA_COT, TOI_DA_HANG } = GIOI_HAN;

export type ListChange = Partial<GiftList> | undefined;

/** Takes as many columns as it needs to lose no cell. */
export function withKind(list: GiftList, kieu: GiftList['kieu']): ListChange {
  if (kieu === list.kieu) return undefined;
  const slots = list.cot * list.hang;
  const cot = clamp(Math.ceil(slots / TOI_DA_HANG), kieu === 'thanh' ? 1 : Math.min(3, slots), TOI_DA_COT);
  return { kieu, cot, hang: Math.ceil(slots / cot), o: cellsOf(list) };
}

const holdsCells = (list: GiftList, cot: number, hang: number): boolean =>
  cot >= 1 && cot <= TOI_DA_COT && hang >= 1 && hang <= TOI_DA_HANG && cot * hang >= cellsOf(list).length;

/** Cells keep their row and column; those of a cut column take the first empty slots. */
export function doiCot(list: GiftList, cot: number): ListChange {
  if (!holdsCells(list, cot, list.hang)) return undefined;
  const cut = cellsOf({ o: list.o.filter((_, index) => index % list.cot >= cot) });
  const o = Array.from({ length: cot * list.hang }, (_, index) => {
    const [row, column] = [Math.floor(index / cot), index % cot];
    return (column < list.cot && list.o[row * list.cot + column]) || cut.shift() || null;
  });
  return { cot, o };
}

/** The server pads a new row, and moves the cells of a cut one up. */
export const withRows = (list: GiftList, hang: number): ListChange =>
  holdsCells(list, list.cot, hang) ? { hang } : undefined;

/** Shows less than everything, so that there is something to scroll to. */
export function withScroll(list: GiftList, cuon: GiftList['cuon']): ListChange {
  if (cuon === list.cuon) return undefined;
  if (cuon === 'tat') return { cuon };
  return { cuon, hien: clamp(list.hien, 1, scrollSpan({ ...list, cuon }) - 1) };
}

export const shownAtOnce = (list: GiftList): number => Math.min(list.hien, scrollSpan(list));

export const withShown = (list: GiftList, hien: number): ListChange =>
  hien >= 1 && hien <= scrollSpan(list) ? { hien } : undefined;

export function withSwapped({ o }: GiftList, cellId: string, to: number): ListChange {
  const from = o.findIndex(cell => cell?.id === cellId);
  if (from < 0 || from === to || to >= o.length) return undefined;
  return { o: o.map((_, index) => o[index === from ? to : index === to ? from : index] ?? null) };
}

const SPEEDS = [25, 45, 80];

/** A tie goes to the slower one. */
export const nearestSpeed = (speed: number): number =>
  SPEEDS.reduce((best, next) => (Math.abs(next - speed) < Math.abs(best - speed) ? next : best));

/** Single seconds for short times, fives for long ones. */
export const steppedGlow = (seconds: number, way: -1 | 1): number =>
  seconds + way * (seconds <= (way < 0 ? 11 : 10) ? 1 : 5);
