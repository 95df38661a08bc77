import { wait } from '../../../common/waiting.ts';
import { callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { timeLimit } from '../../shared/lib/time-limit.ts';
import { pageWaking } from '../../shared/lib/waking.ts';

const TIMEOUT_MS = 10_000;
const QUICK_MS = 500;
/** Who got no quick answer presses again, and means the same press. */
const IMPATIENT_MS = 700;
const LOST = 'Mất kết nối tới server';

interface PressedBoard {
  pending: Set<number>;
  changed: () => void;
  /** Settles once what the board shows is true; false when it cannot be known. */
  whenTrue: () => Promise<boolean>;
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
  const pressedAt = Date.now();
  const ageMs = () => Date.now() - pressedAt;
  const signal = timeLimit(TIMEOUT_MS);
  const given = new Promise<false>(resolve => signal.addEventListener('abort', () => resolve(false)));
  const isTrue = await Promise.race([whenTrue(), given]);
  const hasWaited = ageMs() > QUICK_MS;
  const error = isTrue ? await send(pathOf(), refusal, signal) : LOST;
  if (signal.aborted) pageWaking().makeSure(); // the line may have died, and the next press needs one that lives
  // After a sleep the marks tell what has become of it.
  if (error && ageMs() < 2 * TIMEOUT_MS) thongBao(error);
  if (hasWaited) await wait(IMPATIENT_MS);
  pending.delete(id);
  changed();
}

async function send(path: string, refusal: string, signal: AbortSignal): Promise<string> {
  const { error } = await callApi(path, { method: 'POST', fallback: refusal, unreachable: LOST, signal });
  return error;
}
