// Keeping boxes inside the frame. Lengths are pixels.
import type { Size } from '../../../common/box.ts';
import { clamp, roundTo } from '../../../common/numbers.ts';
import type { TempleBox } from '../../../types/temple.ts';

/** A box's top centre, and its scale about that point. */
export interface Spot {
  x: number;
  y: number;
  scale: number;
}

const WIDEST_SHARE = 0.96;
const ROOF_RISE = 0.8;

export const spotOf = ({ x, y, scale }: TempleBox, frame: Size): Spot => ({
  x: (x / 100) * frame.width,
  y: (y / 100) * frame.height,
  scale,
});

/** `size` and `roofHeight` are measured at scale 1. */
export function giuTrongKhung(box: TempleBox, size: Size, roofHeight: number, frame: Size): Spot {
  const { x, y } = spotOf(box, frame);
  const widest = frame.width * WIDEST_SHARE;
  const scale = size.width * box.scale > widest ? roundTo(widest / size.width, 3) : box.scale;
  const halfWidth = (size.width * scale) / 2;
  const lowestTop = frame.height - size.height * scale;
  const isLifted = lowestTop > 0 && y > lowestTop;
  return {
    x: clamp(x, halfWidth, frame.width - halfWidth),
    y: isLifted ? lowestTop : Math.max(y, roofHeight * ROOF_RISE * scale),
    scale,
  };
}

/** The top of a band across the frame, no lower than where its bottom still shows. */
export const bandTop = (box: TempleBox, height: number, frame: Size): number =>
  clamp(spotOf(box, frame).y, 0, frame.height - height * box.scale);
