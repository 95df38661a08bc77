import { callApi } from './api.ts';
import { timeLimit } from './time-limit.ts';

const READ_LIMIT_MS = 8000;

/** One of the server's lists; undefined when the read fails. */
export async function readRows<Row>(path: string): Promise<Row[] | undefined> {
  const { ok, data } = await callApi<Row[]>(path, { signal: timeLimit(READ_LIMIT_MS) });
  return ok && Array.isArray(data) ? data : undefined;
}
