/*
 * Forwards the four events of the overlay model to the event channel, renaming all of them but
 * `hu-tro-choi`.
 */
import type { EventChannel } from '../core/event-channel.ts';
import type { LopPhu } from './lop-phu.ts';

export function relayLayers(io: EventChannel, lopPhu: LopPhu): void {
  lopPhu.on('update', state => io.emit('lop-phu', state));
  lopPhu.on('hu', drop => io.emit('hu-qua', drop));
  lopPhu.on('hu-du', contents => io.emit('hu-qua-du', contents));
  lopPhu.on('hu-tro-choi', turn => io.emit('hu-tro-choi', turn));
}
