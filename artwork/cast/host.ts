// Morvantine, the made-up streamer of the samples.
import { ellipse, gloss, leafWidth, matte, type Pen, roundRect, star, swell } from '../kit/index.ts';
import { type Mascot, plush } from '../mascot/index.ts';

const HAIR = '#4a2c50';
/**
 * A different tone from the `SKIN` that the monks export, so changing one leaves the other as it
 * is.
 */
const SKIN = '#ffdcc0';

/**
 * The band ends at x 116 on either side, and the cups, drawn afterwards from x 98 to 138, cover
 * those ends.
 */
function headphones(pen: Pen): void {
  pen.wire('M-116 0C-136 -168 136 -168 116 0', 15, { material: gloss('#f4f0ff') });
  pen.mirrored(0, () => {
    pen.part(roundRect(98, -24, 40, 76, 20), { material: gloss('#e8304c') });
    pen.wire('M132 -4V32', 9, { lift: 0.14 });
  });
}

export const HOST: Mascot = {
  fur: SKIN,
  iris: '#b0602c',
  brow: HAIR,
  cloth: '#e0283c',
  cuff: '#ffd060',
  trousers: '#342c58',
  shoes: '#fff6f0',
  // The hair is split in two: this mass is the back of it, and the separate locks in `hat` are the
  // front.
  ears: pen => plush(pen, ellipse(0, -28, 120, 96), HAIR),
  hat(pen) {
    const locks = [
      'M-70 -84Q-112 -50 -102 16',
      'M74 -82Q112 -46 103 14',
      'M30 -104Q88 -84 88 -22',
      'M20 -108Q-74 -100 -84 -20',
      'M24 -108Q56 -76 46 -38',
      'M26 -108Q-36 -92 -44 -36',
      'M26 -110Q-4 -76 4 -24',
    ];
    // Locks are painted in list order, so a later one lies over an earlier one. The headphones
    // follow, to press on the finished hair.
    for (const lock of locks)
      plush(pen, swell(lock, leafWidth(23)), '#64406c', { profile: 'ridge', lift: 0.06 });
    headphones(pen);
  },
  dress(pen) {
    pen.part(star(0, 152, 22, 10), { profile: 'chisel', lift: 0.18 });
    pen.wire('M-60 188Q0 208 60 188', 8, { material: matte('#ffd060') });
  },
  collar: pen => pen.mirrored(0, () => plush(pen, 'M0 96C8 126 52 118 54 86Z', '#fff6f0')),
};
