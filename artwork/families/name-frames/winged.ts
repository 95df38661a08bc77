// Three pairs of wings: raised round the photo, spread from the plate's ends, and folded round a heart.
import {
  AMETHYST,
  annulus,
  bead,
  cabochon,
  circle,
  DIAMOND,
  feather,
  GOLD,
  gem,
  gloss,
  heart,
  JADE,
  leaf,
  material,
  PALE_GOLD,
  PEARL,
  type Pen,
  ROSE_GOLD,
  ROSE_QUARTZ,
  royalRows,
  SILVER,
  scroll,
  shrunk,
  strewn,
  wing,
} from '../../kit/index.ts';
import { layer, pair } from '../../kit/motion/index.ts';
import { flap, float, pulse, rock } from '../../motifs/beat.ts';
import { heartStone, scrollwork } from '../../motifs/finery.ts';
import { crystal, curledCloud, rose } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { crown, lily, palmette } from '../../motifs/regalia.ts';
import { tassel } from '../../props/presents.ts';
import { jewelledPlate, jewelledRing, LOBED, NOTCHED, POINTED, strung } from './plates.ts';
import { type Design, LEFT, MIDDLE } from './stage.ts';

/**
 * As in MINT and BLUSH below, the six colours run from the darkest to white; keep that order when
 * changing a shade.
 */
const LILAC = material('#2a1050 #6a44b0 #b08cf0 #e0ccff #f8f2ff #ffffff');
const VIOLET: Livery = { metal: SILVER, pale: LILAC, jewel: AMETHYST, accent: DIAMOND };

/**
 * The wing is written once, for the side at x 44, and pair makes its twin about MIDDLE. The bone
 * is in the layer's own coordinates: (0, 10) to (160, -92) comes out as (44, 216) to (204, 114) on
 * the stage. pair gives back a list, hence the spread.
 */
const violetWings: Design = {
  light: '#b070ff',
  photo: [MIDDLE, 186],
  behind: [
    ...pair(
      MIDDLE,
      layer(
        { x: 44, y: 206 },
        pen =>
          wing(pen, {
            bone: 'M0 10C70 10 70 -70 160 -92',
            rows: royalRows(132, LILAC, AMETHYST, AMETHYST),
            fan: [0.75, -0.42],
            arm: { half: 9, material: SILVER },
          }),
        flap(),
      ),
    ),
    layer(
      { x: MIDDLE, y: 134 },
      pen => {
        // The rows run from the outer crystals to the upright middle one, which comes last and is
        // the largest, so it lies over its neighbours. The others form opposite pairs; change one
        // without its twin and the cluster turns lopsided.
        strewn(
          pen,
          [
            [-30, 8, 0.6, -0.7],
            [30, 8, 0.6, 0.7],
            [-15, 0, 0.8, -0.32],
            [15, 0, 0.8, 0.32],
            [0, 0, 1.1],
          ],
          () => crystal(pen, 84, 14, AMETHYST),
        );
      },
      pulse(1.04),
    ),
  ],
  // Later calls paint over earlier ones, so the plate itself has to come first. Positions in the
  // mirrored block describe one half; the palmette stays outside because it stands on the axis and
  // must be drawn once.
  plate(pen) {
    jewelledPlate(pen, POINTED, '#5420a8', VIOLET);
    pen.mirrored(MIDDLE, () => {
      pen.at({ x: 52, y: 244 }, () => scrollwork(pen, 150, SILVER));
      gem(pen, 246, 291, 10, 14, { material: AMETHYST, setting: SILVER });
      pen.at({ x: 258, y: 291, turn: Math.PI / 2, scale: 0.46 }, () => lily(pen, { material: SILVER }));
    });
    pen.at({ x: MIDDLE, y: 338 }, () => palmette(pen, 38, VIOLET));
  },
  // The ring is drawn round its own origin, while the plate uses stage positions. So y -58 puts
  // this gem at the top of the ring, and 58 in pinkWings puts the heart at its foot.
  ring(pen) {
    jewelledRing(pen, VIOLET);
    gem(pen, 0, -58, 10, 13, { material: AMETHYST, setting: SILVER });
  },
  mote: pen => pen.at({ x: -12 }, () => feather(pen, 28, 5, { material: LILAC, lift: 0.1, shadow: 0 })),
  gleams: true,
  motes: 'fall',
};

const MINT = material('#04301e #1c8058 #68d0a0 #c0f8dc #f0fff8 #ffffff');
const GREEN: Livery = { metal: GOLD, pale: MINT, jewel: JADE, accent: PEARL };

function jadeDisc(pen: Pen): void {
  pen.mirrored(0, () =>
    strewn(
      pen,
      [
        [84, 28, 0.62],
        [54, -6, 0.42, -0.4],
      ],
      () => curledCloud(pen, { material: GOLD }),
    ),
  );
  pen.part(annulus(0, 0, 44, 13), { material: JADE, lift: 0.12, bevel: 9 });
  // The wires trim the band's edges at 44 and 14, and the twelve beads sit at 29, halfway between.
  // The middle bead of radius 11 fits inside the hole of 13. Change one radius and the others have
  // to follow.
  pen.wire(circle(0, 0, 44) + circle(0, 0, 14), 4.5, { lift: 0.14 });
  pen.around(0, 0, 12, () => bead(pen, 0, -29, 3.6, MINT));
  bead(pen, 0, 0, 11);
  pen.at({ y: -44, scale: 0.42 }, () => lily(pen, { material: GOLD }));
}

