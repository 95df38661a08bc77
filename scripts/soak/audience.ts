// A busy room: talk all the time, a gift now and then, each from a viewer of its own, one fan who keeps liking,
// and donations.
import { setTimeout as sleep } from 'node:timers/promises';
import { GIFTS, gift, like, type RoomMessage, type Viewer } from '../../tests/stand-ins/webcast-frames.ts';
import { talk } from '../bench/busy-room.ts';
import type { GiftBook } from './gift-book.ts';
import type { Stage } from './stage.ts';

const TALK_MS = 100;
const PRESS_MS = 300;
const LONGEST_STREAK = 4;
/** A message that came in so long before a fault has been handled. */
const HANDLED_MS = 1000;
const REPEATED_MESSAGES = 5;
const DONATE_MS = 20_000;
const DONORS = ['An', 'Bình', 'Chi'];
/** So many at a time that the fan leads the board. */
const FAN_LIKES = 100;

export const FAN: Viewer = { id: '8000000000', nickname: 'Fan' };

export class Audience {
  /** The fan's likes since the server's last start: its board lives in memory. */
  readonly likes: { count: number; isSure: boolean }[] = [];
  /** How often the server was killed or restarted. */
  ends = 0;
  private likeTotal = 0;
  private readonly stage: Stage;
  private readonly book: GiftBook;
  private readonly recent: RoomMessage[] = [];
  private isHere = true;
  private disturbances = 0;
  private lastGiver = 0;

  constructor(stage: Stage, book: GiftBook) {
    this.stage = stage;
    this.book = book;
  }

  /** Until `leave`; resolves when the last streak has ended. */
  async stay(): Promise<void> {
    await Promise.all([this.talk(), this.give(), this.donate()]);
    await sleep(HANDLED_MS);
  }

  leave(): void {
    this.isHere = false;
  }

  /** From now on messages may be lost on their way. */
  disturbed(): void {
    this.disturbances += 1;
  }

  /** What the old run has counted must not reach the new one, which remembers no message. */
  serverEnded({ hasWritten }: { hasWritten: boolean }): void {
    this.disturbed();
    this.ends += 1;
    this.recent.length = 0;
    this.likes.length = 0;
    this.stage.room.welcome = [];
    this.book.serverEnded(hasWritten);
  }

  private async talk(): Promise<void> {
    while (this.isHere) {
      this.stage.room.send(...Array.from({ length: 10 }, () => talk(this.likeTotal)));
      await sleep(TALK_MS);
    }
  }

  private async give(): Promise<void> {
    const streaks: Promise<void>[] = [];
    while (this.isHere) {
      const isStreak = Math.random() < 0.5;
      streaks.push(isStreak ? this.giveStreak() : this.giveOnce());
      this.like();
      await sleep(500 + Math.random() * 2000);
    }
    await Promise.all(streaks);
  }

  private like(): void {
    const likes = { count: FAN_LIKES, isSure: false };
    this.likes.push(likes);
    this.likeTotal += likes.count;
    this.book.likesReach(this.likeTotal);
    this.send(like(FAN, likes.count, this.likeTotal), likes);
  }

  /** The bank is paid also while the cloud cannot be reached. */
  private async donate(): Promise<void> {
    for (let number = 1; this.isHere; number++) {
      const donorName = DONORS[number % DONORS.length]!;
      this.stage.cloud.donations.pay('thanks', {
        donorName,
        amount: 10_000 + number * 1000,
        message: `No. ${number}`,
      });
      await sleep(DONATE_MS);
    }
  }

  private nextGiver(): Viewer & { nickname: string } {
    this.lastGiver += 1;
    const id = String(9_000_000_000 + this.lastGiver);
    return { id, displayId: id, nickname: `Giver ${this.lastGiver}` };
  }

  private async giveOnce(): Promise<void> {
    const from = this.nextGiver();
    const { diamonds: price } = GIFTS.galaxy;
    const given = this.book.add({ userId: from.id, name: from.nickname, units: 1, price, clips: 1 });
    this.send(gift(from, GIFTS.galaxy), given);
  }

  private async giveStreak(): Promise<void> {
    const from = this.nextGiver();
    const units = 1 + Math.floor(Math.random() * LONGEST_STREAK);
    const { diamonds: price } = GIFTS.rose;
    const given = this.book.add({ userId: from.id, name: from.nickname, units, price, clips: units });
    for (let count = 1; count <= units; count++) {
      this.send(gift(from, GIFTS.rose, { count, groupId: from.id }));
      await sleep(PRESS_MS);
    }
    this.send(gift(from, GIFTS.rose, { count: units, groupId: from.id, end: true }), given);
  }

  /** Some messages come twice, and a fresh socket brings the last ones again. `given`: what this one ends. */
  private send(message: RoomMessage, given?: { isSure: boolean }): void {
    const { room } = this.stage;
    room.send(message, ...(Math.random() < 0.3 ? [message] : []));
    this.recent.push(message);
    room.welcome = this.recent.slice(-REPEATED_MESSAGES);
    const [wasReading, disturbances] = [this.stage.isReading, this.disturbances];
    if (!given || !wasReading) return;
    setTimeout(() => {
      given.isSure = this.stage.isReading && this.disturbances === disturbances;
    }, HANDLED_MS);
  }
}
