// Three figures carved like cameos: an angel, a queen and a fairy.
import {
  bead,
  circle,
  ellipse,
  flame,
  gem,
  hornWidth,
  leafWidth,
  type Material,
  material,
  type Pen,
  petalWidth,
  SILVER,
  sparkle,
  spread,
  stations,
  swell,
} from '../../kit/index.ts';
import { sword } from '../../motifs/beasts.ts';
import type { Livery } from '../../motifs/livery.ts';
import { crown } from '../../motifs/regalia.ts';

const PORCELAIN = material('#a06c6c #d0a098 #eccabc #fbe6da #fff6ee #ffffff', 'matte');
const SKIN = { material: PORCELAIN, depth: 0.6, lift: 0.08, shadow: 3 };
const LASH = '#6a3c48';

/**
 * The lift alternates 0.05, 0.12, 0.05 by index, which sets neighbouring locks apart. Curves are
 * drawn in the order given, so later ones lie over earlier ones.
 */
function strands(pen: Pen, hair: Material, half: number, curves: readonly string[]): void {
  for (const [index, curve] of curves.entries())
    pen.part(swell(curve, leafWidth(half)), { material: hair, lift: index % 2 ? 0.12 : 0.05, shadow: 2.5 });
}

/** Head and neck, looking left; the head is 90 high round the origin. */
function profile(pen: Pen, hair: Material): void {
  // The head runs from y = -48 to the chin at 42. The neck goes on to y = 76, so a body placed
  // under it has room to overlap.
  pen.part(
    'M-18 -48C-28 -40 -31 -28 -32 -18C-32 -14 -31 -11 -33 -7L-40 6C-42 10 -37 12 -34 13C-34 16 -37 18 -36 20L-32 22L-35 25' +
      'C-35 28 -31 28 -31 31C-33 38 -29 43 -22 42C-14 41 -8 38 -4 38C0 48 0 60 -6 76H30C20 54 20 36 26 22C50 0 40 -56 -18 -48Z',
    { ...SKIN, bevel: 16 },
  );
  pen.fill(ellipse(-14, 12, 10, 7), '#ff809060', { blur: 4 });
  pen.stroke('M-4 38Q10 32 14 18', '#b0787060', 3, { blur: 1.6 });
  pen.fill(swell('M-10 -8Q-18 1 -28 -5', leafWidth(1.8)), LASH);
  pen.stroke('M-29 -16Q-19 -21 -8 -15', '#a8786c', 1.3);
  pen.fill('M-36 19Q-31 18 -26 22Q-31 28 -35 26L-32 22Z', '#e0607c');
  // Steps fall from 1 towards 0, so the top lock goes first and lower ones overlap it: step 1
  // starts at (-20, -50), step 0 at (-30, -36) near the forehead. They follow the skin, whose
  // plain skull they cover.
  strands(
    pen,
    hair,
    9,
    spread(7, 1, 0).map(
      step =>
        `M${-30 + step * 10} ${-36 - step * 14}C${-8 + step * 30} ${-34 - step * 40} ${-6 + step * 60} ${8 - step * 50} ${30 + step * 12} ${22 - step * 22}`,
    ),
  );
  bead(pen, 12, 16, 4);
}

/** A crowned bust, from y = -115 to 125. */
export function queen(pen: Pen, livery: Livery): void {
  const { metal, jewel } = livery;
  strands(pen, metal, 10, [
    'M36 0C70 30 30 60 58 96',
    'M40 -6C84 20 52 50 74 76',
    'M30 10C50 40 24 60 40 90',
  ]);
  // Shoulders come before `profile`, so the neck ends over them, between y = 62 and 76, and the
  // necklace can then lie on both.
  pen.part('M-4 62C-14 78 -44 86 -52 124H70C70 90 40 80 24 60Z', SKIN);
  // The curls fan out round one point at the back of the head. The turns stop at 5.5, short of a
  // full circle at about 6.28, so the last curl does not land on the first.
  for (const turn of spread(8, 0, 5.5))
    pen.at({ x: 46, y: -14, turn }, () =>
      pen.part(swell('M0 0C16 -14 28 0 14 20', leafWidth(8)), { material: metal, lift: 0.08, shadow: 2 }),
    );
  profile(pen, metal);
  for (const { x, y } of stations('M-6 64Q0 88 28 62', 8)) bead(pen, x, y, 3.4);
  gem(pen, -1, 86, 5, 8, { material: jewel, setting: metal });
  // The drapery hides the bust's straight lower edge at y = 124: the middle of the second fold
  // sags to 0.25 * 118 + 0.5 * 146 + 0.25 * 114 = 131.
  strands(pen, jewel, 11, ['M-56 104Q0 140 74 100', 'M-54 118Q0 146 72 114', 'M74 96Q30 104 -10 128']);
  pen.at({ x: 8, y: -40, turn: 0.2, scale: 0.4 }, () => crown(pen, 5, livery));
}

