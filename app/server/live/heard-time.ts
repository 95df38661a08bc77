import type { Clock } from '../../common/clock.ts';

/** A running room sends something every few seconds; what a longer pause has on top of this was not heard. */
const LONGEST_PAUSE_MS = 5_000;

/**
 * Time in which the room was heard. It stands still while the line is down or stalls with its socket open: what
 * does not come then is neither over nor late.
 */
export class HeardTime {
  private readonly clock: Clock;
  private heardMs = 0;
  private lastFrameAt: number;

  constructor(clock: Clock) {
    this.clock = clock;
    this.lastFrameAt = clock.steady();
  }

  /** A frame has come, whatever it holds. */
  frame(): void {
    this.heardMs = this.now();
    this.lastFrameAt = this.clock.steady();
  }

  now(): number {
    return this.heardMs + Math.min(this.clock.steady() - this.lastFrameAt, LONGEST_PAUSE_MS);
  }
}
