/*
 * Tells every listener on the channel, at each change, whether donations are enabled.
 */
import type { EventChannel } from '../core/event-channel.ts';
import type { Donate } from './donate.ts';

export function relayDonations(io: EventChannel, donate: Donate): void {
  donate.on('change', () => io.emit('donate-status', { enabled: donate.enabled }));
}
