// Feature modules know nothing of the event channel: each feature's relay turns its events into broadcasts.

import { relayDonations } from '../donations/relay.ts';
import { relayHonour } from '../honour/relay.ts';
import { relayLayers } from '../layers/relay.ts';
import { relayLikeBoard } from '../likeboard/relay.ts';
import type { Modules } from '../modules.ts';
import { relayRoomEntry } from '../room-entry/relay.ts';
import { relayTemple } from '../temple/relay.ts';
import { relayWheel } from '../wheel/relay.ts';

export function relayModuleEvents(modules: Modules): void {
  relayTemple(modules); // first: the temple reads the like board before the pages hear of it
  relayLikeBoard(modules);
  relayLayers(modules);
  relayWheel(modules);
  relayHonour(modules);
  relayRoomEntry(modules);
  relayDonations(modules);
}
