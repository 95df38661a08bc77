import { isLeftOver } from '../../../common/left-over.ts';
import type { FromLive } from '../../../types/live.ts';
import type { Channel } from './channel.ts';

/** Rids a page of what a LIVE that is over has left, also when the page learns of its end only as it returns. */
export const dropLeftOvers = (
  channel: Channel,
  drop: (isDropped: (effect: FromLive) => boolean) => void,
): unknown => channel.on('live-over', over => drop(effect => isLeftOver(effect, over)));
