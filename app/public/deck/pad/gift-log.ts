// The room's events as the server lists them, and which of them have a clip on air.
import type { GiftLogEntry } from '../../../types/live.ts';
import type { GiftLogInfo } from '../../../types/playback.ts';
import { callApiOrThrow } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { LiveList } from '../model/live-list.ts';

export class GiftLog {
  /** Newest first. */
  logEntries: GiftLogEntry[] = [];
  /** The events with clips on air, by the clips' serials: one event may play several. */
  private readonly livePlays = new Map<number, number>();
  /** The events with a clip that its overlay could not show. */
  readonly failedEvents = new Set<number>();
  private readonly list = new LiveList();
  private readonly changed: () => void;

  constructor(socket: Channel, changed: () => void) {
    this.changed = changed;
    socket.on('gift-log-entry', entry => this.follow(() => this.put(entry)));
    socket.on('gift-log-remove', ({ id }) => this.follow(() => this.drop(id)));
    socket.on('gift-log-clear', () => this.follow(() => this.clear()));
    socket.on('playback-activity', ({ playId, eventId }) => {
      if (eventId) this.follow(() => this.livePlays.set(playId, eventId));
    });
    // Without a serial the clip was dropped while it waited: another one of the same event may be on air.
    socket.on('playback-stopped', ({ playId }) => {
      if (playId !== null) this.follow(() => this.livePlays.delete(playId));
    });
    socket.on('playback-failed', ({ playId }) => {
      const eventId = this.livePlays.get(playId);
      if (eventId) this.follow(() => this.failedEvents.add(eventId));
    });
    socket.on('connect', () => {
      this.failedEvents.clear(); // the numbers begin anew when the app restarts
      void this.read();
    });
  }

  /** When it fails, the page keeps the log that it has until the next connection. */
  async read(): Promise<void> {
    const readLog = () => callApiOrThrow<GiftLogInfo>('/api/controls/gift-log');
    const put = ({ entries, activePlays }: GiftLogInfo) => {
      this.logEntries = entries;
      this.livePlays.clear();
      for (const { playId, eventId } of activePlays) this.livePlays.set(playId, eventId);
    };
    try {
      if (await this.list.read(readLog, put)) this.changed();
    } catch (error) {
      console.error('gift log', error);
    }
  }

  /** The events with a clip on air. */
  liveEvents(): ReadonlySet<number> {
    return new Set(this.livePlays.values());
  }

  private follow(change: () => void): void {
    this.list.change(change);
    this.changed();
  }

  private put(entry: GiftLogEntry): void {
    const at = this.logEntries.findIndex(({ id }) => id === entry.id);
    if (at < 0) this.logEntries.unshift(entry);
    else this.logEntries[at] = entry;
  }

  private drop(id: number): void {
    this.logEntries = this.logEntries.filter(entry => entry.id !== id);
  }

  private clear(): void {
    this.logEntries = [];
    this.livePlays.clear();
  }
}
