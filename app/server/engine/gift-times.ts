import type { GiftTime, QueueItem } from '../../types/playback.ts';
import type { PageSocket } from '../core/event-channel.ts';
import type { ClipChannel } from './clip-channel.ts';
import type { EngineTools } from './tools.ts';

/** The length of a clip that no page has reported yet. */
const UOC_MS = 6000;

/** A clip that still has time to play. */
interface ClipTime {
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

/** One entry for each gift, in the order in which the gifts appear. */
function sumByGift(clips: Iterable<ClipTime>): GiftTime[] {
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

/** How long the effects of each gift still run: the gift boards draw it as a bar under the gift. */
export class GiftTimes {
  readonly #tools: EngineTools;
  readonly #channels: ReadonlyMap<number, ClipChannel>;
  /** Known clip lengths in milliseconds by clip URL. */
  readonly #lengths = new Map<string, number>();
  #reportedNone = false;

  constructor(tools: EngineTools, channels: ReadonlyMap<number, ClipChannel>) {
    this.#tools = tools;
    this.#channels = channels;
  }

  setLength({ videoUrl }: QueueItem, lengthMs: number): void {
    this.#lengths.set(videoUrl, lengthMs);
  }

  /** To every page; that there is nothing left is said once. */
  report(): void {
    const ds = sumByGift(this.#clips());
    if (ds.length === 0 && this.#reportedNone) return;
    this.#reportedNone = ds.length === 0;
    this.#tools.io.emit('qua-dem', { ds });
  }

  reportTo(socket: PageSocket): void {
    socket.emit('qua-dem', { ds: sumByGift(this.#clips()) });
  }

  *#clips(): Generator<ClipTime> {
    const now = this.#tools.clock.now();
    const lengthMs = (item: QueueItem): number => this.#lengths.get(item.videoUrl) ?? UOC_MS;
    for (const { onAir, waiting } of this.#channels.values()) {
      if (onAir) {
        yield { item: onAir.item, leftMs: lengthMs(onAir.item) - (now - onAir.startedAt), onAir: true };
      }
      for (const item of waiting) yield { item, leftMs: lengthMs(item), onAir: false };
    }
  }
}
