/** One round of one side; gives its median. */
export type Side = () => Promise<number>;

export interface Comparison {
  measured: number;
  base: number;
  /** When it is not the figure's own. */
  unit?: string;
}

/** A figure that is taken of several things has a line for each. */
export type Lines = Record<string, Comparison>;

const ROUNDS = 5;

export function median(values: number[]): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}

/** By the medians over all rounds. */
export const comparisonOf = (rounds: [measured: number, base: number][]): Comparison => ({
  measured: median(rounds.map(([measured]) => measured)),
  base: median(rounds.map(([, base]) => base)),
});

/** The two sides take turns, so that whatever else the machine does meets both. */
export async function compare(measured: Side, base: Side, count = ROUNDS): Promise<Comparison> {
  const rounds: [number, number][] = [];
  for (let round = 0; round < count; round++) rounds.push([await measured(), await base()]);
  return comparisonOf(rounds);
}
