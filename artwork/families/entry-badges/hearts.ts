// The fan club's hearts and the plate icons, each round the origin. A tier's outline is grander than the last.
import type { Tier } from '../../../app/common/room-entry/tiers.ts';
import {
  AMBER,
  AMETHYST,
  BRONZE,
  bead,
  DIAMOND,
  type Draw,
  GOLD,
  gem,
  gloss,
  heart,
  leaf,
  type Material,
  material,
  OBSIDIAN,
  PALE_GOLD,
  PEARL,
  type Pen,
  ROSE_QUARTZ,
  RUBY,
  royalRows,
  SAPPHIRE,
  SILVER,
  scroll,
  sparkle,
  spread,
  star,
  strewn,
  wing,
} from '../../kit/index.ts';
import { sword } from '../../motifs/beasts.ts';
import { heartStone } from '../../motifs/finery.ts';
import { crystal } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { leatherWing } from '../../motifs/night.ts';
import { crown, lily, palmette, ribbonTail, SHIELD } from '../../motifs/regalia.ts';

const GOLDEN_SHADOW = '#70280080';
const ORCHID = material('#28022c #70087c #c01cb4 #f858d8 #ffb8f4 #ffffff');
/**
 * The gold set shared by the knight's swords, the emperor's crown and palmette, and the guardian's
 * sword.
 */
const IMPERIAL: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: RUBY, accent: PEARL };
const NOBLE: Livery = { metal: PALE_GOLD, pale: DIAMOND, jewel: ORCHID, accent: DIAMOND };

/**
 * The rim runs slightly outside the heart and is thick enough to hide its edge: for size 104 it
 * follows a heart of about 107 and is about 15 wide.
 */
function polishedHeart(pen: Pen, size: number, colour: string, rim: Material): void {
  pen.part(heart(0, 0, size), { material: gloss(colour, '#70081c'), lift: 0.02 });
  pen.wire(heart(0, 0, size * 1.03), size / 7, { material: rim, lift: 0.12 });
  sparkle(pen, size * 0.62, -size * 0.62, size * 0.36);
}

/**
 * The star is drawn round the origin, so callers move the pen first. Its inner radius is 0.44 of
 * the outer whatever the number of points.
 */
const cutStar = (pen: Pen, radius: number, metal = PALE_GOLD, points = 5) =>
  pen.part(star(0, 0, radius, radius * 0.44, points), { material: metal, profile: 'chisel', lift: 0.14 });

/**
 * Each row gives x, y, scale and turn for one leaf, and the mirror makes three leaves into six.
 * The heart is drawn over their stems.
 */
function recruit(pen: Pen): void {
  pen.mirrored(0, () =>
    strewn(
      pen,
      [
        [30, 84, 1, -0.75],
        [20, 92, 0.85, -0.3],
        [6, 98, 0.6, 0.15],
      ],
      () => leaf(pen, 130, 22, { material: BRONZE, lift: 0.14 }),
    ),
  );
  polishedHeart(pen, 104, '#ff7428', BRONZE);
  gem(pen, 0, 106, 12, 15, { material: AMBER, setting: BRONZE });
}

function warrior(pen: Pen): void {
  // The colour must be set before the first part, since each part casts its shadow as it is drawn.
  pen.shadowColour = GOLDEN_SHADOW;
  pen.mirrored(0, () =>
    wing(pen, { bone: 'M60 60C120 30 96 -30 132 -76', rows: royalRows(92, GOLD, AMBER), fan: [0.9, -1] }),
  );
  heartStone(pen, 92, AMBER, GOLD);
  pen.at({ y: -86 }, () => cutStar(pen, 38, GOLD));
}

function knight(pen: Pen): void {
  // One sword starts at the lower left and leans to the right; its mirror image crosses it, and
  // the shield then covers the crossing.
  pen.mirrored(0, () =>
    pen.at({ x: -158, y: 172, turn: 0.76, scale: 2.42 }, () => sword(pen, SILVER, IMPERIAL)),
  );
  // Shield and rim share one scaled block, so the metal stays on the outline.
  pen.at({ y: 8, scale: 2.45 }, () => {
    pen.part(SHIELD, { material: RUBY, bevel: 10, lift: -0.2, depth: 0.4 });
    pen.wire(SHIELD, 7, { material: SILVER, lift: 0.14 });
  });
  pen.at({ y: 8 }, () => heartStone(pen, 86, RUBY, GOLD));
  pen.at({ y: -112, scale: 0.8 }, () => lily(pen, { material: GOLD }));
  gem(pen, 0, -114, 14, 17);
}

function noble(pen: Pen): void {
  // The golden star is 30 larger than the orchid one on top, so it shows as a border along the
  // rays.
  pen.part(star(0, 0, 214, 110, 8), { material: PALE_GOLD, profile: 'chisel', lift: 0.06 });
  pen.part(star(0, 0, 184, 96, 8), { material: ORCHID, profile: 'chisel', lift: 0.04 });
  pen.around(0, 0, 8, () =>
    pen.at({ turn: Math.PI / 8 }, () => pen.at({ y: -168 }, () => cutStar(pen, 24, DIAMOND, 4))),
  );
  pen.mirrored(0, () =>
    pen.at({ x: 6, y: 138, turn: -0.5 }, () => scroll(pen, 270, 8, { material: PALE_GOLD })),
  );
  pen.at({ y: 12 }, () => heartStone(pen, 96, ORCHID, PALE_GOLD));
  // The crown's second argument rises with the tier, 3 here, then 5 and 7, and its scale grows
  // from 0.62 to 0.74 and 0.92. Keep that order when changing one of them.
  pen.at({ y: -66, scale: 0.62 }, () => crown(pen, 3, NOBLE));
}

