// The aircraft that bring gifts back. They fly to the right; the origin is their cargo door.

import { BUNNY, SHIBA } from '../../cast/costumed.ts';
import {
  AMETHYST,
  AQUAMARINE,
  BRONZE,
  cabochon,
  circle,
  ellipse,
  FIRE,
  facets,
  flame,
  GOLD,
  gem,
  gloss,
  hornWidth,
  IVORY,
  leafWidth,
  type Material,
  material,
  matte,
  OBSIDIAN,
  PALE_GOLD,
  type Pen,
  type Place,
  type Point,
  petalWidth,
  polygon,
  RUBY,
  roundRect,
  royalRows,
  SAPPHIRE,
  SILVER,
  sparkle,
  spread,
  swell,
  wing,
} from '../../kit/index.ts';
import { ARMS, candy, drawMascot } from '../../mascot/index.ts';
import { phoenixBust, plume } from '../../motifs/birds.ts';
import { crystal, puffyCloud } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { bow, puffyHeart } from '../../props/presents.ts';
import { lamp, NEON } from './fittings.ts';

/** An open hatch with light in it, whose lower edge is the origin. */
function hatch(pen: Pen, metal: Material, light: string): void {
  // The struts go down before the frame, which then covers their upper ends at x = 30 and -30. The
  // craft that use this call it before drawing their hull, so the hull hides the top of the frame
  // and the door opens out of the belly.
  pen.mirrored(0, () => pen.wire('M30 -22L44 -6', 7, { material: metal, lift: 0.1 }));
  pen.part(roundRect(-36, -50, 72, 42, 10), { material: metal, bevel: 5, lift: 0.1 });
  pen.fill(roundRect(-28, -24, 56, 16, 7), pen.linear([0, -24], [0, -6], light, '#fff'));
  pen.fill(ellipse(0, -10, 26, 5), light, { blur: 2.5 });
}

/**
 * Painted from far to near: strings, far wing, passenger, then the two near sheets, which cover
 * the passenger's lower part. The three sheets share the corner (268, -166), the nose, so it has
 * to move in all three at once.
 */
function paperPlane(pen: Pen): void {
  const sheet = (path: string, from: string, to: string) => {
    // The part supplies shadow and bevel; the same path is then filled with the gradient and
    // outlined. The gradient starts at the tail, so the second colour ends up there and the first
    // at the nose.
    pen.part(path, { material: matte(from), bevel: 2, shadow: 6, shadowColour: '#30407080' });
    pen.fill(path, pen.linear([-220, -60], [200, -170], to, from));
    pen.stroke(path, '#6878b8', 2);
  };
  pen.stroke('M-236 -118h-32M-214 -80h-44M-226 -190h-36', '#a8d4ff', 6);
  pen.stroke('M-30 -44L-14 -96M30 -44L14 -96', '#b87848', 3.5);
  sheet('M268 -166L-196 -226L-140 -150Z', '#ffffff', '#cfe0ff');
  pen.at({ x: -10, y: -212, scale: 0.36 }, () =>
    drawMascot(pen, BUNNY, {
      arms: [ARMS.raised, ARMS.out],
      legs: 'none',
      eyes: 'happy',
      mouth: 'laugh',
      tilt: -0.1,
    }),
  );
  sheet('M268 -166L-150 -152L-112 -66Z', '#b8ccf8', '#8ca4e4');
  sheet('M268 -166L-150 -152L-226 -96Z', '#ffffff', '#e4eeff');
  pen.stroke('M150 -157L-150 -142M60 -146L-170 -126M-30 -131L-190 -111', '#7cacf070', 1.5);
  pen.stroke('M-112 -151L-172 -106', '#ff8aa8', 2);
  puffyHeart(pen, { x: -70, y: -136, turn: -0.1, scale: 0.28 }, '#ff5c94');
  candy(pen, roundRect(-34, -46, 68, 42, 7), '#ff8ab8');
  candy(pen, roundRect(-7, -46, 14, 42, 2), '#ffe070');
  bow(pen, { y: -48, scale: 0.55 }, '#ffe070');
}

