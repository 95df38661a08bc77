// The one way in which page scripts ask the server.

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
  /** The request outlives a page that is closed right after it; the browser allows that for small bodies. */
  keepalive?: boolean;
}

export interface ApiReply<Data> {
  ok: boolean;
  /** 0 when no answer came at all. */
  status: number;
  /** The parsed body; an empty object when there is none to read. Its type holds only while `ok`. */
  data: Data;
  /** The sentence for the user, empty when all went well. */
  error: string;
  /** The server could not be reached: true is never a refusal. */
  noAnswer: boolean;
}

export async function callApi<Data = unknown>(
  path: string,
  options: ApiOptions = {},
): Promise<ApiReply<Data>> {
  const fallback = options.fallback ?? 'Có lỗi xảy ra';
  let response: Response;
  try {
    response = await fetch(path, requestOf(options));
  } catch {
    const error = options.unreachable ?? fallback;
    return { ok: false, status: 0, data: {} as Data, error, noAnswer: true };
  }
  const data = await response.json().catch(() => ({}));
  const sentence = typeof data?.error === 'string' && data.error ? data.error : fallback;
  const { ok, status } = response;
  return { ok, status, data: data ?? {}, error: ok ? '' : sentence, noAnswer: false };
}

/** A failed request with the sentence for the user, and with the reply's fields for who branches on them. */
export class ApiError extends Error {
  readonly reply: ApiReply<unknown>;

  constructor(reply: ApiReply<unknown>) {
    super(reply.error);
    this.reply = reply;
  }
}

/** The body of a successful reply; anything else throws. */
export async function callApiOrThrow<Data = unknown>(path: string, options: ApiOptions = {}): Promise<Data> {
  const reply = await callApi<Data>(path, options);
  if (!reply.ok) throw new ApiError(reply);
  return reply.data;
}

function requestOf({ method, body, signal, keepalive = false }: ApiOptions): RequestInit {
  const request: RequestInit = {
    method: method ?? (body === undefined ? 'GET' : 'POST'),
    cache: 'no-store',
    signal: signal ?? null,
    keepalive,
  };
  if (body === undefined) return request;
  if (body instanceof FormData) return { ...request, body };
  return { ...request, body: JSON.stringify(body), headers: { 'content-type': 'application/json' } };
}
