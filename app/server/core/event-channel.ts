import type { Server as HttpServer, IncomingMessage } from 'node:http';
import { Server, type Socket } from 'socket.io';
import { asFields } from '../../common/fields.ts';
import { chuanHoaDuong } from '../../common/obs-pages.ts';
import type { PageHandlers, PageToServer, ServerHandlers } from '../../types/channel.ts';
import { guardFromFloods } from './flood-guard.ts';
import { comesFromOwnPage } from './own-pages.ts';
import { laTrinhDuyetObs, type PagePlace } from './page-standing.ts';

/** What the server remembers of one connected page. */
export interface PageMemory extends PagePlace {
  /** The overlay channel that the page shows. */
  channelId?: number;
}

type NoEvents = Record<string, never>;
export type EventChannel = Server<PageHandlers, ServerHandlers, NoEvents, PageMemory>;
export type PageSocket = Socket<PageHandlers, ServerHandlers, NoEvents, PageMemory>;

/** The path of the page that opened the connection, "" when it does not tell. */
export const pathOfPage = ({ handshake }: PageSocket): string =>
  chuanHoaDuong(URL.parse(handshake.headers.referer ?? '')?.pathname ?? '');

/** The old way for browsers without cross-site requests: any web site may load a script, and no script names its site. */
const isAskedAsScript = ({ url = '' }: IncomingMessage): boolean =>
  URL.parse(url, 'http://localhost')?.searchParams.has('j') ?? true;

export function createEventChannel(server: HttpServer): EventChannel {
  const channel: EventChannel = new Server(server, {
    allowRequest: (req, answer) => answer(null, comesFromOwnPage(req) && !isAskedAsScript(req)),
  });
  guardFromFloods(channel.engine);
  channel.on('connection', page => {
    page.data.inObs = laTrinhDuyetObs(page.handshake.headers['user-agent']);
    hearPage(page, 'page-shown', ({ isShown }) => {
      page.data.isHidden = isShown === false;
    });
    page.on('still-there', answer => {
      if (typeof answer === 'function') answer(); // a stranger may send anything
    });
  });
  return channel;
}

/** The fields that a page's message should have, each of any type. */
type Unread<Payload> = { [Field in keyof Payload]?: unknown };

/**
 * Listens to a page's message. Whatever the page sends, the handler gets a plain object, and its failure
 * is logged: no login stands before this, and an exception here would end the process in mid-show.
 */
export function hearPage<Name extends keyof PageToServer>(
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
