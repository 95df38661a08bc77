// What a drag on the preview makes of a place. Places are in per cent of the page.
import type { Box, Size } from '../../../common/box.ts';
import { clamp, roundTo } from '../../../common/numbers.ts';
import { LAYOUT_LIMITS } from '../../../common/room-entry/rules.ts';

const SNAP = 1.5;

export interface Point {
  x: number;
  y: number;
}

/** The centre, the distance from the bottom, and the scale. */
export interface Place {
  x: number;
  cach: number;
  co: number;
}

/** -1 is left or top, 1 right or bottom. */
export type Direction = readonly [hx: number, hy: number];

export const HUONG_CO: Direction[] = [
  [-1, -1],
  [0, -1],
  [1, -1],
  [1, 0],
  [1, 1],
  [0, 1],
  [-1, 1],
  [-1, 0],
];

/** The scale beyond which the name frame no longer grows on this page. */
export const coToiDa = ({ width, height }: Size): number =>
  Math.min(LAYOUT_LIMITS.scale[1], (0.79 * width) / (0.95 * Math.min(width, 0.5625 * height)));

export function moved(start: Place, by: Point, page: Size): Place {
  const x = start.x + (100 * by.x) / page.width;
  return {
    x: Math.abs(x - 50) < SNAP ? 50 : clamp(x, ...LAYOUT_LIMITS.x),
    cach: clamp(start.cach - (100 * by.y) / page.height, ...LAYOUT_LIMITS.lift),
    co: start.co,
  };
}

export interface Resize {
  start: Place;
  box: Box;
  direction: Direction;
  ceiling: number;
  /** How far the box's bottom lies under the place's mark. */
  lift: number;
}

/** The side or corner opposite the handle stays where it is. */
export function resized(
  { start, box, direction: [hx, hy], ceiling, lift }: Resize,
  pointer: Point,
  page: Size,
): Place {
  if (!box.width || !box.height) return start;
  const anchor = { x: box.x + (box.width * (1 - hx)) / 2, y: box.y + (box.height * (1 - hy)) / 2 };
  const [across, down] = [hx * box.width, hy * box.height];
  const ratio = ((pointer.x - anchor.x) * across + (pointer.y - anchor.y) * down) / (across ** 2 + down ** 2);
  const before = Math.min(start.co || 1, ceiling);
  const scale = clamp(before * ratio, LAYOUT_LIMITS.scale[0], ceiling);
  const centre = anchor.x + (across * scale) / before / 2;
  const bottom = anchor.y + ((box.height * scale) / before) * ((1 + hy) / 2);
  return {
    x: clamp((100 * centre) / page.width, ...LAYOUT_LIMITS.x),
    cach: clamp(100 - (100 * bottom) / page.height + lift, ...LAYOUT_LIMITS.lift),
    co: roundTo(scale, 2),
  };
}

export const bandHeight = (pointer: Point, page: Size): number =>
  clamp(100 - (100 * pointer.y) / page.height, ...LAYOUT_LIMITS.band);
