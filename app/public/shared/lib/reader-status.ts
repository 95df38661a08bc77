import type { ReaderStatus, ReaderStatusName } from '../../../types/live.ts';

const TRANG_THAI: Record<ReaderStatusName, string> = {
  idle: 'Chưa kết nối',
  connecting: 'Đang kết nối…',
  connected: 'Đang LIVE',
  reconnecting: 'Đang kết nối lại…',
  waiting: 'Đang chờ lên sóng',
  disconnected: 'Đã ngắt kết nối',
  error: 'Lỗi kết nối',
};

export type StatusLine = Partial<Pick<ReaderStatus, 'status' | 'username'>>;

/** "Đang LIVE @linh"; a page may name the place that tells more of an error. */
export function statusLineText(
  { status = 'idle', username }: StatusLine,
  errorText = TRANG_THAI.error,
): string {
  const text = status === 'error' ? errorText : (TRANG_THAI[status] ?? TRANG_THAI.idle);
  return username ? `${text} @${username}` : text;
}

/** Whether overlays take the room for live after this status; one on the way there changes nothing. */
export function isLiveAfter(status: ReaderStatusName, wasLive: boolean): boolean {
  if (status === 'connected') return true;
  return wasLive && status !== 'idle' && status !== 'disconnected' && status !== 'error';
}
