import { atLast } from '../../../common/again.ts';
import { Generations } from '../../../common/waiting.ts';

/**
 * Gives the way to read something now. A read that fails (`undefined`) is tried again until it succeeds or a newer
 * one has begun; what was read before stays meanwhile.
 */
export function insistentRead<Value>(
  read: () => Promise<Value | undefined>,
  take: (value: Value) => void,
): () => Promise<void> {
  const reads = new Generations();
  return async () => {
    const isNewest = reads.next();
    const value = await atLast(async () => (await read()) ?? Promise.reject(), isNewest);
    if (value !== undefined && isNewest()) take(value);
  };
}
