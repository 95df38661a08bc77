// The cute animals without their costumes: spread one and add a `hat`, a `collar` or a `dress`.

import {
  angles,
  circle,
  ellipse,
  gloss,
  hornWidth,
  leafWidth,
  PALE_GOLD,
  type Pen,
  petalWidth,
  polar,
  spread,
  stations,
  swell,
} from '../kit/index.ts';
import {
  HEADS,
  HOLLOW,
  lineOf,
  longEar,
  type Mascot,
  plush,
  pointedEar,
  roundEar,
  tail,
  tint,
  whiskers,
} from '../mascot/index.ts';

const CREAM = '#fff8ee';
/**
 * Pale cheeks with a dip under the nose, shared by the fox, tiger and hamster. The shape runs out
 * to 140 on both sides and down to 110.
 */
const CHEEKS = 'M-140 20C-90 14 -66 50 -32 36Q-12 20 0 20Q12 20 32 36C66 50 90 14 140 20V110H-140Z';
/**
 * A head that is widest below its middle, for the pig and the hamster.
 */
const CHUBBY =
  'M0 -90C56 -90 94 -58 102 -10C140 30 118 94 0 94C-118 94 -140 30 -102 -10C-94 -58 -56 -90 0 -90Z';

/** Pale fur on a face or a belly, shaded towards its lower edge. */
function paleFur(pen: Pen, path: string, bottom = 110): void {
  // The shading spans the 100 units above `bottom`, so that value has to suit the lower edge of
  // the path. The default fits a face; a belly ending at 198 uses 215 and is shaded from 115 down.
  pen.fill(path, pen.linear([0, bottom - 100], [0, bottom], '#fffdf8', '#fff6ea', '#ecc8b4'), { blur: 1.4 });
}

const belly = (pen: Pen) => paleFur(pen, ellipse(0, 156, 40, 42), 215);

/**
 * One stripe on the middle line and three on either side, seven in all.
 */
function stripes(pen: Pen, colour: string): void {
  const stripe = (curve: string, half: number) => tint(pen, swell(curve, hornWidth(half, 1)), colour);
  stripe('M0 -100V-44', 10);
  pen.mirrored(0, () => {
    stripe('M32 -98Q30 -74 22 -56', 8);
    stripe('M124 -14Q102 -14 82 -4', 8);
    stripe('M130 16Q108 12 88 18', 7);
  });
}

/**
 * Builds a cat from three colours. The callbacks keep the colours they were made with, so
 * overriding `fur` on a copy leaves ears, whiskers and tail as they were.
 */
export function cat(fur: string, stripe: string, iris: string): Mascot {
  return {
    fur,
    iris,
    head: HEADS.tufted,
    nose: '#ff86a8',
    pads: '#ff9cba',
    brow: null,
    ears: pen => pen.mirrored(0, () => pointedEar(pen, fur, '#ffb4c8')),
    markings(pen) {
      // The muzzle goes first so that the stripes are painted over it.
      paleFur(pen, ellipse(0, 66, 50, 38));
      stripes(pen, stripe);
    },
    snout: pen => whiskers(pen, lineOf(fur)),
    back: pen => tail(pen, 'M40 188C120 204 150 160 128 116C120 98 132 82 148 84', 15, fur),
    dress: belly,
  };
}

export const CAT = cat('#fff4ea', '#f8d0a8', '#38a8f0');

export const RABBIT: Mascot = {
  fur: '#fff8fa',
  iris: '#d8589c',
  nose: '#ff8ab0',
  brow: '#e0a0b0',
  pads: '#ffa4c4',
  ears(pen) {
    // Flips one upright ear to the left. The right ear is drawn by hand as a folded one: the stem,
    // its pink hollow, and last the drooping tip, which has to cover the top of both.
    pen.at({ scale: [-1, 1] }, () => longEar(pen, '#fff8fa', '#ffb4d0', 0.14));
    plush(pen, 'M26 -80C18 -130 40 -176 74 -170C92 -150 82 -104 66 -72Z', '#fff8fa');
    plush(pen, 'M42 -88C38 -120 48 -146 62 -150C70 -134 66 -106 58 -84Z', '#ffb4d0', HOLLOW);
    plush(pen, 'M50 -164C76 -192 130 -166 136 -116C104 -108 70 -134 50 -164Z', '#fff8fa');
  },
  // Seven circles of radius 12, set 12 from a common centre and joined in one path, make a single
  // fluffy tail.
  back: pen =>
    plush(
      pen,
      angles(7)
        .map(angle => circle(...polar(-76, 178, 12, angle), 12))
        .join(''),
      '#ffffff',
    ),
};

