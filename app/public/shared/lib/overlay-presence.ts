import { systemClock } from '../../../common/clock.ts';
import { every } from '../../../common/timers.ts';
import type { Channel } from './channel.ts';

const HEARTBEAT_MS = 4000;

export interface Presence {
  register(): void;
  heartbeat(): void;
}

/** Keeps an overlay page in the server's registry: it registers on every connect and beats while connected. */
export function keepRegistered(channel: Channel, { register, heartbeat }: Presence): void {
  channel.on('connect', register);
  every(systemClock, HEARTBEAT_MS, 'heartbeat', () => channel.connected && heartbeat());
}
