// Where a block of an overlay lands when its handle on a preview stage is dragged. Positions are per cent of
// the stage, travel is in pixels.

import type { Size } from '../../../../common/box.ts';
import { clamp, roundTo } from '../../../../common/numbers.ts';

export type Limits = readonly [lowest: number, highest: number];

export interface Place {
  x: number;
  y: number;
}

export interface PlaceLimits {
  x: Limits;
  y: Limits;
}

export function movePlace(start: Place, travel: Place, stage: Size, limits: PlaceLimits): Place {
  return {
    x: roundTo(clamp(start.x + (travel.x / stage.width) * 100, ...limits.x), 1),
    y: roundTo(clamp(start.y + (travel.y / stage.height) * 100, ...limits.y), 1),
  };
}

/** A value that grows with the block: its corner stays under the pointer. `length` is the block's at the press. */
export function stretch(start: number, length: number, travel: number, limits: Limits, decimals = 2): number {
  return roundTo(clamp((start * (length + travel)) / length, ...limits), decimals);
}

/** The width, in per cent of the stage, of a block that stands centred and whose edge is under the pointer. */
export function widthAround(centre: number, pointer: number, stageWidth: number, limits: Limits): number {
  return roundTo(clamp(((Math.abs(pointer - centre) * 2) / stageWidth) * 100, ...limits), 1);
}

export const ARROWS: Record<string, Place> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** One per cent for each arrow key, five with Shift; null for any other key. */
export function nudgePlace(start: Place, key: string, shift: boolean, limits: PlaceLimits): Place | null {
  const way = ARROWS[key];
  if (!way) return null;
  const step = shift ? 5 : 1;
  return { x: clamp(start.x + way.x * step, ...limits.x), y: clamp(start.y + way.y * step, ...limits.y) };
}
