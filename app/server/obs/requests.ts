// Requests on their way to OBS, each matched to its answer by an id.
import type WebSocket from 'ws';
import { asFields, type Fields } from '../../common/fields.ts';
import { OP } from './protocol.ts';

export const HET_GIO_YEU_CAU = 5000;

/** Unlike a refusal this leaves open whether OBS will still do it. */
export class NoAnswerError extends Error {
  constructor() {
    super('OBS không trả lời');
  }
}

interface Waiting {
  resolve(answer: Fields): void;
  reject(error: Error): void;
  timer: NodeJS.Timeout;
}

const waiting = new Map<string, Waiting>();

/** Counts on over reconnects, so that a late answer never meets a newer request. */
let serial = 0;

function take(requestId: string): Waiting | undefined {
  const request = waiting.get(requestId);
  waiting.delete(requestId);
  clearTimeout(request?.timer);
  return request;
}

export function send(socket: WebSocket, requestType: string, requestData: object): Promise<Fields> {
  const requestId = `vzl-${++serial}`;
  const { promise, resolve, reject } = Promise.withResolvers<Fields>();
  const fail = (error: Error) => take(requestId)?.reject(error);
  const timer = setTimeout(() => fail(new NoAnswerError()), HET_GIO_YEU_CAU);
  waiting.set(requestId, { resolve, reject, timer });
  try {
    socket.send(JSON.stringify({ op: OP.request, d: { requestType, requestId, requestData } }));
  } catch (error) {
    fail(error as Error);
  }
  return promise;
}

/** An answer that nobody waits for any more is dropped. */
export function settle(response: Fields): void {
  const request = take(String(response['requestId']));
  const status = asFields(response['requestStatus']);
  if (status['result'] === true) request?.resolve(asFields(response['responseData']));
  else request?.reject(new Error(String(status['comment'] || 'OBS từ chối yêu cầu')));
}

export function failAll(message: string): void {
  for (const requestId of [...waiting.keys()]) take(requestId)?.reject(new Error(message));
}
