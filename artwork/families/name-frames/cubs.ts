// Cute frames with the young of wild animals.

import { BEAR, FOX, PANDA, PENGUIN, TIGER } from '../../cast/animals.ts';
import {
  AQUAMARINE,
  bead,
  cabochon,
  circle,
  DIAMOND,
  ellipse,
  GOLD,
  gloss,
  JADE,
  type Pen,
  roundRect,
  shrunk,
  spread,
  strewn,
} from '../../kit/index.ts';
import { layer } from '../../kit/motion/index.ts';
import {
  ARMS,
  CHEERING,
  candy,
  clingingPaws,
  hugging,
  type Mascot,
  plush,
  puppet,
  puppetHead,
  roundEar,
  WAVING,
} from '../../mascot/index.ts';
import { pulse, rock } from '../../motifs/beat.ts';
import { crystal } from '../../motifs/flowers.ts';
import { APRICOT, blossom, CHERRY, PETALS } from '../../props/blossoms.ts';
import { bamboo, bough, daisy, fish, greenLeaf, igloo, snowflake } from '../../props/nature.ts';
import { furTrim, ingot, luckyEnvelope, tassel } from '../../props/presents.ts';
import { cream, icing, strawberry } from '../../props/sweets.ts';
import { bellCollar, firecrackers, lantern } from '../../props/trinkets.ts';
import { CHAMFERED, NOTCHED, PILL, rounded, SLANTED, softPlate, softRing } from './plates.ts';
import { type Design, LEFT, RIGHT } from './stage.ts';

const BERRY_BEAR: Mascot = {
  ...BEAR,
  // The seeds form two rows, the upper one at 0.66 of the lower one's width to follow the
  // narrowing dome: 52 becomes about 34. The leaves are painted last and spread from the top.
  hat(pen) {
    candy(pen, 'M-76 -62C-84 -150 84 -150 76 -62Q0 -84 -76 -62Z', '#f8405c');
    for (const x of spread(5, -52, 52))
      pen.fill(ellipse(x, -86, 2.6, 4.4) + ellipse(x * 0.66, -106, 2.4, 4), '#fff0a0');
    for (const turn of [0.3, 2.84, 0.9, 2.24, -1.3]) pen.at({ y: -128, turn }, () => greenLeaf(pen, 36, 9));
  },
};

/**
 * The bear is split in two: its head is a layer behind the plate and its paws a layer before it,
 * so it seems to hang over the edge. Both use x 412, so move them together.
 */
const berryBear: Design = {
  light: '#ff8098',
  photo: LEFT,
  behind: [
    layer({}, pen => {
      // Each row gives x, y and scale, with an optional turn in radians. Later rows are painted
      // over earlier ones.
      strewn(
        pen,
        [
          [270, 246, 1, -2.2],
          [270, 246, 1, -1.1],
          [560, 246, 1, -1.9],
          [570, 250, 1, -0.7],
          [596, 290, 1, -0.2],
          [596, 300, 1, 0.7],
        ],
        () => greenLeaf(pen, 66, 19),
      );
      strewn(
        pen,
        [
          [270, 226, 1.15, -0.25],
          [556, 220, 1.35, 0.25],
        ],
        strawberry,
      );
    }),
    puppetHead({ x: 412, y: 246, scale: 0.88 }, BERRY_BEAR, { eyes: 'open', mouth: 'smile' }),
  ],
  plate(pen) {
    softPlate(pen, PILL, '#d82c50', '#ffc4d4');
    pen.at({ x: 386, y: 250, scale: 0.8 }, () => icing(pen, 236, 13, '#fffaf4'));
    strewn(
      pen,
      [
        [236, 240, 0.32],
        [594, 250, 0.36],
        [556, 336, 0.3],
      ],
      () => daisy(pen, '#ffffff', '#ffd030', 5),
    );
  },
  ring(pen) {
    // The ring is drawn about the origin, in the middle of the photo. The ears come before
    // softRing, which covers their roots.
    pen.at({ scale: 0.6 }, () => pen.mirrored(0, () => roundEar(pen, '#dea070', '#ffd0b8')));
    softRing(pen, '#ff7890');
    pen.around(0, 0, 16, () => pen.fill(ellipse(0, 53, 1.5, 2.6), '#fff4b0'));
    strewn(
      pen,
      [
        [-40, 46, 0.62, 0.4],
        [-14, 60, 0.46, -0.2],
      ],
      strawberry,
    );
  },
  before: [
    layer({ x: 412, y: 244, scale: 0.8 }, pen => clingingPaws(pen, BEAR)),
    layer(
      { x: 606, y: 338 },
      pen => {
        // The cream and the strawberry share one layer, so the pulse swells them as one piece.
        cream(pen, '#fffaf4');
        pen.at({ y: -48, scale: 0.8 }, () => strawberry(pen));
      },
      pulse(),
    ),
  ],
  mote: shrunk(0.4, strawberry),
  motes: 'fall',
};

