// The four who steal from the jar.
import {
  bead,
  circle,
  DIAMOND,
  ellipse,
  GOLD,
  gem,
  gloss,
  leafWidth,
  type Material,
  OBSIDIAN,
  type Pen,
  roundRect,
  star,
  stations,
  swell,
} from '../../kit/index.ts';
import {
  folds,
  HEADS,
  type Mascot,
  plush,
  pointedEar,
  TRUNK,
  tail,
  tint,
  whiskers,
} from '../../mascot/index.ts';

const DARK = '#2c2840';

function shades(pen: Pen, frame: Material, lens: string): void {
  const glassOf = 'M12 -6Q50 -16 88 -10C90 26 72 42 50 42C26 42 14 24 12 -6Z';
  // One wire crosses the whole face. The lenses drawn over it hide the stretches in between,
  // leaving the bridge from -12 to 12 and the two arms at the sides.
  pen.wire('M-106 -10L-12 -2H12L106 -10', 6, { material: frame });
  pen.mirrored(0, () => {
    pen.part(glassOf, { material: gloss(lens), depth: 0.45, lift: -0.08 });
    pen.wire(glassOf, 6, { material: frame, lift: 0.1 });
  });
  // The glints stay outside the mirrored block so that they slant the same way on both lenses, as
  // light from one side would.
  pen.stroke('M-70 24L-48 -2M-56 28L-40 10M30 24L52 -2M44 28L60 10', '#ffffff80', 4);
}

export const MASKED_CAT: Mascot = {
  fur: '#b4b8cc',
  head: HEADS.tufted,
  iris: '#f0c020',
  nose: '#ff8aa8',
  brow: null,
  cloth: '#f4f0f4',
  cuff: DARK,
  trousers: DARK,
  paws: '#fff8f4',
  shoes: '#fff8f4',
  pads: '#ff9cb8',
  ears: pen => pen.mirrored(0, () => pointedEar(pen, '#b4b8cc', '#ffb4c8')),
  // The order matters: the pale muzzle first, the mask over it, then two light discs that open the
  // eye holes in the mask. With the discs earlier, the mask would cover them.
  markings(pen) {
    pen.fill(ellipse(0, 70, 58, 42), '#fff8f4', { blur: 2 });
    plush(pen, 'M-124 -16Q-60 -40 0 -16Q60 -40 124 -16V22Q70 62 14 28H-14Q-70 62 -124 22Z', DARK, {
      bevel: 8,
    });
    pen.mirrored(0, () => pen.fill(ellipse(48, 16, 27, 26), '#fffaf6'));
    tint(
      pen,
      swell('M0 -92V-46', leafWidth(8)) +
        swell('M-28 -90L-22 -56', leafWidth(6)) +
        swell('M28 -90L22 -56', leafWidth(6)),
      '#9094b4',
    );
  },
  snout: pen => whiskers(pen, '#fff'),
  back(pen) {
    tail(pen, 'M40 186C110 200 140 170 128 124', 13, '#b4b8cc');
    plush(pen, 'M-70 96C-110 70 -176 110 -172 176C-170 228 -70 236 -50 196Z', '#d8a468');
    folds(pen, 'M-84 104Q-124 120 -142 150M-84 112Q-100 130 -104 150', '#d8a468');
    pen.part(star(-122, 182, 26, 12), { profile: 'chisel', lift: 0.16 });
  },
  // The stripes are plain curves from -70 to 70, so the clip to the trunk gives them the shape of
  // the body. Multiply lets the cloth's shading show through.
  dress: pen =>
    pen.clipped(TRUNK, () =>
      pen.stroke('M-70 112Q0 132 70 112M-70 142Q0 162 70 142M-70 172Q0 192 70 172', '#484060', 14, {
        mode: 'multiply',
      }),
    ),
  collar: pen => plush(pen, 'M-52 84H52Q30 116 0 130Q-30 116 -52 84Z', '#e8384c'),
};

const COAT = '#d8b078';

