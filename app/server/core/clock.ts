/** Time as a collaborator, so that tests can let hours pass at once. */
export interface Clock {
  now(): number;
  /** Runs once after the delay, without keeping the process alive; returns the way to cancel it. */
  after(delayMs: number, run: () => void): () => void;
}

export const systemClock: Clock = {
  now: Date.now,
  after(delayMs, run) {
    const timer = setTimeout(run, delayMs).unref();
    return () => clearTimeout(timer);
  },
};
