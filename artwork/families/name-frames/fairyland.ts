// Cute frames from fairy tales and the sweet shop.

import { babyDragon, UNICORN, wool } from '../../cast/animals.ts';
import { humanEars, ROBE, SKIN } from '../../cast/monks.ts';
import {
  AMETHYST,
  AQUAMARINE,
  along,
  bead,
  circle,
  DIAMOND,
  ellipse,
  facets,
  gem,
  gloss,
  heart,
  type Material,
  PALE_GOLD,
  type Pen,
  petalWidth,
  ROSE_QUARTZ,
  SILVER,
  shrunk,
  spread,
  stations,
  strewn,
  swell,
} from '../../kit/index.ts';
import { breathe, type Layer, layer, pair } from '../../kit/motion/index.ts';
import { candy, hugging, type Mascot, plush, puppet, WAVING } from '../../mascot/index.ts';
import { BEAT, flap, float, pulse, rock } from '../../motifs/beat.ts';
import { scrollwork } from '../../motifs/finery.ts';
import { blossom, CHERRY } from '../../props/blossoms.ts';
import {
  bubble,
  cloud,
  coral,
  fish,
  rainbow,
  scallop,
  seaweed,
  starfish,
  starSweet,
} from '../../props/nature.ts';
import { note } from '../../props/presents.ts';
import {
  bonbon,
  candyCastle,
  candyRope,
  cupcake,
  doughnutRing,
  icing,
  lollipop,
  macaron,
  PASTELS,
  pastel,
  sprinkles,
  strawberry,
  tieredCake,
} from '../../props/sweets.ts';
import { harp } from '../../props/trinkets.ts';
import { LOBED, PILL, POINTED, rounded, SLANTED, softPlate, softRing, strung, WAVY } from './plates.ts';
import { type Design, LEFT, MIDDLE, RIGHT } from './stage.ts';

/**
 * The plate and its layers use coordinates of the whole frame, such as the cloud at 450, 238,
 * whereas the ring is drawn round an origin of its own at 0, 0. Mixing the two up would throw a
 * drawing far out of place.
 */
const rainbowUnicorn: Design = {
  light: '#ffb0f0',
  photo: LEFT,
  behind: [layer({ x: 336, y: 252 }, pen => rainbow(pen, 150, 12), pulse(1.015))],
  plate(pen) {
    softPlate(pen, PILL, '#9048d0', '#fff0ff');
    // The clouds come after the plate so that they lie on its edge. Each row holds x, y and a
    // scale, with a turn as an optional fourth number.
    strewn(
      pen,
      [
        [450, 238, 0.66],
        [236, 234, 0.66],
        [604, 318, 0.76],
      ],
      () => cloud(pen),
    );
  },
  ring(pen) {
    // The radii run 61, 58, 55 and so on inwards. A step of 3 is less than the wire's thickness of
    // 4, so neighbouring colours overlap by 1 and leave no gap. The outermost band alone casts a
    // shadow, otherwise each band would darken the next.
    for (const [index, colour] of PASTELS.entries())
      pen.wire(circle(0, 0, 61 - index * 3), 4, {
        material: gloss(colour),
        lift: 0.08,
        shadow: index ? 0 : 4,
      });
    strewn(
      pen,
      [
        [-44, -44, 1.2, -0.3],
        [-62, -16, 0.7],
        [44, 48, 0.9, 0.3],
      ],
      () => starSweet(pen),
    );
  },
  before: [puppet({ x: 540, y: 254, scale: 0.58 }, UNICORN, WAVING)],
  mote: shrunk(0.7, pen => starSweet(pen, '#ffb8e8')),
  motes: 'rise',
};

const MINT_DRAGON = babyDragon({ skin: '#88e4c4', belly: '#fff4d4', fins: '#ff9cc8', iris: '#e85898' });

