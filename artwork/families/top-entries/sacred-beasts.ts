// Tứ Linh: dragon, phoenix, kỳ lân and turtle.
import type { TopRank } from '../../../app/common/room-entry/geometry.ts';
import {
  AMBER,
  AMETHYST,
  AQUAMARINE,
  DIAMOND,
  FIRE,
  GOLD,
  JADE,
  type Material,
  PALE_GOLD,
  PEARL,
  type Pen,
  RUBY,
  SAPPHIRE,
  SILVER,
  type Spot,
  shrunk,
  strewn,
} from '../../kit/index.ts';
import { layer, pair } from '../../kit/motion/index.ts';
import { breaker, kyLan, sacredTurtle, sword } from '../../motifs/beasts.ts';
import { flap, float, pulse, rock } from '../../motifs/beat.ts';
import { phoenixBust, plume } from '../../motifs/birds.ts';
import { phoenixWing } from '../../motifs/finery.ts';
import { carvedLotus, curledCloud } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { crown } from '../../motifs/regalia.ts';
import { blaze, dragonBody, dragonHead, dragonLeg, flamingPearl } from '../../motifs/serpent-dragon.ts';
import type { TopDesign } from './clip.ts';

/**
 * One call makes one layer, so its clouds share a material and float together. Clouds of two
 * colours take two calls, as in `jadeKyLan`.
 */
const clouds = (material: Material, ...spots: Spot[]) =>
  layer({}, pen => strewn(pen, spots, () => curledCloud(pen, { material })), float(1.2));

const DRAGON: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: JADE, accent: RUBY };

/**
 * The body's path is written towards negative x and turned round by the scale of -0.5: it starts
 * at (48, 75) and ends at (405, 70), where the head at (394, 70) covers it. Whoever moves the
 * path's end must move the head too. Leg and head come later in the list, to lie over the body.
 */
const dragon: TopDesign = {
  title: 'Thần Long',
  light: '#ffd050',
  livery: DRAGON,
  emblem: pen => pen.at({ x: 30, scale: 0.7 }, () => dragonHead(pen, DRAGON)),
  layers: [
    layer(
      { scale: [-0.5, 0.5] },
      pen =>
        dragonBody(
          pen,
          'M-96 150C-150 60 -230 60 -290 130S-400 150 -440 110S-540 120 -560 220S-720 330 -780 340C-900 350 -900 200 -810 140',
          30,
          DRAGON,
        ),
      float(1.2),
    ),
    layer(
      { x: 84, y: 100 },
      shrunk(0.24, pen => crown(pen, 5, DRAGON)),
    ),
    layer({ x: 414, y: 122, turn: 0.5, scale: 0.36 }, pen => dragonLeg(pen, DRAGON), rock(0.1)),
    layer({ x: 394, y: 70, scale: 0.42 }, pen => dragonHead(pen, DRAGON), rock(0.05), float(1.2)),
    layer({ x: 286, y: 36 }, pen => flamingPearl(pen, 10, FIRE), float(3), pulse(1.1)),
    clouds(PALE_GOLD, [400, 180, 0.36], [48, 176, 0.26]),
  ],
};

const PHOENIX: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: RUBY, accent: AMBER };

/**
 * Plumes, wings and bust gather near x 350 to 358 and are listed in that order, so the bust hides
 * where the others begin. On the ring, the flames are listed from the outermost in, with the
 * full-size one on top in the middle.
 */
