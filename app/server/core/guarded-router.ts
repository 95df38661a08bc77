// Routers whose answers are never cached and whose writes only the app's own pages can send.
import { type Request, type RequestHandler, type Response, Router } from 'express';
import { statusOf, UserError } from './http.ts';

const WRITES = ['POST', 'PUT', 'PATCH', 'DELETE'];

function isOwnOrigin(req: Request): boolean {
  const { origin, 'sec-fetch-site': relation } = req.headers;
  // The browser's own word also counts where a proxy has changed the scheme or the host.
  return origin === undefined || relation === 'same-origin' || origin === `${req.protocol}://${req.host}`;
}

/** A form on another web site can send neither JSON nor this app's origin. */
export function guardedRouter(): Router {
  return Router().use((req, res, next) => {
    res.set('Cache-Control', 'no-store');
    if (!WRITES.includes(req.method)) return next();
    if (!req.is('application/json')) throw new UserError(415, 'Vui lòng gửi dữ liệu JSON.');
    if (!isOwnOrigin(req)) throw new UserError(403, 'Yêu cầu phải được gửi từ chính ứng dụng VZL.');
    next();
  });
}

/** What a failure is answered with when it brings no status or no sentence of its own. */
export interface Refusal {
  status: number;
  text: string;
}

function orRefuse(
  refusal: Refusal,
  handle: (req: Request, res: Response) => Promise<unknown>,
): RequestHandler {
  return async (req, res) => {
    try {
      await handle(req, res);
    } catch (error) {
      const text = (error instanceof Error && error.message) || refusal.text;
      const status = statusOf(error);
      // without a status of its own, it was not the cloud that refused: the page may try again
      throw new UserError(status ?? refusal.status, text, status ? {} : { matMang: true });
    }
  };
}

export const answerJson = (refusal: Refusal, operation: (req: Request) => unknown): RequestHandler =>
  orRefuse(refusal, async (req, res) => res.json(await operation(req)));

export interface TypedBytes {
  type: string;
  body: Uint8Array;
}

export const answerBytes = (
  refusal: Refusal,
  operation: (req: Request) => TypedBytes | Promise<TypedBytes>,
): RequestHandler =>
  orRefuse(refusal, async (req, res) => {
    const { type, body } = await operation(req);
    res.type(type).send(Buffer.from(body));
  });
