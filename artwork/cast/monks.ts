// What the monks share: skin, robes, beads and joined hands.
import { bead, ellipse, gloss, type Pen, stations, swell } from '../kit/index.ts';
import { folds, type Mascot, plush, tint } from '../mascot/index.ts';

export const SKIN = '#ffd8b4';
/**
 * The robe is symmetrical about x 0. `monk` lays its folds and lapels over this outline by fixed
 * coordinates, so a new shape means new positions there.
 */
export const ROBE = 'M0 72C44 72 58 104 64 140L76 204Q0 224 -76 204L-64 140C-58 104 -44 72 0 72Z';

/**
 * The ear's centre lies at y `length` and its half height is `length` too, so its top stays at y 0
 * and a longer ear grows only downwards. The default 22 reaches from y 0 to 44.
 */
export function humanEars(pen: Pen, length = 22, skin = SKIN): void {
  pen.mirrored(0, () => {
    plush(pen, ellipse(112, length, 17, length), skin);
    tint(pen, ellipse(116, length - 2, 5, length * 0.5), '#f0a080', 2);
  });
}

/**
 * `drop` is the height of the curve's control points, not of the lowest bead: 176 brings the
 * string down to y 155. The odd count of 13 puts one bead in the middle, and the test for x within
 * 1 of zero finds it despite rounding and makes it larger.
 */
export function prayerBeads(pen: Pen, colour: string, drop = 176): void {
  const string = `M-44 92C-44 ${drop} 44 ${drop} 44 92`;
  for (const { x, y } of stations(string, 13)) bead(pen, x, y, Math.abs(x) < 1 ? 9 : 6.5, gloss(colour));
}

/** A shaven monk in a cross-collared robe of `cloth`. */
export function monk(cloth: string, lining = '#fff2dc'): Mascot {
  return {
    fur: SKIN,
    cloth,
    cuff: lining,
    sleeve: 25,
    trousers: lining,
    shoes: '#7a4a2c',
    ears: pen => humanEars(pen),
    markings(pen) {
      tint(pen, ellipse(0, -100, 120, 56), '#d8d0dc', 12);
      pen.fill(ellipse(-42, -66, 22, 10), '#ffffff90', { blur: 5 });
    },
    dress(pen) {
      plush(pen, ROBE, cloth);
      folds(pen, 'M-34 160L-42 204M4 166V210M38 160L46 204', cloth);
      // Both lapels cross the centre line, but one stops at x 6 and the other runs on to x 30,
      // which gives the wrapped front.
      pen.mirrored(0, side => plush(pen, swell(side === 1 ? 'M-34 86L6 128' : 'M-34 86L30 150', 7), lining));
    },
  };
}

/** The one lock of hair that a child novice keeps. */
export function forelock(pen: Pen): void {
  const lock =
    'M-26 -92C-20 -112 16 -116 28 -92C32 -72 16 -52 -6 -44C0 -54 0 -60 -4 -66C-10 -60 -16 -58 -24 -58C-18 -68 -30 -76 -26 -92Z';
  plush(pen, lock, '#40282c');
  pen.stroke('M-12 -96Q2 -104 14 -94', '#ffffff60', 3, { blur: 1 });
}

/**
 * `monk` returns a new object at each call, so adding the forelock and the beads here does not
 * affect any other monk.
 */
export const NOVICE: Mascot = {
  ...monk('#f59a26'),
  hat: forelock,
  collar: pen => prayerBeads(pen, '#8a3c1c'),
};
