// Who gave what, how much of it the server must have counted, and how many clips it must have played.
import { DatabaseSync } from 'node:sqlite';
import type { PlaybackActivity } from '../../app/types/playback.ts';

/** A streak's presses, the 3 s for which the modules gather their writes, and a second for a busy machine. */
const UNWRITTEN_MS = 5500;

export interface Given {
  userId: string;
  name: string;
  units: number;
  price: number;
  /** Clips that the rules play for it. */
  clips: number;
  /** The last message came in while the reader surely listened: everything must count. */
  isSure: boolean;
  /**
   * The server was killed before all its clips had begun or its last message had come. What waits lives in its
   * memory, and so does what a running streak has played.
   */
  isCutOff: boolean;
  givenAt: number;
  /** Given so shortly before the server was killed that boards, cards and temple had not written it yet. */
  mayBeUnwritten: boolean;
}

/** Totals of likes that each play a clip of their own, once in the whole LIVE. */
export const LIKE_MILESTONES = [1000, 5000, 15_000, 30_000, 60_000];
/** A clip that waits in the server's memory when that ends is lost. */
const WAITING_MS = 30_000;

interface Milestone {
  reachedAt: number;
  plays: number;
  isCutOff: boolean;
}

export type Check = [what: string, found: string, isGood: boolean];

/** A gift with the units of it that the coin ledger holds. */
export type Counted = Given & { credited: number };

export interface Balance {
  gifts: number;
  sure: number;
  counted: number;
  clips: number;
  played: number;
  /** One line for each gift that was lost or came twice. */
  faults: string[];
  each: Counted[];
}

export class GiftBook {
  private readonly given: Given[] = [];
  private readonly played = new Map<string, number>();
  private readonly milestones = new Map<number, Milestone>();

  add(gift: Pick<Given, 'userId' | 'name' | 'units' | 'price' | 'clips'>): Given {
    const given = { ...gift, isSure: false, isCutOff: false, givenAt: Date.now(), mayBeUnwritten: false };
    this.given.push(given);
    return given;
  }

  likesReach(total: number): void {
    for (const likes of LIKE_MILESTONES)
      if (total >= likes && !this.milestones.has(likes))
        this.milestones.set(likes, { reachedAt: Date.now(), plays: 0, isCutOff: false });
  }

  clipBegan({ source, user, videoName }: PlaybackActivity): void {
    if (source !== 'like') this.played.set(user, this.playsOf(user) + 1);
    else this.milestones.get(parseInt(videoName, 10))!.plays++;
  }

  serverEnded(hasWritten: boolean): void {
    for (const gift of this.given) {
      if (!gift.isSure || this.playsOf(gift.name) < gift.clips) gift.isCutOff = true;
      if (!hasWritten && Date.now() - gift.givenAt < UNWRITTEN_MS) gift.mayBeUnwritten = true;
    }
    for (const milestone of this.milestones.values())
      if (Date.now() - milestone.reachedAt < WAITING_MS) milestone.isCutOff = true;
  }

  /** How often each milestone that was reached has played, and whether that is right. */
  milestoneCheck(): Check {
    const reached = [...this.milestones];
    const isRight = reached.every(([, { plays, isCutOff }]) => plays === 1 || (isCutOff && plays === 0));
    const plays = reached.map(([likes, milestone]) => `${likes}: ${milestone.plays}`);
    return ['like milestones, plays of each', plays.join(', '), reached.length > 0 && isRight];
  }

  private playsOf = (name: string): number => this.played.get(name) ?? 0;

  /** Against the coin ledger, which outlives the server. */
  balance(databaseFile: string): Balance {
    const database = new DatabaseSync(databaseFile, { readOnly: true });
    // A clock that is set wrong may book a gift in another month.
    const monthly = "SELECT khoa, SUM(xu) AS xu FROM xu_nguoi_xem WHERE ky NOT LIKE '%-T%' GROUP BY khoa";
    const ledger = database.prepare(monthly).all();
    database.close();
    const coins = new Map(ledger.map(({ khoa, xu }) => [khoa, Number(xu)]));
    const faults: string[] = [];
    let counted = 0;
    const each = this.given.map(gift => ({ ...gift, credited: (coins.get(gift.userId) ?? 0) / gift.price }));
    for (const { name, units, credited, clips, isSure, isCutOff } of each) {
      counted += credited;
      if (credited > units || (isSure && credited < units))
        faults.push(`${name} gave ${units}, counted ${credited}`);
      const played = this.playsOf(name);
      const isShort = isSure && !isCutOff && played < clips;
      if (isShort || (played > clips && !isCutOff))
        faults.push(`${name} is due ${clips} clips, played ${played}`);
    }
    const sum = (amount: (gift: Given) => number) => this.given.reduce((all, gift) => all + amount(gift), 0);
    return {
      gifts: sum(gift => gift.units),
      sure: sum(gift => (gift.isSure ? gift.units : 0)),
      counted,
      clips: sum(gift => gift.clips),
      played: this.played.values().reduce((all, plays) => all + plays, 0),
      faults,
      each,
    };
  }
}