const candyDragon: Design = {
  light: '#90f0d0',
  photo: LEFT,
  behind: [
    layer({ x: 262, y: 256, turn: -0.25 }, pen => lollipop(pen, '#ff68a8', 104), rock(0.07)),
    layer({ x: 316, y: 256, turn: 0.1, scale: 0.72 }, pen => lollipop(pen, '#58c0ff', 84), rock(0.08, 0.4)),
    layer(
      { x: 370, y: 256, turn: 0.1 },
      pen => candyRope(pen, 'M0 0V-70C0 -102 -36 -102 -36 -74', 6, '#ff5878', 11),
      rock(0.05, 0.7),
    ),
  ],
  plate(pen) {
    softPlate(pen, rounded(30), '#108888', '#ffffff');
    // Here rounded(30) gives a function, and calling it with 0 gives the path. The rope follows
    // the plate only while both use the same corner value, so change the two together.
    candyRope(pen, rounded(30)(0), 6, '#ff70a8', 66);
    strewn(
      pen,
      [
        [610, 310, 0.95, -0.7],
        [566, 340, 0.7, 0.2],
      ],
      (_, index) => bonbon(pen, pastel(index * 4 + 1)),
    );
  },
  ring(pen) {
    // The twisted ends of the wrapper go down before the rope. They start at x 50, and a rope 8
    // thick at radius 53 covers 49 to 57, which hides their roots.
    pen.at({ turn: -0.9 }, () =>
      pen.mirrored(0, () => candy(pen, 'M50 0L88 -26Q78 -10 92 0Q78 10 88 26Z', '#c0a0ff')),
    );
    candyRope(pen, circle(0, 0, 53), 8, '#a078f8', 17);
  },
  before: [
    puppet({ x: 516, y: 252, scale: 0.56 }, MINT_DRAGON, hugging(shrunk(2, pen => bonbon(pen, '#ff78b0')))),
  ],
  mote: shrunk(0.4, pen => bonbon(pen, '#ffc860')),
  motes: 'fall',
};

/**
 * The origin lies just above the cone's tip at 0, 10, so turning the layer swings the floss while
 * the tip hardly moves. The larger lower puff is drawn second and overlaps the smaller one above.
 */
function candyFloss(pen: Pen, colour: string): void {
  plush(pen, 'M-9 -50H9L0 10Z', '#fff0d8');
  strewn(
    pen,
    [
      [0, -92, 0.52],
      [0, -66, 0.66],
    ],
    () => cloud(pen, colour),
  );
}

const flossCastle: Design = {
  light: '#ffb0e0',
  photo: [MIDDLE, 190],
  behind: [
    layer({ x: 160, y: 280, turn: -0.4 }, pen => candyFloss(pen, '#b8e4ff'), rock(0.07)),
    layer({ x: 590, y: 280, turn: 0.4 }, pen => candyFloss(pen, '#ffb8dc'), rock(0.07, 0.5)),
    layer({ x: MIDDLE, y: 250 }, shrunk(0.98, candyCastle)),
  ],
  plate(pen) {
    softPlate(pen, LOBED, '#c048a8', '#ffd8f0');
    // The side shifts the colours so that the two halves don't match. A side of 1 gives the clouds
    // colours 2, 0, 1 and a side of -1 gives 0, 1, 2. The added 1 keeps the index from falling
    // below zero, where the list has nothing.
    pen.mirrored(MIDDLE, side =>
      strewn(
        pen,
        [
          [112, 240, 0.5],
          [250, 300, 0.72],
          [204, 340, 0.56],
        ],
        (_, index) => cloud(pen, ['#ffc8e4', '#c8e8ff', '#e4d0ff'][(index + side + 1) % 3]),
      ),
    );
  },
  ring(pen) {
    softRing(pen, '#ff98c8');
    // Eighteen beads at radius 54 stand about 19 apart, each 8.8 wide. The heart follows them
    // because it has to cover the bead at the top.
    pen.around(0, 0, 18, index => bead(pen, 0, 54, 4.4, gloss(pastel(index))));
    candy(pen, heart(0, -58, 13), '#ff4c90');
  },
  mote: pen => candy(pen, heart(0, 0, 8), '#ffa8d4'),
  motes: 'rise',
};

