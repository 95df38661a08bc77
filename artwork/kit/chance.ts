/*
 * A repeatable stream of random numbers: both methods advance one shared state, so an added or
 * moved call changes the results after it.
 */
import { mix } from './shapes.ts';

export interface Chance {
  between(low: number, high: number): number;
  pick<Item>(items: readonly Item[]): Item;
}

/** The same seed gives the same picture at every run (mulberry32). */
export function seeded(seed: number): Chance {
  let state = seed;
  const next = (): number => {
    state = (state + 0x6d2b79f5) | 0;
    let bits = Math.imul(state ^ (state >>> 15), state | 1);
    bits ^= bits + Math.imul(bits ^ (bits >>> 7), bits | 61);
    return ((bits ^ (bits >>> 14)) >>> 0) / 2 ** 32;
  };
  return {
    between: (low, high) => mix(low, high, next()),
    // The draw stays below 1, so the index stays below the length.
    pick: items => items[Math.floor(next() * items.length)]!,
  };
}
