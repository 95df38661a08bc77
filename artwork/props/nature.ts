// Clouds, plants and things of the sea, in the soft style. What grows, grows from the origin.
import {
  angles,
  arc,
  bead,
  blend,
  circle,
  ellipse,
  glass,
  gloss,
  hornWidth,
  leafWidth,
  matte,
  type Pen,
  petalWidth,
  roundRect,
  spread,
  stationAt,
  stations,
  swell,
} from '../kit/index.ts';
import { candy, lineOf, plush } from '../mascot/index.ts';
import { softStar } from './presents.ts';
import { PASTELS } from './sweets.ts';

/** About 130 wide. */
export function cloud(pen: Pen, colour = '#fffaff'): void {
  // Centre and radius of the puffs, kept in one list because the outline pass and the fill pass
  // must agree.
  const puffs = [
    [-10, -14, 27],
    [22, -6, 22],
    [-40, 4, 20],
    [48, 8, 17],
    [-14, 12, 19],
    [18, 13, 18],
  ] as const;
  // Outlines need a loop of their own before the fills. The puffs then cover the lines inside the
  // cloud, and just the outer contour is left.
  for (const [x, y, radius] of puffs) pen.stroke(circle(x, y, radius), blend(colour, '#7050b8', 0.5), 2.6);
  for (const [x, y, radius] of puffs) {
    pen.part(circle(x, y, radius), {
      material: matte(colour, '#8c6ce0'),
      depth: 0.6,
      lift: 0.08,
      shadow: 4,
      shadowColour: '#8060c040',
    });
  }
}

export const starSweet = (pen: Pen, colour = '#ffdc50'): void => candy(pen, softStar(14), colour);

export function rainbow(pen: Pen, radius: number, band: number): void {
  for (const [index, colour] of PASTELS.entries()) {
    // Bands are one unit wider than their spacing, so no gap shows between them: radius 100 and
    // band 8 give arcs at 100, 92, 84 and so on, 9 thick. The radius must be large enough to stay
    // positive at the last colour.
    pen.wire(arc(0, 0, radius - index * band, -Math.PI, 0), band + 1, {
      material: gloss(colour, '#a04890'),
      depth: 0.6,
      lift: 0.06,
      shadow: 1.5,
    });
  }
}

/** A crescent that opens to the right and upward, of radius 100. */
export const CRESCENT = 'M-18 -98A100 100 0 1 0 96 28A80 80 0 1 1 -18 -98Z';

export function greenLeaf(pen: Pen, length: number, half: number, colour = '#58c464'): void {
  // Blade and vein share this curve, which rises by a sixteenth of the length at its middle, 3 for
  // a leaf of 48.
  const rib = `M0 0Q${length / 2} ${-length / 8} ${length} 0`;
  plush(pen, swell(rib, leafWidth(half)), colour, { profile: 'ridge', shadow: 3 });
  pen.stroke(rib, '#f0ffd070', 1);
}

export function bamboo(pen: Pen, joints: number): void {
  for (const index of spread(joints, 0, joints - 1)) {
    // Joints are 40 high and stack upward, so five of them reach y = -200.
    const y = -index * 40;
    candy(pen, `M-10 ${y}q3 -20 0 -40h20q-3 20 0 40Z`, '#68cc70');
    pen.wire(`M-10 ${y - 40}h20`, 5, { material: gloss('#c8f0a0'), shadow: 2 });
    // Leaves grow on the top three joints; with 5 joints those are indices 2, 3 and 4. A stalk of
    // three or fewer has them throughout.
    if (index < joints - 3) continue;
    for (const turn of [-0.9, -0.3, 0.3])
      pen.at({ y: y - 40, scale: [index % 2 ? 1 : -1, 1] }, () =>
        pen.at({ x: 6, turn }, () => greenLeaf(pen, 50, 7, '#40b868')),
      );
  }
}

/** Of radius 50. */
export function daisy(pen: Pen, petals: string, middle: string, count = 12): void {
  for (const [index, turn] of angles(count).entries())
    pen.at({ turn }, () =>
      plush(pen, swell('M8 0H50', petalWidth(110 / count)), petals, {
        shadow: 2,
        lift: index % 2 ? 0.08 : 0.02,
      }),
    );
  plush(pen, circle(0, 0, 18), middle, { shadow: 3 });
  // A turn of 2.4 radians is close to the golden angle, and the square root spreads the seeds
  // evenly over the disc. The last one sits 14.7 out, inside the middle's radius of 18.
  for (const seed of spread(24, 1, 24))
    pen.at({ turn: seed * 2.4 }, () => pen.fill(circle(Math.sqrt(seed) * 3, 0, 1.3), '#fff0b0a0'));
}