export const BEAR: Mascot = {
  fur: '#dea070',
  nose: '#5a2c28',
  pads: '#ffd8bc',
  // Repeats the fur colour, so a new fur has to be entered here as well.
  ears: pen => pen.mirrored(0, () => roundEar(pen, '#dea070', '#ffd0b8')),
  markings: pen => paleFur(pen, ellipse(0, 52, 38, 33)),
  dress: belly,
};

export const PUPPY: Mascot = {
  fur: '#ffe6bc',
  nose: '#48242c',
  pads: '#f8989c',
  paws: CREAM,
  shoes: CREAM,
  brow: '#b87440',
  markings(pen) {
    tint(pen, ellipse(56, 4, 42, 46), '#f0b880', 1.5);
    // The muzzle and the blaze up the forehead form one path and share one gradient. The blaze
    // widens from 16 at the top to 48 where it enters the muzzle.
    paleFur(pen, `${ellipse(0, 62, 52, 40)}M-8 -96Q-4 0 -24 40H24Q4 0 8 -96Z`);
  },
  // The floppy ears are drawn here and not in `ears`, so a copy with another snout loses them.
  snout: pen =>
    pen.mirrored(0, () =>
      plush(pen, 'M56 -86C100 -104 146 -50 150 14C152 58 106 62 98 20C92 -20 84 -56 56 -86Z', '#c07a40'),
    ),
  back: pen => plush(pen, swell('M44 186C100 190 126 156 122 112', leafWidth(19)), '#c07a40'),
  dress: belly,
};

export const FOX: Mascot = {
  fur: '#ff9848',
  head: HEADS.tufted,
  nose: '#40202a',
  pads: '#f8a0a8',
  paws: '#7c4438',
  shoes: '#7c4438',
  brow: '#fff4e4',
  ears: pen =>
    pen.mirrored(0, () => {
      const ear = 'M20 -84C40 -124 80 -158 106 -162C124 -128 120 -70 100 -30Z';
      plush(pen, ear, '#ff9848');
      // The ear outline serves as the clip, so the dark circle colours only the tip and can't
      // spill over the edge.
      pen.clipped(ear, () => tint(pen, circle(108, -164, 34), '#805060', 4));
      plush(pen, 'M48 -78C60 -102 80 -122 96 -128C104 -106 100 -76 92 -52Z', '#fff0e4', HOLLOW);
    }),
  markings: pen => paleFur(pen, CHEEKS),
  back(pen) {
    const brush = 'M40 196C150 226 226 150 190 22C176 54 130 54 112 96C100 130 84 152 40 160Z';
    plush(pen, brush, '#ff9848');
    // The zigzag of the cream tip is cut generously past the tail on the outer side; the clip
    // trims it to the outline.
    pen.clipped(brush, () =>
      plush(pen, 'M110 70L142 96L146 80L170 112L176 92L200 122L230 100V0H110Z', CREAM, { bevel: 8 }),
    );
  },
  dress: belly,
};

const PANDA_BLACK = '#4c4458';

export const PANDA: Mascot = {
  fur: '#fffcf8',
  cloth: PANDA_BLACK,
  paws: PANDA_BLACK,
  trousers: PANDA_BLACK,
  shoes: PANDA_BLACK,
  pads: '#ffb0bc',
  nose: '#382838',
  iris: '#38b880',
  brow: null,
  ears: pen => pen.mirrored(0, () => roundEar(pen, PANDA_BLACK, '#70647c')),
  // Dark patches round the eyes, each tilted by 0.55 radians and mirrored.
  markings: pen =>
    pen.mirrored(0, () =>
      pen.at({ x: 53, y: 15, turn: -0.55 }, () => tint(pen, ellipse(0, 0, 32, 39), '#6c6278')),
    ),
  dress: pen => plush(pen, ellipse(0, 164, 58, 42), '#fffcf8', { shadow: 0 }),
};

const MANE = ['#ff8cc0', '#ffc878', '#fff08c', '#8ce8c8', '#8cc8ff', '#c0a0ff'];

