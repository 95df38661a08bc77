// The event channel with its typed tables. The client is the plain script /socket.io/socket.io.js.
import type { ManagerOptions, Socket, SocketOptions } from 'socket.io-client';
import { laTrangObs } from '../../../common/obs-pages.ts';
import type { PageHandlers, ServerHandlers } from '../../../types/channel.ts';
import { tellWhetherShown } from './page-shown.ts';
import { pageWaking } from './waking.ts';

export type Channel = Socket<ServerHandlers, PageHandlers>;

declare global {
  var io: ((options?: Partial<ManagerOptions & SocketOptions>) => Channel) | undefined;
}

/** For scripts that go on working on a page without the channel's client. */
export const hasChannelClient = (): boolean => typeof globalThis.io === 'function';

/** A way that has died in silence is soon given up. */
const CONNECT_LIMIT_MS = 5000;
/**
 * The client leaves the questions of a given-up connection open, and each holds one of the browser's six ways to the app.
 * A living app answers within 25 s.
 */
const QUESTION_LIMIT_MS = 30_000;

/** A browser may keep a page that is left, with its connection, and the server would go on waiting for it. */
function leaveWithPage(channel: Channel): void {
  window.addEventListener('pagehide', () => channel.disconnect());
  window.addEventListener('pageshow', ({ persisted }) => persisted && channel.connect());
}

function open(options: Partial<ManagerOptions>): Channel {
  if (!globalThis.io) throw new Error('The event channel client is not loaded on this page');
  const isOverlay = laTrangObs(location.pathname);
  // A source that OBS hides and shows keeps its connection. The same page in a frame is a preview.
  const isSource = isOverlay && window.parent === window;
  const limits = isSource ? {} : { timeout: CONNECT_LIMIT_MS, requestTimeout: QUESTION_LIMIT_MS };
  // By this the server knows the page again, and lets its former connection go.
  const auth = { key: crypto.getRandomValues(new Uint32Array(4)).join() };
  const channel = globalThis.io({ ...limits, ...options, auth });
  leaveWithPage(channel);
  if (isOverlay) tellWhetherShown(channel);
  if (!isSource) pageWaking().watchOver(channel);
  return channel;
}

/**
 * Opens a connection of its own for the calling script. Attach every listener in the same turn: the server
 * sends the whole state right after connecting.
 */
export const openChannel = (): Channel => open({});

/**
 * A connection that several scripts of a page listen on: it opens once all of them have run, so that none
 * misses the first messages.
 */
export function openChannelOnceParsed(): Channel {
  const channel = open({ autoConnect: false });
  if (document.readyState === 'loading')
    document.addEventListener('DOMContentLoaded', () => void channel.connect(), { once: true });
  else channel.connect();
  return channel;
}

/** After a reconnection a page reads again what the server does not send to new connections by itself. */
export function onReconnect(channel: Channel, read: () => unknown): void {
  // The page itself has read all of it at its start, but an app that was away then has told it nothing.
  let isAgain = channel.connected;
  channel.on('connect_error', () => {
    isAgain = true;
  });
  channel.on('connect', () => {
    if (isAgain) void read();
    isAgain = true;
  });
}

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