const JADE_PANDA: Mascot = {
  ...PANDA,
  // Both leaves grow from the same spot, one turned to the left and one to the right.
  hat: pen =>
    strewn(
      pen,
      [
        [0, -94, 1, -2.3],
        [0, -94, 1.2, -0.9],
      ],
      () => greenLeaf(pen, 40, 11),
    ),
};

/**
 * The three bamboo canes rock by different amounts and start at different phases, so they don't
 * swing as one.
 */
const jadePanda: Design = {
  light: '#78e8a0',
  photo: RIGHT,
  behind: [
    layer({ x: 142, y: 330, turn: -0.12 }, pen => bamboo(pen, 6), rock(0.025)),
    layer({ x: 186, y: 290, turn: 0.05, scale: 0.8 }, pen => bamboo(pen, 5), rock(0.035, 0.3)),
    layer({ x: 480, y: 260, turn: 0.2, scale: 0.7 }, pen => bamboo(pen, 4), rock(0.04, 0.6)),
  ],
  plate(pen) {
    softPlate(pen, rounded(6), '#148058', '#a8e890');
    // Eight starts from 132 to 538 lie 58 apart, which is also the length of a piece, so the canes
    // join end to end. Changing the count or the range means changing the length as well.
    for (const y of [251, 331])
      for (const x of spread(8, 132, 538)) {
        candy(pen, roundRect(x, y - 7, 58, 14, 4), '#78d470');
        // The knot stands on the left end of its piece and spans its full height, which hides the
        // joint with the piece before.
        pen.wire(`M${x} ${y - 7}v14`, 4.5, { material: gloss('#d8f8b0'), shadow: 1.5 });
      }
  },
  ring(pen) {
    tassel(pen, 0, 66, 26, '#f04848');
    // The exclamation mark tells the compiler that PANDA has ears, though the Mascot type lets
    // them be absent. If they were removed from PANDA, this call would throw.
    pen.at({ scale: 0.6 }, () => PANDA.ears!(pen));
    softRing(pen, '#38c890', GOLD);
    pen.around(0, 0, 8, () => bead(pen, 0, 53, 3.6, GOLD));
  },
  before: [
    puppet(
      { x: 336, y: 250, scale: 0.62 },
      JADE_PANDA,
      hugging(pen => cabochon(pen, 0, 0, 32, { material: JADE })),
    ),
  ],
  mote: shrunk(0.6, pen => greenLeaf(pen, 40, 7)),
  motes: 'fall',
};

const CHERRY_FOX: Mascot = {
  ...FOX,
  hat: pen => blossom(pen, { x: -58, y: -76, scale: 0.66 }, CHERRY),
  collar: pen => bellCollar(pen, '#ff78a8'),
};

/**
 * Returns a painter instead of painting at once, because a layer expects a function that takes the
 * pen. Even blossoms are larger than odd ones, which breaks up the row.
 */
const cherryBough = (curve: string, count: number) => (pen: Pen) =>
  bough(pen, curve, count, index => blossom(pen, { scale: index % 2 ? 0.34 : 0.44 }, CHERRY));

