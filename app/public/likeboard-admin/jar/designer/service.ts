import type { JarDesignJob } from '../../../../types/jar.ts';
import { callApiOrThrow } from '../../../shared/lib/api.ts';
import { byId } from '../../../shared/lib/dom.ts';
import { timeLimit } from '../../../shared/lib/time-limit.ts';

export const DESIGNS_PATH = '/api/hu-qua-ai';

/** Longer than the relay waits for the cloud. */
const ANSWER_LIMIT_MS = 30_000;

/** A POST when there is a body. A 401 here is the cloud's answer, and shown like any other. */
export const askDesigner = <Data>(path: string, body?: object): Promise<Data> =>
  callApiOrThrow<Data>(DESIGNS_PATH + path, {
    body,
    fallback: 'Không thực hiện được yêu cầu.',
    signal: timeLimit(ANSWER_LIMIT_MS),
  });

export const isPending = ({ trangThai }: JarDesignJob): boolean =>
  trangThai !== 'XONG' && trangThai !== 'LOI';

/** The card's one line of status. */
export function say(text: string): void {
  byId('hu-ai-bao').textContent = text;
}

/** `crypto.randomUUID` is missing on a page that another machine opened over plain http. */
export function newRequestId(): string {
  const digits = crypto.getRandomValues(new Uint8Array(36));
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place, at) =>
    (place === 'x' ? digits[at]! % 16 : 8 + (digits[at]! % 4)).toString(16),
  );
}