export function sunflower(pen: Pen, height: number): void {
  plush(pen, swell(`M0 0Q-8 ${-height / 2} 0 ${-height}`, 3.5), '#58b450');
  // The mirror axis is at -3 because the stem bows left by about that much at this height. `side`
  // puts one leaf 16 above the other.
  pen.mirrored(-3, side => pen.at({ y: -height * 0.3 + side * 8, turn: -0.5 }, () => greenLeaf(pen, 42, 12)));
  pen.at({ y: -height, scale: 0.76 }, () => daisy(pen, '#ffd028', '#8c4c24', 16));
}

export function clover(pen: Pen): void {
  pen.around(0, 0, 4, () => {
    candy(pen, 'M0 0C-24 -14 -14 -34 0 -23C14 -34 24 -14 0 0Z', '#48c868');
    pen.stroke('M0 -3V-17', '#e0ffd0', 1.2);
  });
}

export function carrot(pen: Pen): void {
  // The greens start below the carrot's top edge, so they must be drawn before the root that hides
  // their base.
  for (const turn of [-2.1, -1.05, -1.57]) pen.at({ y: -24, turn }, () => greenLeaf(pen, 28, 6));
  plush(pen, 'M-14 -18C-14 -32 14 -32 14 -18C14 4 6 30 0 36C-6 30 -14 4 -14 -18Z', '#ff9030');
  pen.stroke('M-12 -10h9M11 2h-8M-7 14h6', lineOf('#ff9030'), 1.5);
}

export function snowflake(pen: Pen): void {
  // The whole flake is drawn in blue, then again in thinner white, leaving a rim of 0.8. Doing
  // both colours arm by arm would let blue cross the white at the centre.
  for (const [colour, thickness] of [
    ['#58a0e8', 3.6],
    ['#ffffff', 2],
  ] as const)
    pen.around(0, 0, 6, () => pen.stroke('M0 0V-13M-4 -11L0 -7L4 -11', colour, thickness));
}

export function bubble(pen: Pen, radius = 10): void {
  glass(pen, circle(0, 0, radius), { band: radius / 3.5 });
  pen.fill(ellipse(-radius * 0.35, -radius * 0.4, radius * 0.22, radius * 0.16), '#fff');
}

/** A scallop with its hinge at the origin, 100 high. */
export function scallop(pen: Pen, colour: string, ribs = 9): void {
  // Sorted from the outermost rib inward, so the middle one is drawn last and overlaps its
  // neighbours evenly on both sides.
  const turns = spread(ribs, -1.2, 1.2).sort((a, b) => Math.abs(b) - Math.abs(a));
  // With 9 ribs the half width is 13.9; at 86 from the hinge they stand about 26 apart and are 28
  // wide, so they overlap without gaps.
  const half = 125 / ribs;
  for (const turn of turns) {
    pen.at({ turn, scale: 1 - Math.abs(turn) * 0.08 }, () => {
      const rib = `M0 0L${-half} -86C${-half} -104 ${half} -104 ${half} -86Z`;
      // Outlined rib by rib, unlike the cloud, so that a line remains where one rib lies over
      // another.
      pen.stroke(rib, lineOf(colour), 1.6);
      pen.part(rib, {
        material: gloss('#fffaff', colour),
        depth: 1,
        lift: 0,
        shadow: 3,
        shadowColour: '#80306090',
      });
      pen.fill(rib, pen.linear([0, -100], [0, -20], colour, blend(colour, '#e8dcff', 0.7), '#d8f8ff'), {
        mode: 'multiply',
      });
      pen.fill(swell(`M${-half * 0.3} -92L0 -36`, leafWidth(half / 6)), '#ffffffa0');
    });
  }
}

export function starfish(pen: Pen): void {
  candy(pen, softStar(30), '#ff9868');
  pen.around(0, 0, 5, () =>
    pen.fill(circle(0, -9, 2.2) + circle(0, -16, 1.8) + circle(0, -22, 1.3), '#fff4d8'),
  );
}

