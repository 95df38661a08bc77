// How the tiles of the deck and of the sound board are read from requests: numbers only as JSON numbers, and
// nothing is written before every field has passed.
import type { Fields } from '../../common/fields.ts';
import { LABEL_MAX } from '../../common/tiles.ts';
import { UserError } from '../core/http.ts';
import { overlayChannels } from '../store/index.ts';

type Test = (value: unknown) => boolean;

/** A field, what it must satisfy when it is present, and the sentence for a value that does not. */
export type FieldCheck = [field: string, isValid: Test, refusal: string];

export function checkFields(fields: Fields, checks: FieldCheck[]): void {
  for (const [field, isValid, refusal] of checks) {
    const value = fields[field];
    if (value !== undefined && !isValid(value)) throw new UserError(400, refusal);
  }
}

export const isOneOf =
  (allowed: readonly unknown[]): Test =>
  value =>
    allowed.includes(value);

export const isWithin =
  (min: number, max: number): Test =>
  value =>
    typeof value === 'number' && value >= min && value <= max;

export const isWholeWithin =
  (min: number, max: number): Test =>
  value =>
    Number.isInteger(value) && isWithin(min, max)(value);

export const isId = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) >= 1;

export const isNullOr =
  (test: Test): Test =>
  value =>
    value === null || test(value);

/** The id of a row that is there, or null for none. */
export const isNullOrIn = (table: { get(id: number): unknown }): Test =>
  isNullOr(value => isId(value) && table.get(value) !== undefined);

const isDeckChannel = isNullOr(id => overlayChannels.get(id as number)?.kind === 'deck');

export const channelChecks = (wrongKind: string): FieldCheck[] => [
  ['channel_id', isNullOrIn(overlayChannels), 'channel_id không hợp lệ'],
  ['channel_id', isDeckChannel, wrongKind],
];

export const VOLUME_CHECK: FieldCheck = ['volume', isWithin(0, 100), 'volume phải từ 0 đến 100'];

export const LABEL_CHECK: FieldCheck = [
  'label',
  isNullOr(value => typeof value === 'string'),
  'label không hợp lệ',
];

/** Cut by whole characters: half an emoji would be stored as rubbish. */
export function cleanLabel(label: unknown): string | null | undefined {
  if (label === undefined) return undefined;
  const characters = [...String(label ?? '').trim()];
  return characters.slice(0, LABEL_MAX).join('') || null;
}
