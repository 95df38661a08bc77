// The six titles below the Buddha, from the abbot to the smallest novice.

import { forelock, monk, prayerBeads } from '../../cast/monks.ts';
import {
  bead,
  cabochon,
  circle,
  ellipse,
  GOLD,
  gloss,
  hornWidth,
  JADE,
  leafWidth,
  matte,
  type Pen,
  roundRect,
  spread,
  swell,
} from '../../kit/index.ts';
import { ARMS, drawMascot, folds, type Mascot, plush } from '../../mascot/index.ts';
import { lotus } from '../../props/blossoms.ts';
import { cushion, LACQUER, WOOD } from '../../props/instruments.ts';
import { goldCloud } from '../../props/temple-clouds.ts';

const WHITE_HAIR = '#fffaf2';
/**
 * A base pose for a holding hand. `abbot` and `greatMaster` spread it and replace only the wrist,
 * while the two novices take it as it is, so a change here moves all four.
 */
const GRIP = { elbow: [84, 140], wrist: [116, 132] } as const;

/** The patchwork mantle, worn over the left shoulder. */
function mantle(pen: Pen, colour: string): void {
  const cloth = 'M30 80C60 90 62 130 78 206Q0 228 -78 206L-68 156C-30 150 10 124 30 80Z';
  plush(pen, cloth, colour);
  // The seams overrun the cloth on purpose, and the clip trims them at its edge. The outline has
  // to come after the clip, where its full width shows and covers the cut ends.
  pen.clipped(cloth, () => {
    pen.wire('M-80 186Q10 176 70 120M-40 220Q30 204 80 164M-36 150L-24 216M4 126L24 212M36 100L60 208', 3, {
      lift: 0.16,
      shadow: 1,
    });
  });
  pen.wire(cloth, 6, { lift: 0.14, shadow: 2 });
}

/**
 * Fills the `snout` slot of the figure, which is why figures that use it set `brow` to null:
 * otherwise both pairs of brows could be drawn.
 */
function longBrows(pen: Pen): void {
  pen.mirrored(0, () =>
    plush(pen, swell('M26 -24C56 -46 92 -30 100 22', leafWidth(9)), WHITE_HAIR, { shadow: 3 }),
  );
}

/**
 * Petals go on from the outside in, so the middle one overlaps its neighbours. At x 80 a petal
 * drops to y -53.2, leans 0.35 radians and shrinks to 0.88. At x 0 it stands upright at y -66 and
 * scale 1.12.
 */
function fivePetalCrown(pen: Pen): void {
  plush(pen, 'M-92 -60C-90 -150 90 -150 92 -60Z', '#c81e1e');
  for (const x of [-80, 80, -43, 43, 0])
    pen.at({ x, y: -66 + (x * x) / 500, turn: x / 230, scale: 1.12 - Math.abs(x) / 330 }, () => {
      const petal = 'M-24 0V-48C-30 -68 -8 -72 0 -90C8 -72 30 -68 24 -48V0Z';
      pen.part(petal, { material: LACQUER, bevel: 8 });
      pen.wire(petal, 6.5, { lift: 0.14 });
      cabochon(pen, 0, -44, 8.5, { material: JADE });
      bead(pen, 0, -20, 4.5);
    });
  // Drawn last to hide the petal feet. The curve passes y -65 in the middle and about -54 at x 80,
  // close to the feet at -66 and -53.2, so the formula above and this path belong together.
  pen.wire('M-100 -48Q0 -82 100 -48', 15, { lift: 0.12 });
}

function ringedStaff(pen: Pen): void {
  pen.wire('M0 -60V232', 10, { material: LACQUER });
  pen.mirrored(0, () => {
    pen.wire('M0 -60C50 -76 40 -124 14 -126Q2 -128 0 -142', 7, { lift: 0.14 });
    for (const [x, y] of [
      [31, -72],
      [17, -54],
    ] as const)
      pen.wire(circle(x, y, 11), 4, { lift: 0.16, shadow: 1 });
  });
  pen.wire('M0 -30V-140', 9, { lift: 0.12 });
  // The beads cover the joints and ends of the shaft, so they follow all the wires.
  for (const y of [-148, -98, -30, 230]) bead(pen, 0, y, 9, GOLD);
}

function abbot(pen: Pen): void {
  const base = monk('#ffc52e');
  // Adds the mantle on top of the robe. It calls `base.dress`, not the dress of `figure`, which is
  // this same function and would call itself without end.
  const dress = () => {
    base.dress?.(pen);
    mantle(pen, '#d02020');
  };
  const figure: Mascot = { ...base, brow: null, dress, hat: fivePetalCrown, snout: longBrows };
  // The staff stands at x -146 and the gripping arm is the first entry below. In `novice` the
  // broom is at x 134 and the grip comes second, so a prop and its arm change sides together.
  const holds = () => pen.at({ x: -146, turn: -0.03 }, () => ringedStaff(pen));
  // The halo is painted before the mascot so that it stays behind the head.
  pen.fill(circle(0, -20, 160), pen.radial(0, -20, 160, '#fff6c8', '#fff0b0', '#ffd060'));
  pen.wire(circle(0, -20, 160), 7, { lift: 0.16, bend: 0.1 });
  drawMascot(pen, figure, {
    arms: [{ ...GRIP, wrist: [130, 132] }, ARMS.chest],
    legs: 'stand',
    eyes: 'happy',
    mouth: 'smile',
    holds,
  });
}

