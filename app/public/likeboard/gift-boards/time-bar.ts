// The bar under a cell that runs down over the time that its gift's effects still take.
import { clamp } from '../../../common/numbers.ts';
import type { GiftCell } from '../../../types/layers.ts';
import type { GiftTime } from '../../../types/playback.ts';

export interface TimeBar {
  /** What the whole width stands for. */
  fullMs: number;
  /** The last report: when it came, what remained, and how much of that is playing rather than waiting. */
  at: number;
  remainingMs: number;
  runningMs: number;
  refilled: boolean;
}

/** A smaller difference is a better estimate, not a new gift. */
const NEW_GIFT_MS = 400;

const nameOf = (name: string | null): string => name?.trim().toLowerCase() ?? '';

export const reportFor = ({ giftId, ten }: GiftCell, reports: readonly GiftTime[]): GiftTime | undefined =>
  reports.find(
    report =>
      (giftId && String(report.giftId) === giftId) || (nameOf(ten) && nameOf(report.ten) === nameOf(ten)),
  );

/** Waiting time stands still. */
const conHienTai = ({ at, remainingMs, runningMs }: TimeBar, now: number): number =>
  remainingMs - Math.min(now - at, runningMs);

export function barAfter(bar: TimeBar | null, report: GiftTime | undefined, now: number): TimeBar | null {
  if (!report || !(report.conMs > 0)) return null;
  const remainingMs = report.conMs;
  const refilled = !bar || remainingMs > conHienTai(bar, now) + NEW_GIFT_MS;
  const fullMs = refilled ? remainingMs : Math.max(bar.fullMs, remainingMs);
  return { fullMs, at: now, remainingMs, runningMs: clamp(report.dangChayMs, 0, remainingMs), refilled };
}
