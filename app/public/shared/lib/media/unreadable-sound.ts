// Sound files in which no browser finds anything to play. Whoever chooses or presses one learns it.
import type { Channel } from '../channel.ts';
import { thongBao } from '../layers/toast.ts';

export const UNREADABLE = 'Không đọc được file này';

/** After that, a failure is not what the press has led to. */
const PRESS_MS = 5000;

/** Whether the file itself is the reason for an error: what does not load is still handed out by the server. */
export async function isUnreadable(
  url: string,
  code: number = MediaError.MEDIA_ERR_SRC_NOT_SUPPORTED,
): Promise<boolean> {
  if (code !== MediaError.MEDIA_ERR_SRC_NOT_SUPPORTED) return code === MediaError.MEDIA_ERR_DECODE;
  const firstByte = fetch(url, { headers: { Range: 'bytes=0-0' } });
  // 416: not even one byte is in it
  return firstByte.then(({ ok, status }) => ok || status === 416).catch(() => false);
}

/** The sounds that were pressed on this page, by the id under which they play. */
const pressed = new Map<number, { name: string; at: number }>();

export const notePress = (slotId: number, name: string) =>
  pressed.set(slotId, { name, at: performance.now() });

/** Tells each press once. Every page hears of a sound that failed, also of one that a gift has set off. */
export function tellFailedPresses(channel: Channel): void {
  channel.on('sound-failed', ({ slotId }) => {
    const press = pressed.get(slotId);
    pressed.delete(slotId);
    if (press && performance.now() - press.at < PRESS_MS)
      thongBao(
        `“${press.name}”: Không phát được — file hỏng, hoặc định dạng mà trình duyệt không đọc được.`,
        'loi',
      );
  });
}
