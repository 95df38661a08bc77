// The way into the LIVE room and out of it. How it goes, the server announces as "connection-status".
import { handleIn, NO_TIKTOK_ID, readUsername } from '../../../common/tiktok-id.ts';
import type { TikTokAccountState } from '../../../types/live.ts';
import type { Announced } from './announced.ts';
import { type ApiReply, callApi } from './api.ts';
import { thongBao } from './layers/toast.ts';

const answers = {
  method: 'POST',
  fallback: 'Kết nối thất bại',
  unreachable: 'Mất kết nối tới app.',
  isAnnounced: true,
} as const;

export const enterRoom = (username: string): Promise<ApiReply<unknown>> =>
  callApi('/api/connection/connect', { ...answers, body: { username } });

export const leaveRoom = (): Promise<ApiReply<unknown>> =>
  callApi('/api/connection/disconnect', { ...answers, body: {} });

/** The user name in a field, which then shows just that. Without one the user is told, and null comes back. */
export function usernameIn(field: HTMLInputElement, whenEmpty: string): string | null {
  const username = readUsername(field.value);
  if (username) field.value = username;
  else {
    thongBao(handleIn(field.value) ? NO_TIKTOK_ID : whenEmpty);
    field.focus();
  }
  return username;
}

/** Asks which account Chrome holds; the answer may take long. */
export async function readAccount(account: Announced<TikTokAccountState>): Promise<void> {
  const take = account.ask();
  const { ok, data } = await callApi<TikTokAccountState>('/api/controls/account');
  if (ok) take(data);
}
