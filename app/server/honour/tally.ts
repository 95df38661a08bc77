// The coins that each viewer gave in this live session, and the names and pictures of those who were seen.
import { amountOf } from '../../common/clean.ts';
import { asFields, asList } from '../../common/fields.ts';
import type { HonourSessionRow } from '../../types/honour.ts';
import type { LiveEvent } from '../../types/live.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { khoaNguoi } from '../gifts/coin-ledger.ts';
import { avatarOf, handleOf, nameOf, textOf, userIdOf } from './values.ts';

const MOST_STORED_ROWS = 500;
const MOST_SEEN = 5000;
const LONGEST_KEY = 128;

export type Viewer = Pick<HonourSessionRow, 'ten' | 'id' | 'userId' | 'avatar'>;

export const readViewer = ({ ten, id, userId, avatar }: Partial<Record<keyof Viewer, unknown>>): Viewer => ({
  ten: nameOf(ten),
  id: handleOf(id),
  userId: userIdOf(userId),
  avatar: avatarOf(avatar),
});

/** Of equal totals, the one that was reached first stands higher. */
const byRank = (one: HonourSessionRow, other: HonourSessionRow): number =>
  other.xu - one.xu || one.luc - other.luc;

/**
 * Keeps two records with different lives: phien holds the coins of one session and is emptied by
 * clear, while daThay remembers names and pictures across sessions, up to MOST_SEEN viewers.
 */
export class SessionTally {
  private readonly phien = new Map<string, HonourSessionRow>();
  private readonly daThay = new BoundedMap<string, Viewer>(MOST_SEEN);

  /** A broken row of the stored copy costs only itself. */
  constructor(stored: unknown) {
    const rows = asList(asFields(stored)['nguoi']);
    // The cut comes before the check for a key, so rows without one still use up places among the
    // first 500.
    for (const row of rows.slice(0, MOST_STORED_ROWS).map(asFields)) {
      const key = textOf(row['khoa'], LONGEST_KEY);
      if (!key) continue;
      const viewer = readViewer(row);
      this.phien.set(key, { ...viewer, xu: amountOf(row['xu']), luc: amountOf(row['luc']) });
      this.ghiDaThay(viewer);
    }
  }

  get isEmpty(): boolean {
    return this.phien.size === 0;
  }

  /** False for a gift whose sender has neither id nor name. */
  count({ user, meta }: LiveEvent, now: number): boolean {
    const sender = readViewer({ ten: user, id: meta.uniqueId, userId: meta.userId, avatar: meta.avatar });
    // A sender whom khoaNguoi gives no key is filed under the display name.
    const key = khoaNguoi(sender) ?? sender.ten;
    if (!key) return false;
    const row = this.phien.get(key) ?? { ...sender, xu: 0, luc: now };
    row.ten = sender.ten || row.ten;
    row.id = sender.id || row.id;
    row.avatar = sender.avatar ?? row.avatar;
    // A gift without a repeat count still counts once: 5 diamonds repeated 3 times add 15, and
    // without a count they add 5.
    row.xu += amountOf(meta.diamonds) * Math.max(1, amountOf(meta.repeatCount));
    // The time of the latest gift is when the present total was reached, which byRank needs to
    // settle ties.
    row.luc = now;
    this.phien.set(key, row);
    this.ghiDaThay(row);
    return true;
  }

  /**
   * Merges with what is known, so an entry that tells only the id does not wipe out a name or
   * picture. Viewers without an id are not kept, as seen looks them up by it.
   */
  ghiDaThay({ id, ten, avatar, userId }: Viewer): void {
    if (!id) return;
    const known = this.daThay.get(id);
    this.daThay.renew(id, {
      id,
      ten: ten || (known?.ten ?? ''),
      avatar: avatar ?? known?.avatar ?? null,
      userId: userId ?? known?.userId ?? null,
    });
  }

  seen(id: string): Viewer | undefined {
    return this.daThay.get(id);
  }

  topPhien(count: number): HonourSessionRow[] {
    return [...this.phien.values()]
      .filter(row => row.xu > 0)
      .sort(byRank)
      .slice(0, count);
  }

  coinsOf(id: string): number {
    return [...this.phien.values()].find(row => row.id === id)?.xu ?? 0;
  }

  /** Those who were seen stay known. */
  clear(): void {
    this.phien.clear();
  }

  /**
   * Each row carries its map key as khoa, because the constructor files it under that key again
   * after a restart.
   */
  richestRows() {
    const rows = [...this.phien].map(([khoa, row]) => ({ khoa, ...row }));
    return rows.sort(byRank).slice(0, MOST_STORED_ROWS);
  }
}