const cherryFox: Design = {
  light: '#ffa8c8',
  photo: LEFT,
  behind: [
    layer(
      { x: 150, y: 250 },
      cherryBough('M0 0C-50 -110 40 -120 100 -150C150 -176 200 -150 250 -176', 10),
      rock(0.025),
    ),
  ],
  plate(pen) {
    softPlate(pen, SLANTED, '#b83878', '#ffd4e4');
    // These rows leave out the turn, and the blossoms gather at the right end and along the upper
    // left, away from the middle of the plate.
    strewn(
      pen,
      [
        [604, 300, 0.55],
        [574, 328, 0.42],
        [630, 326, 0.3],
        [300, 246, 0.36],
        [332, 248, 0.26],
        [380, 247, 0.2],
      ],
      () => blossom(pen, {}, CHERRY),
    );
  },
  // The blossoms follow softRing so that they lie on its band, grouped at the lower left with a
  // single one at the upper right.
  ring(pen) {
    softRing(pen, '#ffa8c4');
    strewn(
      pen,
      [
        [-50, 30, 0.4],
        [-24, 54, 0.46],
        [8, 60, 0.28],
        [42, -42, 0.34],
      ],
      () => blossom(pen, {}, CHERRY),
    );
  },
  before: [
    puppet({ x: 516, y: 254, scale: 0.56 }, CHERRY_FOX, {
      ...WAVING,
      arms: [ARMS.raised, ARMS.chest],
      tilt: 0.1,
    }),
  ],
  mote: shrunk(0.36, pen => plush(pen, PETALS.notched, '#ffc4d8', { shadow: 0 })),
  motes: 'fall',
};

const WINTER_PENGUIN: Mascot = {
  ...PENGUIN,
  hat(pen) {
    plush(pen, 'M-72 -70C-70 -150 70 -150 72 -70Z', '#ff6888');
    pen.stroke('M-52 -106l13 -9l13 8l13 -10l13 9l13 -9l13 10l13 -8l13 9', '#fff', 4);
    // The trim bends with the square of x: it sits at -84 near the middle and drops to about -68
    // at x 72, matching the rounded brim. The extra point at y -138 is the bobble on top.
    furTrim(pen, [...spread(8, -72, 72).map(x => ({ x, y: -84 + (x * x) / 330 })), { x: 0, y: -138 }], 15);
  },
  collar(pen) {
    // The hanging end is painted first, so the band round the neck covers its top.
    plush(pen, 'M14 100L42 96L58 150L28 156Z', '#ff6888');
    plush(pen, 'M-58 80H58C66 124 -66 124 -58 80Z', '#ff6888');
  },
};

/**
 * The penguin spreads two ready poses and replaces just the wrists, so the rest of each arm still
 * follows ARMS. The fish is a layer of its own and rocks more strongly than the penguin.
 */
const icePenguin: Design = {
  light: '#90dcff',
  photo: LEFT,
  behind: [
    layer({}, pen => {
      strewn(
        pen,
        [
          [578, 304, 1, 1.05],
          [576, 288, 1.45, 0.5],
          [566, 264, 1.6, 0.1],
        ],
        (_, index) => crystal(pen, 90, 16, index % 2 ? DIAMOND : AQUAMARINE),
      );
      pen.at({ x: 500, y: 250 }, () => igloo(pen));
    }),
  ],
  plate(pen) {
    // Half a turn makes the crystals hang down like icicles. The sine gives uneven lengths between
    // 13 and 31 without chance, about 29 at x 200, so each drawing is alike. They come before the
    // plate, which covers their roots.
    for (const x of spread(24, 200, 580))
      pen.at({ x, y: 328, turn: Math.PI }, () => crystal(pen, 22 + 9 * Math.sin(x * 5), 6, DIAMOND));
    softPlate(pen, CHAMFERED, '#2070d0', '#c8f0ff');
    pen.at({ x: 390, y: 249 }, () => icing(pen, 206, 10, '#f6fcff'));
  },
  ring(pen) {
    // Twelve crystals alternate between 34 and 22 long. An even count keeps the pattern whole
    // where the circle closes, and softRing then covers their inner ends.
    pen.around(0, 0, 12, index =>
      pen.at({ y: -48 }, () => crystal(pen, index % 2 ? 22 : 34, 8, index % 2 ? AQUAMARINE : DIAMOND)),
    );
    softRing(pen, '#a8e4ff');
  },
  before: [
    puppet(
      { x: 322, y: 244, scale: 0.55 },
      WINTER_PENGUIN,
      {
        ...CHEERING,
        arms: [
          { ...ARMS.out, wrist: [126, 140] },
          { ...ARMS.raised, wrist: [140, 60] },
        ],
      },
      rock(0.06),
    ),
    layer({ x: 604, y: 318, turn: 0.4 }, pen => fish(pen, '#ff9870'), rock(0.2)),
  ],
  mote: snowflake,
  motes: 'fall',
};

