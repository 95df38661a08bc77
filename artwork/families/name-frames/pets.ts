// Cute frames with the animals of house and farm.

import { CAT, CHICK, cat, HAMSTER, PIG, PUPPY, RABBIT, SHEEP, wool } from '../../cast/animals.ts';
import {
  AMETHYST,
  AQUAMARINE,
  bead,
  circle,
  ellipse,
  GOLD,
  gem,
  gloss,
  heart,
  PALE_GOLD,
  type Pen,
  ROSE_QUARTZ,
  RUBY,
  roundRect,
  SAPPHIRE,
  SILVER,
  shrunk,
  spread,
  star,
  stations,
  strewn,
} from '../../kit/index.ts';
import { layer, sway } from '../../kit/motion/index.ts';
import {
  ARMS,
  CHEERING,
  candy,
  clingingPaws,
  folds,
  hugging,
  type Mascot,
  plush,
  pointedEar,
  puppet,
  puppetHead,
  WAVING,
} from '../../mascot/index.ts';
import { BEAT, float, pulse, rock } from '../../motifs/beat.ts';
import { scrollwork } from '../../motifs/finery.ts';
import {
  CRESCENT,
  carrot,
  cloud,
  clover,
  daisy,
  fence,
  fish,
  starSweet,
  sunflower,
} from '../../props/nature.ts';
import { bow, coin, furTrim, ingot } from '../../props/presents.ts';
import { pastel } from '../../props/sweets.ts';
import {
  balloon,
  bellCollar,
  bone,
  brilliant,
  eggshell,
  littleCrown,
  nightcap,
  pawPrint,
  yarn,
} from '../../props/trinkets.ts';
import {
  ARROWED,
  BONE,
  CHAMFERED,
  FORKED,
  LOBED,
  PILL,
  rounded,
  softPlate,
  softRing,
  strung,
  WAVY,
} from './plates.ts';
import { type Design, LEFT, RIGHT } from './stage.ts';

/**
 * The spread copies the plain cat and the later keys replace its hat and collar; `CAT` itself
 * stays as it was for other users. The other dressed mascots below are made the same way.
 */
const KING_CAT: Mascot = {
  ...CAT,
  hat: pen => littleCrown(pen, RUBY),
  collar: pen => bellCollar(pen, '#d82850'),
};

function throne(pen: Pen): void {
  const back = 'M-92 0C-130 -90 -100 -150 -58 -160C-40 -200 40 -200 58 -160C100 -150 130 -90 92 0Z';
  // One path serves both the cushion and the wire round it, so the rim follows any change of the
  // shape. Its ends lie at y = 0, which the layer below puts at 252, the plate's top edge.
  plush(pen, back, '#d83060');
  for (const x of [-84, 84]) for (const y of [-40, -80, -116]) bead(pen, x, y, 3.5, GOLD);
  pen.wire(back, 10, { lift: 0.12 });
  pen.mirrored(0, () => pen.at({ x: 92, y: -6 }, () => scrollwork(pen, 120, GOLD)));
}

/**
 * `photo` must be the constant `LEFT` or `RIGHT` itself, not a copy of its numbers, because
 * `slotBoxes` compares it with `===` to choose where the text starts.
 */
