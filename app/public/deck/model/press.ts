import type { PressWarning } from '../../../types/playback.ts';
import { goiApi } from '../../shared/lib/api.ts';

const TIMEOUT_MS = 10_000;

let lastWarning: string | undefined;

/** Not at every press: the notices would pile up over the tiles. */
function warn(text: string | undefined): void {
  if (text && text !== lastWarning) thongBao(text);
  lastWarning = text;
}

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
  const reply = await goiApi<PressWarning>(path, {
    method: 'POST',
    fallback: refusal,
    unreachable: 'Mất kết nối tới server',
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  if (!reply.ok) thongBao(reply.error);
  else warn(reply.data.canhBao);
  pending.delete(id);
  changed();
}
