import { callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

const TIMEOUT_MS = 10_000;

/**
 * Sends the press of a tile. Until the server has answered, the tile is pending, and another press of it is
 * ignored: it would undo the first one.
 */
export async function pressOnce(
  id: number,
  path: string,
  refusal: string,
  { pending, changed }: { pending: Set<number>; changed: () => void },
): Promise<void> {
  if (pending.has(id)) return;
  pending.add(id);
  changed();
  const reply = await callApi(path, {
    method: 'POST',
    fallback: refusal,
    unreachable: 'Mất kết nối tới server',
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  if (!reply.ok) thongBao(reply.error);
  pending.delete(id);
  changed();
}
