// What the game scenes show and where their parts stand. An event's options and result may hold anything.
import { asFields, type Fields } from '../../../common/fields.ts';
import { clamp } from '../../../common/numbers.ts';

/** The share of its frame after which a card shows the outcome. */
export const REVEAL_AT = 0.65;

export const WHEEL_STOPS_AT = 0.72;
const DUCKS_STOP_AT = 0.68;
const DUCK_START = 8;

const WHEEL_ITEMS = [
  'Một bài hát',
  'Một lời chúc',
  'Thả tim',
  'Gửi lời yêu',
  'Thử thách',
  'Cười thật tươi',
  'Kể chuyện',
  'Bất ngờ',
];

export const textOr = (value: unknown, fallback: string): string =>
  (typeof value === 'string' && value) || fallback;

/** A text as it is; of an object its label, else the other field. */
function labelOf(value: unknown, otherField: string, fallback: string): string {
  if (typeof value === 'string') return value;
  const fields = asFields(value);
  return textOr(fields['label'], textOr(fields[otherField], fallback));
}

export const answersOf = ({ answers }: Fields): string[] | null =>
  Array.isArray(answers) ? answers.map(answer => labelOf(answer, 'text', '')) : null;

/** The result names its winner by position or by name; -1 when it names none. */
export const winnerAmong = (names: string[], { index, winner }: Fields): number =>
  Number.isInteger(index) ? (index as number) : names.indexOf(winner as string);

export function wheelSlices({ wheelItems, customSlice }: Fields): string[] {
  const slices = Array.isArray(wheelItems) && wheelItems.length >= 2 ? wheelItems : WHEEL_ITEMS;
  const custom = customSlice && !wheelItems ? [customSlice] : [];
  return [...slices, ...custom].map(slice => labelOf(slice, 'name', 'Bất ngờ'));
}

/** Degrees: five turns, then on until the middle of the winning slice is under the pointer. */
export function wheelAngle(
  slices: number,
  { index }: Fields,
  progress: number,
  standsStill: boolean,
): number {
  const winner = Number.isInteger(index) ? clamp(index as number, 0, slices - 1) : 0;
  const final = 1800 + 360 - ((winner + 0.5) * 360) / slices;
  if (standsStill) return progress >= REVEAL_AT ? final : 0;
  return final * (1 - (1 - Math.min(1, progress / WHEEL_STOPS_AT)) ** 3);
}

/** Per cent of the lane. */
export function duckPlace(lane: number, winner: number, progress: number): number {
  const end = lane === winner ? 85 : 72 - 3 * lane;
  return DUCK_START + (end - DUCK_START) * Math.min(1, progress / DUCKS_STOP_AT);
}

export const diceCount = (options: Fields): number =>
  Math.floor(clamp(Number(options['diceCount']) || 2, 1, 3));

export function dieFace({ dice }: Fields, die: number): string {
  const pips: unknown = Array.isArray(dice) ? dice[die] : null;
  return '⚀⚁⚂⚃⚄⚅'[Number(pips) - 1] ?? '?';
}
