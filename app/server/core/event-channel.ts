import type { Server as HttpServer, IncomingMessage } from 'node:http';
import { Server, type Socket } from 'socket.io';
import { asFields } from '../../common/fields.ts';
import type { PageHandlers, PageToServer, ServerHandlers } from '../../types/channel.ts';
import { config } from './config.ts';

/** What the server remembers of one connected page. */
export interface PageMemory {
  /** A preview inside a setup page: it joins an overlay's room but is no OBS source. */
  xemTruoc?: boolean;
}

type NoEvents = Record<string, never>;
export type EventChannel = Server<PageHandlers, ServerHandlers, NoEvents, PageMemory>;
export type PageSocket = Socket<PageHandlers, ServerHandlers, NoEvents, PageMemory>;

const hostOf = (url: string | undefined): string | null => (url && URL.parse(url)?.host) || null;

/**
 * The channel asks for no login, so a foreign web site that the streamer happens to visit must not open
 * it from the browser: it could read the viewers and end clips on air.
 */
function comesFromOwnPage(req: IncomingMessage): boolean {
  const { origin, host, 'x-forwarded-host': forwarded } = req.headers;
  if (origin === undefined) return true;
  const ownHosts = [
    config.TRUST_PROXY && forwarded ? String(forwarded) : host,
    hostOf(process.env['PUBLIC_URL']),
  ];
  const foreignHost = hostOf(origin);
  return foreignHost !== null && ownHosts.includes(foreignHost);
}

export function createEventChannel(server: HttpServer): EventChannel {
  return new Server(server, {
    allowRequest: (req, answer) => answer(null, comesFromOwnPage(req)),
  });
}

/** The fields that a page's message should have, each of any type. */
type Unread<Payload> = { [Field in keyof Payload]?: unknown };

/**
 * Listens to a page's message. Whatever the page sends, the handler gets a plain object, and its failure
 * is logged: no login stands before this, and an exception here would end the process in mid-show.
 */
export function ngheTrang<Name extends keyof PageToServer>(
  socket: PageSocket,
  event: Name | 'disconnect',
  handler: (payload: Unread<PageToServer[Name]>) => void,
): void {
  const listen = (payload?: unknown) => {
    try {
      handler(asFields(payload) as Unread<PageToServer[Name]>);
    } catch (error) {
      console.error(`[${event}]`, error);
    }
  };
  // The table's types say what our own pages send; a stranger may send anything.
  (socket as unknown as { on(event: string, listener: (payload?: unknown) => void): void }).on(event, listen);
}