const royalCat: Design = {
  light: '#ffc860',
  photo: LEFT,
  behind: [layer({ x: 400, y: 252 }, throne)],
  plate(pen) {
    softPlate(pen, FORKED, '#c02858', GOLD);
    // The fur runs along y = 333, just under the plate's lower edge at 330, and so covers the rim.
    // The dark spots follow it, or the fur would hide them.
    furTrim(pen, stations('M200 333H606', 34), 8);
    for (const x of spread(9, 230, 590)) pen.fill(ellipse(x, 335, 1.8, 3.6), '#403040');
  },
  // A ring is drawn round the origin and `sceneOf` moves it to the photo. The ears come first so
  // that the band covers their roots; the bow at y = 54 sits on the band, which reaches from
  // radius 45 to 58.
  ring(pen) {
    pen.at({ scale: 0.56 }, () => pen.mirrored(0, () => pointedEar(pen, '#fff4ea', '#ffb4c8')));
    softRing(pen, '#ffd468', GOLD);
    bow(pen, { y: 54, scale: 0.5 }, '#e83868');
  },
  before: [
    puppet({ x: 400, y: 252, scale: 0.56 }, KING_CAT, WAVING),
    layer({ x: 622, y: 312 }, pen => yarn(pen, '#ff9cc4'), rock(0.25)),
    layer({ x: 604, y: 246, turn: 0.4 }, pen => fish(pen, '#ffc040'), float()),
  ],
  mote: shrunk(0.7, pen => pawPrint(pen, '#ffd468')),
  motes: 'rise',
};

/**
 * The balloons share nearly one starting point and differ by turn, so they spread like a bunch.
 * Rabbit and front cloud both use `float(3)`, which keeps them moving together; with different
 * values the rabbit would slide about on its cloud.
 */
const cloudRabbit: Design = {
  light: '#a8d8ff',
  photo: LEFT,
  behind: [
    layer(
      { x: 400, y: 246 },
      pen =>
        strewn(
          pen,
          [
            [0, 0, 1, -0.42],
            [-6, 0, 1.1, 0],
            [-60, 0, 0.85, -0.6],
          ],
          (_, index) => balloon(pen, pastel(index * 5), 104),
        ),
      rock(0.07),
    ),
    layer({}, pen =>
      strewn(
        pen,
        [
          [250, 240, 0.9],
          [370, 236, 1.05],
          [620, 270, 1],
          [90, 300, 0.85],
        ],
        () => cloud(pen, '#eaf2ff'),
      ),
    ),
  ],
  plate(pen) {
    softPlate(pen, PILL, '#4880e0', '#ffffff');
    strewn(
      pen,
      [
        [590, 326, 0.8],
        [500, 344, 0.46],
        [232, 344, 0.5],
      ],
      () => cloud(pen),
    );
  },
  ring(pen) {
    // The band follows the ears to cover their roots. The `!` above it only quiets the type
    // checker: a mascot without `ears` would throw when the ring is drawn.
    pen.at({ scale: 0.6 }, () => RABBIT.ears!(pen));
    softRing(pen, '#b8dcff');
    pen.at({ x: -14, y: 54, scale: 0.56 }, () => cloud(pen));
  },
  before: [
    puppet(
      { x: 540, y: 238, scale: 0.51 },
      { ...RABBIT, hat: pen => bow(pen, { x: -62, y: -76, turn: -0.5, scale: 0.8 }, '#78b8ff') },
      hugging(pen => pen.at({ turn: 0.5, scale: 1.7 }, () => carrot(pen))),
      float(3),
    ),
    layer({ x: 540, y: 246, scale: [1.15, 0.62] }, cloud, float(3)),
  ],
  mote: shrunk(0.2, cloud),
  motes: 'rise',
};

const CROWNED_PUPPY: Mascot = { ...PUPPY, hat: pen => littleCrown(pen, SAPPHIRE, 3) };

function bunting(pen: Pen): void {
  const line = 'M0 0Q90 50 190 30';
  pen.wire('M190 20V120', 5, { lift: 0.1 });
  bead(pen, 190, 18, 7, GOLD);
  pen.stroke(line, '#ffe0a0', 2);
  // The flags hang on a shorter curve that follows the string from about x = 40 to 172, so none of
  // them collides with the post at x = 190. `strung` turns each one with the slope.
  strung(pen, 'M40 18Q104 43 172 33', 5, index =>
    plush(pen, 'M-13 0H13L0 30Z', pastel(index), { bevel: 4, shadow: 2 }),
  );
}

