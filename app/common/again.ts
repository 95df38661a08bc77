// A failure is no result: whatever could not be done while a line or the app was down is done again.
import { type Clock, systemClock } from './clock.ts';
import { wait } from './waiting.ts';

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;

/** Works until it succeeds, ever more seldom; undefined once nobody wants the result any more. */
export async function atLast<Result>(
  work: () => Promise<Result>,
  isWanted: () => boolean = () => true,
  clock: Clock = systemClock,
): Promise<Result | undefined> {
  for (let pauseMs = FIRST_PAUSE_MS; isWanted(); pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS)) {
    try {
      return await work();
    } catch {
      // The next try may tell more.
      await wait(pauseMs, clock);
    }
  }
  return undefined;
}

/**
 * Does the work once for each key. What fails, or gives nothing, is done anew for the next caller, and so is what is no
 * longer among the results.
 */
export function remembered<Key, Rest extends unknown[], Result>(
  work: (key: Key, ...rest: Rest) => Promise<Result>,
  results = new Map<Key, Promise<Result>>(),
): (key: Key, ...rest: Rest) => Promise<Result> {
  return (key, ...rest) => {
    const known = results.get(key);
    if (known) return known;
    const result = work(key, ...rest);
    results.set(key, result);
    const forget = () => results.get(key) === result && results.delete(key);
    result.then(value => value ?? forget(), forget);
    return result;
  };
}
