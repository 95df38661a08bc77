// How fast the room taps, and the round figures that follow from it.
import { clamp } from '../../common/numbers.ts';

const RATE_WINDOW_MS = 90_000;
/** Keeps the first seconds of a session from reporting an absurd pace. */
const RATE_MIN_SPAN_MS = 15_000;
const GOAL_HORIZON_MS = 240_000;
const GOAL_MIN_LEAD_ABS = 50;
const BURST_RATE_DIVISOR = 3;
const BURST_MIN = 50;

export class Pace {
  private readonly log: { at: number; likes: number }[] = [];
  private readonly startedAt: number;
  private likesInLog = 0;

  constructor(startedAt: number) {
    this.startedAt = startedAt;
  }

  add(likes: number, now: number): void {
    this.log.push({ at: now, likes });
    this.likesInLog += likes;
    this.forgetOld(now);
  }

  likesPerSecond(now: number): number {
    this.forgetOld(now);
    return this.likesInLog / (clamp(now - this.startedAt, RATE_MIN_SPAN_MS, RATE_WINDOW_MS) / 1000);
  }

  private forgetOld(now: number): void {
    while (this.log[0] && now - this.log[0].at > RATE_WINDOW_MS) this.likesInLog -= this.log.shift()!.likes;
  }
}

/** A step that reads well at this size: 50 gives 10, 200 gives 50, 21,787 gives 5,000. */
export function niceStep(value: number): number {
  const size = Math.max(value, 10);
  const power = 10 ** Math.floor(Math.log10(size));
  if (size >= 5 * power) return power;
  return size >= 2 * power ? power / 2 : power / 5;
}

function roundNear(value: number): number {
  const step = value <= 100 ? 10 : niceStep(value);
  return Math.max(BURST_MIN, Math.round(value / step) * step);
}

/** The step is sized by the lead, so that a small lead in a large room is not rounded to a far goal. */
export function projectGoal(total: number, likesPerSecond: number): number {
  const lead = Math.max((likesPerSecond * GOAL_HORIZON_MS) / 1000, GOAL_MIN_LEAD_ABS);
  const step = niceStep(lead);
  return Math.ceil((total + lead) / step) * step;
}

export const projectStreak = (likesPerSecond: number): number =>
  roundNear((likesPerSecond * 60) / BURST_RATE_DIVISOR);
