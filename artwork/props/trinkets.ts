// Toys, lucky charms and things to wear, each round the origin.
import {
  bead,
  circle,
  DIAMOND,
  ellipse,
  GOLD,
  gloss,
  heart,
  type Material,
  PALE_GOLD,
  PEARL,
  type Pen,
  polygon,
  roundRect,
  spread,
  star,
  tone,
} from '../kit/index.ts';
import { candy, lineOf, plush } from '../mascot/index.ts';
import { crown } from '../motifs/regalia.ts';
import { tassel } from './presents.ts';

/** Sits askew on a mascot's head. */
export function littleCrown(pen: Pen, jewel: Material, tines = 5): void {
  pen.at({ x: 6, y: -72, turn: 0.1, scale: 0.52 }, () =>
    crown(pen, tines, { metal: GOLD, pale: PALE_GOLD, jewel, accent: PEARL }),
  );
}

export function bellCollar(pen: Pen, colour: string): void {
  plush(pen, 'M-52 84H52C56 122 -56 122 -52 84Z', colour);
  bead(pen, 0, 120, 14, GOLD);
  // The slit is drawn over the bell and stays inside it, as the bead reaches from y = 106 to 134.
  pen.stroke('M-11 118H11M0 124V132', '#7a3a04', 2.4);
}

export function pawPrint(pen: Pen, colour: string): void {
  candy(pen, 'M0 -3C8 -3 16 12 7 13Q0 10 -7 13C-16 12 -8 -3 0 -3Z', colour);
  for (const [x, y] of [
    [-13, -4],
    [-5, -12],
    [5, -12],
    [13, -4],
  ] as const)
    candy(pen, ellipse(x, y, 3.6, 4.8), colour);
}

export function bone(pen: Pen): void {
  plush(pen, 'M-18 -6H18A9 9 0 1 1 30 0A9 9 0 1 1 18 6H-18A9 9 0 1 1 -30 0A9 9 0 1 1 -18 -6Z', '#fff4dc');
}

export function yarn(pen: Pen, colour: string): void {
  plush(pen, circle(0, 0, 30), colour);
  pen.clipped(circle(0, 0, 30), () => {
    // Two bundles of five strands cross at different angles, the second over the first. The
    // strands lie 6.5 apart and are 5 wide, and the clip trims their ends to the ball.
    for (const [turn, y] of [
      [0.9, -20],
      [-0.5, 2],
    ] as const)
      pen.at({ turn }, () => {
        for (const step of spread(5, y, y + 26))
          pen.wire(`M-32 ${step}Q0 ${step - 16} 32 ${step}`, 5, { material: gloss(colour), shadow: 1.5 });
      });
  });
}

/**
 * The origin is the lower end of the string, so a longer string lifts the heart and leaves the
 * hand where it is.
 */
export function balloon(pen: Pen, colour: string, string: number): void {
  pen.stroke(`M0 0Q10 ${-string / 2} 0 ${-string}`, '#d0a070', 1.8);
  candy(pen, heart(0, -string - 24, 29), colour);
}

/** It hangs from the origin. */
export function lantern(pen: Pen): void {
  pen.stroke('M0 0V84', '#f0b030', 2);
  tassel(pen, 0, 78, 26);
  // This piece spans y from 12 to 70 and the body only 17 to 65, so 5 of it shows above and below
  // as the caps. It has to be drawn before the body.
  pen.part(roundRect(-13, 12, 26, 58, 4), { bevel: 3, lift: 0.12 });
  candy(pen, ellipse(0, 41, 31, 24), '#f43028');
  pen.fill(circle(0, 42, 22), pen.radial(0, 42, 22, '#ffd860c0', '#ff803000'));
  // The ribs are ellipses as high as the body but narrower, so they all meet at its top and
  // bottom.
  pen.stroke(ellipse(0, 41, 9, 24) + ellipse(0, 41, 21, 24), '#ffd060', 1.2);
}