/**
 * There is one `snout` slot, so this draws the long brows itself before the beard. The folds and
 * the moustache come after the beard because they lie on it.
 */
function beard(pen: Pen): void {
  longBrows(pen);
  plush(pen, 'M-40 70Q0 86 40 70C50 116 16 140 4 176C-20 146 -50 116 -40 70Z', WHITE_HAIR);
  folds(pen, 'M-20 92Q-16 124 -4 144M2 94V130M22 92Q20 114 12 134', WHITE_HAIR);
  pen.mirrored(0, () =>
    plush(pen, swell('M1 46C24 38 44 52 58 84', leafWidth(8)), WHITE_HAIR, { shadow: 3 }),
  );
  pen.stroke('M-30 -62Q0 -70 30 -62M-22 -50Q0 -56 22 -50', '#d8987080', 2.5);
}

function whisk(pen: Pen): void {
  pen.wire('M118 160L150 20', 9, { material: WOOD });
  // Strands share a root at the top of the handle and differ only in reach. Reach 34 ends at (210,
  // 106) and reach 0 at (176, 140), so a wider strand also ends higher. The bead afterwards hides
  // the shared root.
  for (const reach of [34, 0, 22, 10])
    plush(
      pen,
      swell(`M150 20C170 -30 ${206 + reach} 20 ${176 + reach} ${140 - reach}`, leafWidth(9)),
      WHITE_HAIR,
      { shadow: 2 },
    );
  bead(pen, 150, 20, 9, GOLD);
}

function greatMaster(pen: Pen): void {
  const figure: Mascot = {
    ...monk('#e87818'),
    brow: null,
    snout: beard,
    collar: () => prayerBeads(pen, '#1f9a60', 210),
  };
  pen.at({ y: 212, scale: 0.92 }, () => cushion(pen, '#c82828'));
  // Gives the seated body its base, since the pose below has no legs. Its colour repeats the one
  // given to `monk`, and the two must match. Cushion, base and clouds all lie behind the mascot.
  plush(pen, ellipse(0, 198, 112, 30), '#e87818');
  pen.mirrored(0, () => goldCloud(pen, { x: 96, y: 262, scale: 0.6 }));
  drawMascot(pen, figure, {
    arms: [ARMS.hugging, { ...GRIP, wrist: [108, 136] }],
    legs: 'none',
    eyes: 'calm',
    mouth: 'smile',
    holds: whisk,
  });
}

function spectacles(pen: Pen): void {
  pen.mirrored(0, () => {
    pen.fill(circle(48, 13, 34), '#ffffff28');
    // The lens spans x 14 to 82, which is 48 less and plus 34. The half bridge ends at 14 and the
    // side arm starts at 82, so a new radius or centre moves both.
    pen.wire(`${circle(48, 13, 34)}M0 6Q8 6 14 10M82 8L108 2`, 4.5, {
      material: WOOD,
      lift: -0.15,
      shadow: 2,
    });
  });
}

function sutra(pen: Pen): void {
  pen.mirrored(0, () => {
    plush(pen, 'M0 126Q30 104 64 110V170H0Z', '#fff6dc');
    // The cover is laid over the pages, leaving only their upper part in view.
    const cover = 'M0 132L70 118V184L0 198Z';
    pen.part(cover, { material: gloss('#2848a8'), bevel: 5 });
    pen.wire('M9 139L62 128V178L9 189Z', 2.5, { lift: 0.16, shadow: 1 });
    lotus(pen, { x: 32, y: 172, scale: 0.2, turn: -0.2 }, '#ffc040');
  });
  // Drawn once, outside the mirror, to cover the seam where the two halves meet at x 0.
  pen.wire('M0 132V198', 6, { lift: 0.14 });
}

function teacher(pen: Pen): void {
  // One pose serves both arms. The wrist at x 80 sits just outside the cover, whose edge is at x
  // 70.
  const arm = { elbow: [98, 140], wrist: [80, 162] } as const;
  drawMascot(
    pen,
    { ...monk('#9c5c30'), snout: spectacles },
    { arms: [arm, arm], legs: 'stand', tilt: 0.08, eyes: 'open', mouth: 'smile', holds: sutra },
  );
}

