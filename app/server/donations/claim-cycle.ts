// One pass with the cloud: report outcomes, keep the lease of what plays, claim and start the next donation.
// Anything may happen during an await, so each is followed by a look at the account and at the held item.
import { isDeepStrictEqual } from 'node:util';
import { asFields, type Fields } from '../../common/fields.ts';
import type { DonationEvent } from '../../types/donations.ts';
import { statusOf } from '../core/http.ts';
import { eventPath } from './donate-cloud.ts';
import { isValidEvent } from './events.ts';
import { type ActiveDonation, book, claimed, type DonateLocalRecord, readTop } from './record.ts';
import type { Relay } from './relay-parts.ts';

const LEASE_HEARTBEAT_MS = 8000;
const TOP_EVERY_MS = 60_000;

const isClaimGone = (error: unknown) => [404, 409, 410].includes(statusOf(error) ?? 0);

function sentenceFor(error: unknown): string {
  if (statusOf(error) === 404) return 'Máy chủ chưa bật Donate. Cần triển khai phần website.';
  return (error instanceof Error && error.message) || 'Chưa kết nối được Donate.';
}

export class ClaimCycle {
  private readonly relay: Relay;
  private readonly record: DonateLocalRecord;
  private readonly isOwner: () => boolean;

  constructor(relay: Relay) {
    this.relay = relay;
    this.record = relay.memory.record;
    this.isOwner = relay.account.noteOwner();
  }

  /** Never fails: what went wrong is left for the setup page to show. */
  async run(): Promise<void> {
    void this.relay.page.readOnce();
    try {
      await this.deliverAcks();
      if (!this.isOwner()) return;
      void this.refreshTop(); // no donation waits for it
      await this.advance();
    } catch (error) {
      if (this.isOwner()) this.relay.memory.error = sentenceFor(error);
    }
  }

  private async advance(): Promise<void> {
    const held = this.record.active;
    if (held?.isAnnounced && (held.phase === 'playing' || !this.canPlay())) await this.keepLease(held);
    else if (held) await this.startActive(held);
    else if (this.canPlay()) await this.claimNext();
  }

  private canPlay(): boolean {
    return this.record.enabled && !this.record.paused && this.relay.isOnAir();
  }

  private holds(item: ActiveDonation): boolean {
    return this.isOwner() && this.record.active === item;
  }

  private async post(id: string, action: string, body: Fields): Promise<Fields> {
    return asFields(await this.relay.cloud.donate(eventPath(id, action), { method: 'POST', body }));
  }

  private async deliverAcks(): Promise<void> {
    while (this.isOwner() && this.record.acks[0]) {
      const { id, leaseToken, status } = this.record.acks[0];
      try {
        await this.post(id, 'ack', { leaseToken, status });
      } catch (error) {
        if (!isClaimGone(error)) throw error;
      }
      if (!this.isOwner()) return;
      this.record.acks = this.record.acks.filter(ack => ack.id !== id);
      this.relay.persist();
    }
  }

  private async refreshTop(): Promise<void> {
    const { relay, record } = this;
    const { memory, account, cloud } = relay;
    if (!record.enabled || relay.steady() - memory.topAt < TOP_EVERY_MS) return;
    const askedAt = relay.steady();
    memory.topAt = askedAt;
    try {
      const { top } = asFields((await account.forOwner(() => cloud.donate('/top')))?.value);
      // A later question may have brought newer rows meanwhile.
      if (!Array.isArray(top) || memory.topAt !== askedAt) return;
      const rows = readTop(top);
      if (isDeepStrictEqual(rows, record.top)) return;
      record.top = rows;
      relay.commit();
    } catch {
      // The ticker keeps its rows.
    }
  }

  private async keepLease(item: ActiveDonation): Promise<void> {
    if (this.relay.steady() - (item.lastHeartbeatAt ?? 0) < LEASE_HEARTBEAT_MS) return;
    await this.post(item.event.id, 'heartbeat', { leaseToken: item.leaseToken });
    if (!this.holds(item)) return;
    item.lastHeartbeatAt = this.relay.steady();
    this.relay.persist();
  }

  private async claimNext(): Promise<void> {
    const { events } = asFields(await this.relay.cloud.donate('/events?limit=20'));
    if (!this.isOwner()) return;
    this.relay.memory.error = '';
    this.relay.memory.lastSyncAt = this.relay.now();
    for (const listed of Array.isArray(events) ? events : []) {
      if (!isValidEvent(listed) || this.record.history.some(({ id }) => id === listed.id)) continue;
      const item = await this.claim(listed);
      if (!this.isOwner()) return;
      if (!this.relay.isStale(item.event)) return this.hold(item);
      book(this.record, item, 'expired', this.relay.now());
      this.relay.persist();
      await this.deliverAcks();
      if (!this.isOwner()) return;
    }
  }

  private async claim(listed: DonationEvent): Promise<ActiveDonation> {
    const answer = await this.post(listed.id, 'claim', {});
    const { leaseToken } = answer;
    const event = answer['event'] ?? listed;
    if (typeof leaseToken !== 'string' || !leaseToken || !isValidEvent(event))
      throw new Error('Máy chủ trả lượt donate không hợp lệ.');
    return claimed(event, leaseToken);
  }

  private async hold(item: ActiveDonation): Promise<void> {
    this.record.active = item;
    this.relay.persist();
    await this.startActive(item);
  }

  private async startActive(item: ActiveDonation): Promise<void> {
    if (!this.canPlay()) return;
    if (this.relay.isStale(item.event)) return void this.relay.finish('expired');
    if (!item.isAnnounced) await this.announceStart(item);
    if (!this.holds(item)) return;
    // After a restart the cloud's time is known only from its answer.
    if (this.relay.isStale(item.event)) return void this.relay.finish('expired');
    if (!this.relay.isOnAir()) return; // its scene went off air meanwhile: it begins when that is back
    const now = this.relay.steady();
    item.audioOutputId = this.relay.alive();
    item.phase = 'playing';
    item.startedAt = now;
    item.lastHeartbeatAt = now;
    // A pause that was pressed meanwhile found nothing to stamp.
    if (this.record.paused) item.pausedAt = now;
    this.relay.commit();
  }

  /** The cloud hears of the start before any frame shows, so that no second machine can play the same donation. */
  private async announceStart(item: ActiveDonation): Promise<void> {
    try {
      await this.post(item.event.id, 'ack', { leaseToken: item.leaseToken, status: 'started' });
      item.isAnnounced = true;
    } catch (error) {
      if (!isClaimGone(error)) throw error;
      if (this.holds(item)) this.dropLostClaim(item, statusOf(error));
    }
  }

  private dropLostClaim({ event }: ActiveDonation, status: number | undefined): void {
    // A fresh donation whose lease merely ran out leaves no trace: the cloud will offer it again.
    if (status !== 409 || this.relay.isStale(event))
      book(this.record, { event }, 'expired', this.relay.now());
    this.record.active = null;
    this.relay.commit();
  }
}
