// No login stands before the event channel, so no connection may cost the show more than an overlay ever does.
import type { Server, Socket } from 'engine.io';
import { type Clock, systemClock } from '../../common/clock.ts';

/** An overlay in a busy show sends a few dozen. */
const MOST_MESSAGES_A_SECOND = 300;
/** A full jar alone is two megabytes. */
const MOST_UNREAD_BYTES = 32_000_000;
/** A burst is handed over at once, and a page on a busy machine needs a while for it. */
const READING_MS = 10_000;

function end(connection: Socket): void {
  console.warn('[kenh] Đã ngắt một kết nối gửi quá nhiều hoặc không đọc gì.');
  connection.close(true);
  connection.request.socket.destroy(); // a polite end would wait, with all that is unread, for an answer
}

function limitMessages(connection: Socket, clock: Clock): void {
  let count = 0;
  let since = clock.steady();
  connection.on('packet', () => {
    if (clock.steady() - since > 1000) [count, since] = [0, clock.steady()];
    if (++count === MOST_MESSAGES_A_SECOND) end(connection);
  });
}

function limitUnread(connection: Socket, clock: Clock): void {
  let unreadBytes = 0;
  let readAllAt = clock.steady();
  connection.on('packetCreate', ({ data }: { data?: string | Buffer }) => {
    if (connection.transport.writable) [unreadBytes, readAllAt] = [0, clock.steady()];
    unreadBytes += data?.length ?? 0;
    if (unreadBytes > MOST_UNREAD_BYTES && clock.steady() - readAllAt > READING_MS) end(connection);
  });
}

export function guardFromFloods(channel: Server, clock = systemClock): void {
  channel.on('connection', (connection: Socket) => {
    limitMessages(connection, clock);
    limitUnread(connection, clock);
  });
}
