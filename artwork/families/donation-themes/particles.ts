// What drifts over a theme's card, about 100 in radius and readable at 12 px, and the tile made of it.
import {
  angles,
  DIAMOND,
  gem,
  gloss,
  type Pen,
  type Picture,
  paint,
  polar,
  polygon,
  star,
} from '../../kit/index.ts';
import { candy, plush, tint } from '../../mascot/index.ts';
import { APRICOT, blossom, lotusPetal, PETALS } from '../../props/blossoms.ts';
import { softStar } from '../../props/presents.ts';

/**
 * The whole arm path is drawn in two rounds of six turns: first a blue stroke 17 wide, then a pale
 * wire 12 wide, which leaves about 2.5 of blue showing on either side. One round with both steps
 * would lay a later arm's blue over an earlier arm's wire near the centre. The hexagon comes last
 * and hides the place where the arms meet.
 */
export function snowflake(pen: Pen): void {
  const arm = 'M0 0V-96M-24 -80L0 -62L24 -80M-26 -52L0 -34L26 -52';
  pen.around(0, 0, 6, () => pen.stroke(arm, '#4c94dc', 17));
  pen.around(0, 0, 6, () =>
    pen.wire(arm, 12, { material: gloss('#f4fbff', '#3c84d8'), shadow: 0, lift: 0.1 }),
  );
  pen.part(polygon(angles(6).map(angle => polar(0, 0, 22, angle))), {
    material: DIAMOND,
    profile: 'chisel',
    lift: 0.2,
  });
}

export function goldStar(pen: Pen): void {
  // An eighth of a turn puts these shorter points between the long ones of the star drawn next,
  // which covers their middle.
  pen.at({ turn: Math.PI / 4 }, () =>
    pen.part(star(0, 0, 66, 24, 4), { profile: 'chisel', lift: 0.1, shadow: 0 }),
  );
  pen.part(star(0, 0, 104, 30, 4), { profile: 'chisel', lift: 0.22 });
  gem(pen, 0, 0, 15, 15, { material: DIAMOND });
}

export function starlet(pen: Pen): void {
  candy(pen, softStar(100), '#c9b8ff');
  pen.fill(softStar(56), '#fffbe0', { blur: 8 });
}

export function cherryPetal(pen: Pen): void {
  pen.at({ x: -44, y: 80, turn: 0.5, scale: 3.6 }, () => {
    plush(pen, PETALS.notched, '#ffd0e0', { shadow: 0, lift: 0.1 });
    // The tint star reaches past the petal's narrow parts, so the clip keeps its colour inside the
    // outline.
    pen.clipped(PETALS.notched, () => tint(pen, star(0, -4, 26, 8, 7), '#ff7cac', 3));
  });
}

export const apricotFlower = (pen: Pen): void => blossom(pen, { scale: 2 }, APRICOT);

export const fallingLotusPetal = (pen: Pen): void =>
  pen.at({ x: -50, y: 84, turn: 0.55, scale: 2 }, () => lotusPetal(pen));

const TILE = 256;

/** A tile that repeats without a seam: a dotted trellis with the two motifs by turns in its fields. */
export function patternTile(
  ground: string,
  motifs: readonly [(pen: Pen) => void, (pen: Pen) => void],
): Picture {
  return paint(TILE, TILE, pen => {
    pen.fill(`M0 0H${TILE}V${TILE}H0Z`, ground);
    // Both loops run to 4 inclusive, so motifs centred on x or y 0 are drawn again at 256. The
    // canvas cuts each of them, and the halves join when tiles lie side by side. Odd rows start at
    // column 1: row 1 has its centres at x 64 and 192, y 64.
    for (let row = 0; row <= 4; row++) {
      for (let column = row % 2; column <= 4; column += 2) {
        pen.at({ x: (column * TILE) / 4, y: (row * TILE) / 4 }, () => {
          // Only the two upper sides of each field are drawn; the lower two come from the
          // neighbours in the next row.
          pen.stroke('M-64 0L0 -64L64 0', '#ffffff30', 1.5);
          pen.fill(star(0, -64, 7, 2.4, 4), '#ffffffb0');
          // Rows 0 and 4 both take the first motif, so the top and bottom edges match.
          pen.at({ scale: 0.25 }, () => motifs[row % 2]!(pen));
        });
      }
    }
  });
}
