// The limits of the wheel's slot sets and rules, and what of a set is spun.
import type { WheelConfig, WheelSlotSet } from '../../types/wheel.ts';

export const GIOI_HAN = {
  SO_CAU_HINH: 18,
  TOI_DA_O: 18,
  TOI_THIEU_O: 2,
  /** The most spins that one gift event starts. */
  LUOT_MOT_LAN: 10,
  TOI_DA_KICH_HOAT: 30,
} as const;

/** Of a set's title and of each slot. */
export const LONGEST_SET_TEXT = 40;

export const setNumbered = ({ cauHinh }: Pick<WheelConfig, 'cauHinh'>, number: number): WheelSlotSet =>
  cauHinh[number - 1] ?? { tieuDe: '', o: [] };

export const filledSlots = ({ o }: WheelSlotSet): string[] => o.filter(text => text !== '');

export const withoutEmptyEnd = (texts: readonly string[]): string[] =>
  texts.slice(0, texts.map(Boolean).lastIndexOf(true) + 1);
