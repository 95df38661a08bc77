// The rule editor's fields, by their ids.
import type { RuleAction } from '../../../types/rows.ts';
import { byId } from '../../shared/lib/dom.ts';

const field = (id: string) => byId<HTMLInputElement | HTMLSelectElement>(id);

export const fieldValue = (id: string): string => field(id).value;
export const setFieldValue = (id: string, value: unknown): void => {
  field(id).value = String(value ?? '');
};

export const chosenAction = () => fieldValue('rule-hanh-dong') as RuleAction;
export const chosenChannel = (): number | null => Number(fieldValue('rule-channel-id')) || null;

let openings = 0;

export const countOpening = (): void => void ++openings;

/** Gives the question whether the form still holds the same rule: what arrives late must not change the next. */
export function watchOpening(): () => boolean {
  const opening = openings;
  return () => opening === openings;
}
