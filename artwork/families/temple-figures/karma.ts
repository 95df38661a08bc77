// The three mischiefs that strike a temple: cheeky, never frightening.
import {
  angles,
  bead,
  circle,
  ellipse,
  GOLD,
  gloss,
  hornWidth,
  leafWidth,
  material,
  type Pen,
  polar,
  polygon,
  seeded,
  sparkle,
  spread,
  swell,
} from '../../kit/index.ts';
import {
  face,
  HEADS,
  type Mascot,
  mascotHead,
  plush,
  pointedEar,
  tail,
  tint,
  whiskers,
} from '../../mascot/index.ts';

const FUR = '#66549c';
const SOCKS = '#fff4f0';

/**
 * The head is described as data and small drawing functions; karmaCat adds the expression when it
 * draws.
 */
const CAT: Mascot = {
  fur: FUR,
  head: HEADS.tufted,
  iris: '#ffd21e',
  nose: '#ff8ab0',
  brow: '#24183c',
  ears: pen => pen.mirrored(0, () => pointedEar(pen, FUR, '#ff9cc0')),
  markings(pen) {
    pen.fill('M-70 100C-70 40 -24 44 0 0C24 44 70 40 70 100Z', '#f4e8f4', { blur: 1.5 });
    // The lower ends move in to 0.7 of x, so the outer stripes lean towards the brow: -26 becomes
    // -18.2.
    for (const x of [-26, 0, 26]) tint(pen, swell(`M${x} -98L${x * 0.7} -46`, hornWidth(9)), '#8878b0');
  },
  snout: pen => whiskers(pen, '#fff'),
};

function clawedPaw(pen: Pen, x: number, y: number, turn: number): void {
  pen.at({ x, y, turn }, () => {
    // The claws start at 18, inside the pad, and go first so that the pad hides their roots. The
    // paw points along positive x, and the turn aims it.
    for (const claw of [-0.55, 0, 0.55])
      pen.at({ turn: claw }, () =>
        plush(pen, swell('M18 0Q40 -6 52 8', hornWidth(6)), '#ffffff', { shadow: 1 }),
      );
    plush(pen, ellipse(0, 0, 29, 26), SOCKS);
    plush(pen, ellipse(-5, 0, 10, 12), '#ff9cc0', { shadow: 0 });
    for (const toe of [-0.8, 0, 0.8]) pen.fill(circle(...polar(0, 0, 17, toe), 5), '#ff9cc0');
  });
}

/** It pounces to the upper right. */
export function karmaCat(pen: Pen): void {
  // The parts go from back to front: tail, hind legs, front legs, body, collar, head. Body and
  // head thereby cover the places where the limbs join.
  tail(pen, 'M-130 110C-220 100 -170 10 -206 -20C-226 -36 -246 -16 -236 0', 17, FUR);
  // A row holds the leg's path and the middle of its foot, which lies just past the path's end;
  // change both together.
  for (const [leg, x, y] of [
    ['M-90 130Q-96 190 -132 204', -138, 206],
    ['M-120 116Q-150 166 -192 166', -198, 166],
  ] as const) {
    tail(pen, leg, 23, FUR);
    plush(pen, ellipse(x, y, 27, 20), SOCKS);
  }
  tail(pen, 'M50 60Q130 70 160 20', 21, FUR);
  tail(pen, 'M-10 100Q50 150 108 122', 22, FUR);
  pen.at({ x: -44, y: 92, turn: -0.45 }, () => {
    plush(pen, ellipse(0, 0, 116, 64), FUR);
    for (const x of [-76, -48, -20])
      tint(pen, swell(`M${x} ${-58 - x / 7 + (x * x) / 300}q-8 24 2 44`, hornWidth(9)), '#8878b0');
  });
  pen.wire('M-34 50Q30 96 84 52', 15, { material: gloss('#e82c3c') });
  bead(pen, 34, 88, 14, GOLD);
  pen.at({ x: 14, y: -22, turn: -0.14, scale: 0.92 }, () =>
    mascotHead(pen, CAT, { eyes: 'sly', mouth: 'smirk', brows: -0.5, glance: [8, 0] }),
  );

  // The front paws wait until after the head because they reach out in front of it. They cap the
  // legs that end at (160, 20) and (108, 122).
  clawedPaw(pen, 164, 12, -0.8);
  clawedPaw(pen, 112, 120, -0.25);
  // Three claw marks, each 22 further right and 8 lower than the last.
  for (const step of [0, 1, 2])
    pen.part(swell(`M${170 + step * 22} ${-130 + step * 8}q36 40 30 92`, leafWidth(5.5)), {
      material: gloss('#ff5ca8'),
      shadow: 0,
      lift: 0.1,
    });
}