export function firecrackers(pen: Pen): void {
  pen.stroke('M0 0V110', '#f0b030', 2);
  // The pairs go from the bottom up, 16 apart, so that each overlaps the one below it.
  for (const y of spread(6, 100, 20))
    pen.mirrored(0, () =>
      pen.at({ y, turn: 0.55 }, () => {
        candy(pen, roundRect(1, -5, 26, 10, 3), '#f03028');
        pen.stroke('M6 -4v8M22 -4v8', '#ffd860', 2);
      }),
    );
  pen.part(star(0, 6, 13, 9, 4), { lift: 0.14 });
}

/** A brilliant seen from the side, 100 wide. */
export function brilliant(pen: Pen, material = DIAMOND): void {
  // The girdle has five points 25 apart and the table four points 20 apart. The facets below pick
  // their corners from these by index, so the counts must stay in step.
  const girdle = spread(5, -50, 50).map(x => [x, -14] as const);
  const table = spread(4, -30, 30).map(x => [x, -38] as const);
  // The outline goes round the whole stone and is drawn first, so the facets cover its inner half.
  pen.stroke(polygon([girdle[0]!, table[0]!, table[3]!, girdle[4]!, [0, 44]]), tone(material, 0.15), 4);
  const facet = (path: string, light: number) => {
    pen.fill(
      path,
      pen.linear([0, -38], [10, 44], tone(material, light + 0.15), tone(material, light - 0.15)),
    );
    pen.stroke(path, '#ffffffb0', 1);
  };
  for (const [index, light] of [0.62, 0.85, 0.5, 0.3].entries()) {
    // Each of the four sections has a facet below the girdle and one above. Three more fill the
    // gaps between neighbouring table points, which makes eleven.
    facet(polygon([girdle[index]!, girdle[index + 1]!, [0, 44]]), light);
    // Light is turned round above the girdle: a section of 0.85 below gets 0.4 above, and one of
    // 0.3 gets 0.95. This contrast makes the stone sparkle.
    facet(polygon([girdle[index]!, girdle[index + 1]!, table[index]!]), 1.25 - light);
    if (index < 3) facet(polygon([table[index]!, table[index + 1]!, girdle[index + 1]!]), light + 0.05);
  }
}

export function nightcap(pen: Pen, colour: string): void {
  plush(
    pen,
    'M-78 -66C-70 -150 40 -176 108 -130C130 -112 140 -84 138 -60C120 -80 104 -92 84 -92L84 -60Z',
    colour,
  );
  for (const [x, y] of [
    [-26, -116],
    [26, -134],
    [60, -108],
    [104, -108],
  ] as const)
    pen.fill(star(x, y, 10), '#fff0a0');
  // The fur band comes after the cap and its stars because it covers the cap's lower edge.
  plush(pen, 'M-90 -58Q0 -104 94 -54Q102 -70 88 -82Q0 -126 -84 -84Q-98 -74 -90 -58Z', '#fffaff');
  plush(pen, circle(138, -50, 18), '#fffaff');
}

export function harp(pen: Pen): void {
  // The strings go first, since the crossbar covers their upper ends. The bead at the foot hides
  // where the mirrored arms meet.
  for (const x of spread(5, -14, 14)) pen.stroke(`M${x} -28V26`, '#fff4d0', 1.3);
  pen.mirrored(0, () => pen.wire('M0 30C44 28 18 -12 22 -30C26 -44 40 -38 34 -30', 7, { lift: 0.12 }));
  pen.wire('M-24 -26H24', 5, { lift: 0.14 });
  bead(pen, 0, 30, 6, gloss('#78c8ff'));
}

export function eggshell(pen: Pen): void {
  const shell =
    'M-84 -30L-62 -8L-42 -34L-20 -8L0 -34L20 -8L42 -34L62 -8L84 -30C92 40 50 70 0 70C-50 70 -92 40 -84 -30Z';
  plush(pen, shell, '#fff8ec');
  pen.fill(circle(-44, 22, 9) + circle(8, 40, 7) + circle(50, 18, 8), '#ffc8d8', { mode: 'multiply' });
  // The crack starts at (20, -8), one of the notches of the broken edge. If the shell's outline
  // changes, this point has to move with it.
  pen.stroke('M20 -8l-5 14l7 8', lineOf('#fff8ec'), 2);
}