export const UNICORN: Mascot = {
  fur: '#fffaff',
  iris: '#9860f0',
  brow: null,
  paws: '#d0b0ff',
  pads: '#d0b0ff',
  shoes: '#d0b0ff',
  ears(pen) {
    // Six locks beside the head. Each starts 22 lower than the last and ends 30 lower, so they fan
    // out downward. The ears follow, so they lie over the mane.
    for (const [index, colour] of MANE.entries()) {
      const lock = `M60 ${-76 + index * 22}C130 ${-90 + index * 26} 112 ${-20 + index * 26} ${156 - index * 6} ${-20 + index * 30}`;
      plush(pen, swell(lock, leafWidth(24)), colour);
    }
    pen.at({ y: -16, scale: 0.84 }, () => pen.mirrored(0, () => pointedEar(pen, '#fffaff', '#ffc0dc')));
  },
  markings(pen) {
    tint(pen, ellipse(0, 66, 56, 36), '#ffdcea', 2);
    pen.fill(ellipse(-17, 43, 3, 4) + ellipse(17, 43, 3, 4), '#e088a8');
  },
  // Forelock and horn occupy the hat slot, so giving a copy a hat replaces them both.
  hat(pen) {
    for (const [index, colour] of MANE.slice(0, 5).entries()) {
      // The roots move only from x = 10 to 42 while the tips go from -104 to 64, which spreads the
      // five locks across the forehead.
      const lock = `M${10 + index * 8} -98C${-50 + index * 22} -108 ${-70 + index * 36} -70 ${-104 + index * 42} ${-26 - index * 5}`;
      plush(pen, swell(lock, leafWidth(19)), colour);
    }
    // The horn is a stack of tilted rings, drawn from the bottom up so that each overlaps the one
    // below. From the first to the last, the half width shrinks from 20 to 5 while y goes from -94
    // to -166.
    for (const step of spread(6)) {
      const [y, half] = [-94 - step * 72, 20 - step * 15];
      pen.at({ y, turn: -0.25 }, () =>
        pen.part(ellipse(0, 0, half, 11), { material: PALE_GOLD, lift: 0.05 }),
      );
    }
  },
  back(pen) {
    // The tail locks share one root and fan out, their tips going from (-176, 122) to (-136, 212).
    for (const [index, colour] of MANE.entries())
      plush(
        pen,
        swell(
          `M-40 184C-100 ${90 + index * 14} -130 ${130 + index * 14} ${-176 + index * 8} ${122 + index * 18}`,
          leafWidth(15),
        ),
        colour,
      );
  },
};

/**
 * Painted from back to front: lower beak, red mouth, upper beak. The upper one hides most of the
 * mouth and leaves a strip showing, so the beak looks open.
 */
function beak(pen: Pen): void {
  plush(pen, 'M-18 46Q0 40 18 46Q16 68 0 69Q-16 68 -18 46Z', '#f88428', { shadow: 2 });
  pen.fill(ellipse(0, 53, 11, 9), '#a02830');
  plush(pen, 'M-24 44Q-12 26 0 26Q12 26 24 44Q10 50 0 55Q-10 50 -24 44Z', '#ffa830', { shadow: 2 });
}

export const PENGUIN: Mascot = {
  fur: '#4864a8',
  flippers: '#4864a8',
  shoes: '#ffa830',
  iris: '#3890e0',
  brow: null,
  markings: pen =>
    paleFur(
      pen,
      'M0 -14C-20 -66 -96 -56 -98 20C-100 76 -50 96 0 96C50 96 100 76 98 20C96 -56 20 -66 0 -14Z',
      130,
    ),
  snout: beak,
  dress: pen => paleFur(pen, ellipse(0, 148, 48, 54), 230),
};

export const CHICK: Mascot = {
  fur: '#ffe058',
  flippers: '#ffd23c',
  shoes: '#ff9428',
  brow: '#d89020',
  ears(pen) {
    // Three tufts rise from almost the same spot on the crown and bend left, right and nearly
    // straight up.
    for (const curve of ['M-4 -84Q-16 -116 -42 -118', 'M4 -84Q22 -116 44 -112', 'M0 -84Q-6 -116 8 -140'])
      plush(pen, swell(curve, petalWidth(11)), '#ffd23c');
  },
  snout: beak,
  dress: belly,
};