const NEW_YEAR_TIGER: Mascot = {
  ...TIGER,
  cloth: '#e82c28',
  cuff: '#ffc838',
  // The cord and the round pendant are one path, so they get the same thickness and light. The
  // blossom shares the pendant's centre at y 156 and must move with it.
  dress(pen) {
    pen.wire(`${circle(0, 156, 24)}M0 100Q22 122 48 120`, 4, { lift: 0.15, shadow: 2 });
    blossom(pen, { y: 156, scale: 0.38 }, APRICOT);
  },
};

/**
 * Unlike cherryBough this is already a painter, so it is handed to layer without being called.
 */
const apricotBough = (pen: Pen) =>
  bough(pen, 'M0 0C10 -90 60 -150 190 -140', 7, index =>
    blossom(pen, { scale: index % 2 ? 0.28 : 0.36 }, APRICOT),
  );

/**
 * The two boughs stand 90 to either side of the tiger at x 380, and the second is flipped by a
 * negative scale. Moving the tiger means moving both boughs and the fan of envelopes, which is
 * centred on the same x.
 */
const luckyTiger: Design = {
  light: '#ffa040',
  photo: LEFT,
  behind: [
    layer({ x: 626, y: 122 }, firecrackers, rock(0.08)),
    layer({ x: 128, y: 120 }, lantern, rock(0.1, 0.4)),
    layer({ x: 470, y: 256 }, apricotBough),
    layer({ x: 290, y: 256, scale: [-1, 1] }, apricotBough),
    layer(
      { x: 380, y: 250 },
      pen => {
        // The outer pair comes first and the inner pair overlaps it. Each envelope is turned and
        // then moved out by 96, which spreads them like a fan behind the tiger.
        for (const turn of [-1.3, 1.3, -0.98, 0.98])
          pen.at({ turn }, () => luckyEnvelope(pen, { y: -96, scale: 0.85 }));
      },
      pulse(1.05),
    ),
  ],
  plate(pen) {
    softPlate(pen, NOTCHED, '#cc1c1c', GOLD);
    luckyEnvelope(pen, { x: 606, y: 292, turn: 0.3, scale: 0.8 });
    pen.at({ x: 596, y: 326, scale: 0.5 }, () => ingot(pen));
  },
  ring(pen) {
    softRing(pen, '#f03830', GOLD);
    // Placed after softRing and at 55 from the centre, so the eight blossoms lie on the band.
    pen.around(0, 0, 8, () => blossom(pen, { y: 55, scale: 0.18 }, APRICOT));
  },
  before: [
    puppet({ x: 380, y: 252, scale: 0.6 }, NEW_YEAR_TIGER, {
      ...WAVING,
      holds: pen => luckyEnvelope(pen, { x: -96, y: 132, turn: -0.4 }),
    }),
  ],
  mote: pen => luckyEnvelope(pen, { scale: 0.28 }),
  motes: 'fall',
};

/**
 * The keys need quotes because they begin with a digit. Their numbers have gaps, so a frame is
 * found by its whole key and not by its position here.
 */
export const CUBS = {
  '28_gau_dau': berryBear,
  '30_gau_truc_ngoc': jadePanda,
  '31_cao_anh_dao': cherryFox,
  '37_chim_canh_cut_bang': icePenguin,
  '41_ho_con_li_xi': luckyTiger,
};
