// The outlines and finishes of name plates, and the rings round the photo.
import {
  annulus,
  blend,
  circle,
  gloss,
  type Material,
  type Pen,
  type Point,
  polygon,
  ring,
  roundRect,
  spread,
  stations,
} from '../../kit/index.ts';
import { lineOf } from '../../mascot/index.ts';
import type { Livery } from '../../motifs/livery.ts';
import { cartouche, grown } from '../../motifs/regalia.ts';
import { MIDDLE, PHOTO_RADIUS, PLATE } from './stage.ts';

/** A plate's outline, drawn `inset` inside its edge. */
export type Outline = (inset: number) => string;

/** `end` is the right end as path commands from its upper corner, for a plate `height` high; the left one is that turned round. */
function withEnds(end: (height: number, side: number) => string, shorter = 0): Outline {
  // The path is made of relative steps: along the top, down the right end, back along the bottom,
  // up the left end. An end must therefore descend by exactly `height` in total; a sideways
  // remainder, as in `SLANTED`, cancels because the left end runs with `side` -1. A negative
  // `shorter` lengthens the plate.
  return inset => {
    const { x, y, width, height } = grown(PLATE, -inset * 0.7 - shorter, -inset);
    return `M${x} ${y}h${width}${end(height, 1)}h${-width}${end(height, -1)}Z`;
  };
}

export const rounded =
  (radius: number): Outline =>
  inset => {
    // The radius shrinks with the inset so that inner lines stay parallel to the edge, but not
    // below 2. `PILL` has 39, half of the plate's 78; at inset 9 that leaves 30, half of the
    // remaining 60, so the ends stay round.
    const { x, y, width, height } = grown(PLATE, -inset);
    return roundRect(x, y, width, height, Math.max(2, radius - inset));
  };

export const PILL = rounded(39);
export const POINTED: Outline = inset => cartouche(grown(PLATE, -inset - 6, -inset), 38 - inset);
export const CHAMFERED = withEnds(
  (h, s) => `l${s * h * 0.26} ${s * h * 0.26}v${s * h * 0.48}l${-s * h * 0.26} ${s * h * 0.26}`,
  10,
);
export const ARROWED = withEnds(
  (h, s) => `l${s * h * 0.45} ${(s * h) / 2}l${-s * h * 0.45} ${(s * h) / 2}`,
  8,
);
/**
 * The notch cuts 0.28 * 78 = 21.8 into each end. The extra length of 26 makes up for it, so the
 * notch does not eat into the room for the text.
 */
export const FORKED = withEnds(
  (h, s) => `l${-s * h * 0.28} ${(s * h) / 2}l${s * h * 0.28} ${(s * h) / 2}`,
  -26,
);
export const SLANTED = withEnds((h, s) => `q${s * 6} ${s * h * 0.8} ${-s * h * 0.6} ${s * h}`, -22);
/**
 * The corners have a fixed size of 14, so the height must stay above 28 to leave a straight piece
 * between them; at 78 that piece is 50.
 */
export const NOTCHED = withEnds(
  (h, s) => `a14 14 0 0 0 ${s * 14} ${s * 14}v${s * (h - 28)}a14 14 0 0 0 ${-s * 14} ${s * 14}`,
  8,
);
export const LOBED = withEnds(
  (h, s) =>
    `a19 19 0 0 1 ${s * 18} ${s * h * 0.27}a19 19 0 0 1 0 ${s * h * 0.46}a19 19 0 0 1 ${-s * 18} ${s * h * 0.27}`,
  12,
);
/**
 * Each knob's arc spans 30 across and 39 down, a chord of about 49.2, while its radius is 0.31 *
 * 78 = 24.2. That is slightly too small to reach, and path arcs then grow to fit, so each knob
 * becomes a half circle.
 */
export const BONE = withEnds(
  (h, s) =>
    `a${h * 0.31} ${h * 0.31} 0 1 1 ${s * 30} ${(s * h) / 2}a${h * 0.31} ${h * 0.31} 0 1 1 ${-s * 30} ${(s * h) / 2}`,
  14,
);

