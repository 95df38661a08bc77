// What is looked after once a minute, for as long as the process lives.
import { systemClock } from '../../common/clock.ts';
import { runSteps, type Steps } from '../../common/guarded.ts';
import { every } from '../../common/timers.ts';
import type { Modules } from '../modules.ts';

const TICK_MS = 60_000;

/** While the reader reconnects, the show goes on. */
const isOffAir = ({ tiktokConnection: reader }: Modules): boolean =>
  !['connected', 'reconnecting'].includes(reader.getStatus().status);

const TICK: Steps<[Modules]> = [
  ['live', modules => modules.live.noteEnd()],
  ['likeboard', modules => modules.likeLeaderboard.sweep()],
  ['lop-phu', modules => isOffAir(modules) && modules.lopPhu.hetPhienNeuIm()],
];

export const startTick = (modules: Modules, clock = systemClock): (() => void) =>
  every(clock, TICK_MS, 'tick', () => runSteps(TICK, modules));
