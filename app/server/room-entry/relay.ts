/*
 * Forwards what the room entry engine and the coin ledger announce to the event channel. State and
 * turns go out at once, while the two busy lists pass through `coalesce`. The listeners are not
 * removed here, so a second call with the same objects would send everything twice.
 */
import { type Clock, systemClock } from '../../common/clock.ts';
import { coalesce } from '../../common/timers.ts';
import type { EventChannel } from '../core/event-channel.ts';
import type { SoXu } from '../gifts/coin-ledger.ts';
import type { LiveSession } from '../live/live-session.ts';
import type { VaoPhong } from './engine.ts';

// A crowded room changes both lists many times a second.
const RECENT_PAUSE_MS = 1000;
const TOP_PAUSE_MS = 3000;

export function relayRoomEntry(
  io: EventChannel,
  vaoPhong: VaoPhong,
  soXu: SoXu,
  live: Pick<LiveSession, 'mark'>,
  clock: Clock = systemClock,
): void {
  const recent = coalesce(clock, RECENT_PAUSE_MS, 'gan-day', () =>
    io.emit('vao-phong-gan-day', vaoPhong.ganDay),
  );
  // The list is read when it is sent, not when it was requested.
  const top = coalesce(clock, TOP_PAUSE_MS, 'top-xu', () => io.emit('vao-phong-top-xu', vaoPhong.topXu()));
  vaoPhong.on('update', state => io.emit('vao-phong', state));
  vaoPhong.on('vao', turn => io.emit('vao-phong-luot', live.mark(turn, turn.thu)));
  vaoPhong.on('gan-day', recent.request);
  soXu.on('doi', top.request);
}