const phoenix: TopDesign = {
  title: 'Phượng Hoàng',
  light: '#ff6030',
  livery: PHOENIX,
  emblem: pen => pen.at({ x: 14, y: 130, scale: 1.05 }, () => phoenixBust(pen, PHOENIX)),
  layers: [
    layer(
      { x: 84, y: 110 },
      pen =>
        pen.mirrored(0, () =>
          strewn(
            pen,
            [
              [34, 14, 0.7, 0.9],
              [18, 2, 0.85, 0.4],
              [0, 0],
            ],
            () => blaze(pen, 48),
          ),
        ),
      pulse(1.06),
    ),
    layer(
      { x: 350, y: 126, scale: 0.5 },
      pen => {
        // All four plumes start at the layer's origin, so they sway from one root. At scale 0.5
        // the longest reaches 185 units left, to x 165, and the right-hand ones end by x 438.
        for (const curve of [
          'M0 0C-140 30 -200 -130 -340 -130',
          'M0 0C-140 20 -230 -70 -370 -70',
          'M0 0C40 90 110 40 176 80',
          'M0 0C0 100 60 80 120 116',
        ])
          plume(pen, curve, 17, PHOENIX);
      },
      rock(0.025),
    ),
    ...pair(
      356,
      layer({ x: 10, y: 112, scale: 0.57 }, pen => phoenixWing(pen, PHOENIX), flap(0.08)),
    ),
    layer({ x: 358, y: 122, scale: 0.46 }, pen => phoenixBust(pen, PHOENIX), rock(0.03)),
  ],
};

const KY_LAN: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: AMETHYST, accent: AQUAMARINE };

/**
 * The beast is a layer inside a layer: the outer one rocks at (424, 158), and the inner offset
 * puts the figure at (376, 98). It therefore sways about a point near its feet and not about its
 * own origin. Changing one offset without the other moves both figure and pivot.
 */
const jadeKyLan: TopDesign = {
  title: 'Ngọc Kỳ Lân',
  light: '#c070ff',
  livery: KY_LAN,
  emblem: pen => pen.at({ x: 90, y: 130, scale: 1.05 }, () => kyLan(pen, KY_LAN)),
  layers: [
    layer(
      { x: 84, y: 108 },
      shrunk(0.4, pen => carvedLotus(pen, AMETHYST, PALE_GOLD)),
      pulse(1.04),
    ),
    clouds(AMETHYST, [246, 120, 0.32]),
    clouds(PALE_GOLD, [408, 170, 0.42], [44, 178, 0.26]),
    layer(
      { x: 424, y: 158 },
      [layer({ x: -48, y: -60, scale: 0.42 }, pen => kyLan(pen, KY_LAN))],
      rock(0.035),
    ),
  ],
};

/**
 * Colours the turtle and, with a ruby jewel, the sword. The strip, ring and letters use the copy
 * in `turtle.livery`, where silver and diamond replace the gold and aquamarine.
 */
const TURTLE: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: SAPPHIRE, accent: AQUAMARINE };
/**
 * Handed straight to `strewn` as well as called by hand, so its first parameter has to stay the
 * pen.
 */
const surf = (pen: Pen) => breaker(pen, AQUAMARINE, PEARL);

/**
 * The sword is listed before the turtle, so it passes behind the shell, and the two breakers come
 * last, to wash over the turtle's lower edge. The wave on the ring is one breaker drawn with its
 * mirror image.
 */
const turtle: TopDesign = {
  title: 'Linh Quy',
  light: '#50b8ff',
  livery: { ...TURTLE, metal: SILVER, accent: DIAMOND },
  emblem: pen => pen.at({ x: 14, y: 6, scale: 0.48 }, () => sacredTurtle(pen, TURTLE)),
  layers: [
    layer(
      { x: 83, y: 112 },
      pen => pen.mirrored(0, () => pen.at({ x: 14, turn: 0.4, scale: 0.42 }, () => surf(pen))),
      pulse(1.05),
    ),
    layer(
      { x: 322, y: 46, turn: 1.7, scale: 0.62 },
      pen => sword(pen, SILVER, { ...TURTLE, jewel: RUBY }),
      float(2),
    ),
    layer({ x: 378, y: 104, scale: 0.48 }, pen => sacredTurtle(pen, TURTLE), float(2)),
    layer(
      { x: 400, y: 174 },
      pen =>
        strewn(
          pen,
          [
            [22, -2, 0.5],
            [-28, 0, 0.46],
          ],
          surf,
        ),
      float(1.5, 0.4),
    ),
  ],
};

export const SACRED_BEASTS: Record<TopRank, TopDesign> = { 1: dragon, 2: phoenix, 3: jadeKyLan, 4: turtle };