function commander(pen: Pen): void {
  pen.mirrored(0, () =>
    leatherWing(pen, {
      shoulder: [50, 90],
      wrist: [128, -130],
      tips: [
        [228, -110],
        [226, 0],
        [186, 92],
        [110, 146],
      ],
      skin: AMETHYST,
      bones: SILVER,
      half: 6.5,
    }),
  );
  // Turns near half a circle point the crystals downwards. The outer two mirror each other, as 3.7
  // and 2.58 add up to about a full turn, and the middle one comes last so that it lies in front.
  strewn(
    pen,
    [
      [-50, 90, 0.8, 3.7],
      [50, 90, 0.8, 2.58],
      [0, 90, 1, Math.PI],
    ],
    () => crystal(pen, 116, 22, AMETHYST),
  );
  // The black heart is 40 larger than the stone set on it, which leaves a dark border all round.
  pen.part(heart(0, 14, 136), { material: OBSIDIAN, bevel: 14, profile: 'chisel', lift: 0.2 });
  pen.at({ y: 12 }, () => heartStone(pen, 96, AMETHYST, SILVER));
  pen.at({ y: -72, scale: 0.74 }, () =>
    crown(pen, 5, { metal: SILVER, pale: DIAMOND, jewel: AMETHYST, accent: DIAMOND }),
  );
}

/**
 * Built from back to front: sunburst, ribbons and wings, palmette, stone, crown. The wings hide
 * the tops of the ribbons, and the stone hides the roots of the wings.
 */
function emperor(pen: Pen): void {
  pen.shadowColour = GOLDEN_SHADOW;
  pen.part(star(0, 0, 226, 130, 24), { profile: 'chisel', bevel: 12, lift: 0.08 });
  pen.mirrored(0, () => {
    pen.at({ x: 30, y: 140, turn: 0.1, scale: 0.95 }, () => ribbonTail(pen, RUBY, GOLD));
    wing(pen, { bone: 'M60 84C140 50 110 -50 156 -112', rows: royalRows(116), fan: [0.8, -1.1] });
  });
  pen.at({ y: 146 }, () => palmette(pen, 76, IMPERIAL));
  pen.at({ y: 20 }, () => heartStone(pen, 104, RUBY, GOLD));
  pen.at({ y: -66, scale: 0.92 }, () => crown(pen, 7, IMPERIAL));
  // The sparkles come last and outside the mirror, one on the heart and one at the upper right, so
  // that the light does not look symmetrical.
  for (const [x, y] of [
    [-52, -6],
    [170, -170],
  ] as const)
    sparkle(pen, x, y, 44);
}

/**
 * The type asks for an entry for each tier, so a new tier will not compile until it has a heart.
 */
export const TIER_HEARTS: Record<Tier, Draw> = {
  1: recruit,
  2: warrior,
  3: knight,
  4: noble,
  5: commander,
  6: emperor,
};

/**
 * Indexed by tens less one, so levelHeart takes whole numbers from 1 to 5; a sixth step needs a
 * sixth colour.
 */
const LEVEL_COLOURS = ['#ffb020', '#f82c50', '#f048c0', '#9848f0', '#e01828'];

/** A plain heart under one star for every ten levels. */
export function levelHeart(pen: Pen, tens: number): void {
  polishedHeart(pen, 110, LEVEL_COLOURS[tens - 1]!, GOLD);
  // Half the fan's angle, which keeps neighbouring stars 0.4 radians apart whatever their number.
  // One star gives a reach of 0 and stands at the top; three give 0.4, so the turns are -0.4, 0
  // and 0.4.
  const reach = (tens - 1) * 0.2;
  for (const turn of spread(tens, -reach, reach))
    pen.at({ turn }, () => pen.at({ y: -146 }, () => cutStar(pen, 32, GOLD)));
}

export function smallHeart(pen: Pen): void {
  polishedHeart(pen, 120, '#ff5470', PALE_GOLD);
  pen.part(heart(0, 4, 46), { material: PEARL, lift: 0.1, shadow: 6 });
}

export function guardianIcon(pen: Pen): void {
  pen.mirrored(0, () =>
    wing(pen, {
      bone: 'M70 70C124 40 104 -30 136 -70',
      rows: royalRows(84, SILVER, SAPPHIRE, DIAMOND),
      fan: [0.9, -1.05],
      arm: { half: 9, material: SILVER },
    }),
  );
  pen.at({ scale: 2.4 }, () => {
    pen.part(SHIELD, { material: SAPPHIRE, bevel: 24, depth: 0.5, lift: 0.06 });
    pen.wire(SHIELD, 9, { lift: 0.14 });
  });
  // The sword comes last and lies upright over the shield, stretched more in width than in length.
  pen.at({ y: 112, scale: [1.6, 1.08] }, () => sword(pen, SILVER, IMPERIAL));
}

export function superFanIcon(pen: Pen): void {
  pen.part(star(0, 0, 200, 104), { profile: 'chisel', lift: 0.12 });
  pen.wire(star(0, 0, 200, 104), 14, { lift: 0.16 });
  // The beads sit at the star's own outer radius of 200, so five turns put one on each point.
  pen.around(0, 0, 5, () => bead(pen, 0, -200, 17));
  pen.at({ y: 8 }, () => heartStone(pen, 76, ROSE_QUARTZ, PALE_GOLD));
}