/**
 * Head and paws stand at the same point but on different sides of the plate: the head is in
 * `behind`, the paws in `before`. That makes the puppy look over the edge and hold on to it, so
 * move both together.
 */
const crownedPuppy: Design = {
  light: '#78b8ff',
  photo: RIGHT,
  behind: [
    layer({ y: 136 }, pen => pen.mirrored(366, () => bunting(pen))),
    puppetHead({ x: 366, y: 246, scale: 0.86 }, CROWNED_PUPPY, { eyes: 'open', mouth: 'laugh' }),
  ],
  plate: pen => softPlate(pen, BONE, '#2c58c8', '#fff0d4'),
  ring(pen) {
    softRing(pen, '#f04858', GOLD);
    pen.around(0, 0, 12, () => bead(pen, 0, 53, 3.2, GOLD));
    pen.at({ y: 64, scale: 0.62 }, () => bone(pen));
  },
  before: [
    layer({ x: 366, y: 246, scale: 0.8 }, pen => clingingPaws(pen, PUPPY)),
    layer(
      { x: 112, y: 318 },
      pen => {
        candy(pen, circle(0, 0, 26), '#ff6878');
        pen.part(star(0, 0, 17), { material: gloss('#fff0a0'), shadow: 1 });
      },
      rock(0.4),
    ),
    layer({ x: 126, y: 246, turn: -0.6 }, bone, rock(0.15, 0.3)),
  ],
  mote: shrunk(0.4, bone),
  motes: 'fall',
};

const HATCHLING: Mascot = {
  ...CHICK,
  hat: pen => pen.at({ x: 66, y: -70, scale: 0.6 }, () => daisy(pen, '#ffffff', '#ffb020', 9)),
};

/**
 * The rays start at radius 52, under the ring's band that ends at 58, so their feet stay hidden.
 * Long and short ones alternate; the count must be even, or two of a kind would meet where the
 * circle closes.
 */
function sunRays(pen: Pen): void {
  pen.around(0, 0, 16, index =>
    candy(
      pen,
      index % 2 ? 'M-12 -52Q0 -112 12 -52Z' : 'M-15 -52Q-8 -84 0 -100Q8 -84 15 -52Z',
      index % 2 ? '#ff9c28' : '#ffd838',
    ),
  );
}

/**
 * The sun turns by an eighth of a circle per `BEAT`. Sixteen alternating rays look the same after
 * every eighth, so each beat ends on the picture it began with. The photo has its own place, hence
 * `slotBoxes` treats it as not `LEFT`. The eggshell follows the legless hatchling and hides where
 * its body ends.
 */
const sunnyChick: Design = {
  light: '#ffd848',
  isRestless: true,
  photo: [232, 176],
  behind: [
    layer({ x: 232, y: 176 }, sunRays, seconds => ({ turn: (seconds / BEAT) * (Math.PI / 4) })),
    layer({ x: 566, y: 262, turn: 0.14 }, pen => sunflower(pen, 128), rock(0.06)),
    layer({ x: 596, y: 310, turn: 0.6, scale: 0.85 }, pen => sunflower(pen, 100), rock(0.07, 0.3)),
    layer({ x: 160, y: 316, turn: -0.8, scale: 0.8 }, pen => sunflower(pen, 84), rock(0.07, 0.6)),
  ],
  plate(pen) {
    softPlate(pen, rounded(22), '#d86c10', '#ffe468');
    // The lean comes from the sine of x, not from a random number, so each drawing gives the same
    // grass. It stays within 0.5 radians either way. The blades stand at y = 344 and reach up over
    // the plate's edge at 330.
    for (const x of spread(44, 160, 590))
      pen.at({ x, y: 344, turn: Math.sin(x * 7) * 0.5 }, () =>
        plush(pen, 'M-6 0Q-4 -12 0 -20Q4 -12 6 0Q0 4 -6 0Z', '#78d058', { shadow: 1 }),
      );
    strewn(
      pen,
      [
        [164, 332, 0.4],
        [200, 342, 0.28],
        [586, 330, 0.42],
        [548, 342, 0.28],
      ],
      () => daisy(pen, '#ffffff', '#ffc020', 9),
    );
  },
  ring: pen => softRing(pen, '#ffcc38'),
  before: [
    puppet({ x: 428, y: 240, scale: 0.56 }, HATCHLING, {
      ...CHEERING,
      legs: 'none',
      arms: [
        { ...ARMS.raised, wrist: [140, 60] },
        { ...ARMS.raised, wrist: [140, 60] },
      ],
    }),
    layer({ x: 428, y: 220, scale: 0.56 }, eggshell),
    puppet({ x: 340, y: 250, scale: 0.2 }, CHICK, { ...CHEERING, eyes: 'happy' }, sway(0.75, { y: 2 })),
  ],
  mote: shrunk(0.22, pen => daisy(pen, '#ffffff', '#ffc020', 8)),
  motes: 'rise',
};