function biplane(pen: Pen): void {
  const [red, cream] = [gloss('#ee3040'), gloss('#ffd858', '#a04808')];
  // Here x and y are the front tip of the wing, and length runs back to the left. For (196, -208,
  // 190) the outline reaches back to about x = 6, with its top at y = -232 and its underside at y
  // = -198.
  const aerofoil = (x: number, y: number, length: number) => {
    const outline = `M${x} ${y}q-4 -24 -50 -24L${x - length} ${y - 6}q-8 14 10 16H${x - 20}q20 0 20 -10Z`;
    pen.part(outline, { material: cream, depth: 0.8 });
    // The stripes start above the outline and end below it, so the clip gives them clean ends.
    // Multiply keeps the wing's shading visible through the red.
    pen.clipped(outline, () =>
      pen.stroke(`M${x - 54} ${y - 30}l-10 44M${x - 84} ${y - 30}l-10 44`, '#ee3040', 13, {
        mode: 'multiply',
      }),
    );
  };
  pen.at({ x: -226, y: -44, scale: 0.4 }, () => puffyCloud(pen, matte('#ffffff', '#88a0e0')));
  pen.part('M-176 -126C-200 -200 -226 -214 -248 -204C-262 -190 -250 -140 -236 -108Z', { material: cream });
  puffyHeart(pen, { x: -224, y: -162, turn: -0.2, scale: 0.26 }, '#ee3040');
  pen.part(swell('M-70 -150C-110 -190 -130 -140 -176 -186', hornWidth(8, 11)), {
    material: matte('#58b8f8'),
  });
  pen.at({ x: -52, y: -179, scale: 0.43 }, () =>
    drawMascot(pen, SHIBA, {
      arms: [ARMS.down, ARMS.out],
      legs: 'none',
      eyes: 'open',
      mouth: 'laugh',
      glance: [10, 0],
    }),
  );
  pen.wire('M116 -50L128 -6', 9, { material: SILVER });
  hatch(pen, GOLD, '#ffd860');
  // The dip in the top edge, from (-100, -146) to (-4, -150), is the cockpit, and the brown wire
  // further down repeats that curve as its rim. Coming after pilot and hatch, the fuselage hides
  // the pilot's lower part and, with its belly near y = -36, the top of the hatch frame.
  pen.part(
    'M-246 -122C-160 -130 -120 -146 -100 -146Q-52 -118 -4 -150H196V-36H10C-90 -36 -180 -80 -246 -100Z',
    { material: red, depth: 0.85 },
  );
  pen.part(swell('M-210 -110Q-20 -88 190 -100', hornWidth(2, 9)), { material: IVORY, shadow: 1 });
  pen.wire('M-100 -146Q-52 -118 -4 -150', 9, { material: gloss('#7a4020') });
  pen.part(ellipse(-222, -108, 46, 9), { material: cream });
  pen.part(roundRect(180, -156, 50, 126, 24), { material: SILVER, lift: 0.1 });
  pen.stroke('M56 -204L140 -66M160 -204L40 -66', '#8890a8', 2);
  pen.wire('M56 -204L40 -66M160 -204L144 -66', 8, { material: SILVER });
  aerofoil(196, -208, 190);
  aerofoil(176, -54, 176);
  cabochon(pen, 130, -4, 17, { material: SILVER, setting: OBSIDIAN });
  // The blurred disc suggests a spinning propeller. It reaches 98 up and down from its centre, so
  // the two blades, 91 long, stay inside it; the nose cone drawn last hides their roots.
  pen.fill(ellipse(246, -93, 17, 98), '#cfe8ff60', { blur: 1.5 });
  for (const end of [-184, -2])
    pen.part(swell(`M244 -93L246 ${end}`, petalWidth(9)), { material: BRONZE, lift: 0.14 });
  pen.part('M228 -114Q266 -108 272 -93Q266 -78 228 -72Z', { lift: 0.12 });
}

