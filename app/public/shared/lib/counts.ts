// Coins, likes and đồng as people type them: also with the marks between thousands that the pages themselves write.
import { thongBao } from './layers/toast.ts';
import { setField, whenUntouched } from './touched.ts';

const GROUPED = /^\d{1,3}([., ])\d{3}(\1\d{3})*$/;

/** The digits of "10.000"; any other text as it is. */
export function withoutMarks(text: string): string {
  const typed = text.trim();
  return GROUPED.test(typed) ? typed.replace(/\D/g, '') : typed;
}

/** Null for an empty text, undefined for what is no whole number. */
export function readCount(text: string): number | null | undefined {
  const digits = withoutMarks(text);
  if (!digits) return null;
  return /^\d+$/.test(digits) ? Number(digits) : undefined;
}

export const notWhole = (text: string): string => `“${text}” không phải là một số nguyên`;

/**
 * Saves the count of a text field, null for an empty one. What is no number is refused, and the stored value comes
 * back then as after a save that gives false. Gives the way to draw the stored value.
 */
export function countField(
  field: HTMLInputElement,
  save: (count: number | null) => unknown,
  refuse = (text: string) => thongBao(text, 'loi'),
): (stored: number | null) => void {
  let stored = '';
  const drawStored = () => whenUntouched(field, () => setField(field, stored));
  field.onchange = async () => {
    const count = readCount(field.value);
    if (count === undefined) {
      refuse(notWhole(field.value));
      field.value = stored;
    } else if ((await save(count)) === false) drawStored();
  };
  return count => {
    stored = String(count ?? '');
    drawStored();
  };
}
