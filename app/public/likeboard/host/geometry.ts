// From a block's placement to its place on the frame, and back.
import type { Size } from '../../../common/box.ts';
import { clamp, roundTo } from '../../../common/numbers.ts';
import type { BlockPlacement } from '../../../types/layers.ts';
import type { BlockPosition } from '../../../types/layers-preview.ts';

export interface Box extends Size {
  left: number;
  top: number;
}

const DESIGN_SHORT_SIDE = 1080;

export const scaleOn = ({ width, height }: Size, co: number): number =>
  (Math.min(width, height) / DESIGN_SHORT_SIDE) * co;

/** The origin is the anchored corner, so a block whose content grows does so towards the middle. */
export function placementStyle({ ngang, doc, x, y, co }: BlockPlacement, frame: Size) {
  const [side, end] = [ngang === 'trai' ? 'left' : 'right', doc === 'tren' ? 'top' : 'bottom'];
  return {
    ...{ left: 'auto', right: 'auto', top: 'auto', bottom: 'auto' },
    [side]: `${x * 100}%`,
    [end]: `${y * 100}%`,
    transformOrigin: `${side} ${end}`,
    transform: `scale(${scaleOn(frame, co)})`,
  };
}

/** Anchors a box to its nearest edges. */
export function viTriTuKhung({ left, top, width, height }: Box, frame: Size): BlockPosition {
  const isLeft = left + width / 2 < frame.width / 2;
  const isTop = top + height / 2 < frame.height / 2;
  const share = (distance: number, length: number) => roundTo(clamp(distance / length, 0, 1), 4);
  return {
    ngang: isLeft ? 'trai' : 'phai',
    doc: isTop ? 'tren' : 'duoi',
    x: share(isLeft ? left : frame.width - left - width, frame.width),
    y: share(isTop ? top : frame.height - top - height, frame.height),
  };
}
