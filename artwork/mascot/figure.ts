import { fitted, type Pen, type Picture, paint } from '../kit/index.ts';

/** Draws up to 320 from the origin, and fits whatever that became into a square of `size` pixels. */
export function figure(size: number, draw: (pen: Pen) => void): Picture {
  const fineness = { scale: Math.max(1.5, size / 240), oversample: 1 };
  return fitted(
    paint(640, 640, pen => pen.at({ x: 320, y: 320 }, () => draw(pen)), fineness),
    size,
    size,
    3,
  );
}