export const SPY_CORGI: Mascot = {
  fur: '#f49c40',
  head: HEADS.tufted,
  nose: '#30202a',
  brow: null,
  cloth: COAT,
  sleeve: 20,
  cuff: '#b08850',
  paws: '#fff6ea',
  shoes: '#fff6ea',
  pads: '#f8909c',
  ears: pen =>
    pen.mirrored(0, () =>
      pen.at({ x: -8, y: 16, turn: 0.12, scale: 1.2 }, () => pointedEar(pen, '#f49c40', '#ffd4c0')),
    ),
  markings: pen =>
    pen.fill('M-140 56C-80 36 -40 50 -22 16L-10 -96H10L22 16C40 50 80 36 140 56V110H-140Z', '#fff6ea', {
      blur: 2,
    }),
  snout: pen => pen.at({ y: -6, scale: 0.96 }, () => shades(pen, OBSIDIAN, '#242c48')),
  hat: pen =>
    pen.at({ y: -72, turn: -0.12 }, () => {
      plush(pen, 'M-98 6C-70 -26 70 -26 98 0C70 28 -60 30 -98 6Z', '#484460');
      plush(pen, 'M-56 0L-48 -62Q-26 -78 0 -62Q26 -78 48 -62L56 0Q0 16 -56 0Z', '#54506c');
      // The band repeats the crown's lower edge, and its upper corners at x = 53 and -53 lie on
      // the crown's slanted sides, so a new crown shape needs a new band.
      plush(pen, 'M-56 0L-53 -22Q0 -8 53 -22L56 0Q0 16 -56 0Z', '#e0304c');
    }),
  dress(pen) {
    plush(pen, 'M-62 158H62L72 204Q0 218 -72 204Z', COAT);
    plush(pen, 'M-26 84H26L0 150Z', '#fffaf6');
    plush(pen, 'M-7 98H7L10 130L0 146L-10 130Z', '#e0304c');
    // The lapels follow the shirt and tie so that they overlap both, and the belt comes later to
    // cover their lower ends. The buckle is 20 high on a belt of 16 and stands out by 2 above and
    // below.
    pen.mirrored(0, () => plush(pen, 'M22 84L54 92L38 116L44 124L2 156Z', '#e8c894'));
    plush(pen, roundRect(-66, 156, 132, 16, 6), '#8a6038');
    pen.wire(roundRect(-11, 154, 22, 20, 4), 4.5, { lift: 0.15 });
  },
};

export const BOSS_CAT: Mascot = {
  fur: '#fff2e4',
  head: HEADS.tufted,
  nose: '#ff8aa8',
  brow: null,
  cloth: '#6a2cb0',
  cuff: '#fffaf6',
  trousers: '#4a1c88',
  shoes: DARK,
  pads: '#ff9cb8',
  // The callback receives which side it is drawing, so the ears can differ. The orange one goes
  // with the patch that markings tints on the head.
  ears: pen => pen.mirrored(0, side => pointedEar(pen, side === 1 ? '#f09840' : '#fff2e4', '#ffb4c8')),
  markings: pen => tint(pen, ellipse(76, -60, 62, 52), '#f8a850', 2),
  snout(pen) {
    whiskers(pen, '#a08890');
    pen.at({ y: -6 }, () => shades(pen, GOLD, '#58186c'));
  },
  back(pen) {
    plush(pen, 'M-44 90C-90 110 -110 170 -116 216Q0 232 116 216C110 170 90 110 44 90Z', '#c01836');
  },
  dress(pen) {
    plush(pen, 'M-30 84H30L0 176Z', DARK);
    // Thirteen is odd, so one bead falls at the bottom of the chain, at (0, 140). The medallion
    // drawn next has its top at y = 141 and hangs from that bead.
    for (const { x, y } of stations('M-40 92C-36 156 36 156 40 92', 13)) bead(pen, x, y, 6, GOLD);
    pen.part(circle(0, 162, 21), { bevel: 5, lift: 0.14 });
    gem(pen, 0, 162, 10, 12, { material: DIAMOND });
  },
};
