import { systemClock } from '../../../common/clock.ts';
import { every } from '../../../common/timers.ts';
import type { Channel } from './channel.ts';

const HEARTBEAT_MS = 4000;

export interface Presence {
  register(): void;
  heartbeat(): void;
}

/**
 * Keeps an overlay page in the server's registry: it registers on every connect and beats while connected.
 * A page that is left disconnects; one that the Back button brings back connects again.
 */
export function keepRegistered(channel: Channel, { register, heartbeat }: Presence): void {
  channel.on('connect', register);
  every(systemClock, HEARTBEAT_MS, 'heartbeat', () => channel.connected && heartbeat());
  window.addEventListener('pagehide', () => channel.disconnect());
  window.addEventListener('pageshow', ({ persisted }) => persisted && channel.connect());
}
