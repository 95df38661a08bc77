// The arithmetic of the trimmer. Times are in seconds.
import { clamp, roundTo } from '../../../common/numbers.ts';
import { CLIP_SECONDS } from '../../../common/room-entry/rules.ts';

const OUTPUT = { width: 1080, height: 1920 };
const SNAP = 4;

export const SLICE_PRESETS = [
  [0, 'Trên'],
  [50, 'Giữa'],
  [100, 'Dưới'],
] as const;

export interface Cut {
  start: number;
  length: number;
}

export function fitted(cut: Cut, duration: number): Cut {
  const length = Math.min(cut.length, Math.max(1, Math.floor(duration)));
  return { start: clamp(cut.start, 0, duration - length), length };
}

export const shifted = (cut: Cut, by: number): Cut => ({
  ...cut,
  start: roundTo(cut.start + by, 1),
});

export function stretched({ start, length }: Cut, by: number, duration: number): Cut {
  const most = Math.min(CLIP_SECONDS.most, Math.floor(duration - start));
  return { start, length: clamp(Math.round(length + by), CLIP_SECONDS.least, most) };
}

/** "1:05" */
export const minutesText = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, '0')}`;

/** How much of a clip's height shows in a band of so many per cent of a portrait picture. */
export const visibleShare = (bandPercent: number, width: number, height: number): number =>
  Math.min(1, ((bandPercent / 100) * OUTPUT.height) / ((OUTPUT.width * height) / width));

/** Where a slice comes to lie, 0 to 100, when it is dragged within this much room. */
export function draggedSlice(slice: number, byPx: number, roomPx: number): number {
  if (roomPx <= 0) return 100;
  const free = clamp(slice + (byPx / roomPx) * 100, 0, 100);
  return SLICE_PRESETS.find(([preset]) => Math.abs(free - preset) <= SNAP)?.[0] ?? free;
}
