// Counts every gift exactly once. A gift that streaks brings a message for each press with the running total and
// one at the end with the final total; the end can be lost or late, and the streak can run on after a pause.

import type { Clock } from '../../common/clock.ts';
import type { LiveEvent, LiveEventMeta } from '../../types/live.ts';
import { HeardTime } from './heard-time.ts';

/** Silence in a room that is heard, after which a streak is closed without its end message. */
const CHO_TIN_CHOT_MS = 8_000;
/** How long after that, in time that was heard, an end message still belongs to the closed streak. */
const TIN_CHOT_MUON_MS = 15_000;
/** How long a streak waits in all when the line stalls or is lost. */
const CHO_NOI_LAI_MS = 40_000;
const RECHECK_MS = 500;
/** How long, in time that was heard, closed streaks and group counts are remembered. */
const SONG_SO_CHUOI_MS = 60_000;

interface WaitingStreak {
  stopTimer: () => void;
  /** The latest step, with the highest count seen. */
  suKien: LiveEvent;
  /** Units that went out before the streak ran on. */
  daDem: number;
  /** When the latest step came, on the clock and in time that was heard. */
  stepAt: number;
  stepHeardAt: number;
}

interface Count {
  dem: number;
  /** In time that was heard. */
  luc: number;
}

/** Counts by streak key, the longest untouched first. */
class RecentCounts extends Map<string, Count> {
  renew(key: string, count: Count): void {
    this.delete(key);
    this.set(key, count);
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
  private readonly comboDaKhep = new RecentCounts();
  private readonly soChuoi = new RecentCounts();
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

  /** A press of a running streak: from now on the streak waits for its end message. */
  choTinChot(khoa: string, suKien: LiveEvent): void {
    const waiting = this.comboCho.get(khoa);
    waiting?.stopTimer();
    const step = suKien.meta.repeatCount ?? 1;
    const dem = Math.max(waiting?.suKien.meta.repeatCount ?? 0, step);
    this.comboCho.set(khoa, {
      suKien: withMeta(suKien, { repeatCount: dem }),
      daDem: waiting ? waiting.daDem : this.countedBefore(khoa, dem),
      stepAt: this.clock.steady(),
      stepHeardAt: this.heard.now(),
      stopTimer: this.clock.after(CHO_TIN_CHOT_MS, () => this.closeIfSilent(khoa)),
    });
  }

  /** Units that an end message with this final total still adds. */
  nhanTinChot(khoa: string, dem: number): number {
    const waiting = this.comboCho.get(khoa);
    waiting?.stopTimer();
    this.comboCho.delete(khoa);
    this.comboDaKhep.forgetBefore(this.heard.now() - SONG_SO_CHUOI_MS);
    const closed = this.comboDaKhep.get(khoa);
    this.comboDaKhep.delete(khoa);
    if (waiting) return growth(dem, waiting.daDem);
    const isLate = closed && this.heard.now() - closed.luc > TIN_CHOT_MUON_MS;
    return closed && !isLate ? growth(dem, closed.dem) : dem;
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

  /** Forgets every streak; one that still waits is never emitted. */
  reset(): void {
    for (const { stopTimer } of this.comboCho.values()) stopTimer();
    this.comboCho.clear();
    this.comboDaKhep.clear();
    this.soChuoi.clear();
  }

  /** What an earlier close of this streak already emitted; a count that began anew is a new gifting. */
  private countedBefore(khoa: string, dem: number): number {
    const closed = this.comboDaKhep.get(khoa);
    if (closed && dem > closed.dem) return closed.dem;
    this.comboDaKhep.delete(khoa);
    return 0;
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
    const { suKien, daDem } = this.comboCho.get(khoa)!;
    const dem = suKien.meta.repeatCount!;
    this.comboCho.delete(khoa);
    this.comboDaKhep.renew(khoa, { dem, luc: this.heard.now() });
    if (dem > daDem)
      this.emit(withMeta(suKien, { repeatCount: dem - daDem, ranOn: daDem > 0, mayRunOn: true }));
  }
}

/** A total below what was counted belongs to a new gifting and counts whole. */
const growth = (total: number, counted: number): number => (total < counted ? total : total - counted);

const withMeta = (gift: LiveEvent, meta: LiveEventMeta): LiveEvent => ({
  ...gift,
  meta: { ...gift.meta, ...meta },
});
