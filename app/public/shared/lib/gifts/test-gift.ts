// One test gift that carries its count, as TikTok sends a streak: only then do rules on a value range see the
// whole value.
import { boDau } from '../../../../common/fold-text.ts';
import type { TestFireRequest } from '../../../../types/live.ts';
import type { GiftRow } from '../../../../types/rows.ts';
import { type ApiReply, callApi } from '../api.ts';
import { readCount } from '../counts.ts';

/** The cheapest gift that anyone can give, in the spellings that TikTok uses for it. */
const DEFAULT_GIFTS = ['heart me', 'heartme', 'tim toi', 'tha tim', 'tha tim cho toi'];

export const defaultTestGift = (catalogue: readonly GiftRow[]): GiftRow | undefined =>
  catalogue.find(gift => DEFAULT_GIFTS.includes(boDau(gift.name)));

/** What a count field means: at least one, also while it is empty. */
export const countOf = (field: HTMLInputElement): number => Math.max(1, readCount(field.value) || 1);

const LARGEST_COUNT = 9999;

export const countToFire = (field: HTMLInputElement): number => Math.min(LARGEST_COUNT, countOf(field));

export function fireTestGift(gift: { id: string; name: string }, count: number): Promise<ApiReply<unknown>> {
  const body: TestFireRequest = {
    event_type: 'gift',
    event_value: gift.name,
    gift_id: gift.id,
    repeat_count: count,
  };
  return callApi('/api/connection/test', { body });
}
