/** Time as a collaborator, so that tests can let hours pass at once. */
export interface Clock {
  /** The machine's date, which its user or a time server may set forward or back at any moment. */
  now(): number;
  /** Milliseconds since some fixed moment of this process: for everything that measures how long something took. */
  steady(): number;
  /** Runs once after the delay, without keeping the process alive; returns the way to cancel it. */
  after(delayMs: number, run: () => void): () => void;
}

/** The timer's own limit; a longer delay would end at once. */
const LONGEST_DELAY_MS = 2 ** 31 - 1;

export const systemClock: Clock = {
  now: () => Date.now(),
  steady: () => performance.now(),
  after(delayMs, run) {
    const timer = setTimeout(run, Math.min(delayMs, LONGEST_DELAY_MS));
    (timer as { unref?(): void }).unref?.(); // in a page it is only a number
    return () => clearTimeout(timer);
  },
};

/** A moment of the steady clock as a date, for what outlives the process. */
export const toDate = (clock: Clock, moment: number): number =>
  Math.round(clock.now() - (clock.steady() - moment));

/** The way back. A date in the future was written by a clock that was wrong, and counts as now. */
export const fromDate = (clock: Clock, date: number): number =>
  clock.steady() - Math.max(0, clock.now() - date);
