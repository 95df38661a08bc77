// A web site can let its own name lead to this machine. To the browser its pages then belong to the app, and may
// read whatever the app answers; only the name that they ask for tells them apart.
import type { IncomingMessage } from 'node:http';
import { isIP } from 'node:net';

/** Names that nobody can register on the internet: single words, and what local networks add to them. */
const LOCAL_NAME = /^[^.]+$|\.(local|localhost|localdomain|lan|home|internal|intranet|home\.arpa)$/;

/** Whether a web address has a name of this machine, or the public one. */
export function isOwnAddress(url: string): boolean {
  const name = URL.parse(url)?.hostname.replace(/^\[|\]$|\.$/g, '');
  if (!name) return false;
  return (
    isIP(name) !== 0 || LOCAL_NAME.test(name) || name === URL.parse(process.env['PUBLIC_URL'] ?? '')?.hostname
  );
}

/** Programs that are no browser may name no host. */
export const askedAddress = ({ headers }: IncomingMessage): string => `http://${headers.host ?? 'localhost'}`;

export const isAskedByOwnName = (req: IncomingMessage): boolean => isOwnAddress(askedAddress(req));
