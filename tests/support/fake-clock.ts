import type { Clock } from '../../app/server/core/clock.ts';

/** A clock that stands still until the test lets time pass. */
export class FakeClock implements Clock {
  private time = Date.UTC(2026, 11, 1);
  private readonly timers = new Set<{ due: number; run: () => void }>();

  now = (): number => this.time;

  after(delayMs: number, run: () => void): () => void {
    const timer = { due: this.time + delayMs, run };
    this.timers.add(timer);
    return () => this.timers.delete(timer);
  }

  tick(ms: number): void {
    const end = this.time + ms;
    for (;;) {
      const next = [...this.timers].filter(({ due }) => due <= end).sort((a, b) => a.due - b.due)[0];
      if (!next) break;
      this.time = next.due;
      this.timers.delete(next);
      next.run();
    }
    this.time = end;
  }
}