function crystalJet(pen: Pen): void {
  // Corners are relative to (x, y): at (-20, -140) the corner [90, 26] lands on (70, -114). The
  // wire follows the same polygon, so it covers the outer edges of the facets.
  const pane = (x: number, y: number, corners: Point[], stone: Material) =>
    pen.at({ x, y }, () => {
      facets(pen, corners, stone);
      pen.wire(polygon(corners), 5, { material: SILVER, lift: 0.14 });
    });
  // Two passes make a glow with a hot core: a wide blue one back to x = -276, then a narrow white
  // one to x = -250. The nozzles drawn later hide where both begin, at x = -170.
  for (const y of [-104, -74]) {
    pen.fill(swell(`M-170 ${y}H-276`, leafWidth(17)), '#28b8ff', { blur: 3 });
    pen.fill(swell(`M-170 ${y}H-250`, leafWidth(8)), '#fff', { blur: 1.5 });
  }
  pane(
    -20,
    -140,
    [
      [-70, -50],
      [-20, -40],
      [90, 26],
      [10, 26],
      [-40, 26],
    ],
    SAPPHIRE,
  );
  pane(
    -140,
    -150,
    [
      [-66, -64],
      [-22, -54],
      [66, 38],
      [10, 38],
      [-34, 38],
    ],
    AQUAMARINE,
  );
  for (const y of [-104, -74]) pen.part(roundRect(-196, y - 15, 60, 30, 8), { lift: 0.1 });
  hatch(pen, SILVER, '#58e8ff');
  // The hull covers the lower edges of the two panes drawn before it, at y = -114 and -112, which
  // puts them on the far side. The panes drawn after it lie on top, as canopy and near wing.
  pen.part('M-170 -122C-60 -146 140 -150 272 -76C180 -30 -60 -20 -170 -56Z', {
    material: material('#20407c #5c8cc8 #a8d0f4 #e4f6ff #ffffff #ffffff', 'gloss'),
    depth: 0.8,
  });
  pane(
    100,
    -128,
    [
      [-76, 2],
      [-40, -26],
      [10, -32],
      [60, -12],
      [92, 22],
      [30, 22],
      [-30, 16],
    ],
    SAPPHIRE,
  );
  pen.part(swell('M-160 -92Q60 -96 256 -76', leafWidth(5)), { material: NEON, shadow: 1 });
  pen.at({ x: 214, y: -80, turn: 1.64 }, () => crystal(pen, 62, 17, AQUAMARINE));
  pen.wire('M212 -100L208 -60', 7, { lift: 0.14 });
  pane(
    -50,
    -54,
    [
      [-40, -26],
      [40, -28],
      [130, -22],
      [20, 14],
      [-70, 44],
      [-124, 46],
    ],
    AQUAMARINE,
  );
  for (const x of [112, 140, 168]) gem(pen, x, -68, 7, 7, { material: AMETHYST, sides: 6 });
  sparkle(pen, 84, -152, 26, '#a8e4ff');
  sparkle(pen, -196, -196, 18, '#a8e4ff');
}

function phoenixShip(pen: Pen): void {
  const livery: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: FIRE, accent: AQUAMARINE };
  // The bone leans to the right, so both calls pass a negative x scale to sweep the wing
  // backwards. For the near wing the bone's end (56, -96) lands at about (-35, -174).
  const swept = (place: Place, length: number) =>
    pen.at(place, () =>
      wing(pen, {
        bone: 'M0 0C-20 -44 0 -80 56 -96',
        rows: royalRows(length, GOLD, RUBY, FIRE).map(row => ({ ...row, count: 8, lift: 0.18, shadow: 2 })),
        fan: [0.35, -0.1],
        arm: { half: 8 },
      }),
    );
  // As const keeps each entry a pair of path and material; without it both names would be typed as
  // either of the two. Only the jewel of the livery differs between the plumes.
  for (const [curve, jewel] of [
    ['M-110 -70C-160 -80 -170 -140 -222 -146', RUBY],
    ['M-110 -50C-150 -30 -170 14 -222 14', RUBY],
    ['M-110 -60C-160 -50 -190 -76 -226 -66', FIRE],
  ] as const)
    plume(pen, curve, 18, { ...livery, jewel });
  swept({ x: 96, y: -88, turn: 0.12, scale: [-0.9, 0.82] }, 100);
  for (const turn of spread(5, 2.8, 3.5))
    pen.at({ x: -124, y: -60, turn }, () => flame(pen, 66, 10, { material: FIRE, lift: 0.3, shadow: 0 }));
  pen.part(roundRect(-140, -84, 40, 50, 10), { lift: 0.1 });
  hatch(pen, GOLD, '#ffb030');
  pen.part('M-118 -84C-40 -122 110 -122 180 -70C160 -10 -30 -12 -118 -36Z', {
    material: gloss('#dc1c30'),
    depth: 0.85,
  });
  pen.wire('M-114 -40C-30 -16 130 -14 172 -56', 8, { lift: 0.14 });
  pen.part('M50 -104C66 -146 126 -140 146 -92Z', { material: AQUAMARINE, lift: 0.12 });
  pen.wire('M48 -104L148 -92', 7, { lift: 0.14 });
  // The ring goes first because the lamp's halo, with a radius of 8 × 1.35 = 10.8, then spills
  // light onto the metal.
  for (const x of spread(5, -60, 96)) {
    pen.wire(circle(x, -52, 11), 4, { lift: 0.14 });
    lamp(pen, x, -52, 8, '#48dcff');
  }
  pen.at({ x: 168, y: -56, turn: 0.22, scale: [-0.72, 0.65] }, () => phoenixBust(pen, livery));
  swept({ x: 24, y: -80, scale: [-1.05, 0.98] }, 124);
  gem(pen, 24, -82, 12, 14, { material: AQUAMARINE });
}

/**
 * Keyed by tier number. The functions need just the pen because saveAnchored has already moved it
 * to the anchor.
 */
export const AIRCRAFT = { 1: paperPlane, 2: biplane, 3: crystalJet, 4: phoenixShip };
