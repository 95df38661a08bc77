import type { GiftTime, QueueItem } from '../../types/playback.ts';
import type { PageSocket } from '../core/event-channel.ts';
import type { ClipChannel } from './clip-channel.ts';
import type { EngineTools } from './tools.ts';

/** The length of a clip that no page has reported yet. */
const UOC_MS = 6000;

/** Ids are digits, so a name with its prefix never meets one. */
const giftKey = ({ quaId, quaTen }: QueueItem): string | null =>
  quaId || (quaTen ? `ten:${quaTen.toLowerCase()}` : null);

/** Adds up clip times by gift, in the order in which the gifts appear. */
class Sums {
  private readonly times = new Map<string, GiftTime>();

  add(item: QueueItem, leftMs: number, onAirMs = 0): void {
    const key = giftKey(item);
    if (key === null || !(leftMs > 0)) return;
    const time = this.times.get(key) ?? this.begin(key, item);
    time.conMs += leftMs;
    time.dangChayMs = Math.max(time.dangChayMs, onAirMs);
  }

  private begin(key: string, { quaId = null, quaTen = null }: QueueItem): GiftTime {
    const time = { giftId: quaId, ten: quaTen, conMs: 0, dangChayMs: 0 };
    this.times.set(key, time);
    return time;
  }

  list(): GiftTime[] {
    return [...this.times.values()].map(time => ({
      ...time,
      conMs: Math.round(time.conMs),
      dangChayMs: Math.round(time.dangChayMs),
    }));
  }
}

/** How long the effects of each gift still run: the gift boards draw it as a bar under the gift. */
export class GiftTimes {
  private readonly tools: EngineTools;
  private readonly channels: ReadonlyMap<number, ClipChannel>;
  /** Known clip lengths in milliseconds by clip URL. */
  private readonly lengths = new Map<string, number>();
  private reportedNone = false;

  constructor(tools: EngineTools, channels: ReadonlyMap<number, ClipChannel>) {
    this.tools = tools;
    this.channels = channels;
  }

  setLength({ videoUrl }: QueueItem, lengthMs: number): void {
    this.lengths.set(videoUrl, lengthMs);
  }

  /** To every page; that there is nothing left is said once. */
  report(): void {
    const ds = this.sum();
    if (ds.length === 0 && this.reportedNone) return;
    this.reportedNone = ds.length === 0;
    this.tools.io.emit('qua-dem', { ds });
  }

  reportTo(socket: PageSocket): void {
    socket.emit('qua-dem', { ds: this.sum() });
  }

  private sum(): GiftTime[] {
    const now = this.tools.clock.steady();
    const sums = new Sums();
    for (const { onAir, waiting } of this.channels.values()) {
      if (onAir) {
        const leftMs = this.lengthOf(onAir.item) - (now - onAir.startedAt);
        sums.add(onAir.item, leftMs, leftMs);
      }
      for (const item of waiting) sums.add(item, this.lengthOf(item));
    }
    return sums.list();
  }

  private lengthOf(item: QueueItem): number {
    return this.lengths.get(item.videoUrl) ?? UOC_MS;
  }
}