function conicalHat(pen: Pen): void {
  const cone = 'M0 -182L172 -52Q0 -14 -172 -52Z';
  plush(pen, cone, '#f2d288', { bevel: 16, bend: 0.6, shadow: 12 });
  pen.clipped(cone, () => {
    // The straws run to y -30, past the lowest point of the brim at -33, and the clip cuts them
    // off there.
    for (const x of spread(23, -172, 172)) pen.stroke(`M0 -182L${x} -30`, '#a8703038', 1.4);
    // Each ring is the brim curve shrunk towards the tip at (0, -182). Share 0.2 starts at (-34.4,
    // -156), and share 1 would give the brim itself, from (-172, -52). A new brim needs new
    // factors here.
    for (const share of spread(6, 0.2, 0.88))
      pen.stroke(
        `M${-172 * share} ${130 * share - 182}q${172 * share} ${38 * share} ${344 * share} 0`,
        '#a8703090',
        2,
      );
  });
  // Outside the clip, which would cut away the outer half of this line.
  pen.wire('M-172 -52Q0 -14 172 -52', 6, { material: WOOD, lift: 0.1 });
}

function almsBowl(pen: Pen): void {
  // The mound is centred on the rim at y 138, and the bowl painted next hides its lower half.
  plush(pen, ellipse(0, 138, 36, 18), '#fffdf6');
  pen.part('M-46 138H46C60 198 -60 198 -46 138Z', { material: gloss('#4a2c28') });
  pen.wire('M-46 139H46', 6, { lift: 0.14 });
}

function elderBrother(pen: Pen): void {
  const figure: Mascot = {
    ...monk('#6c8cb8'),
    brow: null,
    hat: () => pen.at({ y: -10, turn: -0.06 }, () => conicalHat(pen)),
  };
  const arm = { elbow: [92, 146], wrist: [62, 166] } as const;
  drawMascot(pen, figure, {
    arms: [arm, arm],
    legs: 'skip',
    lean: 0.04,
    eyes: ['open', 'happy'],
    mouth: 'smile',
    holds: almsBowl,
  });
}

function broom(pen: Pen): void {
  pen.wire('M0 -150V30', 10, { material: matte('#c8a850') });
  // Bristles fan out from a narrow root: x 44 starts at 8.8 and ends at 44. The outer ones go
  // first and the middle one last, then the bands cover the roots at y 24.
  for (const x of [-44, 44, -33, 33, -22, 22, -11, 11, 0])
    plush(pen, swell(`M${x / 5} 24Q${x / 2} 60 ${x} 108`, hornWidth(6, 3.5)), '#eabc54', { shadow: 2 });
  for (const y of [22, 36]) pen.part(roundRect(-16, y, 32, 9, 4), { material: LACQUER });
}

function novice(pen: Pen): void {
  const figure: Mascot = { ...monk('#f59a26'), hat: forelock, collar: () => prayerBeads(pen, '#8a3c1c') };
  const holds = () => pen.at({ x: 134, y: 130, turn: 0.08 }, () => broom(pen));
  drawMascot(pen, figure, {
    arms: [ARMS.down, GRIP],
    legs: 'stand',
    tilt: -0.14,
    eyes: 'open',
    mouth: 'laugh',
    holds,
  });
}

function leafParasol(pen: Pen): void {
  const leaf =
    'M0 -50C70 -52 130 -20 152 22Q120 12 100 32Q66 14 36 36Q0 16 -36 36Q-66 14 -100 32Q-120 12 -152 22C-130 -20 -70 -52 0 -50Z';
  plush(pen, swell('M134 160C150 40 130 -70 50 -130', 5), '#58b858');
  // The leaf follows the stem so that it hides the stem's upper end.
  pen.at({ x: 30, y: -132, turn: 0.2 }, () => {
    plush(pen, leaf, '#48b464');
    for (const x of [-146, -100, -36, 36, 100, 146])
      pen.stroke(`M0 -46Q${x * 0.8} -30 ${x} 24`, '#c0f0a8a0', 2.6);
    bead(pen, -62, -12, 8, gloss('#c8f4ff'));
  });
}

/**
 * Builds the hair from three small forelocks, one on top and a mirrored pair at the sides, instead
 * of the single full-size one that `novice` wears.
 */
function littleNovice(pen: Pen): void {
  const hat = () => {
    pen.at({ y: -30, scale: 0.65 }, () => forelock(pen));
    pen.mirrored(0, () => pen.at({ x: 38, y: -14, turn: 0.75, scale: 0.7 }, () => forelock(pen)));
  };
  const figure: Mascot = { ...monk('#b4bcd0'), trousers: '#b4bcd0', shoes: '#ffd8b4', hat };
  drawMascot(pen, figure, {
    arms: [ARMS.out, GRIP],
    legs: 'sit',
    tilt: -0.1,
    eyes: 'happy',
    mouth: 'laugh',
    holds: leafParasol,
  });
}

/**
 * The entries are bare drawing functions, so their place in the list is what carries the rank.
 */
export const MONKS = [abbot, greatMaster, teacher, elderBrother, novice, littleNovice];
