import type { Clock } from '../../common/clock.ts';

/** Nobody sets the date forward by so much in the middle of a show. */
const SHORTEST_NIGHT_MS = 2 * 60 * 60_000;

/** For Linux, whose steady clock stands still while the PC sleeps: a date that is hours ahead tells of a night. */
export function countingSleep(clock: Clock): Clock {
  const dateAhead = () => clock.now() - clock.steady();
  let knownAhead = dateAhead();
  let sleptMs = 0;
  return {
    now: () => clock.now(),
    steady() {
      const jumpMs = dateAhead() - knownAhead;
      knownAhead += jumpMs;
      if (jumpMs > SHORTEST_NIGHT_MS) sleptMs += jumpMs;
      return clock.steady() + sleptMs;
    },
    after: (delayMs, run) => clock.after(delayMs, run),
  };
}
