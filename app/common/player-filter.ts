// The player filter of a rule: who in the room may fire it. Stored as "" (everyone), "tim-doi", "super-fan"
// or "user:" and a list of @IDs.

import type { LiveEvent } from '../types/live.ts';
import type { TriggerRule } from '../types/rows.ts';
import { idTran } from './tiktok-id.ts';

export const USER_PREFIX = 'user:';

/** The @IDs of a typed list, each once, in the order typed. */
export function tachId(text: string): string[] {
  return [...new Set(text.split(/[\s,;]+/).map(idTran))].filter(id => id !== '');
}

/** The stored form of a filter, or null when the value is none. */
export function chuanNguoiChoi(value: unknown): string | null {
  if (value === undefined || value === null) return '';
  if (typeof value !== 'string') return null;
  const text = value.trim();
  if (text === '' || text === 'tim-doi' || text === 'super-fan') return text;
  const ids = text.startsWith(USER_PREFIX) ? tachId(text.slice(USER_PREFIX.length)) : [];
  return ids.length > 0 ? USER_PREFIX + ids.join(',') : null;
}

/** What is wrong with a filter, in the user's words, or null. */
export function loiNguoiChoi(value: unknown): string | null {
  if (chuanNguoiChoi(value) !== null) return null;
  return typeof value === 'string' && value.trim().startsWith(USER_PREFIX)
    ? 'Chọn "Theo user" thì phải nhập ít nhất một @ID TikTok'
    : 'Người chơi không hợp lệ';
}

/** Whether the rule's filter lets the event through; missing facts about the sender never do. */
export function khopNguoiChoi(
  rule: Pick<TriggerRule, 'event_type' | 'nguoi_choi'>,
  event: Pick<LiveEvent, 'meta'>,
): boolean {
  const filter = rule.nguoi_choi.trim();
  const { meta } = event;
  // A like threshold counts the likes of the whole room, and a test fire has no real sender.
  if (filter === '' || meta?.thu || rule.event_type === 'like') return true;
  if (filter === 'tim-doi') return Number(meta?.capTimDoi) >= 1;
  if (filter === 'super-fan') return Boolean(meta?.superFan);
  if (!filter.startsWith(USER_PREFIX)) return false;
  const id = idTran(meta?.uniqueId ?? '');
  return id !== '' && filter.slice(USER_PREFIX.length).split(',').includes(id);
}
