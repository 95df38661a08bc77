// What is looked after once a minute, for as long as the process lives.
import { systemClock } from '../../common/clock.ts';
import { runSteps, type Steps } from '../../common/guarded.ts';
import { every } from '../../common/timers.ts';
import type { Modules } from '../modules.ts';

const TICK_MS = 60_000;

const statusOf = (modules: Modules) => modules.tiktokConnection.getStatus().status;

/** A long live with few gifts is still alive. */
const isOnAir = (modules: Modules): boolean => statusOf(modules) === 'connected';

/** While the reader reconnects, the show goes on. */
const isOffAir = (modules: Modules): boolean => !isOnAir(modules) && statusOf(modules) !== 'reconnecting';

const TICK: Steps<[Modules]> = [
  ['likeboard', modules => modules.likeLeaderboard.sweep()],
  ['lop-phu', modules => isOnAir(modules) && modules.lopPhu.conSong()],
  ['vinh-danh', modules => isOnAir(modules) && modules.vinhDanh.conSong()],
  ['lop-phu', modules => isOffAir(modules) && modules.lopPhu.hetPhienNeuIm()],
];

export const startTick = (modules: Modules, clock = systemClock): (() => void) =>
  every(clock, TICK_MS, 'tick', () => runSteps(TICK, modules));
