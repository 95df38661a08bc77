import { setImmediate as settle } from 'node:timers/promises';
import type { Clock } from '../../app/common/clock.ts';

/** A clock that stands still until the test lets time pass. */
export class FakeClock implements Clock {
  private time = 0;
  /** In December wherever the tests run. */
  private date = Date.UTC(2026, 11, 2);
  private readonly timers = new Set<{ due: number; run: () => void }>();

  now = (): number => this.date + this.time;
  steady = (): number => this.time;

  /** Somebody sets the machine's date; no time passes. */
  jump(ms: number): void {
    this.date += ms;
  }

  after(delayMs: number, run: () => void): () => void {
    const timer = { due: this.time + delayMs, run };
    this.timers.add(timer);
    return () => this.timers.delete(timer);
  }

  tick(ms: number): void {
    const end = this.time + ms;
    while (this.runNext(end));
  }

  /** Like `tick`, for code that awaits: promises settle before each next timer. */
  async pass(ms: number): Promise<void> {
    const end = this.time + ms;
    do await settle();
    while (this.runNext(end));
  }

  /** Runs the earliest timer that is due by `end`; without one, the time is then `end`. */
  private runNext(end: number): boolean {
    const next = [...this.timers].filter(({ due }) => due <= end).sort((a, b) => a.due - b.due)[0];
    this.time = next?.due ?? end;
    if (!next) return false;
    this.timers.delete(next);
    next.run();
    return true;
  }
}
