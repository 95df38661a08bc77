// Counts every gift exactly once. A gift that streaks brings a message for each press with the running total and
// one at the end with the final total; the end can be lost or late, and the streak can run on after a pause.

import type { Clock } from '../../common/clock.ts';
import type { LiveEvent, LiveEventMeta } from '../../types/live.ts';
import { HeardTime } from './heard-time.ts';

/** Silence in a room that is heard, after which a streak is closed without its end message. */
const CHO_TIN_CHOT_MS = 8_000;
/** For so long after that, in time that was heard, an end message adds only what is new. Later it counts whole. */
const TIN_CHOT_MUON_MS = 15_000;
/** How long a streak waits in all when the line stalls or is lost. */
const CHO_NOI_LAI_MS = 40_000;
const RECHECK_MS = 500;
/** How long, in time that was heard, closed streaks and group counts are remembered. */
const SONG_SO_CHUOI_MS = 60_000;

/** Which streak it is, and how many of its units have gone out. */
type Streak = Required<Pick<LiveEventMeta, 'streak' | 'countedBefore'>>;

interface WaitingStreak extends Streak {
  stopTimer: () => void;
  /** The latest step, with the highest count seen. */
  suKien: LiveEvent;
  /** When the latest step came, on the clock and in time that was heard. */
  stepAt: number;
  stepHeardAt: number;
}

/** By streak key, the longest untouched first. `luc` is in time that was heard. */
class Recent<Entry extends { luc: number }> extends Map<string, Entry> {
  renew(key: string, entry: Entry): void {
    this.delete(key);
    this.set(key, entry);
  }

  forgetBefore(time: number): void {
    for (const [key, { luc }] of this) {
      if (luc >= time) return;
      this.delete(key);
    }
  }
}

export class GiftStreaks {
  private readonly comboCho = new Map<string, WaitingStreak>();
  private readonly comboDaKhep = new Recent<Streak & { luc: number }>();
  private readonly soChuoi = new Recent<{ dem: number; luc: number }>();
  private lastStreak = 0;
  private readonly clock: Clock;
  private readonly heard: HeardTime;
  private readonly emit: (gift: LiveEvent) => void;

  /** `emit` takes the gifts of streaks that closed without their end message. */
  constructor(clock: Clock, emit: (gift: LiveEvent) => void) {
    this.clock = clock;
    this.heard = new HeardTime(clock);
    this.emit = emit;
  }

  /** The line works: only then does silence say that a streak is over. */
  frame(): void {
    this.heard.frame();
  }

  /** The streak of a press with this running total. One that began anew is a new gifting. */
  streakOf(khoa: string, total: number): Streak {
    const closed = this.comboDaKhep.get(khoa);
    const known = this.comboCho.get(khoa) ?? (closed && total > closed.countedBefore ? closed : undefined);
    if (known) return { streak: known.streak, countedBefore: known.countedBefore };
    this.comboDaKhep.delete(khoa);
    return { streak: ++this.lastStreak, countedBefore: 0 };
  }

  /** A press of a running streak: from now on the streak waits for its end message. */
  choTinChot(khoa: string, suKien: LiveEvent, streak: Streak): void {
    const waiting = this.comboCho.get(khoa);
    waiting?.stopTimer();
    const step = suKien.meta.repeatCount ?? 1;
    const dem = Math.max(waiting?.suKien.meta.repeatCount ?? 0, step);
    this.comboCho.set(khoa, {
      ...streak,
      suKien: withMeta(suKien, { repeatCount: dem }),
      stepAt: this.clock.steady(),
      stepHeardAt: this.heard.now(),
      stopTimer: this.clock.after(CHO_TIN_CHOT_MS, () => this.closeIfSilent(khoa)),
    });
  }

  /** The units that an end message with this final total still adds, and to which streak. */
  nhanTinChot(khoa: string, total: number): Partial<Streak> & { repeatCount: number } {
    const waiting = this.comboCho.get(khoa);
    waiting?.stopTimer();
    this.comboCho.delete(khoa);
    this.comboDaKhep.forgetBefore(this.heard.now() - SONG_SO_CHUOI_MS);
    const closed = this.comboDaKhep.get(khoa);
    this.comboDaKhep.delete(khoa);
    const known = waiting ?? closed;
    if (!known || total < known.countedBefore) return { repeatCount: total }; // a new gifting
    const { streak, countedBefore } = known;
    const isLate = known === closed && this.heard.now() - closed.luc > TIN_CHOT_MUON_MS;
    return { streak, countedBefore, repeatCount: isLate ? total : total - countedBefore };
  }

  /** Whether this gifting began before anyone knew that it streaks; as a streak it would count from the start again. */
  isCountedByGroup(khoa: string): boolean {
    return this.soChuoi.has(khoa);
  }

  /** Units that a message of a gift that does not streak adds to its group; 0 when it closes what was counted. */
  demQuaRoi(khoa: string, dem: number, isEnd: boolean): number {
    const luc = this.heard.now();
    this.soChuoi.forgetBefore(luc - SONG_SO_CHUOI_MS);
    const known = this.soChuoi.get(khoa)?.dem ?? 0;
    if (dem <= known && isEnd) {
      this.soChuoi.renew(khoa, { dem: known, luc });
      return 0;
    }
    this.soChuoi.renew(khoa, { dem, luc });
    return dem > known ? dem - known : dem;
  }

  closeAll(): void {
    for (const [khoa, { stopTimer }] of this.comboCho) {
      stopTimer();
      this.close(khoa);
    }
  }

  /** Forgets every streak; one that still waits is never emitted. */
  reset(): void {
    for (const { stopTimer } of this.comboCho.values()) stopTimer();
    this.comboCho.clear();
    this.comboDaKhep.clear();
    this.soChuoi.clear();
  }

  private closeIfSilent(khoa: string): void {
    const waiting = this.comboCho.get(khoa)!;
    const silenceLeftMs = waiting.stepHeardAt + CHO_TIN_CHOT_MS - this.heard.now();
    const hasWaitedLong = this.clock.steady() - waiting.stepAt >= CHO_NOI_LAI_MS;
    if (silenceLeftMs <= 0 || hasWaitedLong) this.close(khoa);
    else
      waiting.stopTimer = this.clock.after(Math.max(RECHECK_MS, silenceLeftMs), () =>
        this.closeIfSilent(khoa),
      );
  }

  private close(khoa: string): void {
    const { suKien, streak, countedBefore } = this.comboCho.get(khoa)!;
    const dem = suKien.meta.repeatCount!;
    this.comboCho.delete(khoa);
    this.comboDaKhep.renew(khoa, { streak, countedBefore: dem, luc: this.heard.now() });
    if (dem > countedBefore) this.emit(withMeta(suKien, { repeatCount: dem - countedBefore }));
  }
}

const withMeta = (gift: LiveEvent, meta: LiveEventMeta): LiveEvent => ({
  ...gift,
  meta: { ...gift.meta, ...meta },
});
