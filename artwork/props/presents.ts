// What the mascots hold, and the signs that float round them.

import {
  bead,
  circle,
  ellipse,
  GOLD,
  gem,
  gloss,
  heart,
  letters,
  type Pen,
  type Place,
  polygon,
  RUBY,
  roundRect,
  SILVER,
  spread,
  star,
  swell,
} from '../kit/index.ts';
import { candy, lineOf, plush } from '../mascot/index.ts';
import { APRICOT, blossom } from './blossoms.ts';

/**
 * Steps count fifths of a turn, since 1.2566 is about 2π / 5, and run clockwise from the top. Each
 * arm goes to a shoulder at 0.86 of the radius, bends round a control point at 1.12 and ends in
 * the valley at 0.56. The curve does not touch its control point, so a tip reaches about 0.98 of
 * the radius.
 */
export const softStar = (radius: number): string => {
  const corner = (step: number, reach: number) =>
    `${Math.sin(step * 1.2566) * reach * radius} ${-Math.cos(step * 1.2566) * reach * radius}`;
  const arms = spread(5, 0, 4).map(
    arm =>
      `L${corner(arm - 0.13, 0.86)}Q${corner(arm, 1.12)} ${corner(arm + 0.13, 0.86)}L${corner(arm + 0.5, 0.56)}`,
  );
  // The path starts in the valley at step -0.5, and the last arm ends at 4.5, which is the same
  // point a full turn later, so Z adds no visible edge.
  return `M${corner(-0.5, 0.56)}${arms.join('')}Z`;
};

/**
 * Half a bow is drawn and mirrored about x = 0. The knot comes last because it covers the place
 * where loops and tails meet.
 */
export function bow(pen: Pen, place: Place, colour: string): void {
  pen.at(place, () => {
    pen.mirrored(0, () => {
      candy(pen, 'M0 0L26 38L14 36L8 46L-4 6Z', colour);
      candy(pen, 'M0 0C14 -30 46 -34 46 -4C46 26 16 20 0 0Z', colour);
      pen.stroke('M8 -2Q18 -10 27 -9M8 2Q18 6 25 4', lineOf(colour), 2);
    });
    candy(pen, ellipse(0, 0, 10, 12), colour);
  });
}

export function microphone(pen: Pen, colour: string): void {
  pen.part(
    polygon([
      [-11, 0],
      [11, 0],
      [7, 78],
      [-7, 78],
    ]),
    { material: gloss(colour) },
  );
  // The circle spans y from -41 to 9. Its dark stroke goes down first, so the silver ball hides
  // the inner half and leaves a thin outline.
  const grille = circle(0, -16, 25);
  pen.stroke(grille, '#3c3c60', 3);
  pen.part(grille, { material: SILVER, lift: 0.1 });
  pen.clipped(grille, () => {
    // Both sets of diagonals run from y = -41 to 9, the full height of the grille, and the clip
    // cuts off what sticks out at the sides.
    for (const x of spread(9, -44, 44))
      pen.stroke(`M${x - 25} -41l50 50M${x + 25} -41l-50 50`, '#2c345860', 1.2);
  });
  // The collar lies at y 0 to 10, over the seam between the ball's lower edge and the top of the
  // handle.
  pen.part(roundRect(-19, 0, 38, 10, 5), { lift: 0.1 });
}

export function note(pen: Pen, place: Place, colour: string): void {
  const shape =
    'M-2 -44C6 -34 26 -34 22 -12C16 -22 10 -22 5 -23V6C5 24 -26 26 -26 10C-26 -2 -12 -6 -4 -3V-44Z';
  pen.at(place, () => candy(pen, shape, colour));
}

/**
 * The same glyph is set twice. The white one, grown by 6, must go down first so that it shows as a
 * rim round the coloured one, grown by 1.
 */
export function questionMark(pen: Pen, place: Place, colour: string): void {
  const text = { text: '?', x: 0, y: 0, size: 130, font: 'round' as const };
  pen.at(place, () => {
    letters(pen, { ...text, grow: 6 }, { material: gloss('#ffffff'), shadow: 3 });
    letters(pen, { ...text, grow: 1 }, { material: gloss(colour), bevel: 12, shadow: 2, lift: 0.04 });
  });
}

export function giftBox(pen: Pen): void {
  pen.part(roundRect(-50, -26, 100, 74, 8), { material: gloss('#22a058'), bevel: 12 });
  for (const x of [-34, 34]) for (const y of [8, 32]) pen.fill(star(x, y, 7, 3), '#eaffe8');
  // The lid is 6 wider than the box on either side and overlaps its top. The ribbon after it runs
  // from y = -37 to 48, over lid and box alike, so it has to follow both.
  pen.part(roundRect(-56, -36, 112, 26, 7), { material: gloss('#2cbc68'), bevel: 9 });
  pen.part(roundRect(-11, -37, 22, 85, 3), { bevel: 5, lift: 0.12 });
  bow(pen, { y: -40, scale: 0.75 }, '#ffc93a');
}

