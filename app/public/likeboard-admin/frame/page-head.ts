// What stands above the sections: whether the room is live, and the overlay's address for OBS.
import type { ReaderStatus, ReaderStatusName } from '../../../types/live.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { copyOnClick } from '../../shared/lib/copy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import type { StatusLine } from '../../shared/lib/reader-status.ts';

const COPIED_MS = 1500;

/**
 * Stands for each status that has no entry in the table below, such as 'idle'.
 */
const OFF_AIR = ['Chưa LIVE', 'badge-neutral'] as const;

/**
 * The 'connected' text ends in "@" because the badge puts the username straight after it; a
 * missing username leaves the bare "@".
 */
const BADGES: Partial<Record<ReaderStatusName, readonly [text: string, style: string]>> = {
  connecting: ['Đang kết nối...', 'badge-warn'],
  connected: ['Đang LIVE: @', 'badge-ok'],
  reconnecting: ['Đang kết nối lại...', 'badge-warn'],
  disconnected: ['Đã ngắt kết nối', 'badge-neutral'],
  error: ['Lỗi kết nối', 'badge-danger'],
};

function drawBadge({ status = 'idle', username }: StatusLine): void {
  const [text, style] = BADGES[status] ?? OFF_AIR;
  const badge = byId('status-badge');
  badge.className = `badge shrink-0 ${style}`;
  // The old dot and text are replaced together. A string given here becomes a text node, so a
  // username is not read as markup.
  badge.replaceChildren(
    el('span', { className: 'badge-dot' }),
    status === 'connected' ? text + (username ?? '') : text,
  );
}

export async function startPageHead(socket: Channel): Promise<void> {
  const address = byId<HTMLInputElement>('board-url');
  // Built on the origin this page was opened under, so the host and port are the ones the admin
  // used.
  address.value = `${location.origin}/morvantine/lopphu.live`;
  copyOnClick(byId('btn-copy'), address, 'Đã chép', COPIED_MS);

  const reader = new Announced<StatusLine>(drawBadge);
  // The listener is attached before the request goes out, so a status announced while the answer
  // is under way is heard too.
  socket.on('connection-status', reader.hear);
  const take = reader.ask();
  const { ok, data } = await callApi<ReaderStatus>('/api/connection');
  // An answer that is not ok is handed on as an empty status, which the badge reads as 'idle'.
  take(ok ? data : {});
}
