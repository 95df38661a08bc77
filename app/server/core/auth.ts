// The admin login: one operator password, sessions as signed cookies that carry their own expiry.
import { createHash, createHmac, timingSafeEqual } from 'node:crypto';
import { type Request, type RequestHandler, Router } from 'express';
import { systemClock } from '../../common/clock.ts';
import { config } from './config.ts';
import { bodyOf, clientAddress, UserError } from './http.ts';
import { pageFile, sendFile } from './static.ts';

const COOKIE_NAME = 'vzl_session';
const MAX_AGE_MS = 30 * 24 * 60 * 60 * 1000;
const MAX_ATTEMPTS = 8;
/** Behind a proxy all clients share a connection, and a header tells them apart; without one, anybody writes it. */
const MAX_ATTEMPTS_BY_CONNECTION = 80;
const LOCKOUT_MS = 10 * 60 * 1000;

const COOKIE = { path: '/', httpOnly: true, sameSite: 'lax', secure: config.SECURE_COOKIE } as const;

/**
 * The base64url alphabet has no dot, so the signature stays in one piece when a token is split at
 * its dot. Changing SESSION_SECRET ends every session.
 */
const sign = (text: string): string =>
  createHmac('sha256', config.SESSION_SECRET).update(text).digest('base64url');

/**
 * Hashing brings texts of any length to 32 bytes, as timingSafeEqual throws on unequal lengths.
 */
const digest = (text: string): Buffer => createHash('sha256').update(text).digest();

/**
 * With now = 1000 the token is "2592001000." followed by the signature of "2592001000".
 */
function createToken(now = Date.now()): string {
  const expiresAt = String(now + MAX_AGE_MS);
  return `${expiresAt}.${sign(expiresAt)}`;
}

function isValidToken(token: string | undefined): boolean {
  const [expiresAt, signature] = token?.split('.') ?? [];
  if (!expiresAt || !signature) return false;
  const given = Buffer.from(signature);
  const right = Buffer.from(sign(expiresAt));
  // The length test must come first, because timingSafeEqual throws when the buffers differ in
  // length.
  return given.length === right.length && timingSafeEqual(given, right) && Number(expiresAt) > Date.now();
}

function decoded(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return value; // somebody else's cookie, not percent-encoded
  }
}

function parseCookies(header = ''): Map<string, string> {
  const pairs = header.split(';').filter(piece => piece.includes('='));
  return new Map(
    pairs.map(piece => {
      // Only the first equals sign separates, so "a=b=c" gives the name "a" and the value "b=c".
      // Of two cookies with one name, the later wins.
      const at = piece.indexOf('=');
      return [piece.slice(0, at).trim(), decoded(piece.slice(at + 1).trim())];
    }),
  );
}

export function isLoggedIn(req: Request): boolean {
  return !config.authEnabled || isValidToken(parseCookies(req.headers.cookie).get(COOKIE_NAME));
}

/** Data requests get a plain refusal, never the login page with status 200. */
export const requireAuth: RequestHandler = (req, res, next) => {
  if (isLoggedIn(req)) return next();
  // Unlike req.url, this keeps the full path when the handler runs inside a mounted router.
  const asked = req.originalUrl;
  if (asked.startsWith('/api/')) throw new UserError(401, 'Chưa đăng nhập');
  res.redirect(`/login?next=${encodeURIComponent(asked)}`);
};

/** Counts wrong passwords by address. */
class Lockout {
  private readonly attempts = new Map<string, { count: number; until: number }>();
  private readonly maxAttempts: number;

  constructor(maxAttempts: number) {
    this.maxAttempts = maxAttempts;
  }

  isLockedOut(address: string): boolean {
    const record = this.attempts.get(address);
    // An expired record goes as a whole, so counting restarts at zero. recordFailure doesn't look
    // at the expiry itself and relies on this check having run before it.
    if (record && record.until <= systemClock.steady()) this.attempts.delete(address);
    return (this.attempts.get(address)?.count ?? 0) >= this.maxAttempts;
  }

  recordFailure(address: string): void {
    const count = (this.attempts.get(address)?.count ?? 0) + 1;
    // Each failure restarts the ten minutes: after failures at minutes 0 and 9, the record lasts
    // until minute 19.
    this.attempts.set(address, { count, until: systemClock.steady() + LOCKOUT_MS });
  }

  forget(address: string): void {
    this.attempts.delete(address);
  }
}

function passwordMatches(given: unknown): boolean {
  return typeof given === 'string' && timingSafeEqual(digest(given), digest(config.ADMIN_PASSWORD));
}

export function createAuthRouter(): Router {
  const router = Router();
  const [byClient, byConnection] = [new Lockout(MAX_ATTEMPTS), new Lockout(MAX_ATTEMPTS_BY_CONNECTION)];

  router.get('/login', (req, res) => {
    if (isLoggedIn(req)) res.redirect('/admin/');
    else sendFile(res, pageFile('login/index.html'));
  });

  router.post('/login', (req, res) => {
    const client = clientAddress(req) || 'unknown';
    const connection = req.socket.remoteAddress ?? 'unknown';
    // This comes before the password check, so even the right password is refused during a
    // lockout. Refused tries aren't counted and don't prolong it.
    if (byClient.isLockedOut(client) || byConnection.isLockedOut(connection)) {
      throw new UserError(429, 'Sai quá nhiều lần. Vui lòng thử lại sau 10 phút.');
    }
    if (!passwordMatches(bodyOf(req)['password'])) {
      byClient.recordFailure(client);
      byConnection.recordFailure(connection);
      throw new UserError(401, 'Mật khẩu không đúng');
    }
    byClient.forget(client);
    byConnection.forget(connection);
    // Express takes maxAge in milliseconds, so the cookie and the expiry signed inside it run out
    // together.
    res.cookie(COOKIE_NAME, createToken(), { ...COOKIE, maxAge: MAX_AGE_MS });
    res.json({ ok: true });
  });

  router.post('/logout', (_req, res) => {
    // Browsers drop a cookie only when path and domain match those it was set with, hence the
    // shared COOKIE options.
    res.clearCookie(COOKIE_NAME, COOKIE);
    res.json({ ok: true });
  });

  return router;
}
