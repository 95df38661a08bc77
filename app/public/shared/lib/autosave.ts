import { Pause } from './delayed-save.ts';
import { isPageEnding } from './page-end.ts';

/** Something else may have to end first, or the cloud be away. */
const RETRY_MS = 5000;

/**
 * Saves a whole form after a pause, or when the page is left. Saves and the other calls about the same data never
 * overlap, and a save that falls into a call is made up for after it. `save` reports its own failures.
 */
export class Autosave {
  /** A save or another call is under way. */
  isBusy = false;
  private readonly pause = new Pause(() => void this.now(false));
  private readonly delayMs: number;
  private readonly save: (byHand: boolean) => Promise<void>;

  constructor(delayMs: number, save: (byHand: boolean) => Promise<void>) {
    this.delayMs = delayMs;
    this.save = save;
  }

  /** Starts the pause anew. */
  later(delayMs = this.delayMs): void {
    this.pause.start(delayMs);
  }

  /** After a save that failed. */
  again(): void {
    this.later(RETRY_MS);
  }

  async now(byHand = true): Promise<void> {
    this.cancel();
    if (isPageEnding()) await this.save(byHand);
    else if (this.isBusy) this.later();
    else await this.alone(() => this.save(byHand));
  }

  cancel(): void {
    this.pause.cancel();
  }

  /** Runs the call unless another is under way. */
  async alone<Result>(call: () => Promise<Result>): Promise<Result | undefined> {
    if (this.isBusy) return undefined;
    this.isBusy = true;
    try {
      return await call();
    } finally {
      this.isBusy = false;
    }
  }
}