const NIGHT_CAT: Mascot = { ...cat('#c8c0f0', '#b0a0e0', '#ffc030'), hat: pen => nightcap(pen, '#5c58d8') };

/**
 * The origin is the upper end of the string, and the star hangs at the string's full length, so
 * one `length` moves both. `phase` shifts the swing, which keeps neighbours from moving in step.
 */
const hangingStar = (x: number, y: number, length: number, phase: number) =>
  layer(
    { x, y },
    pen => {
      pen.stroke(`M0 0V${length}`, '#e0b858', 1.6);
      pen.at({ y: length, scale: 1.15 }, () => starSweet(pen));
    },
    rock(0.14, phase),
  );

/**
 * The cloud comes after the three stars and hides the tops of their strings at y = 110. Moon and
 * cat are nested in one layer, so a single `rock` moves both and the cat stays seated; its place
 * counts from the moon's, giving (244, 226) on the stage.
 */
const moonCat: Design = {
  light: '#a898ff',
  photo: RIGHT,
  behind: [
    hangingStar(400, 110, 86, 0),
    hangingStar(446, 110, 54, 0.3),
    hangingStar(486, 110, 98, 0.6),
    layer({ x: 442, y: 104 }, pen => cloud(pen, '#d8d0ff'), float(2)),
    layer(
      { x: 222, y: 150 },
      [
        layer({ scale: 1.12 }, pen => {
          candy(pen, CRESCENT, '#ffdc58');
          // `circle` returns path text, so the three craters are joined into one path and filled
          // once with the same alpha.
          pen.fill(circle(-76, -10, 9) + circle(-60, 44, 12) + circle(-66, -46, 5), '#f0b040', {
            alpha: 0.6,
          });
        }),
        puppet({ x: 22, y: 76, scale: 0.5 }, NIGHT_CAT, {
          ...hugging(pen => pen.at({ scale: 3.6 }, () => starSweet(pen))),
          eyes: 'calm',
          mouth: 'smile',
          tilt: -0.16,
        }),
      ],
      rock(0.05),
    ),
  ],
  plate(pen) {
    softPlate(pen, ARROWED, '#34309c', PALE_GOLD);
    strewn(
      pen,
      [
        [128, 318, 0.75],
        [330, 240, 0.5],
      ],
      () => cloud(pen, '#d8d0ff'),
    );
  },
  ring(pen) {
    softRing(pen, '#7870e8', PALE_GOLD);
    // The even indices are the large ones, so seven stars give four large and three small. They
    // sit at radius 57, on the band's outer edge.
    pen.around(0, 0, 7, index => pen.at({ y: -57, scale: index % 2 ? 0.55 : 0.85 }, () => starSweet(pen)));
  },
  mote: shrunk(0.55, starSweet),
  motes: 'fall',
};

const LUCKY_PIG: Mascot = {
  ...PIG,
  hat: pen => pen.at({ x: -30, y: -92, turn: 0.5, scale: 1.15 }, () => clover(pen)),
  dress: pen => plush(pen, 'M0 100L54 150L0 200L-54 150Z', '#f03848'),
};

