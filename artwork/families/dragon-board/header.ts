// The dragon and the flag over the board, in the canvas's own pixels.
import {
  bead,
  GOLD,
  PALE_GOLD,
  type Pen,
  type Point,
  polygon,
  polyline,
  spread,
  star,
} from '../../kit/index.ts';
import { curledCloud } from '../../motifs/flowers.ts';
import { RANK_LIVERIES } from '../../motifs/livery.ts';
import { lily } from '../../motifs/regalia.ts';
import { dragonBody, dragonHead, dragonLeg } from '../../motifs/serpent-dragon.ts';

export function dragon(pen: Pen): void {
  const livery = RANK_LIVERIES[1];
  // The flip turns x into 721 - x, so the head placed at 238 lands at 483. The body comes first
  // because the legs and the head cover its joints.
  pen.at({ x: 721, scale: [-1, 1] }, () => {
    dragonBody(
      pen,
      'M618 130C590 180 650 300 570 300C490 300 540 138 455 138C370 138 440 312 345 312C280 312 320 215 245 180',
      33,
      livery,
    );
    pen.at({ x: 300, y: 272, turn: 1.1, scale: 0.72 }, () => dragonLeg(pen, livery));
    pen.at({ x: 520, y: 240, turn: 0.3, scale: 0.55 }, () => dragonLeg(pen, livery));
    pen.at({ x: 238, y: 176, turn: -0.05, scale: 0.83 }, () => dragonHead(pen, livery));
  });
  for (const x of [215, 440])
    pen.at({ x, y: 338, scale: 0.72 }, () => curledCloud(pen, { material: PALE_GOLD }));
}

/**
 * The wave's length in radians from pole to free end, so about 1.3 waves. The cloth function lets
 * their height grow from 3 px at the pole to 13 px at the free end.
 */
const FOLDS = 8;

/** A place on the cloth, by its shares from the pole and from the top. */
const cloth = (out: number, down: number): Point => [
  962 - out * 278 - down * 12,
  108 + down * 162 + Math.sin(out * FOLDS + down * 1.1) * (3 + 10 * out) + out * 4,
];

export function flag(pen: Pen): void {
  const edge = (down: number) => spread(80).map(out => cloth(out, down));
  // The strips start about 0.005 apart but are 0.01 wide, so each overlaps the next and no gap
  // shows. Starting the last at 0.99 ends the cloth at exactly 1.
  for (const out of spread(200, 0, 0.99)) {
    // The cosine follows the slope of the sine that bends the cloth, so light and dark move with
    // the folds. A value of 1 gives 53% lightness and -1 gives 31%.
    const light = Math.cos(out * FOLDS + 0.9);
    const strip = [
      ...spread(8).map(down => cloth(out, down)),
      ...spread(8, 1, 0).map(down => cloth(out + 0.01, down)),
    ];
    pen.fill(polygon(strip), `hsl(${357 + light * 4} 88% ${42 + light * 11}%)`);
  }
  for (const down of [0, 1]) pen.wire(polyline(edge(down)), 6, { lift: 0.12 });
  for (const [x, y] of spread(48).map(out => cloth(out, 1)))
    pen.wire(`M${x} ${y + 3}l-2 11`, 4, { lift: 0.1, shadow: 1 });
  // Going through the cloth function keeps the star on the folds: half way out and 0.52 down comes
  // to about (817, 186).
  pen.part(star(...cloth(0.5, 0.52), 58, 22), { profile: 'chisel', depth: 0.6, lift: 0.22, bend: 0.05 });
  // The pole is drawn after the cloth, so it covers the edge that hangs from it.
  pen.wire('M968 112L953 294', 13, { lift: 0.1 });
  pen.at({ x: 968, y: 110, turn: 0.08, scale: 0.35 }, () => lily(pen, { material: GOLD }));
  bead(pen, 968, 111, 9, GOLD);
}
