// The seven tiers of merit, from one knock to the great offering.
import {
  AMBER,
  annulus,
  bead,
  cabochon,
  circle,
  ellipse,
  FIRE,
  GOLD,
  gloss,
  JADE,
  leaf,
  leafWidth,
  letters,
  material,
  matte,
  PALE_GOLD,
  type Pen,
  roundRect,
  sparkle,
  spread,
  star,
  swell,
} from '../../kit/index.ts';
import { plush } from '../../mascot/index.ts';
import { carvedLotus } from '../../motifs/flowers.ts';
import { lotus, lotusLeaf, lotusPetal } from '../../props/blossoms.ts';
import { LACQUER, mallet, templeBell, WOOD, woodenFish } from '../../props/instruments.ts';
import { tassel } from '../../props/presents.ts';
import { goldCloud } from '../../props/temple-clouds.ts';
import { ROOF, roof } from './frame.ts';

const STONE = material('#141c24 #34444e #5c7078 #8ca0a0 #c4d2c8 #ffffff', 'gloss');
const SLATE = material('#060a10 #101a22 #1c2c36 #2c424c #4c666c #9cb4b4', 'matte');

function oneKnock(pen: Pen): void {
  woodenFish(pen, WOOD, PALE_GOLD);
  pen.at({ x: 104, y: -62, turn: -0.95, scale: 0.66 }, () => mallet(pen));
  for (const ring of ['M-126 -52Q-116 -84 -104 -96', 'M-152 -56Q-142 -100 -120 -120'])
    pen.part(swell(ring, leafWidth(6)), { lift: 0.18 });
}

function lotusOffering(pen: Pen): void {
  pen.part(ellipse(0, 74, 176, 40), { material: gloss('#4cc4dc', '#0c3c80'), bevel: 14, depth: 0.4 });
  pen.stroke('M-156 78Q-110 108 -30 106M40 106Q120 104 156 78', '#ffffffb0', 3);
  // The stem precedes the bud and the leaves, so the bud covers its tip and the right leaf lies
  // over its foot.
  plush(pen, swell('M96 50Q150 0 136 -80', 5), '#3fae62');
  pen.at({ x: 136, y: -72, turn: 0.1, scale: 0.72 }, () => lotusPetal(pen));
  lotusLeaf(pen, { x: -70, y: 60, turn: 0.08 });
  lotusLeaf(pen, { x: 78, y: 66, turn: -0.1, scale: 0.85 });
  lotus(pen, { y: 52, scale: 1.4 });
  sparkle(pen, -92, -110, 30);
}

