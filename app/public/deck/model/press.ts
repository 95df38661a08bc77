import { callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { timeLimit } from '../../shared/lib/time-limit.ts';

const TIMEOUT_MS = 10_000;

interface PressedBoard {
  pending: Set<number>;
  changed: () => void;
  /** Settles once what the board shows is true. */
  whenTrue: () => Promise<void>;
}

/**
 * Sends the press of a tile. Until the server has answered, the tile is pending, and another press of it is
 * ignored: it would undo the first one.
 */
export async function pressOnce(
  id: number,
  pathOf: () => string,
  refusal: string,
  { pending, changed, whenTrue }: PressedBoard,
): Promise<void> {
  if (pending.has(id)) return;
  pending.add(id);
  changed();
  const signal = timeLimit(TIMEOUT_MS);
  await Promise.race([whenTrue(), new Promise(resolve => signal.addEventListener('abort', resolve))]);
  pending.add(id); // tiles that were read anew know of no press
  const reply = await callApi(pathOf(), {
    method: 'POST',
    fallback: refusal,
    unreachable: 'Mất kết nối tới server',
    signal,
  });
  if (!reply.ok) thongBao(reply.error);
  pending.delete(id);
  changed();
}
