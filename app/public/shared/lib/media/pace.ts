/** The server waits two seconds longer for an end than it was told. */
const LATE_MS = 1000;

/** Knows when a clip or sound has fallen behind what was told of its end: a busy machine starts late, and stalls. */
export class Pace {
  private endsAt = Number.POSITIVE_INFINITY;

  expect(secondsLeft: number): void {
    this.endsAt = performance.now() + secondsLeft * 1000;
  }

  isBehind(secondsLeft: number): boolean {
    return performance.now() + secondsLeft * 1000 > this.endsAt + LATE_MS;
  }
}