/**
 * The order matters: the tie at y = -67 covers the pinched neck and the upper ends of the folds,
 * and the coin comes last. The bag stands on the origin.
 */
function moneyBag(pen: Pen): void {
  plush(pen, 'M-14 -66L-30 -92Q0 -84 30 -92L14 -66C70 -30 56 0 0 0C-56 0 -70 -30 -14 -66Z', '#f04050');
  folds(pen, 'M-8 -64Q-26 -48 -30 -34M8 -64Q26 -48 30 -34', '#f04050');
  pen.wire('M-16 -67H16', 7, { lift: 0.14 });
  coin(pen, { y: -28, scale: 0.62 });
}

const luckyPig: Design = {
  light: '#ffb878',
  photo: LEFT,
  behind: [
    layer({ x: 420, y: 250 }, pen => {
      // The back row comes first and each nearer row overlaps it: 5 coins within 70 of the middle,
      // then 8 within 112, then 11 within 154, each row 18 lower. Using x for both the wobble and
      // the turn makes the heap look tossed, yet the same each time.
      for (const [row, count] of [5, 8, 11].entries())
        for (const x of spread(count, -count * 14, count * 14))
          coin(pen, { x, y: row * 18 - 44 + 4 * Math.sin(x), scale: 0.6, turn: x });
    }),
    layer({ x: 588, y: 262, turn: 0.14 }, moneyBag, pulse(1.04)),
    layer({ x: 246, y: 214, turn: 0.4, scale: 1.25 }, clover, rock(0.2)),
  ],
  plate(pen) {
    softPlate(pen, LOBED, '#d83c78', GOLD);
    strewn(
      pen,
      [
        [606, 318, 0.95, 0.3],
        [566, 338, 0.6],
      ],
      clover,
    );
  },
  ring(pen) {
    pen.at({ scale: 0.56 }, () => PIG.ears!(pen));
    softRing(pen, '#ffb4c4', GOLD);
    // The middle coin is last in the list so that it lies over its neighbours. The outer ones sit
    // at 58 - 26 / 5 = 52.8 with scale 0.4, the middle one at 58 with 0.52, following the ring's
    // curve.
    for (const x of [-26, 26, 0]) coin(pen, { x, y: 58 - Math.abs(x) / 5, scale: x ? 0.4 : 0.52 });
  },
  before: [
    puppet({ x: 420, y: 250, scale: 0.6 }, LUCKY_PIG, {
      ...hugging(shrunk(0.85, ingot)),
      eyes: ['open', 'happy'],
    }),
  ],
  mote: pen => coin(pen, { scale: 0.36 }),
  motes: 'fall',
};

const JEWELLER: Mascot = {
  ...HAMSTER,
  hat(pen) {
    // All three parts share one tilt. The brim comes last and covers the open lower edge of the
    // hat's body.
    pen.at({ x: 8, y: -84, turn: 0.14 }, () => {
      plush(pen, 'M-34 0L-40 -58Q0 -70 40 -58L34 0Z', '#6858c8');
      plush(pen, roundRect(-36, -22, 72, 16, 3), '#ff9cd0');
      plush(pen, ellipse(0, 0, 58, 11), '#6858c8');
    });
  },
};

/**
 * The designs pick from this list by index, so its order sets their colours. `(index * 2) % 3`
 * gives 0, 2, 1, 0 for the four loose stones; the plate uses the index directly and so can hold at
 * most three.
 */
const CUTS = [ROSE_QUARTZ, AQUAMARINE, AMETHYST];

