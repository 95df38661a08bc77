// Which LIVE is this? Whose room is read, and what belongs to this one broadcast only. Another LIVE is told by its
// streamer's name, by a long silence before it, or by a like total that has fallen.
import { amountOf, chuoi } from '../../common/clean.ts';
import { type Clock, fromDate, systemClock, toDate } from '../../common/clock.ts';
import { asFields, asList, type Fields } from '../../common/fields.ts';
import { parseJson } from '../../common/parse-json.ts';
import { areDifferent } from '../../common/tiktok-id.ts';
import { type Coalesced, coalesce } from '../../common/timers.ts';
import type { FromLive, LiveEvent, LiveOver, LiveStart } from '../../types/live.ts';
import type { SettingsStore } from '../store/settings.ts';

const KEY = 'phien_live';
/** Where earlier versions kept the same fields; the later one holds. */
const OLDER_KEYS = ['moc_tim_da_qua', 'vinh_danh_phien', 'lop_phu_tong'];
const WRITE_DELAY_MS = 10_000;

/** After a longer silence what was counted in the show begins anew. */
export const PHIEN_MOI_SAU_MS = 15 * 60_000;
/** After a longer one it cannot be the same LIVE; after a shorter one the like total tells. */
const LONGEST_OUTAGE_MS = 2 * 60 * 60_000;
/** Some rooms tell two like totals in turn, such as 2 and 3 million: only more low ones in a row mean a new LIVE. */
const MOST_STRAY_TOTALS = 20;

interface LiveSessionOptions {
  settings: SettingsStore;
  clock?: Clock;
  onOver?: (over: LiveOver) => void;
}

export class LiveSession {
  /** The like milestones that were passed in this LIVE. */
  readonly passed: Set<number>;
  /** Which sessions belong to a LIVE that is over. */
  over: LiveOver;
  /** Counts the connects. */
  private session: number;
  /** Of the connects, the last one that has brought a like total. */
  private toldSession: number;
  private username: string | null;
  /** The room's last sign of life on the steady clock; null before the first. */
  private lanCuoi: number | null;
  /** The highest like total of this LIVE. */
  private likes: number;
  /** The total of this LIVE does not fall below it, stray ones aside. */
  private lowestTotal = 0;
  /** Lower ones in a row. */
  private strayTotals = 0;
  private hasEnded = false;
  private readonly clock: Clock;
  private readonly onOver: (over: LiveOver) => void;
  private readonly write: Coalesced;

  constructor({ settings, clock = systemClock, onOver = () => {} }: LiveSessionOptions) {
    const documents = [...OLDER_KEYS, KEY].map(key => asFields(parseJson(settings.get(key) ?? '')));
    const { username, lanCuoi, likes, passed, session, before }: Fields = Object.assign({}, ...documents);
    this.clock = clock;
    this.onOver = onOver;
    this.session = this.toldSession = amountOf(session);
    this.over = { before: amountOf(before) };
    this.username = chuoi(username, 200) || null;
    this.lanCuoi = amountOf(lanCuoi) > 0 ? fromDate(clock, amountOf(lanCuoi)) : null;
    this.passed = new Set(asList(passed).map(Number));
    this.likes = Math.max(amountOf(likes), ...this.passed); // earlier versions stored no total
    this.write = coalesce(clock, WRITE_DELAY_MS, 'live', () => {
      const { likes, session, over } = this;
      const stored = { ...this.stamp(), likes, passed: [...this.passed], session, ...over };
      settings.set(KEY, JSON.stringify(stored));
    });
  }

  get hasLikes(): boolean {
    return this.likes > 0;
  }

  get isOver(): boolean {
    return this.silentMs() > PHIEN_MOI_SAU_MS;
  }

  /** Comes with every connect, also with the one after a short drop. */
  start(username: string | null): LiveStart {
    const isOther = areDifferent(this.username, username);
    const isNew = isOther || this.isOver;
    const isNextLive = isOther || this.silentMs() > LONGEST_OUTAGE_MS;
    this.session++;
    if (isNew) this.toldSession = this.session - 1;
    if (isNextLive) this.begin();
    this.username = username || this.username;
    this.lowestTotal = isNew ? this.likes : this.likes / 2;
    this.strayTotals = MOST_STRAY_TOTALS; // here the first total tells
    this.noteLife();
    return { username, isOther, isNew, isNextLive };
  }

  /** After a long silence only a connect tells what is heard: a PC that wakes still has news of last night. */
  conSong(): void {
    if (!this.isOver) this.noteLife();
  }

  /** Every event is a sign of life, except a test. */
  hear({ type, value, meta }: LiveEvent): void {
    if (meta?.thu) return;
    this.conSong();
    if (type === 'like') this.followLikes(amountOf(value));
  }

  pass(milestones: readonly number[]): void {
    if (milestones.length === 0) return;
    for (const milestone of milestones) this.passed.add(milestone);
    this.write.request();
    process.nextTick(this.write.flush); // the effect goes first
  }

  /** Once a minute: what waits must not go on until the next LIVE is found. */
  noteEnd(): void {
    if (this.hasEnded || this.silentMs() <= LONGEST_OUTAGE_MS) return;
    this.hasEnded = true;
    this.toldSession = this.session++;
    this.leaveBehind();
  }

  /** For an effect that may have to wait. What was started by hand belongs to no LIVE. */
  mark<Effect extends object>(effect: Effect, isByHand = false): Effect & FromLive {
    return isByHand ? effect : { ...effect, session: this.session };
  }

  /** Whose LIVE was heard last, and when: what is stored of a show carries it. */
  stamp(): { username: string | null; lanCuoi: number } {
    const { username, lanCuoi, clock } = this;
    return { username, lanCuoi: lanCuoi === null ? 0 : toDate(clock, lanCuoi) };
  }

  flush(): void {
    this.write.flush();
  }

  /** A message may lack the total. */
  private followLikes(total: number): void {
    if (total > 0) {
      this.strayTotals = total < this.lowestTotal ? this.strayTotals + 1 : 0;
      if (this.strayTotals > MOST_STRAY_TOTALS) {
        // Milestones may come twice, but what was paid for is dropped only when there is no doubt.
        if (total < this.likes / 2) this.begin();
        else this.forgetLikes();
      }
      this.lowestTotal = Math.max(this.likes, total) / 2;
      this.toldSession = this.session;
    }
    this.likes = Math.max(this.likes, total, 1);
  }

  private begin(): void {
    this.forgetLikes();
    this.leaveBehind();
  }

  private forgetLikes(): void {
    this.passed.clear();
    this.likes = 0;
    this.strayTotals = 0;
  }

  /** A connect that has brought no total yet may have been the new LIVE's already: its gifts stay. */
  private leaveBehind(): void {
    this.over = { before: Math.min(this.session, this.toldSession + 1) };
    this.onOver(this.over);
  }

  private noteLife(): void {
    this.lanCuoi = this.clock.steady();
    this.hasEnded = false;
    this.write.request();
  }

  private silentMs(): number {
    return this.lanCuoi === null ? 0 : this.clock.steady() - this.lanCuoi;
  }
}
