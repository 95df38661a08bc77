import { wait } from '../../../common/waiting.ts';

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 30_000;

/**
 * Gives the way to read something now. A read that fails (`undefined`) is tried again, more and more seldom, until
 * it succeeds or a newer one has begun; what was read before stays meanwhile.
 */
export function insistentRead<Value>(
  read: () => Promise<Value | undefined>,
  take: (value: Value) => void,
): () => Promise<void> {
  let newest = 0;
  return async () => {
    const turn = ++newest;
    for (let pauseMs = FIRST_PAUSE_MS; ; pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS)) {
      const value = await read();
      if (turn !== newest) return;
      if (value !== undefined) return take(value);
      await wait(pauseMs);
      if (turn !== newest) return;
    }
  };
}
