// The board itself: red lacquer between two pillars, under a plate for the title.

import { box } from '../../../app/common/box.ts';
import { DRAGON_CANVAS, DRAGON_TEXTS } from '../../../app/common/likeboard/geometry.ts';
import {
  bead,
  circle,
  GOLD,
  gem,
  JADE,
  leaf,
  PALE_GOLD,
  type Pen,
  plate,
  ROSE_QUARTZ,
  RUBY,
  roundRect,
  scroll,
  spread,
  star,
  swell,
  WINE,
} from '../../kit/index.ts';
import { carvedLotus, curledCloud } from '../../motifs/flowers.ts';
import { RANK_LIVERIES } from '../../motifs/livery.ts';
import { cartouche, palmette } from '../../motifs/regalia.ts';
import { flamingPearl } from '../../motifs/serpent-dragon.ts';

/**
 * The axis of the board. Within a mirror round it, x is a distance from this line, not a canvas
 * position.
 */
const MIDDLE = DRAGON_CANVAS.width / 2;
/**
 * Fill, clip, inner shade and rim all use this one outline, so they stay aligned when it changes.
 */
const FACE = roundRect(112, 410, 800, 1010, 30);

/** The face of a bronze drum: a sun in rings of rays and dots. */
function drumPattern(pen: Pen, x: number, y: number): void {
  // The last two digits are the opacity, about 16%, so the pattern is only a faint glow on the
  // lacquer.
  const line = '#ffb84a2a';
  pen.fill(star(x, y, 150, 60, 14), line);
  // The radii come in pairs that leave bands between them for the marks below. The rings at 172
  // and 214 hold the small circles at 193, and those at 226 and 290 hold the rays from 232 to 284.
  // A radius changed here needs its marks moved too.
  for (const radius of [160, 172, 214, 226, 290, 302, 344, 356, 420, 432])
    pen.stroke(circle(x, y, radius), line, 3);
  pen.around(x, y, 56, () => {
    pen.stroke(circle(193, 0, 7) + circle(323, 0, 11), line, 3);
    pen.fill('M232 -12L284 0L232 12ZM362 -19L414 0L362 19Z', line);
  });
}

/**
 * Draws the right-hand pillar only, in distances from MIDDLE, so it must be called inside the
 * mirror that panel sets up.
 */
function pillar(pen: Pen): void {
  const x = 428;
  pen.part(roundRect(x - 27, 400, 54, 1020, 10), { material: RUBY, lift: 0.06, bend: 0.05, shadow: 12 });
  for (const y of spread(9, 500, 1260)) {
    pen.part(swell(`M${x - 27} ${y + 60}C${x - 22} ${y + 30} ${x + 22} ${y + 30} ${x + 27} ${y}`, 4.5), {
      lift: 0.12,
    });
    for (const turn of [-1.7, 1.44]) pen.at({ x, y: y + 30, turn }, () => leaf(pen, 36, 7, { lift: 0.12 }));
  }
  // The clasps come after the twisted bands and leaves, which pass underneath them.
  for (const y of [470, 884, 1350]) {
    pen.part(roundRect(x - 34, y - 22, 68, 44, 8), { bevel: 10, lift: 0.08 });
    for (const edge of [-24, 24]) pen.wire(`M${x - 33} ${y + edge}h66`, 11, { lift: 0.12 });
    gem(pen, x, y, 13, 13, { material: JADE });
  }
  pen.at({ x: x - 6, y: 1420, scale: [-0.95, 0.95] }, () => curledCloud(pen, { material: PALE_GOLD }));
}

/**
 * The plate follows the title's height and greatest width from DRAGON_TEXTS, but the pearls,
 * lotuses and scrolls stand at fixed heights. If the title moves, these must be moved by hand.
 */
function titlePlate(pen: Pen): void {
  const { y, maxWidth } = DRAGON_TEXTS.title;
  // This first mirrored group lies behind the plate, which hides the inner ends of the scrolls;
  // the second group lies on top of it.
  pen.mirrored(MIDDLE, () => {
    pen.at({ x: 428, y: 340, scale: 0.9 }, () => flamingPearl(pen, 22, GOLD, JADE));
    pen.at({ x: 428, y: 404, scale: 0.55 }, () => carvedLotus(pen, GOLD, PALE_GOLD));
    pen.at({ x: 250, y: 478, turn: 0.2, scale: [1, -1] }, () => scroll(pen, 240, 7));
    pen.at({ x: 250, y: 474, turn: -0.15, scale: -1 }, () => scroll(pen, 200, 6));
  });
  plate(pen, cartouche(box(MIDDLE - maxWidth / 2 - 8, y - 58, maxWidth + 16, 116), 52), WINE, 15);
  pen.stroke(cartouche(box(MIDDLE - maxWidth / 2, y - 44, maxWidth, 88), 34), '#f3bd3e80', 2);
  pen.mirrored(MIDDLE, () => {
    gem(pen, 402, y, 15, 21);
    // The beads are 38.75 apart and start 20 from the axis, so the two halves leave a middle gap
    // of 40 and the row looks even.
    for (const x of spread(9, 20, 330)) bead(pen, x, y - 58, 6);
    gem(pen, 250, 466, 11, 11, { material: JADE });
  });
}

export function panel(pen: Pen): void {
  pen.fill(FACE, pen.radial(MIDDLE, 660, 820, '#b3141f', '#760a17', '#42040f', '#2c020a'));
  // The clip cuts the drum's outer rings, whose radius of 432 is more than half the face's width
  // of 800. It also halves the wide stroke, leaving a soft shade along the inside of the edge.
  pen.clipped(FACE, () => {
    drumPattern(pen, MIDDLE, 670);
    pen.stroke(FACE, '#14000499', 50, { blur: 20 });
  });
  // The rim has to stay outside the clip, or its outer half would be lost.
  pen.wire(FACE, 20, { lift: 0.1, bend: 0.05, shadow: 8 });
  pen.stroke(roundRect(134, 432, 756, 966, 18), '#f3bd3e90', 2.5);
  plate(pen, roundRect(676, 1250, 204, 72, 22), WINE, 6);
  plate(pen, cartouche(box(236, 1330, 552, 56), 30), WINE, 5);
  pen.mirrored(MIDDLE, () => {
    pillar(pen);
    pen.at({ x: 190, y: 1424, turn: -0.1, scale: [1, -1] }, () => scroll(pen, 220, 7));
    pen.at({ x: 40, y: 1446, turn: -0.14 }, () => scroll(pen, 200, 7));
  });
  // The title comes after the pillars because its lotuses and pearls sit on their heads.
  titlePlate(pen);
  pen.at({ x: MIDDLE, y: 1466, scale: 0.72 }, () => carvedLotus(pen, GOLD, ROSE_QUARTZ));
  pen.at({ x: MIDDLE, y: 1464 }, () => palmette(pen, 24, RANK_LIVERIES[1]));
}