const diamondHamster: Design = {
  light: '#88e8ff',
  photo: RIGHT,
  behind: [
    layer({ x: 436, y: 172, turn: 0.12, scale: 1.7 }, pen => brilliant(pen, AQUAMARINE), float(5)),
    layer({}, pen =>
      strewn(
        pen,
        [
          [346, 232, 0.5, -0.4],
          [520, 230, 0.56, 0.4],
          [388, 242, 0.34, 0.3],
          [478, 244, 0.3, -0.2],
        ],
        (_, index) => brilliant(pen, CUTS[(index * 2) % 3]),
      ),
    ),
  ],
  plate(pen) {
    softPlate(pen, CHAMFERED, '#1878b0', SILVER);
    strewn(
      pen,
      [
        [132, 306, 0.62, -0.35],
        [166, 334, 0.36, 0.3],
      ],
      (_, index) => brilliant(pen, CUTS[index]),
    );
  },
  ring(pen) {
    softRing(pen, '#c8e8ff', SILVER);
    // Sixteen studs alternate between the first two cuts; an even count keeps equal colours apart
    // where the circle closes. Radius 53 is near the middle of the band.
    pen.around(0, 0, 16, index =>
      gem(pen, 0, 53, 5, 5, { material: CUTS[index % 2]!, setting: SILVER, sides: 6 }),
    );
    pen.at({ y: -76, scale: 0.56 }, () => brilliant(pen));
  },
  before: [
    puppet(
      { x: 240, y: 254, scale: 0.6 },
      JEWELLER,
      hugging(shrunk(1.05, pen => brilliant(pen, ROSE_QUARTZ))),
    ),
  ],
  mote: shrunk(0.2, brilliant),
  motes: 'fall',
};

const dreamySheep: Design = {
  light: '#e0b8ff',
  photo: LEFT,
  behind: [
    layer({}, pen => {
      // Seventeen stars put a large one at both ends, since even indices are large. The fence
      // shares this layer, and the sheep comes later in the list, so it leaps in front of both.
      strung(pen, 'M236 210C250 60 560 30 622 200', 17, index =>
        pen.at({ scale: index % 2 ? 0.45 : 0.85 }, () => starSweet(pen, pastel(index))),
      );
      pen.at({ x: 352, y: 252 }, () => fence(pen, 7));
    }),
    layer(
      { x: 610, y: 236, turn: 0.2, scale: [-0.42, 0.42] },
      pen => candy(pen, CRESCENT, '#ffe478'),
      rock(0.12),
    ),
    puppet(
      { x: 420, y: 214, scale: 0.54 },
      SHEEP,
      { ...CHEERING, arms: [ARMS.out, ARMS.out], lean: -0.14, eyes: 'happy' },
      sway(BEAT / 2, { y: 8 }),
    ),
  ],
  plate(pen) {
    softPlate(pen, WAVY, '#8050c8', '#ffe4f4');
    strewn(
      pen,
      [
        [606, 306, 0.8],
        [270, 240, 0.6],
        [540, 242, 0.5],
      ],
      () => cloud(pen, '#ffe4f4'),
    );
  },
  ring(pen) {
    // No `softRing` here: the wool is the ring. Its circle of 113 at scale 0.5 gives a radius of
    // 56.5, about ten outside the photo's edge at 46.
    pen.at({ scale: 0.5 }, () => wool(pen, stations(circle(0, 0, 113), 19), 24));
    pen.part(heart(0, 58, 13), { material: gloss('#ff88c0') });
  },
  mote: shrunk(0.18, pen => cloud(pen, '#ffe4f4')),
  motes: 'rise',
};

/**
 * The designs are private to this module and leave it through this table, so a new one has to be
 * entered here. The keys are the names by which frames are looked up.
 */
export const PETS = {
  '25_meo_hoang_gia': royalCat,
  '26_tho_may': cloudRabbit,
  '29_cun_vuong_mien': crownedPuppy,
  '38_ga_con_nang': sunnyChick,
  '39_meo_mat_trang': moonCat,
  '42_heo_con_may_man': luckyPig,
  '43_hamster_kim_cuong': diamondHamster,
  '44_cuu_bong_giac_mo': dreamySheep,
};
