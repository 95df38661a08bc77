// Blossoms, lotuses and clouds: the soft ornaments round mascots and temple figures.
import {
  blend,
  circle,
  GOLD,
  gloss,
  type Look,
  matte,
  type Pen,
  type Place,
  spiral,
  spread,
  swell,
} from '../kit/index.ts';
import { plush, tint } from '../mascot/index.ts';

/**
 * Draws soft flowers, a lotus leaf and cloud billows from petal outlines and layered shading. The
 * outlines here start at the origin and point up, so a petal can be turned about its root without
 * further shifting; the first two reach 50, the lotus 100. A blossom repeats one outline five
 * times, while the open lotus stacks single petals from back to front.
 */
export const PETALS = {
  notched: 'M0 0C-26 -14 -26 -42 -8 -50L0 -42L8 -50C26 -42 26 -14 0 0Z',
  round: 'M0 0C-34 -18 -26 -50 0 -50C26 -50 34 -18 0 0Z',
  lotus: 'M0 0C-42 -14 -40 -66 0 -100C40 -66 42 -14 0 0Z',
};

export interface Blossom {
  petal: string;
  colour: string;
  heart: string;
}

export const CHERRY: Blossom = { petal: PETALS.notched, colour: '#ffd0e0', heart: '#ff5c94' };
export const APRICOT: Blossom = { petal: PETALS.round, colour: '#ffd830', heart: '#ff7a1a' };

/** Five petals, 50 in radius before `place` scales them. */
export function blossom(pen: Pen, place: Place, { petal, colour, heart }: Blossom): void {
  pen.at(place, () => {
    pen.around(0, 0, 5, () => plush(pen, petal, colour, { depth: 0.5, lift: 0.08, shadow: 4 }));
    tint(pen, circle(0, 0, 18), heart, 6);
    // Stamens alternate between 23 and 17 long; the centre drawn after them hides the point where
    // they meet.
    pen.around(0, 0, 10, index => {
      const reach = index % 2 ? -17 : -23;
      pen.stroke(`M0 0V${reach}`, '#fff4d8', 1.6);
      pen.fill(circle(0, reach, 2.8), '#ffe98a');
    });
    pen.part(circle(0, 0, 6), { material: gloss('#ffd23c'), shadow: 2 });
  });
}

/** One veined petal, 100 long, pale at its root; it points up. */
export function lotusPetal(pen: Pen, colour = '#ff6fa2'): void {
  // The stroke goes under the petal, so just its outer half, 1.2 wide, remains as an outline.
  pen.stroke(PETALS.lotus, blend(colour, '#70103c', 0.55), 2.4);
  pen.part(PETALS.lotus, {
    material: matte('#fff4f0', '#c0507c'),
    depth: 0.7,
    lift: 0.08,
    shadow: 7,
    shadowColour: '#70103c70',
  });
  // Multiplying lays the colour over the pale petal without losing its shading; the near-white end
  // leaves the root light.
  pen.fill(PETALS.lotus, pen.linear([0, -100], [0, -5], colour, blend(colour, '#ffffff', 0.4), '#fff8e8'), {
    mode: 'multiply',
  });
  for (const bow of spread(5, -36, 36)) pen.stroke(`M0 -6Q${bow} -44 0 -95`, colour, 1, { alpha: 0.4 });
}

/** An open lotus seen from the side, about 220 wide, standing on the origin. */
export function lotus(pen: Pen, place: Place, colour?: string): void {
  const petals = (turn: number, scale: number, x = 0) =>
    pen.mirrored(0, side => {
      // An upright petal is its own mirror image, so it is drawn on one side only; a second copy
      // would darken the multiplied colour and veins.
      if (turn || side === 1) pen.at({ x, turn, scale }, () => lotusPetal(pen, colour));
    });
  pen.at(place, () => {
    // Runs from back to front: the rear upright petal, 132 high, shows above the front one of 100.
    petals(1.5, 1, 8);
    petals(0.3, 1.2);
    petals(0, 1.32);
    petals(1.08, 1.12, 6);
    petals(0.6, 1.08, 4);
    petals(0, 1);
  });
}

export function lotusLeaf(pen: Pen, place: Place): void {
  const pad =
    'M-100 0C-104 -22 -60 -30 -30 -28C0 -36 50 -32 70 -22C108 -18 108 12 72 20C50 34 10 26 -10 30C-50 34 -96 22 -100 0Z';
  pen.at(place, () => {
    plush(pen, pad, '#3fae62', { depth: 0.5 });
    // Flattens a ring of veins 90 in radius to about 25 high, matching the tilt of the pad.
    pen.at({ scale: [1, 0.28] }, () =>
      pen.around(0, 0, 14, () => pen.stroke('M0 0Q8 -45 0 -90', '#b8f0a0', 2.6, { alpha: 0.6 })),
    );
  });
}

/** One rolled billow of an auspicious cloud. */
export function billow(
  pen: Pen,
  x: number,
  y: number,
  radius: number,
  look: Look,
  curl: Look = { material: GOLD },
): void {
  pen.part(circle(x, y, radius), { depth: 0.7, shadow: radius / 5, ...look });
  const line = spiral(100, 30);
  const [endX, endY] = line.at(-1)!;
  // Moves the spiral's last point to the centre of the billow, then scales about it, so the curl
  // stays centred at any radius.
  pen.at({ x, y, scale: radius / 17 }, () =>
    pen.at({ x: -endX, y: -endY }, () => {
      // The line swells from about 0.09 to 1.5 and ends near 0.8, so it never shrinks to nothing.
      const path = swell(line.slice(48), share => 1.5 * Math.sin(Math.PI * (0.02 + share * 0.8)));
      pen.part(path, { shadow: 1, lift: 0.1, ...curl });
    }),
  );
}
