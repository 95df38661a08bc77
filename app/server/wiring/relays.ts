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
  const { io, chua, donate, live, likeLeaderboard, lopPhu, vongQuay, vinhDanh, vaoPhong, soXu } = modules;
  // First: the temple reads the like board before the pages hear of it.
  relayTemple(io, chua, donate, likeLeaderboard);
  relayLikeBoard(io, likeLeaderboard);
  relayLayers(io, lopPhu);
  relayWheel(io, vongQuay, live);
  relayHonour(io, vinhDanh);
  relayRoomEntry(io, vaoPhong, soXu, live);
  relayDonations(io, donate);
}
