// The room's events as the server lists them, and which of them have a clip on air.
import type { GiftLogEntry } from '../../../types/live.ts';
import { goiApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';

interface LogState {
  entries: GiftLogEntry[];
  activePlays: { playId: number; eventId: number }[];
}

export class GiftLog {
  /** Newest first. */
  logEntries: GiftLogEntry[] = [];
  /** The events with clips on air, by the clips' serials: one event may play several. */
  private readonly livePlays = new Map<number, number>();
  private readonly changed: () => void;
  private reads = 0;
  /** What was announced while the server answers: its list may or may not know it yet. */
  private missed: (() => void)[] | null = null;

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
    socket.on('connect', () => void this.read());
  }

  /** The server's list replaces this one; whatever was announced meanwhile happens once more on it. */
  async read(): Promise<void> {
    const read = ++this.reads;
    const missed: (() => void)[] = [];
    this.missed = missed;
    const { ok, data } = await goiApi<LogState>('/api/controls/gift-log');
    if (read !== this.reads) return;
    this.missed = null;
    if (!ok) return;
    this.logEntries = data.entries;
    this.livePlays.clear();
    for (const { playId, eventId } of data.activePlays) this.livePlays.set(playId, eventId);
    for (const change of missed) change();
    this.changed();
  }

  /** The events with a clip on air. */
  liveEvents(): ReadonlySet<number> {
    return new Set(this.livePlays.values());
  }

  private follow(change: () => void): void {
    change();
    this.missed?.push(change);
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