/** Sitting on the origin and looking left, 180 high, with a star over her hand. */
export function fairy(pen: Pen, hair: Material, gown: Material): void {
  strands(
    pen,
    hair,
    9,
    spread(6).map(
      step => `M6 -150C${50 + step * 10} -140 ${10 + step * 30} -90 ${36 + step * 50} ${-44 - step * 44}`,
    ),
  );
  pen.part(swell('M-58 -8Q-70 30 -88 62L-104 72', hornWidth(9, 2.5)), SKIN);
  pen.part('M-4 -112C-12 -102 -22 -96 -20 -80L-10 -50H14L20 -92Q20 -104 10 -112Z', SKIN);
  pen.part('M-22 -86Q0 -80 19 -84C16 -60 12 -52 22 -30H-16C-8 -52 -22 -66 -22 -86Z', {
    material: gown,
    lift: 0.1,
  });
  // The pleats go from back to front. Step 1 ends at (8, 78) with lift 0.04, step 0 at (-78, 38)
  // with lift 0.12, so the front ones overlap the others and stand out more.
  for (const step of spread(7, 1, 0)) {
    const pleat = `M${-6 + step * 18} -48C${-30 + step * 70} ${-20 + step * 24} ${-84 + step * 60} ${-40 + step * 50} ${-78 + step * 86} ${38 + step * 40}`;
    pen.part(swell(pleat, petalWidth(12)), { material: gown, lift: 0.12 - step * 0.08, shadow: 3 });
  }
  for (const x of spread(6, -11, 14)) bead(pen, x, -48, 3);
  // At scale 0.46 the neck reaches about y = -134 + 76 * 0.46 = -99, well inside the torso that
  // starts at -112, so no gap shows.
  pen.at({ x: -2, y: -134, turn: 0.12, scale: 0.46 }, () => profile(pen, hair));
  pen.part(swell('M8 -98Q-12 -62 -28 -72T-62 -98L-76 -100', hornWidth(7, 2.6)), SKIN);
  for (const [x, y, size] of [
    [-12, -158, 4],
    [-2, -162, 6],
    [9, -159, 4],
  ] as const)
    gem(pen, x, y, size * 0.7, size, { material: gown, setting: SILVER });
  sparkle(pen, -76, -124, 28, '#a8f0ff');
}

/** From the front, standing on the origin, 200 high, her hands on a sword. */
export function angel(pen: Pen, hair: Material, livery: Livery): void {
  const { metal, pale, jewel } = livery;
  pen.mirrored(0, () =>
    strands(pen, hair, 8, ['M6 -192C44 -176 18 -146 46 -116', 'M4 -192C34 -176 12 -146 32 -112']),
  );
  // Outer pleats come first: step 1 ends at x = 72 and step 0 at x = 4, so the middle of the skirt
  // lies on top.
  for (const step of spread(6, 1, 0))
    pen.mirrored(0, () =>
      pen.part(
        swell(`M${step * 10} -104C${step * 24} -60 ${step * 36} -30 ${4 + step * 68} 6`, petalWidth(10)),
        { material: pale, lift: 0.04 - step * 0.04, shadow: 3 },
      ),
    );
  pen.part('M-6 -156H6L8 -144L24 -138L0 -118L-24 -138L-8 -144Z', SKIN);
  pen.part('M-22 -136Q0 -122 22 -136C24 -118 14 -110 13 -94H-13C-14 -110 -24 -118 -22 -136Z', {
    material: metal,
    lift: 0.14,
  });
  pen.part('M0 -194C22 -194 20 -168 14 -158Q6 -148 0 -148Q-6 -148 -14 -158C-20 -168 -22 -194 0 -194Z', SKIN);
  // One half of the face is written out and mirrored. The front hair starts at x = -1, just past
  // the axis, so the two halves overlap at the parting.
  pen.mirrored(0, () => {
    pen.fill(swell('M13 -170Q8 -164 3.5 -169', leafWidth(1.1)), LASH);
    pen.fill(circle(10, -162, 4), '#ff809060', { blur: 2 });
    strands(pen, hair, 6, ['M-1 -197C18 -200 24 -180 18 -154', 'M-1 -195Q8 -178 20 -172']);
  });
  pen.fill('M-3.4 -156.5Q0 -158 3.4 -156.5Q0 -152.5 -3.4 -156.5Z', '#e0708c');
  gem(pen, 0, -190, 3, 4.5, { material: jewel, setting: metal });
  // The sword must come before sleeves and arms: the arms end at x = 0, where the hands meet and
  // close over it.
  pen.at({ y: 4, scale: [0.72, 0.6] }, () => sword(pen, metal, livery));
  pen.mirrored(0, () => {
    pen.part('M20 -138C40 -130 48 -90 40 -60C26 -70 16 -90 12 -110L26 -114Z', { material: pale, lift: 0.05 });
    pen.part(swell('M30 -104Q16 -104 0 -112', hornWidth(5, 3.6)), SKIN);
    for (const turn of [0.9, 0.4, -0.1])
      pen.at({ x: 14, y: -138, turn }, () => flame(pen, 28, 5.5, { material: metal, lift: 0.14, shadow: 2 }));
  });
}
