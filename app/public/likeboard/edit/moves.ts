// Where a block lands when it is dragged, nudged or resized. All lengths are page pixels.
import type { Size } from '../../../common/box.ts';
import { BLOCK_SCALE } from '../../../common/layers/limits.ts';
import { clamp, roundTo } from '../../../common/numbers.ts';
import type { Place } from '../../shared/lib/overlay-preview/drag-placement.ts';
import type { Box } from '../host/geometry.ts';

export const SNAP_PX = 26;
const SAFE_MARGIN = 0.02;

/** A block that is larger than the frame stays at its start. */
const inside = (start: number, length: number, frame: number) => Math.max(0, Math.min(start, frame - length));

export const movedBox = ({ left, top, width, height }: Box, by: Place, frame: Size): Box => ({
  left: inside(left + by.x, width, frame.width),
  top: inside(top + by.y, height, frame.height),
  width,
  height,
});

export interface Snapped {
  start: number;
  /** The line of the frame that the block has snapped to. */
  line: number | null;
}

/** Snaps one axis to the frame's edges, its safe margins or its middle. */
export function batDinh(start: number, length: number, frame: number): Snapped {
  const margin = SAFE_MARGIN * frame;
  const end = start + length;
  const [nearest] = [
    { point: start, line: 0 },
    { point: start, line: margin },
    { point: start + length / 2, line: frame / 2 },
    { point: end, line: frame - margin },
    { point: end, line: frame },
  ]
    .map(({ point, line }) => ({ line, way: line - point }))
    .filter(({ way }) => Math.abs(way) <= SNAP_PX)
    .sort((a, b) => Math.abs(a.way) - Math.abs(b.way));
  return { start: start + (nearest?.way ?? 0), line: nearest?.line ?? null };
}

/** Which handle: -1 is left or top, 0 the middle, 1 right or bottom. */
export interface Direction {
  hx: number;
  hy: number;
}

export const handlePoint = ({ left, top, width, height }: Box, { hx, hy }: Direction): Place => ({
  x: left + (width * (hx + 1)) / 2,
  y: top + (height * (hy + 1)) / 2,
});

/** Scales a block evenly; the side or corner opposite the handle stays where it is. */
export function resized(start: Box, startScale: number, { hx, hy }: Direction, pointer: Place) {
  const anchor = handlePoint(start, { hx: -hx, hy: -hy });
  const axis = { x: hx * start.width, y: hy * start.height };
  const along = (pointer.x - anchor.x) * axis.x + (pointer.y - anchor.y) * axis.y;
  const stretch = along / (axis.x ** 2 + axis.y ** 2 || 1);
  const co = roundTo(clamp(startScale * stretch, BLOCK_SCALE.min, BLOCK_SCALE.max), 2);
  const width = (start.width * co) / startScale;
  const height = (start.height * co) / startScale;
  const left = anchor.x + (width * (hx - 1)) / 2;
  const top = anchor.y + (height * (hy - 1)) / 2;
  return { co, box: { left, top, width, height } };
}
