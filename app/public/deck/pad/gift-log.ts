// The room's events as the server lists them, and which of them have a clip on air.
import type { GiftLogEntry } from '../../../types/live.ts';
import { goiApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';

interface LogState {
  entries: GiftLogEntry[];
  /** One for each clip on air. */
  activeEventIds: number[];
}

export class GiftLog {
  /** Newest first. */
  logEntries: GiftLogEntry[] = [];
  /** Clips on air by event: one event may play several. */
  private livePlays = new Map<number, number>();
  private readonly changed: () => void;
  private reads = 0;
  private playsHeard = 0;
  /** Changes of the list that an answer on its way may not hold yet. */
  private missed: (() => void)[] | null = null;

  constructor(socket: Channel, changed: () => void) {
    this.changed = changed;
    socket.on('gift-log-entry', entry => this.changeRows(() => this.put(entry)));
    socket.on('gift-log-remove', ({ id }) => this.changeRows(() => this.drop(id)));
    socket.on('gift-log-clear', () => this.changeRows(() => this.clear()));
    socket.on('playback-activity', ({ eventId }) => this.countPlay(eventId, 1));
    // A clip that was dropped while it waited has no serial; it was never counted.
    socket.on('playback-stopped', ({ eventId, playId }) => playId !== null && this.countPlay(eventId, -1));
    socket.on('connect', () => void this.read());
  }

  /** The server's list replaces this one. When a clip came or went meanwhile, nobody knows on which side of the answer, so it is asked again. */
  async read(): Promise<void> {
    const read = ++this.reads;
    let plays: number;
    do {
      plays = this.playsHeard;
      const missed: (() => void)[] = [];
      this.missed = missed;
      const { ok, data } = await goiApi<LogState>('/api/controls/gift-log');
      if (read !== this.reads) return;
      this.missed = null;
      if (!ok) return;
      this.take(data);
      for (const change of missed) change();
      this.changed();
    } while (plays !== this.playsHeard);
  }

  isLit({ eventIds }: GiftLogEntry): boolean {
    return eventIds.some(id => this.livePlays.has(id));
  }

  private take({ entries, activeEventIds }: LogState): void {
    this.logEntries = Array.isArray(entries) ? entries : [];
    this.livePlays = new Map();
    for (const id of activeEventIds ?? []) this.livePlays.set(id, (this.livePlays.get(id) ?? 0) + 1);
  }

  private changeRows(change: () => void): void {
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

  private countPlay(eventId: number | null, change: 1 | -1): void {
    if (!eventId) return;
    this.playsHeard++;
    const count = (this.livePlays.get(eventId) ?? 0) + change;
    if (count > 0) this.livePlays.set(eventId, count);
    else this.livePlays.delete(eventId);
    this.changed();
  }
}
