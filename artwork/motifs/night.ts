// Things of Halloween, and the leathery wing that bats, devils and dragons share.
import {
  BRONZE,
  bead,
  circle,
  ellipse,
  gloss,
  hornWidth,
  leaf,
  type Material,
  material,
  mix,
  type Pen,
  type Point,
  polar,
  roundRect,
  spread,
  star,
  stations,
  swell,
  TURN,
  tone,
} from '../kit/index.ts';

export const PUMPKIN = material('#4a0e00 #a83400 #ea6408 #ff9220 #ffc060 #fff4d0', 'gloss');
export const VINE = material('#06180a #14421a #2c7428 #58a838 #a8dc70 #f4ffd8', 'gloss');
const FELT = material('#0c0418 #1e0c3a #381868 #5a2c9c #8858cc #c0a0f0', 'matte');

/** A lantern with a lit face, 200 wide round the origin. */
export function pumpkin(pen: Pen): void {
  pen.part(swell('M0 -56Q-4 -92 22 -104', hornWidth(15, 7)), { material: VINE });
  // Ribs are laid from the sides to the middle, so the middle one ends on top; 58 + 42 gives the
  // half width of 100.
  for (const [x, rx, ry] of [
    [58, 42, 64],
    [32, 44, 73],
    [0, 38, 76],
  ] as const) {
    pen.mirrored(0, () => pen.part(ellipse(x, 0, rx, ry), { material: PUMPKIN, depth: 0.8, shadow: 7 }));
  }
  pen.at({ y: -72, turn: 3.3, scale: [1, -1] }, () => leaf(pen, 62, 17, { material: VINE }));
  const carving =
    'M-62 -4Q-52 -34 -36 -36Q-22 -22 -18 -2ZM62 -4Q52 -34 36 -36Q22 -22 18 -2ZM0 0L9 15H-9Z' +
    'M-66 16Q-50 26 -34 27L-28 39L-17 29H17L28 39L34 27Q50 26 66 16Q52 58 14 60L8 49H-8L-14 60Q-52 58 -66 16Z';
  // The dark line comes first and the fill covers its inner half, so about 3.5 of it stays as the
  // cut edge; the last pass adds a blurred light that spills over it.
  pen.stroke(carving, '#5a1400', 7);
  pen.fill(carving, pen.radial(0, 16, 76, '#fffef0', '#fff090', '#ffb820'));
  pen.fill(carving, '#ffc040', { blur: 9, alpha: 0.5, mode: 'lighter' });
}

/** The middle of its brim is the origin; it is 240 wide and 170 high. */
export function witchHat(pen: Pen): void {
  const brim = 'M-120 8C-90 -30 80 -40 120 -4C100 30 -80 42 -120 8Z';
  pen.part(brim, { material: FELT, depth: 0.6, lift: 0.08 });
  pen.wire(brim, 4, { material: BRONZE, lift: 0.16, shadow: 1 });
  pen.part(
    'M-60 0C-44 -60 -34 -120 6 -160C36 -176 76 -150 92 -112C70 -128 48 -132 36 -122C38 -80 52 -40 62 -4Q0 20 -60 0Z',
    { material: FELT, lift: 0.1, shadow: 8 },
  );
  // The band repeats the lower curve of the cone, from 62 -4 to -60 0, and has to change with it.
  pen.part('M-60 0L-51 -32Q0 -16 53 -36L62 -4Q0 20 -60 0Z', { material: PUMPKIN, bevel: 8 });
  pen.wire(roundRect(-17, -26, 34, 34, 6), 7, { lift: 0.14 });
  pen.part(star(94, -100, 17, 8), { profile: 'chisel', lift: 0.2 });
}

export interface LeatherWing {
  shoulder: Point;
  wrist: Point;
  /** The ends of the fingers, from the highest round to the lowest. */
  tips: readonly Point[];
  skin: Material;
  bones: Material;
  /** Half the thickness of a finger. */
  half: number;
}

const between = (from: Point, to: Point, share: number): Point => [
  mix(from[0], to[0], share),
  mix(from[1], to[1], share),
];

