// How long the effects of each gift still run: the gift boards draw it as a bar under the gift.
import type { GiftTime, QueueItem } from '../../types/playback.ts';

/** A clip that still has time to play. */
export interface ClipTime {
  item: QueueItem;
  leftMs: number;
  onAir: boolean;
}

function giftKey({ quaId, quaTen }: QueueItem): string | null {
  if (quaId) return `id:${quaId}`;
  return quaTen ? `ten:${quaTen.toLowerCase()}` : null;
}

const rounded = (time: GiftTime): GiftTime => ({
  ...time,
  conMs: Math.round(time.conMs),
  dangChayMs: Math.round(time.dangChayMs),
});

/** One entry for each gift, over all channels, in the order in which the gifts appear. */
export function giftTimes(clips: Iterable<ClipTime>): GiftTime[] {
  const times = new Map<string, GiftTime>();
  for (const { item, leftMs, onAir } of clips) {
    const key = giftKey(item);
    if (key === null || !(leftMs > 0)) continue;
    const { quaId = null, quaTen = null } = item;
    const time = times.get(key) ?? { giftId: quaId, ten: quaTen, conMs: 0, dangChayMs: 0 };
    time.conMs += leftMs;
    if (onAir) time.dangChayMs = Math.max(time.dangChayMs, leftMs);
    times.set(key, time);
  }
  return [...times.values()].map(rounded);
}
