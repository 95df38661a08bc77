import { clampWhole } from '../../common/numbers.ts';
import type { GiftLogEntry, LiveEvent, LiveStart } from '../../types/live.ts';
import type { EventChannel } from '../core/event-channel.ts';

const MAX_ENTRIES = 400;
/** So many of the newest rows stay, whatever they tell of. */
const NEWEST_ENTRIES = 100;
const COMBO_WINDOW_MS = 12_000;
const NAMELESS = 'Ai đó';

interface BusyEvents {
  /** The events with a clip on air or still queued. */
  getBusyEventIds(): ReadonlySet<number>;
}

const unitsOf = ({ meta }: LiveEvent): number => clampWhole(meta.repeatCount, 1, Number.MAX_SAFE_INTEGER, 1);

const giftKeyOf = ({ meta, value }: LiveEvent): string => String(meta.giftId || value || '');

/** null is a price that nobody knows; 0 is a free gift. */
const worth = (unit: number | null, count: number): number | null => (unit === null ? null : unit * count);

/**
 * What happened in the room during one LIVE, newest first. The windows only mirror this list: it is told in
 * full to a window that opens, and each change after that.
 */
export class GiftLog {
  private readonly io: Pick<EventChannel, 'emit'>;
  private readonly engine: BusyEvents;
  private readonly now: () => number;
  /** Two viewers may share a display name; the id, where TikTok gives one, tells them apart. */
  private readonly userIds = new WeakMap<GiftLogEntry, string>();
  private entries: GiftLogEntry[] = [];
  private seq = 0;
  private username: string | null = null;
  private finished = false;

  constructor(io: Pick<EventChannel, 'emit'>, engine: BusyEvents, now: () => number = Date.now) {
    this.io = io;
    this.engine = engine;
    this.now = now;
  }

  /** Records an event that the rule engine has numbered; gifts of one viewer that come singly share a row. */
  add(event: LiveEvent): GiftLogEntry | null {
    const { eventId } = event;
    if (!eventId) return null;
    const row = event.type === 'gift' ? this.findRunningRow(event) : undefined;
    return row ? this.merge(row, event, eventId) : this.addRow(event, eventId);
  }

  get(id: unknown): GiftLogEntry | null {
    return this.entries.find(entry => entry.id === Number(id)) ?? null;
  }

  getState(): { entries: GiftLogEntry[]; username: string | null } {
    return { entries: this.entries, username: this.username };
  }

  remove(id: unknown): GiftLogEntry | null {
    const row = this.get(id);
    if (!row) return null;
    this.entries = this.entries.filter(entry => entry !== row);
    this.io.emit('gift-log-remove', { id: row.id });
    return row;
  }

  clear(reason: string | null = null): number {
    const count = this.entries.length;
    if (count === 0) return 0;
    this.entries = [];
    this.io.emit('gift-log-clear', { reason });
    return count;
  }

  /** The room went off the air or the connection broke: the rows stay until the next session. */
  finishSession(): void {
    this.finished = true;
  }

  endSession(reason: string): number {
    this.finished = false;
    this.username = null;
    return this.clear(reason);
  }

  /** A reconnect to the same room after a short drop goes on with the same list. */
  startSession({ username, isOther, isNextLive }: LiveStart): void {
    if (isOther && this.username) this.clear('đổi kênh');
    else if (this.finished || (isNextLive && this.username)) this.clear('buổi live mới');
    this.finished = false;
    this.username = username || null;
  }

  private findRunningRow(event: LiveEvent): GiftLogEntry | undefined {
    const user = event.user || NAMELESS;
    const giftKey = giftKeyOf(event);
    const now = this.now();
    return this.entries.find(
      entry =>
        entry.type === 'gift' &&
        entry.user === user &&
        entry.giftKey === giftKey &&
        Math.abs(now - entry.lastAt) <= COMBO_WINDOW_MS &&
        this.isSameViewer(entry, event),
    );
  }

  private isSameViewer(entry: GiftLogEntry, event: LiveEvent): boolean {
    const [known, given] = [this.userIds.get(entry), event.meta.userId];
    return !known || !given || known === given;
  }

  private merge(row: GiftLogEntry, event: LiveEvent, eventId: number): GiftLogEntry {
    row.count += unitsOf(event);
    row.eventIds.push(eventId);
    row.lastAt = this.now();
    row.value = worth(row.unit, row.count);
    row.avatar ||= event.meta.avatar ?? null;
    this.io.emit('gift-log-entry', row);
    return row;
  }

  private addRow(event: LiveEvent, eventId: number): GiftLogEntry {
    const row = this.newRow(event, eventId);
    if (event.meta.userId) this.userIds.set(row, event.meta.userId);
    this.entries.unshift(row);
    const trimmed = this.trim();
    this.io.emit('gift-log-entry', row);
    for (const { id } of trimmed) this.io.emit('gift-log-remove', { id });
    return row;
  }

  private newRow(event: LiveEvent, eventId: number): GiftLogEntry {
    const { type, meta, value } = event;
    const [count, now] = [unitsOf(event), this.now()];
    const unit = Number.isFinite(meta.diamonds) ? meta.diamonds! : null;
    this.seq += 1;
    return {
      id: this.seq,
      eventIds: [eventId],
      type,
      user: event.user || NAMELESS,
      avatar: meta.avatar ?? null,
      giftKey: giftKeyOf(event),
      giftName: type === 'gift' ? String(value || 'Quà') : null,
      giftImage: meta.giftImage ?? null,
      count,
      unit,
      value: worth(unit, count),
      at: now,
      lastAt: now,
    };
  }

  /**
   * Below the newest rows of a full log the others go before any gift, the oldest first. Removing a row cuts its
   * effects, so a row whose effects are still to come outlives the cap.
   */
  private trim(): GiftLogEntry[] {
    if (this.entries.length <= MAX_ENTRIES) return [];
    const isGift = ({ type }: GiftLogEntry) => type === 'gift';
    const [newest, older] = [this.entries.slice(0, NEWEST_ENTRIES), this.entries.slice(NEWEST_ENTRIES)];
    const byWorth = [...newest, ...older.filter(isGift), ...older.filter(entry => !isGift(entry))];
    const busy = this.engine.getBusyEventIds();
    const trimmed = byWorth.slice(MAX_ENTRIES).filter(entry => !entry.eventIds.some(id => busy.has(id)));
    this.entries = this.entries.filter(entry => !trimmed.includes(entry));
    return trimmed;
  }
}
