import { openChannelOnceParsed, whenHeard } from '../../shared/lib/channel.ts';

export const socket = openChannelOnceParsed();

/** Reading again, after each connection, what nobody told meanwhile. */
let catchingUp = Promise.resolve();

export function catchUpOnConnect(catchUp: () => Promise<void>): void {
  socket.on('connect', () => {
    catchingUp = catchUp();
  });
}

/** Settles once the marks are true: a phone that wakes still shows what was on air as it fell asleep. */
export async function whenTrue(): Promise<void> {
  await whenHeard(socket);
  await catchingUp;
}
