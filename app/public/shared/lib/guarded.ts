// One broken block of a page costs only itself.

/** Gives what `run` gives. A failure, also a later one of its promise, is logged under the name. */
export function guarded<Result>(name: string, run: () => Result): Result | undefined {
  const report = (error: unknown) => console.error(`[${name}]`, error);
  try {
    const result = run();
    if (result instanceof Promise) result.catch(report);
    return result;
  } catch (error) {
    report(error);
    return undefined;
  }
}

/**
 * Starts the blocks of a page in the order written, and gives what each start gave; a block that failed is
 * absent. `const { board } = startBlocks({ board: () => startBoard(channel), … })`
 */
export function startBlocks<Starts extends Record<string, () => unknown>>(
  starts: Starts,
): { [Name in keyof Starts]: ReturnType<Starts[Name]> | undefined } {
  const started = Object.entries(starts).map(([name, start]) => [name, guarded(name, start)]);
  return Object.fromEntries(started);
}
