// The event channel with its typed tables. The client is the plain script /socket.io/socket.io.js.
import type { Socket } from 'socket.io-client';
import type { PageHandlers, ServerHandlers } from '../../../types/channel.ts';

export type Channel = Socket<ServerHandlers, PageHandlers>;

declare global {
  var io: ((options?: { autoConnect: boolean }) => Channel) | undefined;
}

/** For scripts that go on working on a page without the channel's client. */
export const hasChannelClient = (): boolean => typeof globalThis.io === 'function';

/**
 * Opens a connection of its own for the calling script. Attach every listener in the same turn: the server
 * sends the whole state right after connecting.
 */
export function openChannel(): Channel {
  if (!globalThis.io) throw new Error('The event channel client is not loaded on this page');
  return globalThis.io();
}

/**
 * A connection that several scripts of a page listen on: it opens once all of them have run, so that none
 * misses the first messages.
 */
export function openChannelOnceParsed(): Channel {
  if (!globalThis.io) throw new Error('The event channel client is not loaded on this page');
  const channel = globalThis.io({ autoConnect: false });
  if (document.readyState === 'loading')
    document.addEventListener('DOMContentLoaded', () => void channel.connect(), { once: true });
  else channel.connect();
  return channel;
}

/** After a reconnection a page reads again what the server does not send to new connections by itself. */
export const onReconnect = (channel: Channel, read: () => unknown) =>
  channel.io.on('reconnect', () => void read());

/** An app that only restarts is back before anybody has read a warning. */
const RESTART_MS = 2000;

/** When the app is gone, what a page shows of it is no longer true. */
export const onLost = (channel: Channel, tell: () => void) =>
  channel.on('disconnect', () => setTimeout(() => channel.connected || tell(), RESTART_MS));

/**
 * Sends a report about what is on air, unless the server is away. Kept until it returns, the report would
 * reach a restarted server, which counts its clips and sounds from 1 again.
 */
export function report<Name extends keyof PageHandlers>(
  channel: Channel,
  name: Name,
  ...payload: Parameters<PageHandlers[Name]>
): void {
  if (channel.connected) channel.emit(name, ...payload);
}
