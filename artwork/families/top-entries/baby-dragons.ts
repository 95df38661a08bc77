// Rồng Con: four baby dragons, each with a treasure and a pose of its own.
import type { TopRank } from '../../../app/common/room-entry/geometry.ts';
import { babyDragon } from '../../cast/animals.ts';
import {
  AQUAMARINE,
  cabochon,
  DIAMOND,
  GOLD,
  JADE,
  PALE_GOLD,
  PEARL,
  type Pen,
  ROSE_GOLD,
  ROSE_QUARTZ,
  RUBY,
  royalRows,
  SAPPHIRE,
  SILVER,
  shrunk,
  spread,
  strewn,
  tone,
  wing,
} from '../../kit/index.ts';
import { layer } from '../../kit/motion/index.ts';
import { ARMS, CHEERING, hugging, type Mascot, mascotHead, puppet, WAVING } from '../../mascot/index.ts';
import { flap, float, pulse, rock } from '../../motifs/beat.ts';
import { heartStone } from '../../motifs/finery.ts';
import { crystal } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { crown } from '../../motifs/regalia.ts';
import { blossom, CHERRY, lotus } from '../../props/blossoms.ts';
import { bamboo, cloud, greenLeaf, starSweet } from '../../props/nature.ts';
import { bow, coin, ingot, puffyHeart } from '../../props/presents.ts';
import { eggshell, littleCrown } from '../../props/trinkets.ts';
import type { TopDesign } from './clip.ts';

/**
 * Drawn in the ring's own units, round an origin at its centre. It takes the same mascot as the
 * design's puppet, so the portrait and the figure match.
 */
const faceOf = (mascot: Mascot) => (pen: Pen) =>
  pen.at({ y: 14, scale: 0.66 }, () => mascotHead(pen, mascot, { eyes: 'happy', mouth: 'laugh' }));

/** A wing on the outer side of the ring. */
const ringWing = (x: number, y: number, size: number, { metal, jewel, pale }: Livery) =>
  layer(
    { x, y, scale: [-size, size] },
    pen => {
      // The bone below climbs to the right, from (0, 20) to (56, -84), and the layer's negative x
      // scale turns it to the left. At size 0.66 the tip ends about 37 units left of the root and
      // 69 above it.
      pen.shadowColour = tone(metal, 0.2, 0.45);
      wing(pen, {
        bone: 'M0 20C40 0 20 -50 56 -84',
        rows: royalRows(80, metal, jewel, pale),
        arm: { half: 7, material: metal },
      });
    },
    flap(0.07),
  );

/**
 * Colours the wing and crown here and, through `livery`, the strip, ring and rank letters in
 * `topScene`, so a change shows in all of them.
 */
const IMPERIAL: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: RUBY, accent: PEARL };
/**
 * `hat` follows the spread so that it wins over a hat from `babyDragon`. Emblem and puppet share
 * this object.
 */
const GOLDEN: Mascot = {
  ...babyDragon({ skin: '#ffcc48', belly: '#fff4d8', fins: '#f85040', iris: '#d86818' }),
  hat: pen => littleCrown(pen, RUBY),
};

/**
 * Layers are listed from back to front in units of `TOP_GRID`. The dragon comes last and so covers
 * the coins it sits among.
 */
const golden: TopDesign = {
  title: 'Rồng Con Hoàng Kim',
  light: '#ffc848',
  livery: IMPERIAL,
  emblem: faceOf(GOLDEN),
  layers: [
    ringWing(92, 146, 0.66, IMPERIAL),
    layer(
      { x: 122, y: 92 },
      shrunk(0.32, pen => crown(pen, 7, IMPERIAL)),
      float(1.5),
    ),
    layer({ x: 306, y: 128 }, pen => {
      // `entries` gives the pairs (0, 2) and (1, 4): two coins at y -12 within -14 to 14, then
      // four at y -2 within -28 to 28, the nearer row over the farther. A coin's x doubles as its
      // turn, which varies the angles.
      for (const [row, count] of [2, 4].entries())
        for (const x of spread(count, -count * 7, count * 7))
          coin(pen, { x, y: row * 10 - 12, scale: 0.34, turn: x });
    }),
    layer({ x: 416, y: 164 }, pen =>
      strewn(
        pen,
        [
          [2, -22, 0.4],
          [-8, -6, 0.42],
          [16, -8, 0.42],
          [-18, 10, 0.42],
          [28, 8, 0.4],
          [4, 10, 0.46],
        ],
        () => coin(pen, {}),
      ),
    ),
    puppet({ x: 372, y: 129, scale: 0.31 }, GOLDEN, { ...hugging(shrunk(0.85, ingot)), tilt: -0.1 }),
  ],
};

/**
 * The crystals name AQUAMARINE and DIAMOND themselves, so a change here reaches the wing, strip
 * and ring but not them.
 */
const FROST: Livery = { metal: SILVER, pale: DIAMOND, jewel: SAPPHIRE, accent: AQUAMARINE };
const SNOWY = babyDragon({ skin: '#e4f0ff', belly: '#b8dcff', fins: '#58a0ff', iris: '#2880f0' });

/**
 * A spot is x, y, scale and turn, and the last two may be left out. In the crystal cluster the
 * third spot, index 2, is drawn last: it stands upright in front of the two smaller ones and has
 * its own colour. `arms` must follow `...CHEERING` to replace that pose's arms.
 */
