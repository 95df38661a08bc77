// The paid donations of one account, as the cloud keeps them: each is leased to one machine at a time.
import { randomUUID } from 'node:crypto';
import type { DonateTopRow, DonationEvent, DonationOutcome } from '../../../app/types/donations.ts';
import { Refusal } from './service.ts';

/**
 * Thirty seconds from a claim or heartbeat, measured by the book's own clock.
 */
const LEASE_MS = 30_000;

export interface BookEntry {
  event: DonationEvent;
  /** What has started is never offered again, whatever becomes of its lease. */
  status: 'waiting' | 'started' | DonationOutcome;
  /**
   * Null until the first claim. A lease that ran out stays here until a new claim replaces it.
   */
  lease: { token: string; until: number } | null;
}

/**
 * An entry is paid, listed while free, claimed for a token, and then moved on by `ack` with that
 * token. The clock is passed in, so the end of a lease can be reached without waiting.
 */
export class DonationBook {
  readonly entries: BookEntry[] = [];
  private readonly now: () => number;

  constructor(now: () => number) {
    this.now = now;
  }

  pay(fields: Partial<DonationEvent> = {}): BookEntry {
    const event: DonationEvent = {
      id: `VZD${randomUUID().slice(-12).toUpperCase()}`,
      type: 'thanks',
      amount: 50_000,
      donorName: 'Minh Anh',
      message: 'Chúc idol live vui!',
      paidAt: this.now(),
      ...fields,
    };
    const entry: BookEntry = { event, status: 'waiting', lease: null };
    this.entries.push(entry);
    return entry;
  }

  /**
   * Oldest first, as entries are added at the end. Leased entries are left out before the limit is
   * applied, so they take no place in the answer.
   */
  list(limit: number): { events: DonationEvent[] } {
    const free = this.entries.filter(entry => this.isFree(entry));
    return { events: free.slice(0, limit).map(({ event }) => event) };
  }

  claim(id: string): { leaseToken: string; event: DonationEvent } {
    const entry = this.find(id);
    if (!this.isFree(entry)) throw new Refusal(409, 'Lượt này đã có máy khác nhận.');
    // The new token replaces that of an expired lease, so the machine that held it gets a 409 from
    // then on.
    entry.lease = { token: randomUUID(), until: this.now() + LEASE_MS };
    return { leaseToken: entry.lease.token, event: entry.event };
  }

  heartbeat(id: string, leaseToken: unknown): { ok: true } {
    // The time counts from now, not from the old end. `leased` checks the token and not the time,
    // so a late heartbeat revives a lease that nobody else has taken.
    this.leased(id, leaseToken).lease!.until = this.now() + LEASE_MS;
    return { ok: true };
  }

  ack(id: string, leaseToken: unknown, status: BookEntry['status']): { ok: true } {
    const entry = this.leased(id, leaseToken);
    // Claimed at 0, an entry is free again at 30,000, and 'started' is refused from that moment,
    // since another machine may claim it. A final outcome is still accepted then if the token is
    // the latest.
    if (status === 'started' && this.isFree(entry)) throw new Refusal(409, 'Lượt nhận đã hết hạn.');
    entry.status = status;
    return { ok: true };
  }

  top(): { top: DonateTopRow[] } {
    // Donations count by donor name whatever their status, so one that has not been shown yet is
    // already in the sum.
    const byName = Map.groupBy(this.entries, ({ event }) => event.donorName);
    const rows = [...byName].map(([name, entries]) => ({
      name,
      amount: entries.reduce((sum, { event }) => sum + event.amount, 0),
    }));
    return { top: rows.sort((a, b) => b.amount - a.amount).slice(0, 20) };
  }

  find(id: string): BookEntry {
    const entry = this.entries.find(({ event }) => event.id === id);
    if (!entry) throw new Refusal(404, 'Không có lượt này.');
    return entry;
  }

  private isFree({ status, lease }: BookEntry): boolean {
    // Once started, an entry fails the first test, so the end of its lease no longer matters.
    return status === 'waiting' && (!lease || lease.until <= this.now());
  }

  private leased(id: string, leaseToken: unknown): BookEntry {
    const entry = this.find(id);
    // A finished donation answers 410 whatever token is sent; a missing or replaced lease answers
    // 409.
    if (entry.status !== 'waiting' && entry.status !== 'started') throw new Refusal(410, 'Lượt này đã xong.');
    if (!entry.lease || entry.lease.token !== leaseToken) throw new Refusal(409, 'Lượt nhận không còn đúng.');
    return entry;
  }
}
