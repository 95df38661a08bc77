import type { Clock } from '../../../common/clock.ts';

/**
 * Saves a whole form after a pause. Saves and the other calls about the same data never overlap, and a save
 * that falls into a call is made up for after it. `save` reports its own failures.
 */
export class Autosave {
  /** A save or another call is under way. */
  isBusy = false;
  private isOwed = false;
  private stopTimer = () => {};
  private readonly clock: Clock;
  private readonly delayMs: number;
  private readonly save: (byHand: boolean) => Promise<void>;

  constructor(clock: Clock, delayMs: number, save: (byHand: boolean) => Promise<void>) {
    this.clock = clock;
    this.delayMs = delayMs;
    this.save = save;
  }

  /** Starts the pause anew. */
  later(delayMs = this.delayMs): void {
    this.stopTimer();
    this.stopTimer = this.clock.after(delayMs, () => void this.now(false));
  }

  async now(byHand = true): Promise<void> {
    this.cancel();
    if (this.isBusy) this.isOwed = true;
    else await this.alone(() => this.save(byHand));
  }

  cancel(): void {
    this.stopTimer();
    this.isOwed = false;
  }

  /** Runs the call unless another is under way. */
  async alone<Result>(call: () => Promise<Result>): Promise<Result | undefined> {
    if (this.isBusy) return undefined;
    this.isBusy = true;
    try {
      return await call();
    } finally {
      this.isBusy = false;
      if (this.isOwed) this.later();
    }
  }
}