function incense(pen: Pen): void {
  // The sticks turn about one shared foot at (0, 10), which spreads them into a fan. The bowl is
  // painted later and hides that foot.
  for (const turn of [-0.2, 0, 0.2])
    pen.at({ y: 10, turn }, () => {
      // The smoke starts at y -150, just above the stick's end at -146. It is drawn inside the
      // turned frame, so it leans with its stick.
      const smoke = swell('M0 -150C-30 -176 30 -190 4 -214S-8 -240 10 -250', leafWidth(7));
      pen.stroke(smoke, '#8c74a860', 3, { blur: 1.5 });
      pen.fill(smoke, '#fff8f0d0', { blur: 1.2 });
      pen.wire('M0 0V-60', 6, { material: LACQUER });
      pen.wire('M0 -60V-146', 10, { material: matte('#e8a43c') });
      // The last colour is fully transparent, so the glow fades out with no visible edge.
      pen.fill(circle(0, -148, 22), pen.radial(0, -148, 22, '#fff4b0', '#ff6a10c0', '#ff401000'));
    });
  pen.part('M-16 90H16L12 142H-12Z', { lift: -0.05 });
  pen.mirrored(0, () => {
    pen.wire('M86 46C150 44 116 -22 142 -40C156 -48 164 -30 152 -24', 17, { lift: 0.1 });
    pen.part('M40 90L88 76C96 110 70 124 90 146Q70 158 52 148C56 128 44 112 40 90Z', { lift: 0.08 });
  });
  // The body follows the sticks, stem and handles because it has to cover the ends that run into
  // it.
  pen.part('M-76 -6H76C70 14 112 28 108 62C102 128 -102 128 -108 62C-112 28 -70 14 -76 -6Z', {
    lift: 0.1,
    depth: 0.75,
  });
  pen.wire('M-98 38Q0 56 98 38', 5, { lift: 0.16, shadow: 2 });
  pen.part(roundRect(-98, -18, 196, 22, 10), { lift: 0.14 });
  for (const x of spread(7, -72, 72)) bead(pen, x, -7, 5, JADE);
  pen.part(ellipse(0, 68, 46, 33), { material: LACQUER, bevel: 8 });
  pen.wire(ellipse(0, 68, 46, 33), 5, { lift: 0.15 });
  pen.at({ y: 84, scale: 0.34 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
}

function ringingBell(pen: Pen): void {
  pen.mirrored(0, () => {
    pen.part(roundRect(136, -176, 22, 330, 6), { material: LACQUER });

    // The bands are 30 wide on a post of 22, so they stand out 4 on both sides.
    for (const y of [-150, 110]) pen.part(roundRect(132, y, 30, 12, 5), { lift: 0.12 });
    goldCloud(pen, { x: 126, y: 156, scale: 0.72 });
  });
  pen.at({ y: -12, turn: 0.07 }, () => templeBell(pen));
  // The roof draws from its left edge with its middle at 450. At half scale the middle falls at
  // 225, a quarter of the width, and this shift brings it to x 0. A different x scale needs a
  // different divisor. The roof comes last so that it covers the tops of the posts.
  pen.at({ x: -ROOF.width / 4, y: -286, scale: [0.5, 0.58] }, () => roof(pen));
  sparkle(pen, -52, -92, 34);
}

/**
 * Legs, tail and head are painted before the shell, which hides where they join the body.
 */
function turtle(pen: Pen): void {
  const hide = { material: STONE, lift: 0.08 };
  for (const x of [-96, 92]) {
    pen.part(`M${x - 26} 10H${x + 26}L${x + 26} 66Q${x - 10} 78 ${x - 38} 66Z`, hide);
    for (const toe of [-28, -11, 6]) bead(pen, x + toe, 66, 6, PALE_GOLD);
  }
  pen.part('M130 20Q166 30 184 12Q174 52 124 46Z', hide);
  pen.part('M-110 44C-150 46 -160 14 -170 0C-214 4 -222 -50 -176 -56C-130 -60 -146 -6 -104 0Z', hide);
  bead(pen, -176, -34, 6.5, gloss('#201018'));
  pen.stroke('M-204 -18Q-188 -8 -174 -16', '#1c2830', 3);
  pen.part('M-138 34C-126 -66 126 -66 146 34Q0 62 -138 34Z', { material: JADE, depth: 0.6 });
  // The outer plates sit slightly higher than the middle one, 11.5 against 13.9, in keeping with
  // the shell's lower edge, which rises towards both ends.
  for (const x of spread(5, -92, 100))
    pen.at({ x, y: 14 - Math.abs(x) / 40 }, () =>
      pen.wire('M-23 -10L0 -22L23 -10V14L0 26L-23 14Z', 4, { lift: 0.12, shadow: 2 }),
    );
  // Repeats the lower edge of the shell path, so the two have to change together.
  pen.wire('M-138 34Q0 62 146 34', 13, { lift: 0.1 });
}

function stele(pen: Pen): void {
  pen.mirrored(0, () => goldCloud(pen, { x: 112, y: -20, scale: 0.72, turn: -0.2 }, PALE_GOLD));
  // The turtle goes first and the slab stands on its back. The slab ends at y 146, and the bar at
  // the end of this function, from 136 to 156, covers the join.
  pen.at({ y: 170 }, () => turtle(pen));
  pen.part('M-102 146V-140C-102 -236 102 -236 102 -140V146Z', {
    material: STONE,
    bevel: 14,
    lift: 0.06,
    shadow: 8,
  });
  pen.part(roundRect(-76, -116, 152, 240, 8), { material: SLATE, bevel: 6, depth: -0.6, shadow: 0 });
  // The frame lies 2 outside the panel, and at 6 wide it still covers the panel's edge. The second
  // part of the path is a separate arch above it.
  pen.wire(`${roundRect(-78, -118, 156, 244, 8)}M-88 -140C-86 -216 86 -216 88 -140`, 6, {
    lift: 0.14,
    shadow: 2,
  });
  pen.mirrored(0, () => goldCloud(pen, { x: 42, y: -146, scale: 0.3 }));
  pen.part(star(0, -166, 31, 19, 12), { profile: 'chisel', lift: 0.15 });
  cabochon(pen, 0, -166, 12);
  // The index sets the line: the first word is at y -46 and the second at 20. The limit of 132
  // leaves 20 of the panel's 152 free.
  for (const [index, text] of ['CÔNG', 'ĐỨC'].entries())
    letters(
      pen,
      { text, x: 0, y: -46 + index * 66, size: 50, font: 'serif', maxWidth: 132, grow: 0.8 },
      { lift: 0.24 },
    );
  pen.at({ y: 100, scale: 0.5 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
  pen.part(roundRect(-114, 136, 228, 20, 7), { lift: 0.1 });
}

/**
 * The origin is at the writing tip, so whoever places the brush gives the point it touches, and a
 * turn swings the handle about that point.
 */
function brush(pen: Pen): void {
  pen.part(roundRect(-9, -230, 18, 176, 8), { material: JADE, lift: 0.1 });
  pen.part('M-11 -58C-26 -34 -6 -18 0 4C6 -18 26 -34 11 -58Z', { material: matte('#fff0d8') });
  pen.part('M-12 -26Q0 -32 12 -26L0 4Z', { material: LACQUER, shadow: 0 });
  for (const y of [-70, -234]) pen.part(roundRect(-12, y, 24, 16, 5), { lift: 0.14 });
}

function goldenRegister(pen: Pen): void {
  // The lotus and clouds come before the board, which covers their lower parts.
  pen.at({ y: -104, scale: 0.95 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
  pen.mirrored(0, () => goldCloud(pen, { x: 92, y: -122, scale: 0.5 }));
  pen.part('M-160 -104Q0 -128 160 -104V96Q0 72 -160 96Z', { material: LACQUER, bevel: 8 });
  const paper = 'M-138 -86Q0 -108 138 -86V74Q0 52 -138 74Z';
  pen.part(paper, { material: matte('#ffeab4', '#a05810'), bevel: 8, lift: 0.06 });
  pen.wire(paper, 4, { lift: 0.14, shadow: 1 });
  for (const [index, text] of ['Sổ', 'Vàng'].entries())
    letters(
      pen,
      { text, x: -8, y: -24 + index * 60, size: 62, font: 'serif' },
      { material: LACQUER, lift: -0.05, shadow: 1 },
    );
  pen.mirrored(0, () => {
    // The rods span x 146 to 178, over the board's edges at 160. Their middle is 162, the x that
    // the stones and tassels use.
    pen.part(roundRect(146, -120, 32, 232, 8), { lift: 0.1 });
    for (const y of [-130, 122]) cabochon(pen, 162, y, 13, { material: JADE });
    tassel(pen, 162, 144, 50);
    goldCloud(pen, { x: 66, y: 142, scale: 0.62 }, PALE_GOLD);
  });
  lotus(pen, { y: 168, scale: 0.8 });
  // Puts the tip on the page at (88, 36), with the handle leaning right.
  pen.at({ x: 88, y: 36, turn: 0.5 }, () => brush(pen));
}

/** Eight spokes, 130 in radius. */
function dharmaWheel(pen: Pen): void {
  pen.fill(circle(0, 0, 96), pen.radial(0, 0, 96, '#fffbe0', '#ffd060', '#f07818'));
  pen.around(0, 0, 8, () => {
    // One spoke, pointing up, repeated round the centre. Its ends at 20 and 90 disappear under the
    // hub, 31 in radius, and the ring, which starts at 84. Both are therefore painted later.
    pen.part('M-5 -20L-12 -54L-5 -90H5L12 -54L5 -20Z', { profile: 'chisel', lift: 0.08 });
    pen.part('M-13 -104C-20 -120 -6 -126 0 -138C6 -126 20 -120 13 -104Z', { lift: 0.12 });
  });
  pen.part(annulus(0, 0, 106, 84), { material: LACQUER });
  pen.wire(circle(0, 0, 107) + circle(0, 0, 84), 8, { lift: 0.12, bend: 0.1 });
  // The beads run along the middle of the ring, halfway between 84 and 107. Every third one is
  // jade, which makes 8 of the 24, one for each spoke.
  pen.around(0, 0, 24, index => bead(pen, 0, -95.5, 4.5, index % 3 ? PALE_GOLD : JADE));
  pen.part(circle(0, 0, 31), { bevel: 8, lift: 0.1 });
  cabochon(pen, 0, 0, 15);
}

function candle(pen: Pen): void {
  pen.part('M-22 0Q-4 -10 -6 -34H-20V-44H20V-34H6Q4 -10 22 0Z', { lift: 0.1 });
  pen.part(roundRect(-11, -116, 22, 74, 4), { material: LACQUER, lift: 0.1 });
  // The glow lies behind the flame and fades to nothing at its edge.
  pen.fill(circle(0, -136, 36), pen.radial(0, -136, 36, '#ffd860d0', '#ff901000'));
  pen.part('M0 -116C-20 -122 -6 -144 0 -162C6 -144 20 -122 0 -116Z', {
    material: { ...FIRE, finish: 'matte' },
    lift: 0.25,
    shadow: 0,
  });
}

function fruitTray(pen: Pen): void {
  for (const turn of spread(5, -2.9, -0.25))
    pen.at({ y: -40, turn }, () => leaf(pen, 68, 13, { material: JADE, lift: 0.1 }));
  // Back to front: the top fruit first, the bottom row last. Fruits in that row are 32 apart but
  // 36 across, so they overlap, and the middle one ends up in front. Changing the order changes
  // which fruit hides which.
  const fruit = [
    [0, -84, '#e83030'],
    [-17, -60, '#ffd038'],
    [17, -60, '#8cc838'],
    [-32, -36, '#ff8c1c'],
    [32, -36, '#ff8c1c'],
    [0, -36, '#ff7c90'],
  ] as const;
  for (const [x, y, colour] of fruit) bead(pen, x, y, 18, gloss(colour));
  // The dish starts at y -28 while the lowest fruit reaches -18, so painting it last makes the
  // fruit sit in it.
  pen.part('M-58 -28H58Q46 -8 12 -8L26 2H-26L-12 -8Q-46 -8 -58 -28Z', { lift: 0.12 });
}

function altar(pen: Pen): void {
  pen.mirrored(0, () =>
    pen.part('M150 10H196C210 50 176 70 200 100H160C146 70 166 50 150 10Z', { material: LACQUER }),
  );
  pen.part('M-186 8H186V56Q120 48 84 66Q30 66 0 88Q-30 66 -84 66Q-120 48 -186 56Z', {
    material: LACQUER,
    bevel: 8,
  });
  // Traces the scalloped edge of the panel above, point for point, and must change with it.
  pen.wire('M186 56Q120 48 84 66Q30 66 0 88Q-30 66 -84 66Q-120 48 -186 56', 6, { lift: 0.14 });
  pen.mirrored(0, () => {
    for (const x of [58, 132]) goldCloud(pen, { x, y: 36, scale: 0.3 });
  });
  cabochon(pen, 0, 44, 13, { material: JADE });
  // The rail is centred on y 4 and 16 thick, so it covers the panel's upper edge at y 8 and the
  // tops of the legs.
  pen.wire('M-226 -12Q-216 4 -190 4H190Q216 4 226 -12', 16, { lift: 0.12 });
}

function greatOffering(pen: Pen): void {
  // Even rays are long and gold, odd ones short and amber. The count has to stay even, or two long
  // rays would meet where the circle closes. The rays start at 100, under the wheel's ring.
  pen.around(0, -90, 32, index =>
    pen.part(`M-13 -100L0 ${index % 2 ? -160 : -190}L13 -100Z`, {
      material: index % 2 ? AMBER : GOLD,
      profile: 'chisel',
      lift: 0.22,
      shadow: 0,
    }),
  );
  pen.mirrored(0, () => goldCloud(pen, { x: 140, y: -20, scale: 0.8, turn: -0.25 }, PALE_GOLD));
  pen.at({ y: -90 }, () => dharmaWheel(pen));
  // Everything here shares the altar's frame. Candles, lotus and trays stand near y 0 and come
  // before the altar, whose rail then covers their feet.
  pen.at({ y: 140 }, () => {
    pen.mirrored(0, () => pen.at({ x: 192 }, () => candle(pen)));
    lotus(pen, { y: -6, scale: 0.92 });
    pen.mirrored(0, () => pen.at({ x: 120, y: -4, scale: 0.9 }, () => fruitTray(pen)));
    altar(pen);
  });
  sparkle(pen, -74, -168, 38);
}

/**
 * The position is the tier. It numbers the saved file and decides the picture size, so inserting
 * or moving an entry changes both for the ones after it.
 */
export const OFFERINGS = [
  oneKnock,
  lotusOffering,
  incense,
  ringingBell,
  stele,
  goldenRegister,
  greatOffering,
];
