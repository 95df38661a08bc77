// Feature modules know nothing of the event channel: each feature's relay turns its events into broadcasts.
import type { Modules } from '../modules.ts';
import { relayRoomEntry } from '../room-entry/relay.ts';

export function relayModuleEvents(modules: Modules): void {
  relayRoomEntry(modules);
}
