/** Runs one step whose failure, thrown or rejected, is logged under its name and costs nothing else. */
export function guarded(step: string, run: () => unknown): void {
  const log = (error: unknown) => console.error(`[${step}]`, error);
  try {
    const result = run();
    if (result instanceof Promise) result.catch(log);
  } catch (error) {
    log(error);
  }
}

/** A list of named steps that run in their order. */
export type Steps<Given extends unknown[] = []> = [step: string, run: (...given: Given) => unknown][];

export function runSteps<Given extends unknown[]>(steps: Steps<Given>, ...given: Given): void {
  for (const [step, run] of steps) guarded(step, () => run(...given));
}
