// The cleaners of configuration that comes from outside: from a request, an imported file or the store.
// Each gives a usable value whatever it is handed.
import { clamp, readNumber } from './numbers.ts';

/** Unlike `readNumber`, null, false and a blank text are 0 here, and true is 1. */
export function toNumber(value: unknown): number {
  const isBlank = value === null || (typeof value === 'string' && value.trim() === '');
  return isBlank || typeof value === 'boolean' ? Number(value) : readNumber(value);
}

/** The nearest number within the limits; the fallback is taken as it is. */
export function soTrongKhoang(value: unknown, min: number, max: number, fallback: number): number {
  const number = toNumber(value);
  return Number.isFinite(number) ? clamp(number, min, max) : fallback;
}

export const soNguyen = (value: unknown, min: number, max: number, fallback: number): number =>
  Math.round(soTrongKhoang(value, min, max, fallback)) + 0; // never -0

/** A count or a price: never below 0, and 0 when it is no number. */
export const amountOf = (value: unknown): number => soTrongKhoang(value, 0, Number.MAX_SAFE_INTEGER, 0);

export const flagOf = (value: unknown, fallback: boolean): boolean =>
  typeof value === 'boolean' ? value : fallback;

export function chon<Choice, Fallback = Choice>(
  value: unknown,
  allowed: readonly Choice[],
  fallback: Fallback,
): Choice | Fallback {
  return allowed.includes(value as Choice) ? (value as Choice) : fallback;
}

/** With the "u" flag this finds only halves that stand alone. */
const HALF_CHARACTER = /[\uD800-\uDFFF]/gu;

/** After one of these in a name, "500 xu" reads "ux 005". Names in Arabic or Hebrew need none. */
const TURNING_MARKS = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

/** More than four on a letter draw a column over the rows above. Joiners between them change nothing. */
const SURPLUS_ACCENTS = /((?:\p{M}\p{Cf}*){4})(?:\p{M}\p{Cf}*)+/gu;

/** A text of outsiders as it may stand on a picture, beside other texts. */
export const legible = (text: string): string =>
  text.replace(HALF_CHARACTER, '').replace(TURNING_MARKS, '').replace(SURPLUS_ACCENTS, '$1');

/** A text, trimmed, of at most `length` UTF-16 units, as input fields count; half an emoji is dropped. */
export const chuoi = (value: unknown, length: number): string =>
  typeof value === 'string' ? legible(value).trim().slice(0, length).replace(HALF_CHARACTER, '') : '';

/** At most `length` whole characters, trimmed after the cut. */
export const catChu = (text: string, length: number): string =>
  [...legible(text).slice(0, length * 2)].slice(0, length).join('').trim();

const LONGEST_ID = 32;

/** An id that is safe in markup and addresses; may be empty. */
export function maSach(value: unknown): string {
  const text = value == null || typeof value === 'object' ? '' : String(value);
  return chuoi(text, LONGEST_ID).replace(/[^\w-]/g, '');
}

/** A new id: the prefix, the time and four random digits, all in base 36. */
export function taoMa(prefix: string, now = Date.now(), random: () => number = Math.random): string {
  const digits = Math.floor(random() * 36 ** 4).toString(36);
  return prefix + now.toString(36) + digits.padStart(4, '0');
}

const LONGEST_ADDRESS = 800;

/** The address of a picture that may go on air: of the web or of this server, never data or script. */
export function lamSachAnh(value: unknown): string | null {
  const address = chuoi(value, LONGEST_ADDRESS);
  return /^(https?:\/\/|\/)/i.test(address) ? address : null;
}
