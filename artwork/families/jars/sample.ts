// The designer's sample: the name, the jar and the figure each fill the region that the guide lights up.

import { box } from '../../../app/common/box.ts';
import { HOST } from '../../cast/host.ts';
import {
  GOLD,
  gem,
  JADE,
  letters,
  loadEmoji,
  material,
  PALE_GOLD,
  type Picture,
  paint,
  plate,
  RUBY,
  scroll,
  seeded,
  spread,
  WINE,
  write,
} from '../../kit/index.ts';
import { ARMS, drawMascot } from '../../mascot/index.ts';
import { curledCloud } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { cartouche, palmette } from '../../motifs/regalia.ts';
import { dragonBody, dragonHead, dragonLeg } from '../../motifs/serpent-dragon.ts';
import { glassWall } from './vessel.ts';

/**
 * The metal slot holds reds, which colours the dragon's main parts; the palmette further down
 * swaps gold back in.
 */
const RED_DRAGON: Livery = {
  metal: material('#280004 #780810 #c81820 #f04830 #ffa070 #fff4e0'),
  pale: PALE_GOLD,
  jewel: GOLD,
  accent: JADE,
};
const OUTER =
  'M190 300C190 370 84 380 84 600C84 820 150 912 300 920H724C874 912 940 820 940 600C940 380 834 370 834 300Z';
/**
 * Runs about 30 inside OUTER: 30 at the neck, 28 at the widest point and 32 at the base. That gap
 * is the thickness of the glass, so both outlines have to change together.
 */
const INNER =
  'M220 300C220 390 112 396 112 600C112 800 170 880 304 888H720C854 880 912 800 912 600C912 396 804 390 804 300Z';
const GIFTS = ['rose', 'wrapped-gift', 'gem-stone', 'sparkling-heart', 'crown', 'glowing-star', 'doughnut'];

export async function sampleJar(): Promise<Picture> {
  // Loaded up front because the paint callback is synchronous and cannot await. Promise.all keeps
  // the order of GIFTS and fails as a whole if one image fails.
  const gifts = await Promise.all(GIFTS.map(name => loadEmoji(name, 256)));
  // A fixed seed repeats the same scatter on each run. Adding or reordering the draws below shifts
  // the gifts that follow.
  const chance = seeded(5);
  return paint(1024, 1024, pen => {
    pen.fill(INNER, pen.radial(512, 760, 460, '#ffb84070', '#c0202030'));
    for (const [row, y] of [670, 745, 820].entries()) {
      for (const [index, x] of spread(8, 220 + row * 12, 800 - row * 12).entries()) {
        const place = { x, y: y + chance.between(-16, 16), turn: chance.between(-0.5, 0.5) };
        // Eight places share seven gifts, so the last in a row repeats the first. The offset of 3
        // makes the rows start at indexes 0, 3 and 6. The box is centred on the origin, so a gift
        // turns about its middle.
        pen.at(place, () => pen.image(gifts[(index + row * 3) % gifts.length]!, box(-56, -56, 112, 112)));
      }
    }
    glassWall(
      pen,
      OUTER,
      INNER,
      ['#ffd890', '#e04030'],
      ['M850 440Q892 500 890 590', 'M820 450Q850 500 852 550'],
    );
    pen.wire('M250 930H774', 34, { lift: 0.1, bend: 0.05 });
    // The flip makes the body's x values negative: its path starts at (620, 900) in the picture
    // and ends at (300, 470), where the head drawn later covers it.
    pen.at({ scale: [-1, 1] }, () =>
      dragonBody(
        pen,
        'M-620 900C-540 850 -470 920 -330 890C-190 856 -250 740 -180 680C-80 590 -130 450 -300 470',
        48,
        RED_DRAGON,
      ),
    );
    pen.at({ x: 190, y: 660, turn: -0.9, scale: [-0.95, 0.95] }, () => dragonLeg(pen, RED_DRAGON));
    pen.at({ x: 330, y: 480, turn: 0.12, scale: [-1.12, 1.12] }, () => dragonHead(pen, RED_DRAGON));
    for (const [x, scale] of [
      [200, 1],
      [440, 0.75],
    ] as const)
      pen.at({ x, y: 908 + (x - 200) / 9, scale }, () => curledCloud(pen, { material: PALE_GOLD }));
    pen.mirrored(512, () => pen.at({ x: 30, y: 132, turn: 0.14 }, () => scroll(pen, 250, 8)));
    plate(pen, cartouche(box(120, 140, 784, 176), 60), WINE, 20);
    pen.mirrored(512, () => gem(pen, 440, 228, 18, 26));
    pen.at({ x: 512, y: 138, scale: [1, -1] }, () =>
      palmette(pen, 48, { ...RED_DRAGON, metal: GOLD, jewel: RUBY }),
    );
    const name = { text: 'Morvantine', x: 512, y: 276, size: 136, font: 'serif', maxWidth: 730 } as const;
    // A wider dark copy, 6 lower, goes under the raised letters and shows around them as outline
    // and shadow. Both spread the same base, so they stay aligned.
    write(pen, { ...name, y: name.y + 6, grow: 6 }, '#3a1000');
    letters(pen, { ...name, grow: 2 }, { bevel: 6, lift: 0.2 });
    pen.at({ x: 864, y: 738, scale: 0.94 }, () =>
      drawMascot(pen, HOST, {
        arms: [ARMS.raised, ARMS.down],
        legs: 'stand',
        eyes: ['open', 'happy'],
        mouth: 'laugh',
        tilt: 0.1,
      }),
    );
  });
}
