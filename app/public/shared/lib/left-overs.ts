import { isLeftOver } from '../../../common/left-over.ts';
import type { FromLive } from '../../../types/live.ts';
import type { Channel } from './channel.ts';

/** Rids a page of what an earlier LIVE has left: as the next one begins, or as the page comes back to it. */
export const dropLeftOvers = (
  channel: Channel,
  drop: (isDropped: (effect: FromLive) => boolean) => void,
): unknown => channel.on('live-begin', begin => drop(effect => isLeftOver(effect, begin)));