/** A right wing: skin stretched between fingers that fan out from the wrist. */
export function leatherWing(pen: Pen, { shoulder, wrist, tips, skin, bones, half }: LeatherWing): void {
  // The control point of a bent finger: its middle, moved sideways by a fifth of its length. From
  // wrist 46, -32 to tip 104, -10 the middle 75, -21 becomes 79.4, -32.6.
  const knuckle = (tip: Point): Point => {
    const [x, y] = between(wrist, tip, 0.5);
    return [x + (tip[1] - wrist[1]) * 0.2, y - (tip[0] - wrist[0]) * 0.2];
  };
  for (const [index, tip] of tips.entries()) {
    // The last finger has no successor, so its skin runs to the shoulder.
    const next = tips[index + 1] ?? shoulder;
    // The middle of the hem is pulled 30% toward the wrist, which hollows the skin between two
    // tips: in the first web of the bat 92, 5 becomes 78.2, -6.1.
    const hollow = between(between(tip, next, 0.5), wrist, 0.3);
    const hem = `M${tip}Q${hollow} ${next}`;
    // A point in a template becomes `x,y`, which path data accepts. Webs on either side of a
    // finger use the same `knuckle` curve, so they meet there without a gap.
    const web = `M${wrist}Q${knuckle(tip)} ${tip}Q${hollow} ${next}Q${knuckle(next)} ${wrist}Z`;
    pen.part(web, { material: skin, depth: -0.45, lift: 0.06, shadow: half });
    pen.clipped(web, () => {
      for (const { x, y } of stations(hem, 4, 0.2, 0.8)) {
        pen.stroke(`M${wrist}Q${knuckle([x, y])} ${x} ${y}`, tone(skin, 0.2, 0.35), half / 4);
      }
      pen.stroke(hem, tone(skin, 0.8, 0.7), half * 3, { blur: half * 1.4 });
    });
    pen.wire(hem, half * 0.55, { material: bones, lift: 0.12, shadow: 1 });
  }
  const bone = { material: bones, lift: 0.12, shadow: half };
  // Fingers wait until all webs are down; in the loop above, the next web would cover the bone it
  // shares.
  for (const tip of tips)
    pen.part(
      swell(`M${wrist}Q${knuckle(tip)} ${between(wrist, tip, 1.07)}`, hornWidth(half, half / 8)),
      bone,
    );
  pen.part(swell(`M${shoulder}L${wrist}`, hornWidth(half * 1.9, half * 1.2)), bone);
  // The thumb claw is drawn in units of `half`, which is why its shadow is 0.4 and not `half`.
  pen.at({ x: wrist[0], y: wrist[1], scale: half }, () =>
    pen.part(swell('M0 0Q1 -4 -2.5 -6.5', hornWidth(1.3)), { ...bone, shadow: 0.4 }),
  );
  bead(pen, ...wrist, half * 1.7, bones);
}

/** A small bat, 200 wide round the origin. */
export function bat(pen: Pen): void {
  const skin = gloss('#6a34b8');
  pen.mirrored(0, () => {
    leatherWing(pen, {
      shoulder: [14, 14],
      wrist: [46, -32],
      tips: [
        [104, -10],
        [80, 20],
        [48, 28],
      ],
      skin,
      bones: gloss('#a070e8'),
      half: 3.5,
    });
    pen.part('M6 -22L24 -46L26 -8Z', { material: skin });
  });
  pen.part(ellipse(0, 2, 28, 29), { material: skin });
  pen.mirrored(0, () => {
    pen.fill(ellipse(11, -2, 7, 8), '#ffe45c');
    pen.fill(circle(10, -1, 3.4), '#200830');
    pen.fill('M3 13L7 22L11 12Z', '#fff');
  });
}

/** A quarter of a web that hangs in a top left corner at the origin. */
export function cobweb(pen: Pen, radius: number): void {
  const spokes = spread(6, 0, TURN / 4);
  const threads = spokes.map(angle => `M0 0L${polar(0, 0, radius, angle)}`);
  for (const reach of spread(4, radius * 0.25, radius * 0.9)) {
    // Each thread hangs between two spokes: the control point lies half a spoke step back, TURN /
    // 40, and at 0.84 of the reach, so the thread sags toward the corner.
    const sags = spokes
      .slice(1)
      .map(angle => `Q${polar(0, 0, reach * 0.84, angle - TURN / 40)} ${polar(0, 0, reach, angle)}`);
    threads.push(`M${reach} 0${sags.join('')}`);
  }
  // One stroke for the joined path keeps the alpha even; separate strokes would add up where
  // threads cross spokes.
  pen.stroke(threads.join(''), '#e8d8ff', radius / 90, { alpha: 0.45 });
}