export function stormCloud(pen: Pen): void {
  const bolt = 'M-18 0H42L14 66H50L-28 200L-6 100H-42Z';
  // The bolts go before the cloud, which hides their tops at y 40. The side ones turn outwards at
  // the foot, and the middle one comes last to lie over them.
  for (const [x, scale, turn] of [
    [-118, 0.62, 0.25],
    [122, 0.66, -0.3],
    [0, 1.05, 0],
  ] as const)
    pen.at({ x, y: 40, scale, turn }, () => {
      // From back to front: a blurred glow, a dark outline, then the bright bolt itself.
      pen.stroke(bolt, '#ffc820', 16, { blur: 9 });
      pen.stroke(bolt, '#c86400', 5);
      pen.part(bolt, { material: gloss('#ffe038', '#e06000'), profile: 'chisel', lift: 0.12, shadow: 0 });
    });
  for (const [x, y] of [
    [-176, 100],
    [-70, 150],
    [76, 168],
    [184, 104],
  ] as const)
    pen.part(`M${x} ${y}c-22 30 -2 38 4 32s6 -14 -4 -32Z`, { material: gloss('#6cc4ff'), shadow: 0 });
  // These darker puffs are drawn one by one behind the main cloud to give it depth.
  for (const [x, y, radius] of [
    [-128, -62, 58],
    [120, -70, 62],
    [-48, -112, 72],
    [46, -118, 62],
  ] as const)
    plush(pen, circle(x, y, radius), '#4c4880');
  const lumps = [
    [-160, 6, 48],
    [160, 4, 50],
    [-92, 0, 70],
    [92, 0, 70],
    [0, -30, 92],
    [-40, 32, 52],
    [42, 32, 52],
  ] as const;
  // The seven circles are joined into one path, so shading and shadow belong to the whole cloud
  // and not to each lump.
  plush(pen, lumps.map(([x, y, radius]) => circle(x, y, radius)).join(''), '#7c7cb8', {
    shadow: 14,
    depth: 0.7,
  });
  pen.at({ y: -22 }, () =>
    face(pen, { eyes: 'sly', mouth: 'round', brows: -0.6 }, { iris: '#ffd21e', brow: '#201838' }),
  );
  // The sparkle marks the tip of the middle bolt, which ends near (-29, 250).
  sparkle(pen, -28, 244, 34);
}

const BASALT = material('#140808 #34181c #5c3030 #8a5444 #c08860 #ffd8a0', 'matte');

/** Tongues of fire that stream to the right, from the red outer ones to the white core. */
function fireTrail(pen: Pen): void {
  const chance = seeded(4);
  // Each row holds reach, half width, colour at the root and colour at the tip. Later rows are
  // smaller and hotter and are painted on top. The last two digits of a tip colour are its
  // opacity, so the outer tongues fade away completely.
  const layers = [
    [430, 104, '#ff5a14', '#c8141400'],
    [370, 92, '#ff9a1c', '#f0401060'],
    [290, 80, '#ffdc48', '#ff8a1890'],
    [200, 72, '#fffce0', '#ffd040b0'],
  ] as const;
  pen.fill(ellipse(70, 0, 190, 108), '#ff401080', { blur: 16 });
  for (const [reach, half, hot, cool] of layers) {
    // A disc slightly wider than the layer closes the round end behind which the tongues start.
    pen.fill(circle(-4, 0, half + 8), hot, { blur: 3 });
    for (const share of spread(13, -1, 1)) {
      const [length, y] = [
        reach * (1 - share * share * 0.4) * chance.between(0.7, 1.05),
        share * half * 0.82,
      ];
      // The wave pushes the two control points in opposite directions, which bends the tongue into
      // an S.
      const wave = chance.between(-26, 26);
      const tongue = `M-30 ${y * 0.85}C${length * 0.3} ${y * 1.25 + wave} ${length * 0.6} ${y * 0.7 - wave} ${length} ${y * 0.75}`;
      pen.fill(swell(tongue, leafWidth(19)), pen.linear([0, 0], [length, 0], hot, hot, cool), { blur: 0.8 });
    }
  }
  for (const x of spread(26, 90, 380))
    pen.fill(ellipse(x, chance.between(-112, 112), chance.between(5, 13), 2.4), '#ffd860');
}

function burningRock(pen: Pen): void {
  const chance = seeded(9);
  // Corners stray between 0.88 and 1.08 of the radius, so 88 gives 77 to 95. The draws come from
  // one seeded sequence; an extra draw changes whatever is drawn after it.
  const outline = (x: number, y: number, radius: number, corners: number) =>
    polygon(angles(corners, x).map(angle => polar(x, y, radius * chance.between(0.88, 1.08), angle)));
  const rock = outline(0, 0, 88, 15);
  pen.part(rock, { material: BASALT, lift: -0.12, shadowColour: '#ff3000' });
  // Chips may lie up to 80 from the middle and would stick out over the edge without the clip.
  pen.clipped(rock, () => {
    for (let chip = 0; chip < 60; chip++) {
      const face = outline(chance.between(-80, 80), chance.between(-80, 80), chance.between(10, 28), 5);
      // Faint dark and light chips alternate, which reads as facets.
      pen.fill(face, chip % 2 ? '#0000001c' : '#ffc09014');
    }
    for (const [x, y, radius] of [
      [24, -34, 21],
      [-34, -22, 11],
      [48, 22, 12],
    ] as const)
      pen.part(outline(x, y, radius, 11), { material: BASALT, depth: -0.6, lift: -0.25, shadow: 0 });
    // The clip cuts away the outer half of this stroke, leaving a glow inside the rim. It is
    // brightest at the lower left, the side that leads the dive.
    pen.stroke(rock, pen.linear([-70, 70], [40, -40], '#ffc030', '#ff5010a0', '#ff301030'), 34, { blur: 9 });
    for (const crack of [
      'M-84 22L-54 18L-42 4L-18 8L-4 -8',
      'M-56 70L-42 46L-20 40L-10 24L16 16',
      'M4 88L2 64L18 54L24 40',
    ]) {
      // A wide blurred line makes the glow, and the thin bright core follows on top.
      pen.stroke(crack, '#ff4808', 10, { blur: 4 });
      pen.fill(swell(crack, hornWidth(3.6)), '#ffe070');
    }
  });
}

/** It dives to the lower left. */
export function meteor(pen: Pen): void {
  // The trail is drawn streaming to the right, so an eighth of a turn backwards points it to the
  // upper right. It goes first so that the rock covers its root.
  pen.at({ x: -110, y: 110, turn: -Math.PI / 4 }, () => fireTrail(pen));
  pen.at({ x: -114, y: 114 }, () => burningRock(pen));
}