export const TIGER: Mascot = {
  ...cat('#ffa838', '#7c4038', '#c87818'),
  paws: CREAM,
  shoes: CREAM,
  ears: pen => pen.mirrored(0, () => roundEar(pen, '#ffa838', CREAM)),
  markings(pen) {
    paleFur(pen, CHEEKS);
    stripes(pen, '#7c4038');
    tint(pen, swell('M-30 -66H30', leafWidth(5)), '#7c4038');
  },
  back(pen) {
    // The tail and its rings use the same curve, so the rings stay on the tail if it is reshaped.
    // Six are set between 20% and 92% of its length, leaving the root and tip plain.
    const curve = 'M40 188C120 204 150 160 128 116C120 98 132 82 148 84';
    tail(pen, curve, 14, '#ffa838');
    for (const place of stations(curve, 6, 0.2, 0.92))
      pen.at(place, () => tint(pen, ellipse(0, 0, 5, 14), '#7c4038'));
  },
};

export const PIG: Mascot = {
  fur: '#ffc4cc',
  head: CHUBBY,
  pads: '#f48ca0',
  shoes: '#f8a4b4',
  brow: '#c86878',
  ears: pen =>
    pen.mirrored(0, () => {
      plush(pen, 'M36 -82C56 -116 96 -128 116 -112C122 -90 112 -56 96 -36Z', '#ffb4c0');
      // The folded tip lies over the ear, in the lighter fur colour.
      plush(pen, 'M78 -120C100 -130 128 -116 136 -84C112 -80 88 -96 78 -120Z', '#ffc4cc');
    }),
  snout(pen) {
    // This replaces the usual nose, which the pig doesn't set. The nostrils have to follow the
    // snout to be visible.
    plush(pen, ellipse(0, 30, 27, 18), '#ff9cb0', { shadow: 4 });
    pen.mirrored(0, () => tint(pen, ellipse(10, 30, 4, 7), '#b84060'));
  },
  back: pen => tail(pen, 'M56 176C104 186 106 146 88 150C74 156 92 184 118 164', 6, '#ffb4c0'),
};

export const HAMSTER: Mascot = {
  fur: '#f8b868',
  head: CHUBBY,
  nose: '#ff8ca4',
  pads: '#ffa8b4',
  paws: '#ffdcd4',
  shoes: '#ffdcd4',
  brow: CREAM,
  ears: pen =>
    pen.at({ y: -12, scale: 0.86 }, () => pen.mirrored(0, () => roundEar(pen, '#d89058', '#ffbcc0'))),
  markings: pen => paleFur(pen, `${CHEEKS}M0 -80Q6 -10 30 40H-30Q-6 -10 0 -80Z`),
  snout(pen) {
    // Two front teeth as one white shape, painted before the whiskers.
    pen.part('M-7 50H7V61Q0 64 -7 61Z', { material: gloss('#ffffff'), shadow: 1 });
    whiskers(pen, '#c88858');
  },
  dress: belly,
};

/** Curls of wool at the given places. */
export function wool(
  pen: Pen,
  places: readonly { x: number; y: number }[],
  radius: number,
  colour = '#fffafc',
): void {
  // Each puff is finished with its curl before the next one starts, so a later puff covers part of
  // its neighbour's curl as well. The order of the places therefore shows.
  for (const { x, y } of places) {
    plush(pen, circle(x, y, radius), colour, { lift: 0.07, depth: 0.6, shadow: 4 });
    // The x position doubles as the angle in radians, which turns neighbouring curls differently
    // yet gives the same picture on every drawing. The curl is sized for a radius of 24, so a
    // radius of 30 enlarges it 1.25 times.
    pen.at({ x, y, turn: x, scale: radius / 24 }, () =>
      pen.stroke('M-9 4C-12 -12 12 -12 10 2C8 10 -2 8 0 1', '#c8a8d8', 2, { alpha: 0.6 }),
    );
  }
}

export const SHEEP: Mascot = {
  fur: '#ffe4d4',
  nose: '#f088a0',
  iris: '#8868d8',
  brow: null,
  cloth: '#fffafc',
  paws: '#b898c8',
  pads: '#b898c8',
  shoes: '#b898c8',
  // The ear slot holds a ring of 16 puffs round the head. The real ears are in `hat`.
  ears: pen => wool(pen, stations(ellipse(0, -6, 112, 94), 16), 30),
  // Ears, horns and the woolly fringe all belong to this slot, so a copy with its own hat loses
  // them. The fringe comes last to cover the roots of the horns.
  hat(pen) {
    pen.mirrored(0, () => {
      plush(pen, 'M96 -18C120 -36 158 -16 168 14C142 28 108 18 96 -18Z', '#ffe4d4');
      plush(pen, 'M112 -10C128 -16 146 -4 152 9C136 13 120 6 112 -10Z', '#ffb0c0', HOLLOW);
      plush(
        pen,
        swell('M66 -84C110 -130 160 -76 128 -46C108 -32 92 -58 112 -66', hornWidth(19, 6)),
        '#ffd488',
      );
    });
    wool(pen, [...stations('M-56 -88Q0 -116 56 -88', 4), ...stations('M-72 -56Q0 -76 72 -56', 5)], 26);
  },
  // Ten puffs round the edge, then one in the middle that overlaps them.
  dress: pen => wool(pen, [...stations(ellipse(0, 150, 52, 40), 10), { x: 0, y: 150 }], 25),
};

