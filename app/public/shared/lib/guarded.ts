// One broken block of a page costs only itself.
import { guarded } from '../../../common/guarded.ts';

export { guarded };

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
