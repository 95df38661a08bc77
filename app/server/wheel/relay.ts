import type { EventChannel } from '../core/event-channel.ts';
import type { VongQuay } from './vong-quay.ts';

export function relayWheel(io: EventChannel, vongQuay: VongQuay): void {
  vongQuay.on('update', state => io.emit('vong-quay', state));
  vongQuay.on('quay', spin => io.emit('vong-quay-quay', spin));
  vongQuay.on('lich-su', history => io.emit('vong-quay-lich-su', history));
  vongQuay.on('ket-thuc', () => io.emit('vong-quay-ket-thuc'));
}
