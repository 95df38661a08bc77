// What is looked after once a minute, for as long as the process lives.
import { systemClock } from '../../common/clock.ts';
import { runSteps, type Steps } from '../../common/guarded.ts';
import { every } from '../../common/timers.ts';
import type { Modules } from '../modules.ts';

const TICK_MS = 60_000;

const TICK: Steps<[Modules]> = [];

export const startTick = (modules: Modules, clock = systemClock): (() => void) =>
  every(clock, TICK_MS, 'tick', () => runSteps(TICK, modules));
