/*
 * Forwards each state that the honour module emits to the event channel.
 */
import type { EventChannel } from '../core/event-channel.ts';
import type { VinhDanh } from './vinh-danh.ts';

export function relayHonour(io: EventChannel, vinhDanh: VinhDanh): void {
  vinhDanh.on('update', state => io.emit('vinh-danh', state));
}
