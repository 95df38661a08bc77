// The browser of the machine also opens foreign web sites, and those can send requests to this server. Without
// a password nothing else keeps them from the controls, and the event channel never asks for one.
import type { IncomingMessage } from 'node:http';
import type { Request, RequestHandler } from 'express';
import { config } from './config.ts';
import { UserError } from './http.ts';
import { askedAddress, isAskedByOwnName, isOwnAddress } from './own-names.ts';

const READS = ['GET', 'HEAD', 'OPTIONS'];

const hostOf = (url: string | undefined): string | null => (url && URL.parse(url)?.host) || null;

/** Browsers name the page's site with every write and every websocket; other programs name none. */
export function comesFromOwnPage(req: IncomingMessage): boolean {
  const { origin, host, 'x-forwarded-host': forwarded, 'sec-fetch-site': relation } = req.headers;
  if (!config.authEnabled && !isOwnAddress(origin ?? askedAddress(req))) return false;
  // The browser's own word also counts where a proxy has changed the host.
  if (origin === undefined || relation === 'same-origin') return true;
  const ownHosts = [
    config.TRUST_PROXY && forwarded ? String(forwarded) : host,
    hostOf(process.env['PUBLIC_URL']),
  ];
  const foreignHost = hostOf(origin);
  return foreignHost !== null && ownHosts.includes(foreignHost);
}

const FOREIGN_NAME =
  'Ứng dụng không biết địa chỉ này. Nếu đó là địa chỉ của bạn, hãy đặt PUBLIC_URL trong .env là địa chỉ mà trình duyệt mở.';

let hasHinted = false;

/** Behind a proxy that rewrites the host, our own pages look foreign until the server knows their address. */
function hintAtPublicUrl(): void {
  if (hasHinted || process.env['PUBLIC_URL']) return;
  hasHinted = true;
  console.warn('[http] Đã từ chối một yêu cầu từ trang lạ.', FOREIGN_NAME);
}

const letPass =
  (isOwn: (req: Request) => boolean, refusal: string): RequestHandler =>
  (req, res, next) => {
    if (isOwn(req)) return next();
    hintAtPublicUrl();
    res.set('Cache-Control', 'no-store');
    throw new UserError(403, refusal);
  };

/** A browser keeps the answer from a foreign page, but the clip would be off the air all the same. */
export const refuseForeignWrites = letPass(
  req => READS.includes(req.method) || comesFromOwnPage(req),
  'Yêu cầu phải được gửi từ chính ứng dụng VZL.',
);

/** A site whose own name leads here gets to read the answers too. */
export const refuseForeignNames = letPass(isAskedByOwnName, FOREIGN_NAME);
