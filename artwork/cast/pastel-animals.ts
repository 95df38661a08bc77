// The pastel animals of the honour frames, each with the treat of its name.
import { ellipse, leafWidth, swell } from '../kit/index.ts';
import {
  candy,
  HEADS,
  longEar,
  type Mascot,
  plush,
  pointedEar,
  roundEar,
  tail,
  tint,
  whiskers,
} from '../mascot/index.ts';
import { bow, softStar } from '../props/presents.ts';
import { largeDaisy, largeStrawberry, peach } from '../props/treats.ts';
import { BUNNY } from './costumed.ts';

export const VIOLET_FOX: Mascot = {
  fur: '#bc98fa',
  head: HEADS.tufted,
  iris: '#9040e8',
  nose: '#4a2470',
  brow: '#fff4ff',
  paws: '#fff6ff',
  // The ear and its two tufts share one transform, so they shift, turn and grow together. The
  // tufts follow the ear because they lie on it.
  ears: pen =>
    pen.mirrored(0, () =>
      pen.at({ x: -14, y: 14, turn: 0.08, scale: 1.2 }, () => {
        pointedEar(pen, '#9c70ec', '#ffd8f4');
        for (const lock of ['M62 -66Q60 -88 74 -102', 'M72 -60Q78 -78 90 -86'])
          plush(pen, swell(lock, leafWidth(8)), '#fff6ff', { shadow: 2 });
      }),
    ),
  markings(pen) {
    pen.fill('M-140 6C-90 -6 -70 50 -30 38Q-10 30 0 22Q10 30 30 38C70 50 90 -6 140 6V110H-140Z', '#fff6ff', {
      blur: 1.5,
    });
    pen.at({ y: -52 }, () => candy(pen, softStar(19), '#ffe070'));
  },
};

export const CLOUD_PUPPY: Mascot = {
  fur: '#fffaf2',
  iris: '#3888e0',
  nose: '#383050',
  brow: '#88b0e0',
  pads: '#ffa8bc',
  markings: pen => tint(pen, ellipse(58, 0, 46, 54), '#b8dcff', 2),
  // The drooping ears are part of `hat`, not of `ears`, so that they hang in front of the head.
  // `drawPortrait` shows the difference: it paints `ears` before shoulders and head.
  hat(pen) {
    pen.mirrored(0, () =>
      plush(pen, 'M56 -88C110 -104 150 -40 146 20C142 56 104 52 98 16C94 -20 84 -60 56 -88Z', '#8cc4f8'),
    );
    for (const lock of ['M-4 -84Q-20 -104 -8 -122', 'M2 -84Q10 -104 28 -110'])
      plush(pen, swell(lock, leafWidth(9)), '#fffaf2', { shadow: 2 });
  },
  back: pen => tail(pen, 'M-40 186C-100 190 -116 170 -118 146', 13, '#8cc4f8'),
  collar(pen) {
    plush(pen, 'M-56 84H56Q34 124 0 146Q-34 124 -56 84Z', '#4098f0');
    pen.at({ y: 116 }, () => candy(pen, softStar(14), '#ffe070'));
  },
};

export const HONEY_BEAR: Mascot = {
  fur: '#d0904c',
  nose: '#50281c',
  ears: pen => pen.mirrored(0, () => roundEar(pen, '#d0904c', '#ffd8a8')),
  // The pale snout is a raised plush shape, not a flat tint like the puppy's eye patch.
  markings: pen => plush(pen, ellipse(0, 54, 42, 34), '#ffecc8', { shadow: 2 }),
  hat: pen => largeDaisy(pen, { x: 56, y: -82, scale: 0.32 }),
};

export const PEACH_CAT: Mascot = {
  fur: '#fff2dc',
  head: HEADS.tufted,
  iris: '#48b078',
  nose: '#ff8a98',
  brow: null,
  ears: pen => pen.mirrored(0, () => pointedEar(pen, '#ffbc88', '#ffd8d0')),
  markings: pen =>
    pen.mirrored(0, side => {
      // The forehead stripe lies on the mirror line, so both passes would paint it in the same
      // place. Only one side adds it, and the other adds an empty path. Despite its name it is
      // separate from the mascot's `brow` setting above.
      const brow = side === 1 ? swell('M0 -96V-40', leafWidth(9)) : '';
      // All stripes of one side are joined into a single path and tinted in one go.
      tint(
        pen,
        brow +
          ['M28 -94L22 -52', 'M120 -6L84 2', 'M112 -30L82 -18']
            .map(stripe => swell(stripe, leafWidth(7)))
            .join(''),
        '#ffb888',
      );
    }),
  snout: pen => whiskers(pen, '#c88860'),
  hat: pen => peach(pen, { x: 70, y: -74, turn: 0.4, scale: 0.34 }),
};

/**
 * Whatever is not overridden here comes from `BUNNY`: collar, tail and most colours change along
 * with it. The `dress` below replaces the bunny's skirt, trim and heart altogether.
 */
export const BERRY_RABBIT: Mascot = {
  ...BUNNY,
  cloth: '#ff6c94',
  // Stretching by 1.2 about the origin would also lift the roots of the ears. The shift of 14
  // makes up for it: a point at y -70 goes to -84 and back to -70, so only what lies above that
  // moves up.
  ears: pen =>
    pen.mirrored(0, side =>
      pen.at({ y: 14, scale: [1, 1.2] }, () => longEar(pen, BUNNY.fur, '#ffb0cc', side === 1 ? 0.35 : -0.05)),
    ),
  hat(pen) {
    // Bow and strawberry share nearly the same place and turn, so the fruit sits on the knot.
    bow(pen, { x: -58, y: -74, turn: -0.5, scale: 0.8 }, '#ff6ca4');
    largeStrawberry(pen, { x: -58, y: -72, turn: -0.5, scale: 0.26 });
  },
  dress: pen => plush(pen, ellipse(0, 164, 42, 36), '#fffaf6'),
};
