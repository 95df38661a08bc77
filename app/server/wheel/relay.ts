/*
 * Passes the wheel engine's four events on to the pages' channel, marking each spin through the
 * live session with a flag that is false only for source `qua`.
 */
import type { EventChannel } from '../core/event-channel.ts';
import type { LiveSession } from '../live/live-session.ts';
import type { VongQuay } from './vong-quay.ts';

export function relayWheel(io: EventChannel, vongQuay: VongQuay, live: LiveSession): void {
  vongQuay.on('update', state => io.emit('vong-quay', state));
  vongQuay.on('quay', spin => io.emit('vong-quay-quay', live.mark(spin, spin.nguon !== 'qua')));
  vongQuay.on('lich-su', history => io.emit('vong-quay-lich-su', history));
  vongQuay.on('ket-thuc', () => io.emit('vong-quay-ket-thuc'));
}