export const WAVY: Outline = inset => {
  const { x, y, width, height } = grown(PLATE, -inset - 20, -inset);
  // The wave depends on the distance from `MIDDLE`, not from the plate's own corner, so top,
  // bottom and inset outlines all rise and fall at the same x.
  const edge = (from: number, to: number, level: number) =>
    spread(120, from, to).map((across): Point => [across, level + 3 * Math.sin((across - MIDDLE) / 15.5)]);
  const end = (across: number, first: number) =>
    spread(20, first, first + Math.PI).map(
      (angle): Point => [
        across + Math.cos(angle) * height * 0.42,
        y + height / 2 + (Math.sin(angle) * height) / 2,
      ],
    );
  // The four pieces must follow one another clockwise: top to the right, right end down, bottom to
  // the left, left end up. Reversing one would make the outline cross itself.
  return polygon([
    ...edge(x, x + width, y),
    ...end(x + width, -Math.PI / 2),
    ...edge(x + width, x, y + height),
    ...end(x, Math.PI / 2),
  ]);
};

/** Dark enough for white letters, with a light that rises from its lower edge. */
export function enamel(pen: Pen, outline: Outline, colour: string): void {
  const { y, height } = PLATE;
  const [deep, bright] = [blend(colour, '#10041c', 0.42), blend(colour, '#ffffff', 0.22)];
  pen.fill(outline(0), pen.linear([0, y], [0, y + height], colour, deep, blend(deep, colour, 0.5), colour));
  pen.clipped(outline(0), () => {
    // Half of this wide, blurred stroke falls outside the outline and is clipped away; the inner
    // half remains as a glow along the edge.
    pen.stroke(outline(0), bright, 16, { blur: 7, alpha: 0.8 });
    // The 78 in the crossing lines is the plate's height written out, so it has to change along
    // with `PLATE`.
    for (const x of spread(34, 60, 640)) pen.stroke(`M${x} ${y}l78 78M${x + 78} ${y}l-78 78`, '#ffffff0b', 1);
    pen.fill(`M100 ${y}H650V${y + 14}Q375 ${y + 36} 100 ${y + 26}Z`, '#ffffff14');
  });
}

export function jewelledPlate(pen: Pen, outline: Outline, colour: string, { metal, pale }: Livery): void {
  pen.wire(outline(-4), 7, { material: metal, lift: -0.04 });
  enamel(pen, outline, colour);
  pen.wire(outline(0), 6, { material: metal, lift: 0.14, bend: 0.05 });
  pen.wire(outline(7), 1.6, { material: pale, lift: 0.1, shadow: 1 });
}

/** A stitched cushion in a glossy rim. */
export function softPlate(pen: Pen, outline: Outline, colour: string, rim: string | Material): void {
  // The dark line is 11.5 wide and the rim over it 9, so 1.25 of it shows outside the rim as a
  // contour. The enamel covers its inner half.
  pen.stroke(outline(0), lineOf(colour), 11.5);
  enamel(pen, outline, colour);
  const material = typeof rim === 'string' ? gloss(rim, colour) : rim;
  pen.wire(outline(0), 9, { material, lift: 0.1, bend: 0.05, shadow: 3 });
  pen.washed({}, () => {
    // The dash pattern is a setting of the canvas context itself, so it is made inside the
    // `washed` callback, beside the one stroke that needs it.
    pen.context.setLineDash([5, 5]);
    pen.stroke(outline(9), '#ffffff70', 1.3);
  });
}

/** Draws a thing `count` times along a curve; its top points to the curve's left hand. */
export function strung(pen: Pen, curve: string, count: number, draw: (index: number) => void): void {
  for (const [index, place] of stations(curve, count).entries()) pen.at(place, () => draw(index));
}

export function jewelledRing(pen: Pen, { metal, jewel, accent }: Livery, studs = 8): void {
  pen.at({ scale: 0.5 }, () => {
    // Everything here is drawn at double size and halved by the scale. The inner edge is 2 * 46 -
    // 4 = 88, or 44 on the stage, so the ring overlaps the photo's rim by 2; the outer edge comes
    // to 62.
    const inner = 2 * PHOTO_RADIUS - 4;
    ring(pen, {
      x: 0,
      y: 0,
      inner,
      outer: inner + 36,
      metal,
      enamel: jewel,
      stones: [accent],
      studs,
      leaves: 2,
    });
  });
}

export function softRing(pen: Pen, colour: string, rail: Material = gloss('#ffffff', colour)): void {
  // The band starts one unit inside the photo's radius so that no gap can show, and the rail then
  // covers the seam.
  const band = annulus(0, 0, PHOTO_RADIUS + 12, PHOTO_RADIUS - 1);
  pen.stroke(band, lineOf(colour), 2);
  pen.part(band, { material: gloss(colour, lineOf(colour)), lift: 0.05, bend: 0.1 });
  pen.wire(circle(0, 0, PHOTO_RADIUS), 3.6, { material: rail, lift: 0.14, shadow: 1.5 });
}