const cakeParty: Design = {
  light: '#ffc898',
  photo: LEFT,
  behind: [
    layer({ x: 410, y: 246 }, tieredCake, breathe(BEAT / 2, { scaleY: 1.02 })),
    layer({ x: 266, y: 246 }, pen => cupcake(pen, '#78c8f8', '#fff0b8'), rock(0.06)),
    layer({ x: 556, y: 246, scale: 1.1 }, pen => cupcake(pen, '#b898f8', '#ffb8d4'), rock(0.06, 0.5)),
  ],
  plate(pen) {
    // The 58 dough balls are laid before the plate, which then covers their inner parts and leaves
    // a bumpy biscuit rim. Drawn afterwards they would sit on the plate as whole balls.
    strung(pen, rounded(12)(-5), 58, () => plush(pen, circle(0, 0, 9), '#f0b868', { shadow: 1 }));
    softPlate(pen, rounded(12), '#804028', '#f8cc88');
    pen.at({ x: 384, y: 249 }, () => icing(pen, 212, 11, '#ffa8c8'));
    // The sprinkles need the icing beneath them, so they come straight after it.
    sprinkles(pen, 'M220 247H590', 34, 3);
    // The stack is built from the bottom up, 28 apart, so each macaron rests over the one before.
    // The colour numbers are 3, 5 and 7.
    strewn(
      pen,
      [
        [618, 342],
        [622, 314, 1, 0.08],
        [616, 286, 1, -0.1],
      ],
      (_, index) => macaron(pen, pastel(index * 2 + 3)),
    );
    pen.at({ x: 576, y: 332, scale: 0.62, turn: -0.3 }, () => strawberry(pen));
  },
  ring: doughnutRing,
  mote: pen => pen.wire('M-5 0H5', 5, { material: gloss('#ffd860'), shadow: 0 }),
  motes: 'fall',
};

function downyWing(pen: Pen): void {
  // The long bluish feathers are drawn first and the white ones, at 0.62 of their length, on top,
  // so the blue shows beyond the white tips. Reversing the passes would bury the short row.
  for (const [colour, length] of [
    ['#e4ecff', 1],
    ['#fffcff', 0.62],
  ] as const)
    for (const share of spread(6, 1, 0)) {
      // The share falls from 1 to 0. At 1 a feather turns by 0.6 and is scaled to 0.55; at 0 it
      // turns by -0.55 at full size. The longest feather therefore comes last and lies uppermost.
      pen.at({ turn: -0.55 + share * 1.15, scale: length * (1 - share * 0.45) }, () =>
        plush(pen, swell('M0 0C50 6 110 6 150 -34', petalWidth(20)), colour, {
          shadow: 4,
          depth: 0.6,
          lift: 0.07,
        }),
      );
    }
}

const CHERUB: Mascot = {
  fur: SKIN,
  iris: '#48a0f0',
  cloth: '#fffcff',
  cuff: '#ffd870',
  sleeve: 22,
  brow: '#d09840',
  ears: pen => humanEars(pen),
  hat(pen) {
    // The curls sit at fourteen points, ten along the crown of the head and four along the fringe.
    wool(
      pen,
      [...stations('M-106 -16C-112 -130 112 -130 106 -16', 10), ...stations('M-64 -58Q0 -86 64 -58', 4)],
      27,
      '#ffd868',
    );
    // The blurred stroke and the wire share one ellipse. The glow goes first so that the halo
    // stays crisp above it; move both together.
    pen.stroke(ellipse(0, -146, 62, 14), '#fff0a0', 18, { blur: 6 });
    pen.wire(ellipse(0, -146, 62, 14), 9, { lift: 0.22, shadow: 0 });
  },
  dress: pen => plush(pen, ROBE, '#fffcff'),
};

/**
 * The large wings are paired about x 330, where the cherub also stands, so their 34 puts them at
 * 364 and 296. Moving the cherub means moving that axis too. The single wing at 160 has a negative
 * x scale, which makes it point left.
 */