export function coin(pen: Pen, place: Place): void {
  pen.at(place, () => {
    pen.part(circle(0, 0, 30), { bevel: 5, lift: 0.06 });
    pen.wire(circle(0, 0, 26), 5, { lift: 0.14, shadow: 2 });
    pen.part(star(0, 1, 18, 8), { profile: 'chisel', lift: 0.15, shadow: 2 });
  });
}

export function treasureChest(pen: Pen): void {
  // The coins come before the chest, whose front hides their lower parts. The heap is highest in
  // the middle: x = 0 gives y = -26, x = 34 gives about -12. The middle coin is drawn last and
  // lies on top.
  for (const x of [-34, 34, -16, 18, 0]) coin(pen, { x, y: Math.abs(x) * 0.4 - 26, scale: 0.62, turn: x });
  const chest = 'M-58 -12H58L50 50H-50Z';
  pen.part(chest, { material: RUBY, bevel: 14, lift: 0.05 });
  pen.wire(`${chest}M-30 -12L-27 50M30 -12L27 50`, 9, { lift: 0.1 });
  gem(pen, 0, 14, 12, 15);
}

/**
 * The ring is two half ellipses with the ball painted between them. Sweep 1 takes the upper half,
 * which the ball then covers, and sweep 0 the lower half, which passes in front.
 */
export function planet(pen: Pen, place: Place, colour: string): void {
  const orbit = (sweep: number) =>
    pen.wire(`M-78 0A78 20 0 0 ${sweep} 78 0`, 9, { material: gloss('#ffd86a'), shadow: 3 });
  // The tilt of -0.3 is a default, since a turn given in the place overrides it.
  pen.at({ turn: -0.3, ...place }, () => {
    orbit(1);
    candy(pen, circle(0, 0, 50), colour);
    pen.clipped(circle(0, 0, 49), () => {
      for (const y of [-30, -8, 26]) pen.stroke(`M-50 ${y}Q0 ${y + 20} 50 ${y}`, '#ffffff50', 8, { blur: 1 });
    });
    orbit(0);
  });
}

export function ingot(pen: Pen): void {
  pen.part(ellipse(0, -14, 62, 16), { lift: -0.1, depth: -0.4 });
  pen.part(ellipse(0, -16, 32, 30), { lift: 0.12 });
  pen.part('M-72 -26C-40 4 40 4 72 -26C70 20 44 46 0 46C-44 46 -70 20 -72 -26Z', { lift: 0.12, depth: 0.7 });
  pen.wire('M-71 -25C-40 4 40 4 71 -25', 6, { lift: 0.2, shadow: 2 });
  // The spread makes a new object with another colour, so the shared APRICOT stays as it is for
  // the envelope.
  blossom(pen, { y: 21, scale: 0.3 }, { ...APRICOT, colour: '#f03828' });
}

export function luckyEnvelope(pen: Pen, place: Place): void {
  pen.at(place, () => {
    pen.part(roundRect(-26, -38, 52, 76, 6), { material: gloss('#e42420'), bevel: 7 });
    pen.wire(`${roundRect(-23, -35, 46, 70, 4)}M-23 -26Q0 0 23 -26`, 2.5, { lift: 0.15, shadow: 1 });
    blossom(pen, { y: -6, scale: 0.28 }, APRICOT);
  });
}

/**
 * The strands start at one point and end `length` below it, fanned out by up to 9 on either side.
 * The outer ones are drawn first and the middle one last, then the bead covers their common start.
 */
export function tassel(pen: Pen, x: number, y: number, length: number, colour = '#e42420'): void {
  for (const spreadX of [-9, 9, -4.5, 4.5, 0])
    pen.part(swell(`M${x} ${y}q${spreadX} ${length / 3} ${spreadX} ${length}`, 2.6), {
      material: gloss(colour),
      shadow: 1.5,
    });
  bead(pen, x, y, 7, GOLD);
}

export function puffyHeart(pen: Pen, place: Place, colour: string): void {
  pen.at(place, () => candy(pen, heart(0, 0, 60), colour));
}

/**
 * Lumps at odd indices sit 2 lower, which keeps the row from looking ruled. They are joined into
 * one path, so the trim is drawn as a single shape.
 */
export function furTrim(pen: Pen, places: readonly { x: number; y: number }[], radius: number): void {
  const lumps = places.map(({ x, y }, index) => circle(x, y + (index % 2) * 2, radius));
  plush(pen, lumps.join(''), '#fffaf6', { lift: 0.08 });
}
