// Sound files in which no browser finds anything to play. Whoever chooses or presses one learns it.
import type { Channel } from '../channel.ts';
import { thongBao } from '../layers/toast.ts';
import { soundLengthMs } from './sound-segment.ts';

export const UNREADABLE = 'Không đọc được file này';

/** Whether the file itself is the reason why it does not play: the server is there and hands it out. */
export async function isUnreadable(url: string): Promise<boolean> {
  const isReadable = await soundLengthMs(url).then(
    () => true,
    () => false,
  );
  if (isReadable) return false;
  const isThere = fetch(url, { method: 'HEAD' }).then(({ ok }) => ok);
  return isThere.catch(() => false);
}

/** The names of the sounds that were pressed on this page, by the id under which they play. */
const pressed = new Map<number, string>();

export const notePress = (slotId: number, name: string) => pressed.set(slotId, name);

/** Tells each press once. Every page hears of a sound that failed, also of one that a gift has set off. */
export function tellFailedPresses(channel: Channel): void {
  channel.on('sound-failed', ({ slotId }) => {
    const name = pressed.get(slotId);
    if (!pressed.delete(slotId)) return;
    thongBao(`“${name}”: Không phát được — file hỏng, hoặc định dạng mà trình duyệt không đọc được.`, 'loi');
  });
}
