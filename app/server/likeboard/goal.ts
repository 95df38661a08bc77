import { clamp } from '../../common/numbers.ts';
import { projectGoal } from './pace.ts';

const GOAL_START = 100;
const GOAL_RETARGET_AFTER_MS = 60_000;
const GOAL_HOPELESS_MS = 15 * 60_000;

export interface Goal {
  likes: number;
  /** The total at which its bar begins. */
  from: number;
  setAt: number;
}

export const firstGoal = (now: number): Goal => ({ likes: GOAL_START, from: 0, setAt: now });

/** The next multiple of the rung above the total. */
export function nextRung(total: number, rung: number, now: number): Goal {
  const likes = Math.ceil((total + 1) / rung) * rung;
  return { likes, from: likes - rung, setAt: now };
}

/** A goal is replaced when it is reached, lowered when it has become hopeless, and never raised before. */
export function followPace(goal: Goal, total: number, likesPerSecond: number, now: number): Goal {
  const projected = projectGoal(total, likesPerSecond);
  if (total >= goal.likes) return { likes: projected, from: total, setAt: now };
  const isSettled = total > 0 && now - goal.setAt >= GOAL_RETARGET_AFTER_MS;
  const isHopeless = ((goal.likes - total) / likesPerSecond) * 1000 > GOAL_HOPELESS_MS;
  return isSettled && isHopeless && projected < goal.likes ? { ...goal, likes: projected, setAt: now } : goal;
}

export const progressOf = ({ likes, from }: Goal, total: number): number =>
  likes > from ? clamp((total - from) / (likes - from), 0, 1) : 0;
