// Goldsmith's work that several entry pictures share.
import {
  along,
  bead,
  FIRE,
  facets,
  heart,
  type Material,
  type Pen,
  royalRows,
  scroll,
  stations,
  wing,
} from '../kit/index.ts';
import type { Livery } from './livery.ts';

/** A cut stone in the shape of a heart, `2 * size` wide, in a beaded setting. */
export function heartStone(pen: Pen, size: number, stone: Material, metal: Material): void {
  pen.part(heart(0, 0, size * 1.2), { material: metal, bevel: size / 7, lift: 0.08 });
  facets(pen, along(heart(0, 0, size), 17).slice(1), stone);
  pen.wire(heart(0, 0, size), size / 14, { material: metal, lift: 0.16, shadow: 1 });
  if (size < 20) return;
  for (const { x, y } of stations(heart(0, 0, size * 1.12), 37)) bead(pen, x, y, size / 19);
}

/** A raised right wing with a row of burning feathers, 160 wide and 160 high from the shoulder. */
export function phoenixWing(pen: Pen, { metal, jewel }: Livery): void {
  pen.shadowColour = '#70100070';
  const rows = royalRows(100, jewel, metal, FIRE).map(row => ({ ...row, count: row.count - 4, lift: 0.14 }));
  wing(pen, { bone: 'M0 6C50 0 40 -60 88 -90', rows, fan: [0.8, -0.7], arm: { half: 7, material: metal } });
}

/** Tendrils that creep `length` to the right along an edge, smaller and smaller. */
export function scrollwork(pen: Pen, length: number, metal: Material): void {
  for (const [x, size] of [
    [0.68, 0.5],
    [0.36, 0.66],
    [0, 0.84],
  ] as const) {
    pen.at({ x: x * length, y: 2, turn: -0.2 }, () =>
      scroll(pen, length * size, 1.6 + size * 2.4, { material: metal }),
    );
  }
}
