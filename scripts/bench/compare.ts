/** One round of one side; gives its median. */
export type Side = () => Promise<number>;

/** Medians over all rounds. */
export interface Comparison {
  measured: number;
  base: number;
}

const ROUNDS = 5;

export function median(values: number[]): number {
  const sorted = values.toSorted((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}

/** The two sides take turns, so that whatever else the machine does meets both. */
export async function compare(measured: Side, base: Side, rounds = ROUNDS): Promise<Comparison> {
  const results: [number, number][] = [];
  for (let round = 0; round < rounds; round++) results.push([await measured(), await base()]);
  return { measured: median(results.map(([own]) => own)), base: median(results.map(([, other]) => other)) };
}