export function coral(pen: Pen, colour: string): void {
  const branches =
    'M0 0C4 -40 -6 -70 2 -104M1 -24C-26 -32 -34 -52 -32 -78M-27 -48Q-44 -50 -50 -62M0 -40C24 -48 32 -66 30 -90M26 -62Q44 -64 48 -78M-1 -72Q-14 -80 -16 -94';
  // The stroke is 2.5 wider than the wire above it, which leaves an outline of 1.25 on either
  // side.
  pen.stroke(branches, lineOf(colour), 13.5);
  pen.wire(branches, 11, { material: matte(colour), lift: 0.06 });
}

export function seaweed(pen: Pen): void {
  for (const curve of [
    'M-6 0C-40 -40 0 -60 -30 -110',
    'M6 0C40 -30 6 -60 34 -92',
    'M0 0C-20 -50 24 -80 2 -136',
  ])
    plush(pen, swell(curve, leafWidth(9)), '#48d0b0', { profile: 'ridge' });
}

export function fish(pen: Pen, colour: string): void {
  // The tail goes first so that the body covers its narrow root.
  candy(pen, 'M12 0L34 -14Q28 0 34 14Z', colour);
  candy(pen, 'M-26 0C-18 -22 10 -18 20 0C10 18 -18 22 -26 0Z', colour);
  pen.stroke('M-4 -11Q2 0 -4 11M5 -8Q10 0 5 8', '#ffffffc0', 2.4);
  bead(pen, -15, -3, 3, gloss('#301828'));
}

/** A bough with twigs; `bloom` is drawn along both. */
export function bough(pen: Pen, curve: string, count: number, bloom: (index: number) => void): void {
  const twigs = stations(curve, count, 0.25, 0.9);
  // Odd twigs bend to one side of the bough and even ones to the other, ending 24 along and 24
  // out.
  const twig = (index: number) => `M0 0Q14 ${index % 2 ? 4 : -4} 24 ${index % 2 ? 24 : -24}`;
  for (const [index, place] of twigs.entries())
    pen.at(place, () => plush(pen, swell(twig(index), hornWidth(3, 1.5)), '#8c5444'));
  plush(pen, swell(curve, hornWidth(8, 2)), '#8c5444');
  // A second pass is needed: twigs go under the bough, which hides their feet, while blooms must
  // lie on top of both.
  for (const [index, place] of twigs.entries()) {
    pen.at(place, () => {
      pen.at(stationAt(twig(index), 1), () => bloom(index));
      // The smaller bloom near the twig's foot takes the next index, so `bloom` has to accept 0 to
      // `count` inclusive. It is called twice per twig and once more for the bough's tip.
      pen.at({ x: -8, scale: 0.7 }, () => bloom(index + 1));
    });
  }
  pen.at(stationAt(curve, 1), () => bloom(0));
}

export function igloo(pen: Pen): void {
  const dome = 'M-80 0C-80 -104 80 -104 80 0Z';
  plush(pen, dome, '#eaf6ff');
  // The clip cuts the ends of the block lines at the dome's edge; the porch drawn afterwards
  // covers those behind it.
  pen.clipped(dome, () =>
    pen.stroke(
      'M-80 -24Q0 -12 80 -24M-70 -48Q0 -36 70 -48M-50 -68Q0 -58 50 -68M-56 0v-21M56 0v-21M-40 -20l4 -23M40 -20l-4 -23M0 -42v-21M-48 -45l12 -20M48 -45l-12 -20',
      '#88b4e8',
      2,
    ),
  );
  plush(pen, 'M-34 0V-18C-34 -58 34 -58 34 -18V0Z', '#f6fcff');
  pen.fill('M-21 0V-16C-21 -42 21 -42 21 -16V0Z', pen.radial(0, 0, 38, '#fff0a0', '#ffb050', '#b05850'));
}

export function fence(pen: Pen, count: number): void {
  // The rail goes behind the pickets and projects past them: with 5 it runs from -10 to 100, while
  // the pickets span -7 to 95.
  plush(pen, roundRect(-10, -30, count * 22, 8, 3), '#f4e0f0');
  for (const index of spread(count, 0, count - 1))
    plush(pen, `M${index * 22 - 7} 0v-40l7 -10l7 10v40Z`, '#fff6fa', { bevel: 4, shadow: 3 });
}
