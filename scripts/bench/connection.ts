import { io, type Socket } from 'socket.io-client';
import type { PageHandlers, ServerHandlers } from '../../app/types/channel.ts';

/** A page, as far as the server can tell. */
export type Connection = Socket<ServerHandlers, PageHandlers>;

export async function connectTo(url: string): Promise<Connection> {
  const page: Connection = io(url, { forceNew: true, transports: ['websocket'] });
  await new Promise<void>(resolve => page.once('connect', resolve));
  return page;
}