const tinyAngel: Design = {
  light: '#fff0a8',
  photo: RIGHT,
  behind: [
    ...pair(330, layer({ x: 34, y: 192 }, downyWing, flap(0.12))),
    layer({ x: 642, y: 284, scale: 0.5 }, downyWing, flap(0.14, 0.3)),
    layer({ x: 160, y: 290, scale: [-0.6, 0.6] }, downyWing, flap(0.1, 0.3)),
  ],
  plate(pen) {
    softPlate(pen, SLANTED, '#3890d0', PALE_GOLD);
    strewn(
      pen,
      [
        [244, 242, 0.55],
        [420, 242, 0.55],
        [150, 330, 0.62],
      ],
      () => cloud(pen),
    );
  },
  ring(pen) {
    softRing(pen, '#fff4d8', PALE_GOLD);
    // The halo is centred at y -74, above the ring's own circle, and leans on nothing else in the
    // drawing.
    pen.wire(ellipse(0, -74, 32, 8), 5.5, { lift: 0.2 });
    pen.at({ x: 14, y: 56, scale: 0.5 }, () => cloud(pen));
  },
  before: [puppet({ x: 330, y: 248, scale: 0.56 }, CHERUB, { ...hugging(shrunk(1.3, harp)) }, float(4))],
  mote: pen => note(pen, { scale: 0.34 }, '#ffd860'),
  motes: 'rise',
};

/**
 * The shell appears twice, upright behind and flattened to 0.3 of its height in front, so that the
 * two read as halves of one shell. Both repeat the same pink and the same 11, which must be
 * changed in both places.
 */
const pearlShell: Design = {
  light: '#98f0f0',
  photo: [MIDDLE, 178],
  behind: [
    ...pair(MIDDLE, layer({ x: 214, y: 280, turn: 0.3 }, seaweed, rock(0.08))),
    layer({ x: 216, y: 256, turn: -0.2 }, pen => coral(pen, '#ff8898')),
    layer({ x: 540, y: 256, turn: 0.2, scale: 0.85 }, pen => coral(pen, '#c898ff')),
    layer(
      { x: MIDDLE, y: 244 },
      shrunk(1.72, pen => scallop(pen, '#ff98cc', 11)),
      breathe(BEAT, { scaleY: 0.95 }),
    ),
    layer({ x: 620, y: 120 }, pen => fish(pen, '#ffb040'), float(7)),
  ],
  plate(pen) {
    softPlate(pen, WAVY, '#1080a8', '#c0f8f4');
    // Each third pearl is larger, giving radii 6, 4, 4, 6 from the middle outwards. Both halves
    // start on the axis with a large pearl on the same spot, so no seam shows.
    pen.mirrored(MIDDLE, () =>
      strung(pen, 'M0 338Q90 356 190 336', 18, index => bead(pen, 0, 0, index % 3 ? 4 : 6)),
    );
    pen.at({ x: 142, y: 316, turn: -0.3 }, () => starfish(pen));
    pen.at({ x: 590, y: 336, turn: 0.5, scale: 0.5 }, () => scallop(pen, '#ffc078', 7));
  },
  ring: pen => {
    softRing(pen, '#fff0f8', PALE_GOLD);
    // At radius 55 the 22 pearls stand 15.7 apart and are 14.8 wide, so they almost touch. One or
    // two more would make them overlap.
    pen.around(0, 0, 22, () => bead(pen, 0, 55, 7.4));
  },
  before: [layer({ x: MIDDLE, y: 256, scale: [1.1, 0.3] }, pen => scallop(pen, '#ff98cc', 11))],
  mote: bubble,
  motes: 'rise',
};

function crystalWing(pen: Pen, upper: Material, lower: Material): void {
  // Each row holds the outline, the x and y of the central gem, and the stone. The lower pane
  // comes first so that the upper one overlaps it.
  const panes = [
    ['M0 4C40 0 104 14 96 58C90 92 44 96 24 62Q8 36 0 4Z', 58, 46, lower],
    ['M0 0C14 -70 90 -128 152 -116C166 -70 130 -4 70 6Q30 10 0 0Z', 88, -54, upper],
  ] as const;
  for (const [path, x, y, material] of panes) {
    pen.wire(path, 7, { material: SILVER });
    // The facets are drawn about the gem, so the origin moves there and each outline point is
    // shifted back by the same amount: 152, -116 becomes 64, -62 in the upper pane. The first
    // point is dropped because the outline begins and ends there.
    pen.at({ x, y }, () =>
      facets(
        pen,
        along(path, 15)
          .slice(1)
          .map(([px, py]) => [px - x, py - y]),
        material,
      ),
    );
    // This glaze fades from the wing's root to full transparency at 170. It goes over the facets
    // but under the second wire, which is narrower than the first and leaves a silver edge on both
    // sides.
    pen.fill(path, pen.radial(0, 0, 170, '#ffffffc0', '#ffc0f040', '#ffffff00'));
    pen.wire(path, 5, { material: SILVER, lift: 0.16, shadow: 2 });
    strung(pen, path, 15, () => bead(pen, 0, 0, 3));
    gem(pen, x, y, 10, 10, { material: ROSE_QUARTZ, setting: SILVER });
  }
}