const snowy: TopDesign = {
  title: 'Rồng Con Bạch Lam',
  light: '#88c8ff',
  livery: FROST,
  emblem: faceOf(SNOWY),
  layers: [
    ringWing(86, 142, 0.56, FROST),
    layer(
      { x: 116, y: 92 },
      pen =>
        strewn(
          pen,
          [
            [-14, 4, 0.7, -0.5],
            [14, 4, 0.7, 0.5],
            [0, 0],
          ],
          (_, index) => crystal(pen, 50, 9, index === 2 ? AQUAMARINE : DIAMOND),
        ),
      pulse(1.05),
    ),
    layer(
      { x: 286, y: 60 },
      pen =>
        strewn(
          pen,
          [
            [0, 0, 0.8, 0.2],
            [-30, -16, 0.5],
            [16, -26, 0.4],
          ],
          () => starSweet(pen),
        ),
      float(3),
    ),
    layer({ x: 392, y: 164, scale: 0.8 }, cloud, float(1.5, 0.2)),
    puppet(
      { x: 396, y: 146, scale: 0.33 },
      SNOWY,
      { ...CHEERING, lean: -0.12, arms: [ARMS.raised, ARMS.out] },
      float(4),
    ),
  ],
};

const ROSY: Livery = { metal: ROSE_GOLD, pale: PALE_GOLD, jewel: ROSE_QUARTZ, accent: PEARL };
const PINK: Mascot = {
  ...babyDragon({ skin: '#ffa8c8', belly: '#fff0f0', fins: '#f0488c', iris: '#c03888' }),
  hat: pen => bow(pen, { x: 64, y: -72, turn: 0.5, scale: 0.85 }, '#ff4878'),
};

/**
 * The blossoms sit in a layer without an offset, so their spots are grid positions: three near the
 * dragon and one at x 66, below the ring. The hugged heart is ruby in gold on purpose of its own
 * arguments, not of `ROSY`.
 */
const pink: TopDesign = {
  title: 'Rồng Con Hồng Ngọc',
  light: '#ff80b8',
  livery: ROSY,
  emblem: faceOf(PINK),
  layers: [
    ringWing(72, 148, 0.46, ROSY),
    layer(
      { x: 274, y: 76 },
      pen =>
        strewn(
          pen,
          [
            [0, 0, 0.2, -0.3],
            [-24, -22, 0.13, 0.2],
            [8, -36, 0.1],
          ],
          () => puffyHeart(pen, {}, '#ff5898'),
        ),
      float(3),
    ),
    layer({ x: 108, y: 74 }, pen => heartStone(pen, 16, ROSE_QUARTZ, ROSE_GOLD), pulse(1.1)),
    layer({}, pen =>
      strewn(
        pen,
        [
          [388, 174, 0.3],
          [428, 164, 0.3],
          [404, 146, 0.44],
          [66, 174, 0.28],
        ],
        () => blossom(pen, {}, CHERRY),
      ),
    ),
    puppet({ x: 352, y: 124, scale: 0.295 }, PINK, {
      ...hugging(pen => heartStone(pen, 44, RUBY, GOLD)),
      eyes: ['open', 'happy'],
      tilt: 0.16,
    }),
  ],
};

/**
 * JADE is named again for the stone on the eggshell, so a new jewel has to be set in both places.
 */
const VERDANT: Livery = { metal: PALE_GOLD, pale: PALE_GOLD, jewel: JADE, accent: PEARL };
const GREEN = babyDragon({ skin: '#70d888', belly: '#fff8c8', fins: '#ffc848', iris: '#18a070' });

/**
 * The dragon has no legs because the eggshell, listed after it, hides its lower part. The two
 * share x 392 and have to be moved together.
 */
const green: TopDesign = {
  title: 'Rồng Con Ngọc Lục',
  light: '#70e8a0',
  livery: VERDANT,
  emblem: faceOf(GREEN),
  layers: [
    layer(
      { x: 70, y: 150 },
      pen =>
        strewn(
          pen,
          [
            [0, 0, 1, -2],
            [0, 0, 1, -2.7],
            [0, 4, 0.8, 2.9],
          ],
          () => greenLeaf(pen, 52, 12),
        ),
      rock(0.07),
    ),
    layer({ x: 102, y: 94 }, pen => lotus(pen, { scale: 0.26 }), pulse(1.05)),
    layer({ x: 290, y: 124, turn: -0.08, scale: 0.45 }, pen => bamboo(pen, 4), rock(0.05)),
    puppet({ x: 392, y: 164, scale: 0.35 }, GREEN, {
      ...WAVING,
      legs: 'none',
      arms: [ARMS.raised, ARMS.out],
      tilt: 0.12,
    }),
    layer({ x: 392, y: 156, scale: 0.42 }, pen => {
      eggshell(pen);
      // Shares the shell's layer and so its scale: 34 units down becomes about 14, which puts the
      // stone near y 170 of the grid.
      cabochon(pen, 0, 34, 14, { material: JADE });
    }),
  ],
};

/**
 * The key decides the rank printed beside the ring, while the title travels with the design, so
 * swapping two values is enough to trade their ranks.
 */
export const BABY_DRAGONS: Record<TopRank, TopDesign> = { 1: golden, 2: snowy, 3: pink, 4: green };
