// What is chosen in a gift picker.
import { boDau } from '../../../../common/fold-text.ts';
import type { GiftRow } from '../../../../types/rows.ts';
import { foldedNames, type GiftPick } from './gift-list.ts';

/** The chosen gifts in the order in which they were chosen. */
export type Selection = Map<string, GiftPick>;

const keyOf = ({ id, ten }: GiftPick): string => (id ? `#${id}` : `@${boDau(ten)}`);
export const pickOf = (gift: GiftRow): GiftPick => ({ id: gift.id || null, ten: gift.name });
const nameKeys = (gift: GiftRow): string[] => foldedNames(gift).map(name => `@${name}`);

export const selectionOf = (picks: readonly GiftPick[]): Selection =>
  new Map(picks.map(pick => [keyOf(pick), { id: pick.id || null, ten: pick.ten }]));

/** A pick from before ids were stored still marks every gift of its name. */
export const isPicked = (selection: Selection, gift: GiftRow): boolean =>
  [keyOf(pickOf(gift)), ...nameKeys(gift)].some(key => selection.has(key));

export function togglePick(selection: Selection, gift: GiftRow): void {
  const pick = pickOf(gift);
  if (selection.delete(keyOf(pick))) return;
  const oldPicks = nameKeys(gift).filter(key => selection.delete(key));
  if (oldPicks.length === 0) selection.set(keyOf(pick), pick);
}
