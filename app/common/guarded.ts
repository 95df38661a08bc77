/** Gives what one step gives. Its failure, thrown or rejected, is logged under its name and costs nothing else. */
export function guarded<Result>(step: string, run: () => Result): Result | undefined {
  const log = (error: unknown) => console.error(`[${step}]`, error);
  try {
    const result = run();
    if (result instanceof Promise) result.catch(log);
    return result;
  } catch (error) {
    log(error);
    return undefined;
  }
}

/** A list of named steps that run in their order. */
export type Steps<Given extends unknown[] = []> = [step: string, run: (...given: Given) => unknown][];

export function runSteps<Given extends unknown[]>(steps: Steps<Given>, ...given: Given): void {
  for (const [step, run] of steps) guarded(step, () => run(...given));
}
