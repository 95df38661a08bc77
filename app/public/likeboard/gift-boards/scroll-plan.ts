// How a board that is longer than its frame moves. Lengths are design pixels along the way it scrolls.
import { scrollSpan } from '../../../common/layers/cells.ts';
import type { GiftList } from '../../../types/layers.ts';

export interface ScrollPlan {
  /** The length that shows. */
  window: number;
  /** From the first cell to where a copy's first cell stands. */
  cycle: number;
  /** Absent when everything fits. */
  motion?: { keyframes: { transform: string; offset: number; easing?: string }[]; durationMs: number };
}

const REST_MS = 1600;

export function planScroll(list: GiftList, cell: number, gap: number): ScrollPlan {
  const span = scrollSpan(list);
  const step = cell + gap;
  const visible = Math.min(list.hien, span);
  const plan = { window: visible * step - gap, cycle: span * step };
  const travel = (span - visible) * step;
  if (travel <= 0) return plan;
  const at = (offset: number, shift: number) => ({
    offset,
    transform: `translate${list.cuon === 'doc' ? 'Y' : 'X'}(${-shift}px)`,
  });
  const timeFor = (length: number) => (length / list.tocDo) * 1000;
  if (list.cuonKieu === 'lap')
    return { ...plan, motion: { keyframes: [at(0, 0), at(1, plan.cycle)], durationMs: timeFor(plan.cycle) } };
  const durationMs = 2 * (REST_MS + timeFor(travel));
  const rest = REST_MS / durationMs;
  const stops = [at(0, 0), at(rest, 0), at(0.5, travel), at(0.5 + rest, travel), at(1, 0)];
  return {
    ...plan,
    motion: { keyframes: stops.map(stop => ({ ...stop, easing: 'ease-in-out' })), durationMs },
  };
}
