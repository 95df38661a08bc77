/*
 * Turns batches of likes into a queue of single strokes and hands them one at a time to a striker,
 * on timers of the given clock. Adding to an idle queue starts a chain in which each stroke
 * schedules the next, and an empty queue ends it.
 */
import type { Clock } from '../../../common/clock.ts';
import type { TempleStroke } from '../../../types/temple.ts';

const NHAT_MOI_LUOT = 40;
const HANG_GO_TOI_DA = 160;
const LONGEST_SWING_MS = 340;

export interface Striker {
  isPaused(): boolean;
  strike(stroke: TempleStroke, swingMs: number): void;
}

/**
 * A longer queue empties faster: 61 waiting gives a 50 ms gap, 21 gives 75 and 20 gives 110.
 */
function paceMs(waiting: number): number {
  if (waiting > 60) return 50;
  return waiting > 20 ? 75 : 110;
}

/** Spreads likes into single strokes. What does not fit is counted into the last, so that no like is lost. */
export class Strokes {
  private readonly clock: Clock;
  private readonly striker: Striker;
  private hangGo: TempleStroke[] = [];
  private isRunning = false;

  constructor(clock: Clock, striker: Striker) {
    this.clock = clock;
    this.striker = striker;
  }

  add(message: TempleStroke): void {
    const likes = Math.max(1, Math.floor(message.so) || 1);
    // 100 likes on an empty queue push 40 strokes, the last worth 1 + 60 = 61; a full queue gets
    // none, and its last stroke takes all the likes.
    const strokes = Math.min(likes, NHAT_MOI_LUOT, HANG_GO_TOI_DA - this.hangGo.length);
    this.hangGo.push(...Array.from({ length: strokes }, () => ({ ...message, so: 1 })));
    this.hangGo.at(-1)!.so += likes - strokes;
    if (!this.isRunning) this.goTiep();
  }

  private goTiep(): void {
    // A pause discards what waits, which also ends the chain until the next `add`.
    if (this.striker.isPaused()) this.hangGo = [];
    const stroke = this.hangGo.shift();
    this.isRunning = stroke !== undefined;
    if (!stroke) return;
    const pace = paceMs(this.hangGo.length);
    // Scheduled before the strike, so a striker that throws does not break the chain.
    this.clock.after(pace, () => this.goTiep());
    this.striker.strike(stroke, Math.round(Math.min(LONGEST_SWING_MS, pace * 2.6)));
  }
}
