// Timers on a clock. What their callbacks throw is logged under the given step, and the timer goes on.
import type { Clock } from './clock.ts';
import { guarded } from './guarded.ts';

/** Runs again and again, first after one period; returns the way to stop, which `run` itself may call. */
export function every(clock: Clock, periodMs: number, step: string, run: () => unknown): () => void {
  const beat = () => {
    cancel = clock.after(periodMs, beat);
    guarded(step, run);
  };
  let cancel = clock.after(periodMs, beat);
  return () => cancel();
}

export interface Coalesced {
  /** Asks for a run, unless one is already waiting. */
  request(): void;
  /** Does a waiting run now. */
  flush(): void;
  cancel(): void;
  readonly isWaiting: boolean;
}

/** Many requests cost one run, `delayMs` after the first of them. */
export function coalesce(clock: Clock, delayMs: number, step: string, run: () => unknown): Coalesced {
  let stopTimer: (() => void) | undefined;
  const cancel = () => {
    stopTimer?.();
    stopTimer = undefined;
  };
  const flush = () => {
    if (!stopTimer) return;
    cancel();
    guarded(step, run);
  };
  return {
    request() {
      stopTimer ??= clock.after(delayMs, flush);
    },
    flush,
    cancel,
    get isWaiting() {
      return stopTimer !== undefined;
    },
  };
}
