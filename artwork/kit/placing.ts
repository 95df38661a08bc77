// One drawing in other places and sizes.
import type { Pen } from './pen.ts';

export type Draw = (pen: Pen) => void;

export type Spot = readonly [x: number, y: number, scale?: number, turn?: number];

/** The same drawing at several spots. */
export function strewn(pen: Pen, spots: readonly Spot[], draw: (pen: Pen, index: number) => void): void {
  for (const [index, [x, y, scale = 1, turn = 0]] of spots.entries())
    pen.at({ x, y, scale, turn }, () => draw(pen, index));
}

export const shrunk =
  (scale: number, draw: Draw): Draw =>
  pen =>
    pen.at({ scale }, () => draw(pen));

/** Draws along the top edge, and again mirrored along the left one. */
export function alongBothEdges(pen: Pen, draw: () => void): void {
  draw();
  pen.at({ turn: Math.PI / 2, scale: [1, -1] }, draw);
}
