// Waits of step-by-step choreographies, and the way to tell that one has been overtaken.
import { type Clock, systemClock } from './clock.ts';

export const wait = (ms: number, clock: Clock = systemClock): Promise<void> =>
  new Promise(resolve => clock.after(ms, resolve));

/** What the work gives, or undefined when it takes longer than this. The work itself goes on. */
export function within<Result>(
  ms: number,
  work: Promise<Result>,
  clock: Clock = systemClock,
): Promise<Result | undefined> {
  return new Promise((resolve, reject) => {
    const cancel = clock.after(ms, () => resolve(undefined));
    work.then(resolve, reject).finally(cancel);
  });
}

/** Asked after every wait: false once somebody else has taken the stage. */
export type IsCurrent = () => boolean;

/** Whoever took the latest generation owns the stage. */
export class Generations {
  private latest = 0;

  /** Overtakes all earlier ones. */
  next(): IsCurrent {
    const own = ++this.latest;
    return () => own === this.latest;
  }
}
