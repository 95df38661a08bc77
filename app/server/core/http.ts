// What every router shares: errors that carry the user's sentence, and careful reading of requests.
import type { ErrorRequestHandler, Request, RequestHandler } from 'express';
import { asFields, type Fields } from '../../common/fields.ts';
import { messageOf } from '../../common/message-of.ts';
import { isDiskFailure } from './full-disk.ts';
import { LOOPBACK } from './loopback.ts';
import { isAskedByOwnName } from './own-names.ts';

/** A failure with the sentence that the user reads; pages may branch on the flags. */
export class UserError extends Error {
  readonly status: number;
  readonly flags: Record<string, unknown>;

  constructor(status: number, message: string, flags: Record<string, unknown> = {}) {
    super(message);
    this.status = status;
    this.flags = flags;
  }
}

/** The HTTP status of a refusal, ours or the cloud's; other failures have none. */
export function statusOf(error: unknown): number | undefined {
  const { status } = asFields(error);
  return typeof status === 'number' && status >= 400 && status <= 599 ? status : undefined;
}

/** A browser that brings a page back fills it from its cache, whatever the page asks for. */
export const neverKept: RequestHandler = (_req, res, next) => {
  res.set('Cache-Control', 'no-store');
  next();
};

const BAD_REQUEST = 'Yêu cầu không hợp lệ';
const DISK_FULL = 'Ổ đĩa đã đầy nên chưa lưu được. Hãy giải phóng dung lượng rồi thử lại.';

/** Not even `String()` can read {"toString": 1}, wherever it stands in the value. */
export const isUnreadable = (value: unknown): boolean =>
  value !== null &&
  typeof value === 'object' &&
  (typeof value.toString !== 'function' || Object.values(value).some(isUnreadable));

/** The JSON body of a request; a missing or odd one counts as empty. */
export function bodyOf(req: Request): Fields {
  const body = asFields(req.body);
  if (Object.values(body).some(isUnreadable)) throw new UserError(400, BAD_REQUEST);
  return body;
}

/**
 * A change of a configuration. Lists travel whole, so `truoc` tells which ones it was built on: had another window
 * changed them since, it would undo that.
 */
export function changeOn(config: object, { truoc, ...patch }: Fields): Fields {
  for (const [name, list] of Object.entries(asFields(truoc)))
    if (JSON.stringify(list) !== JSON.stringify(asFields(config)[name]))
      throw new UserError(409, 'Cài đặt vừa đổi ở cửa sổ khác, hãy thử lại.');
  return patch;
}

export const changeOf = (req: Request, config: object): Fields => changeOn(config, bodyOf(req));

/** Whether the page does not wait for the end of this work, because it is being left or hears of it otherwise. */
export function goesOnAlone(req: Request, work: Promise<unknown>): boolean {
  const isAlone = req.get('prefer') === 'respond-async';
  if (isAlone) work.catch(error => console.error(`[${req.path}]`, messageOf(error)));
  return isAlone;
}

/** The address that the request came from, as the one trusted proxy reports it when there is one. */
export const clientAddress = (req: Request): string => req.ip || req.socket.remoteAddress || '';

const isLoopback = (address = ''): boolean => LOOPBACK.includes(address.replace(/^::ffff:/, ''));

/**
 * Whether the person who pressed the button sits at the machine that runs the server. A header tells the client's
 * address, and anybody who reaches the port can write one; nobody elsewhere has a loopback connection.
 */
export const laMayNay = (req: Request): boolean =>
  isLoopback(clientAddress(req)) && isLoopback(req.socket.remoteAddress) && isAskedByOwnName(req);

/** Lets only those pass who sit at the machine. */
export const chiMayNay =
  (refusal: string): RequestHandler =>
  (req, _res, next) =>
    next(laMayNay(req) ? undefined : new UserError(403, refusal));

/** Stands behind every route: the framework's own page would show stack traces with local paths. */
export const replyWithError: ErrorRequestHandler = (error, req, res, next) => {
  if (res.headersSent) return next(error);
  if (error instanceof UserError) {
    res.status(error.status).json({ error: error.message, ...error.flags });
    return;
  }
  const status = Number(error?.status);
  if (status >= 400 && status < 500) {
    res.status(status).type('text').send(BAD_REQUEST);
    return;
  }
  console.error(`[http] ${req.method} ${req.path}:`, error);
  if (isDiskFailure(error)) {
    res.status(507).json({ error: DISK_FULL });
    return;
  }
  res.status(500).type('text').send('Lỗi trong máy chủ');
};