/**
 * This bone climbs steeply, from (220, 294) to (272, 140) on the stage. The disc follows the wings
 * in the list so that it lies over them.
 */
const jadeWings: Design = {
  light: '#40e8a0',
  photo: LEFT,
  behind: [
    ...pair(
      MIDDLE,
      layer(
        { x: 214, y: 280 },
        pen =>
          wing(pen, {
            bone: 'M6 14C46 -20 6 -80 58 -140',
            rows: royalRows(96, GOLD, JADE, JADE),
            fan: [0.6, -1],
            arm: { half: 8, material: GOLD },
          }),
        flap(0.05),
      ),
    ),
    layer({ x: MIDDLE, y: 206 }, jadeDisc, float(2)),
  ],
  plate: pen => jewelledPlate(pen, NOTCHED, '#0a7048', GREEN),
  ring: pen => jewelledRing(pen, GREEN, 6),
  before: [
    layer(
      { x: 596, y: 296 },
      pen => {
        // The tassel goes first so that the leaves hide its top; the stone then covers the point
        // (0, -5) where the eight leaves meet.
        tassel(pen, 0, 34, 40, '#20b070');
        pen.around(0, -5, 8, () => leaf(pen, 34, 8, { lift: 0.1 }));
        cabochon(pen, 0, -5, 13, { material: JADE });
      },
      rock(0.07),
    ),
  ],
  mote: pen => gem(pen, 0, 0, 5, 9, { material: JADE, setting: null, sides: 4 }),
  gleams: true,
  motes: 'rise',
};

const BLUSH = material('#8a2858 #dc6ca0 #ffb0d0 #ffdcea #fff6fa #ffffff');
const PINK: Livery = { metal: ROSE_GOLD, pale: BLUSH, jewel: ROSE_QUARTZ, accent: PEARL };

function posy(pen: Pen): void {
  strewn(
    pen,
    [
      [0, 0, 1, -1.1],
      [0, 0, 1.1, -0.2],
      [0, 0, 1, 0.8],
      [-10, 14, 1, 2.5],
    ],
    () => leaf(pen, 58, 12, { material: PALE_GOLD }),
  );
  // The colour depends on the place in this list: index 2, the last and largest rose, gets
  // ROSE_QUARTZ. Reordering the rows means changing that test too.
  strewn(
    pen,
    [
      [-18, 30, 0.19],
      [14, -26, 0.2],
      [6, 6, 0.3],
    ],
    (_, index) => rose(pen, index === 2 ? ROSE_QUARTZ : BLUSH),
  );
}

/**
 * The bone climbs to about -120 and then sinks to -96, which gives the wing its arch. The heart
 * and the crown are separate layers so that one can pulse while the other floats.
 */
const pinkWings: Design = {
  light: '#ff70b8',
  photo: LEFT,
  behind: [
    ...pair(
      MIDDLE,
      layer(
        { x: 26, y: 204 },
        pen =>
          wing(pen, {
            bone: 'M0 10C10 -110 90 -150 160 -96',
            rows: royalRows(140, BLUSH, ROSE_QUARTZ, BLUSH),
            fan: [1.1, 0.5],
            arm: { half: 8, material: ROSE_GOLD },
          }),
        flap(0.06),
      ),
    ),
  ],
  plate(pen) {
    jewelledPlate(pen, LOBED, '#b01c68', PINK);
    pen.mirrored(MIDDLE, () => {
      pen.at({ x: 20, y: 246 }, () => scrollwork(pen, 170, ROSE_GOLD));
      // Both swags touch (100, 336), so their beads read as one chain. A quadratic curve sinks
      // halfway to its control point: the first hangs down to 351, the second to 347.
      strung(pen, 'M0 336Q50 366 100 336', 13, () => bead(pen, 0, 0, 4));
      strung(pen, 'M100 336Q145 358 190 336', 12, () => bead(pen, 0, 0, 3.6));
    });
  },
  ring(pen) {
    pen.mirrored(0, () =>
      pen.at({ x: 4, y: 66, turn: -0.2 }, () => scroll(pen, 100, 3.4, { material: ROSE_GOLD })),
    );
    jewelledRing(pen, PINK, 10);
    pen.at({ y: 58 }, () => heartStone(pen, 11, ROSE_QUARTZ, ROSE_GOLD));
  },
  before: [
    layer({ x: MIDDLE, y: 198 }, pen => heartStone(pen, 50, ROSE_QUARTZ, ROSE_GOLD), pulse()),
    layer(
      { x: MIDDLE, y: 150 },
      shrunk(0.4, pen => crown(pen, 5, PINK)),
      float(3),
    ),
    layer({ x: 604, y: 288 }, posy, rock()),
  ],
  mote: pen => pen.part(heart(0, 0, 9), { material: gloss('#ff80b8'), shadow: 0 }),
  gleams: true,
  motes: 'rise',
};

export const WINGED = { '02_canh_tim': violetWings, '03_canh_ngoc': jadeWings, '15_canh_hong': pinkWings };
