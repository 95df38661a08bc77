// The way to the maker's service: its address, the token, the time limit, and what a failure is called.

import type { Clock } from '../../common/clock.ts';
import { MAKER_SERVICE_URL } from '../../common/cloud/addresses.ts';
import { asFields, type Fields } from '../../common/fields.ts';
import { parseJson } from '../../common/parse-json.ts';
import { type CloudError, type CloudErrorFlags, cloudError } from './cloud-error.ts';
import { type CloudSettings, SignIn } from './sign-in.ts';

const TIMEOUT_MS = 15_000;
const VOICE_TIMEOUT_MS = 60_000;

export const UNREADABLE_REPLY = 'Máy chủ trả lời không đọc được. Kiểm tra mạng rồi thử lại.';

export interface CloudOptions {
  settings: CloudSettings;
  clock: Clock;
  /** CLOUD_URL of the environment. */
  url?: string;
}

export interface RequestOptions {
  /** Without one: POST when there is a body, else GET. */
  method?: string;
  body?: unknown;
  /** False for the calls that need no sign-in. */
  auth?: boolean;
  /** A 401 or 403 is an ordinary failure, and the machine stays signed in. */
  giuPhien?: boolean;
}

/** Null when the body is cut off or no JSON; an empty one has no fields, and is readable all the same. */
async function readBody(response: Response): Promise<Fields | null> {
  const text = await response.text().catch(() => null);
  const parsed = text === '' ? {} : parseJson(text ?? '');
  return parsed === null ? null : asFields(parsed);
}

const sentenceIn = ({ error }: Fields): string => (typeof error === 'string' ? error : '');

/**
 * Only the service itself can refuse: a page of a proxy that says 400, 403 or 404 means that the service cannot be
 * reached now. No proxy says 401 in its place, and a 5xx refuses nothing.
 */
export async function failureOf(response: Response): Promise<CloudError> {
  const { status } = response;
  const reply = await readBody(response);
  if (!reply && status !== 401 && status < 500) return cloudError(UNREADABLE_REPLY, { pageStatus: status });
  const data = reply ?? {};
  return cloudError(sentenceIn(data) || `Máy chủ trả lỗi ${status}.`, { status, data });
}

/** A Wi-Fi login page, which comes with status 200 in place of any answer. */
export const isWebPage = ({ headers }: Response): boolean =>
  headers.get('content-type')?.startsWith('text/html') ?? false;

export const refusesToken = (failure: CloudErrorFlags): failure is { status: 401 | 403 } =>
  failure.status === 401 || failure.status === 403;

const duong = (path: string): string => path.replace(/^\/api\//, '/api/app/');

export class ServiceLink {
  readonly signIn: SignIn;
  private readonly options: CloudOptions;
  /** The date that the service last gave, and when it came. */
  private heard: { date: number; at: number } | null = null;

  constructor(options: CloudOptions) {
    this.options = options;
    this.signIn = new SignIn(options.settings);
  }

  baseUrl(): string {
    const { settings, url } = this.options;
    return (settings.get('cloud_base_url') || url || MAKER_SERVICE_URL).replace(/\/+$/, '');
  }

  urlOf(path: string): string {
    return this.baseUrl() + duong(path);
  }

  requireToken(): string {
    const token = this.signIn.token();
    if (!token) throw cloudError('Chưa đăng nhập tài khoản đám mây.', { needLogin: true });
    return token;
  }

  /** The limit covers all of the work, the reading of a body included. */
  async within<Result>(limitMs: number, work: (signal: AbortSignal) => Promise<Result>): Promise<Result> {
    const limit = new AbortController();
    const cancel = this.options.clock.after(limitMs, () => limit.abort());
    try {
      return await work(limit.signal);
    } finally {
      cancel();
      limit.abort(); // frees the connection of a body that nobody read
    }
  }

  /** The service's own time, which no change of this machine's date touches. Null before its first answer. */
  now(): number | null {
    return this.heard && this.heard.date + this.options.clock.steady() - this.heard.at;
  }

  private hearDate(response: Response, at: number): void {
    const date = Date.parse(response.headers.get('date') ?? '');
    if (Number.isFinite(date)) this.heard = { date, at };
  }

  unreachable(): CloudError {
    return cloudError(`Không kết nối được tới ${this.baseUrl()}.`);
  }

  /** Signs the machine out, and gives the error that says so. */
  refused(sentToken: string, status: 401 | 403, sentence = ''): CloudError {
    this.signIn.forgetRefused(sentToken);
    const message =
      status === 403
        ? sentence || 'Tài khoản không dùng được nữa.'
        : 'Máy này đã bị đăng xuất khỏi tài khoản đám mây. Hãy đăng nhập lại.';
    return cloudError(message, { needLogin: true, status });
  }

  async amThanh(path: string): Promise<Buffer> {
    const headers = { authorization: `Bearer ${this.requireToken()}` };
    const lost = (): never => {
      throw cloudError('Không tải được giọng đọc.');
    };
    return this.within(VOICE_TIMEOUT_MS, async signal => {
      const response = await fetch(this.urlOf(path), { headers, signal }).catch(lost);
      if (!response.ok) throw await failureOf(response);
      if (isWebPage(response)) lost();
      return Buffer.from(await response.arrayBuffer().catch(lost));
    });
  }

  /** An answer that cannot be read confirms nothing, and fails like one that never came. */
  async request(path: string, options: RequestOptions = {}): Promise<Fields> {
    const { body, method = body === undefined ? 'GET' : 'POST', auth = true, giuPhien = false } = options;
    const token = auth ? this.requireToken() : null;
    const request: RequestInit = {
      method,
      headers: {
        ...(body !== undefined && { 'content-type': 'application/json' }),
        ...(token && { authorization: `Bearer ${token}` }),
      },
      body: body === undefined ? null : JSON.stringify(body),
      // A followed POST would become a GET, whose success would be taken for the POST's.
      redirect: 'manual',
    };
    return this.within(TIMEOUT_MS, async signal => {
      const response = await fetch(this.urlOf(path), { ...request, signal }).catch(() => {
        throw signal.aborted ? cloudError('Máy chủ không trả lời. Thử lại sau ít phút.') : this.unreachable();
      });
      const answeredAt = this.options.clock.steady();
      if (!response.ok) {
        const failure = await failureOf(response);
        if (!token || giuPhien || !refusesToken(failure)) throw failure;
        throw this.refused(token, failure.status, sentenceIn(failure.data ?? {}));
      }
      const reply = await readBody(response);
      if (!reply) throw cloudError(UNREADABLE_REPLY);
      // An empty answer may be anybody's.
      if (Object.keys(reply).length > 0) this.hearDate(response, answeredAt);
      return reply;
    });
  }
}