export interface DragonHide {
  skin: string;
  /**
   * Also used for the pads of the paws.
   */
  belly: string;
  /** Wings, frills and the spikes of the back. */
  fins: string;
  iris: string;
}

/**
 * Paints the membrane first, then three ribs running out to its edge, and last the thicker arm
 * along the top, which covers the ribs' upper ends.
 */
function dragonWing(pen: Pen, { skin, fins }: DragonHide): void {
  plush(pen, 'M44 120L140 34Q190 60 206 122Q178 108 164 144Q138 124 118 160Q92 138 56 164Z', fins, {
    depth: 0.4,
  });
  for (const rib of ['M140 36Q164 84 164 140', 'M140 36Q132 100 118 156', 'M140 34Q190 60 206 122'])
    plush(pen, swell(rib, hornWidth(5, 2)), skin, { shadow: 2 });
  plush(pen, swell('M44 122Q110 90 142 26', hornWidth(11, 5)), skin);
}

/**
 * Builds a dragon from one set of colours. Outlines and brows are derived from the skin and belly,
 * so a new hide needs no further values; only the horns and fangs have fixed colours.
 */
export function babyDragon(hide: DragonHide): Mascot {
  const { skin, fins, iris } = hide;
  return {
    fur: skin,
    iris,
    pads: hide.belly,
    brow: lineOf(skin),
    ears(pen) {
      pen.mirrored(0, () => {
        // Three frills per side spread from one point at the cheek, followed by a small outer and
        // a large inner horn.
        for (const tip of ['156 -52', '164 -8', '148 30'])
          plush(pen, swell(`M90 0Q124 -4 ${tip}`, leafWidth(17)), fins);
        plush(pen, swell('M72 -114Q96 -112 110 -128', hornWidth(9, 4)), '#fff0c4');
        plush(pen, swell('M50 -72Q80 -106 74 -156', hornWidth(19, 5)), '#fff0c4');
      });
      plush(pen, 'M-24 -86Q-16 -122 4 -136Q22 -116 24 -86Z', fins);
    },
    markings(pen) {
      plush(pen, ellipse(0, 62, 58, 36), hide.belly, { shadow: 0, depth: 0.5 });
      pen.mirrored(0, () => {
        pen.fill(ellipse(15, 38, 3.4, 4.4), lineOf(skin));
        // Black at 0x24 of 0xff, about 14% opacity, so the freckles darken whatever skin they lie
        // on.
        tint(pen, circle(74, -48, 8) + circle(88, -30, 5) + circle(58, -62, 5), '#00000024');
      });
      plush(pen, 'M0 -94Q24 -74 0 -48Q-24 -74 0 -94Z', fins, { shadow: 2 });
    },
    snout: pen => pen.mirrored(0, () => pen.fill('M7 52L11 61L15 51Z', '#fff')),
    back(pen) {
      // The wings come first so that the tail passes in front of them, and the tail covers the
      // root of its own fin.
      pen.mirrored(0, () => dragonWing(pen, hide));
      plush(pen, 'M146 190C122 160 150 140 178 138C186 166 180 196 146 190Z', fins);
      plush(pen, swell('M30 180C80 216 130 212 156 176', hornWidth(24, 6)), skin);
    },
    dress(pen) {
      plush(pen, ellipse(0, 152, 42, 50), hide.belly, { shadow: 0, depth: 0.5 });
      // Three curved lines across the belly, in a tone taken from the belly colour, suggest
      // plates.
      pen.stroke('M-36 130Q0 142 36 130M-41 152Q0 164 41 152M-35 175Q0 186 35 175', lineOf(hide.belly), 2, {
        alpha: 0.6,
      });
    },
  };
}
