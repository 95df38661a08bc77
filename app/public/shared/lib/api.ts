// The one way in which page scripts ask the server.
import { asFields } from '../../../common/fields.ts';
import { isPageEnding, orPageEnd } from './page-end.ts';
import { inTurn, laneOf } from './take-turns.ts';
import { noticeUnstored } from './unstored-notice.ts';
import { pageWaking } from './waking.ts';

/** The browser refuses requests that are to outlive their page once they are larger than this together. */
const MOST_KEPT_ALIVE_BYTES = 60_000;

/** A press that a phone has slept over is not meant any more. */
const OLDEST_CHANGE_MS = 10_000;

/** Without it, a browser that brings a page back answers from its cache, which may hold what older versions let it keep. */
const FRESH = { 'cache-control': 'no-cache' };

let keptAliveBytes = 0;

export interface ApiOptions {
  /** Without one: POST when there is a body, else GET. */
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Goes out as JSON, form data as it is. */
  body?: unknown;
  /** What the user reads when a refusal brings no sentence of its own. */
  fallback?: string;
  /** The same for a request without any answer; the fallback when left out. */
  unreachable?: string;
  signal?: AbortSignal;
  /** What comes of it, the server announces: its answer is only a refusal, and holds no connection until the end. */
  isAnnounced?: boolean;
}

export interface ApiReply<Data> {
  ok: boolean;
  /** 0 when no answer came, or a success that is cut off or no JSON: it confirms nothing. */
  status: number;
  /** The parsed body; an empty object when it is empty. Its type holds only while `ok`. */
  data: Data;
  /** The sentence for the user, empty when all went well. */
  error: string;
  /** True with status 0: never a refusal. */
  noAnswer: boolean;
}

export async function callApi<Data = unknown>(
  path: string,
  options: ApiOptions = {},
): Promise<ApiReply<Data>> {
  const fallback = options.fallback ?? 'Có lỗi xảy ra';
  const answer = await exchange(path, options).catch(() => null);
  if (!answer) {
    const error = options.unreachable ?? fallback;
    return { ok: false, status: 0, data: {} as Data, error, noAnswer: true };
  }
  const { ok, status, data } = answer;
  const { error } = asFields(data);
  const sentence = typeof error === 'string' && error ? error : fallback;
  return { ok, status, data: (data ?? {}) as Data, error: ok ? '' : sentence, noAnswer: false };
}

/** A failed request with the sentence for the user, and with the reply's fields for who branches on them. */
export class ApiError extends Error {
  readonly reply: ApiReply<unknown>;

  constructor(reply: ApiReply<unknown>) {
    super(reply.error);
    this.reply = reply;
  }
}

/**
 * The app or the cloud has said no. Who could not be reached, or asks for a login first, has refused nothing: the same
 * may succeed later.
 */
export function isRefusal(error: unknown): boolean {
  if (!(error instanceof ApiError)) return false;
  const { status, data } = error.reply;
  return status >= 400 && status < 500 && status !== 401 && asFields(data)['matMang'] !== true;
}

/** The body of a successful reply; anything else throws. */
export async function callApiOrThrow<Data = unknown>(path: string, options: ApiOptions = {}): Promise<Data> {
  const reply = await callApi<Data>(path, options);
  if (!reply.ok) throw new ApiError(reply);
  return reply.data;
}

function exchange(path: string, options: ApiOptions) {
  const { body, signal } = options;
  const lane = isPageEnding() ? null : laneOf(path, body);
  const ask = async (request: RequestInit) => {
    if (!isPageEnding()) await awakeFor(request);
    const response = await fetch(path, request);
    noticeUnstored(response);
    const { ok, status } = response;
    return { ok, status, data: await readBody(response) };
  };
  const send = () => {
    const request = requestOf(options);
    // What takes long would hold a connection that the next page needs.
    return lane && !isPageEnding() ? ask(request) : outlivingPage(request, ask);
  };
  return inTurn(lane, send, signal);
}

/** What goes out as a phone wakes could take a connection that has died. */
async function awakeFor({ method }: RequestInit): Promise<void> {
  const askedAt = Date.now();
  await orPageEnd(pageWaking().whenAwake());
  if (method !== 'GET' && Date.now() - askedAt > OLDEST_CHANGE_MS) throw new Error('Asked too long ago');
}

/**
 * A change that still waits for a connection is not lost when its page is left. A press without a body is: newer
 * browsers cannot take back what outlives its page, and it would act after it was reported as failed.
 */
async function outlivingPage<Answer>(
  request: RequestInit,
  ask: (request: RequestInit) => Promise<Answer>,
): Promise<Answer> {
  const { body } = request;
  const bytes = typeof body === 'string' ? new Blob([body]).size : Number.POSITIVE_INFINITY;
  if (keptAliveBytes + bytes > MOST_KEPT_ALIVE_BYTES) return ask(request);
  keptAliveBytes += bytes;
  try {
    return await ask({ ...request, keepalive: true });
  } finally {
    keptAliveBytes -= bytes;
  }
}

async function readBody(response: Response): Promise<unknown> {
  try {
    return JSON.parse((await response.text()) || '{}');
  } catch (error) {
    if (response.ok) throw error;
    return {}; // a refusal needs no words
  }
}

function requestOf({ method, body, signal, isAnnounced }: ApiOptions): RequestInit {
  const request: RequestInit = {
    method: method ?? (body === undefined ? 'GET' : 'POST'),
    cache: 'no-store',
    signal: signal ?? null,
  };
  if (body === undefined) return { ...request, headers: FRESH };
  if (body instanceof FormData) return { ...request, body };
  // Nobody will read the answer, so no connection should stay open for it.
  const isAlone = isPageEnding() || isAnnounced;
  const headers = { 'content-type': 'application/json', ...(isAlone && { prefer: 'respond-async' }) };
  return { ...request, body: JSON.stringify(body), headers };
}