function butterflyBody(pen: Pen): void {
  // The feelers start near 2, -30 and end under the small beads. The head, drawn last at 0, -28
  // with radius 10, hides their roots.
  pen.mirrored(0, () => {
    pen.wire('M2 -30C8 -70 24 -88 36 -78', 2.6, { material: SILVER, lift: 0.15 });
    bead(pen, 36, -77, 5);
  });
  gem(pen, 0, 34, 8, 28, { material: AMETHYST, setting: SILVER });
  gem(pen, 0, -4, 11, 16, { material: DIAMOND, setting: SILVER });
  bead(pen, 0, -28, 10);
}

/**
 * Narrowing the wings to 0.78 of their width suggests folding. The body is a layer of its own, so
 * it keeps its shape while the whole group floats. The phase goes to both movements, which keeps
 * the three butterflies out of step.
 */
const butterfly = (place: Layer['place'], upper: Material, lower: Material, phase: number): Layer =>
  layer(
    place,
    [
      ...pair(
        0,
        layer({ x: 4 }, pen => crystalWing(pen, upper, lower), breathe(BEAT / 2, { scaleX: 0.78 }, phase)),
      ),
      layer({}, butterflyBody),
    ],
    float(4, phase),
  );

const crystalButterfly: Design = {
  light: '#c8b0ff',
  isRestless: true,
  photo: LEFT,
  behind: [butterfly({ x: 440, y: 166, turn: 0.12, scale: 0.98 }, AQUAMARINE, AMETHYST, 0)],
  plate(pen) {
    pen.at({ x: 210, y: 246 }, () => scrollwork(pen, 140, SILVER));
    softPlate(pen, POINTED, '#6048c8', SILVER);
    strewn(
      pen,
      [
        [596, 326, 0.42],
        [564, 338, 0.28],
      ],
      () => blossom(pen, {}, { ...CHERRY, colour: '#e4d4ff', heart: '#9060f0' }),
    );
  },
  ring(pen) {
    softRing(pen, '#d0c0ff', SILVER);
    // Two stones alternate round the ring. The count has to stay even, or two of the same kind
    // would meet where the circle closes.
    pen.around(0, 0, 10, index =>
      gem(pen, 0, 55, 5, 8, { material: index % 2 ? AQUAMARINE : ROSE_QUARTZ, setting: SILVER, sides: 4 }),
    );
  },
  before: [
    butterfly({ x: 150, y: 190, turn: -0.4, scale: 0.36 }, ROSE_QUARTZ, AMETHYST, 0.3),
    butterfly({ x: 646, y: 250, turn: 0.5, scale: 0.27 }, AMETHYST, ROSE_QUARTZ, 0.6),
  ],
  mote: pen => gem(pen, 0, 0, 5, 8, { material: DIAMOND, setting: null, sides: 4 }),
  motes: 'rise',
};

/**
 * Each key is the frame's id: it names the output files and looks up the frame's title, so
 * renaming a key changes both.
 */
export const FAIRYLAND = {
  '27_ky_lan_cau_vong': rainbowUnicorn,
  '32_rong_con_keo': candyDragon,
  '33_lau_dai_keo_bong': flossCastle,
  '34_banh_ngot': cakeParty,
  '35_thien_than_ti_hon': tinyAngel,
  '36_vo_so_ngoc_trai': pearlShell,
  '40_buom_pha_le': crystalButterfly,
};
