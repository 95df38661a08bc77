import { openChannelOnceParsed } from '../../shared/lib/channel.ts';
import { pageWaking } from '../../shared/lib/waking.ts';

export const socket = openChannelOnceParsed();

/** Reading again, after each connection, what nobody told meanwhile. */
let catchingUp: Promise<void> | undefined;

export function catchUpOnConnect(catchUp: () => Promise<void>): void {
  socket.on('connect', () => {
    catchingUp = catchUp();
  });
}

/**
 * Settles once the marks are true: a phone that wakes still shows what was on air as it fell asleep. False when the
 * connection is lost.
 */
export async function whenTrue(): Promise<boolean> {
  const waking = pageWaking();
  await waking.whenAwake();
  if (!catchingUp) return true; // the page has just read them
  if (!socket.connected) {
    waking.makeSure();
    await waking.whenAwake();
  }
  await catchingUp;
  return socket.connected;
}
