// The great temple at sunrise. What matters lies in the middle, since pages crop the poster to their own shape.

import { waving } from '../../cast/acts.ts';
import { NOVICE } from '../../cast/monks.ts';
import { type Pen, type Picture, paint, seeded, sparkle } from '../../kit/index.ts';
import { figure } from '../../mascot/index.ts';
import { lotus, lotusLeaf, lotusPetal } from '../../props/blossoms.ts';
import { cloudBank } from '../../props/temple-clouds.ts';

const [WIDTH, HEIGHT] = [1200, 800];
const ALL = `M0 0H${WIDTH}V${HEIGHT}H0Z`;

function sunrise(pen: Pen): void {
  pen.fill(ALL, pen.radial(600, 230, 820, '#ffc878', '#d8484c', '#84205c', '#441454', '#1c0c3c'));
  // Twenty-four wedges, one every 15 degrees, start from the sun's centre. The colour has faded
  // out at 720, before the wedge ends at 900, so no hard edge shows.
  pen.around(600, 230, 24, () =>
    pen.fill('M0 0L-55 -900H55Z', pen.linear([0, 0], [0, -720], '#ffe0a050', '#fff6d000')),
  );
  const chance = seeded(2);
  // The ranges go from far to near, since each one covers the foot of the one before.
  for (const [foot, colour] of [
    [560, '#8c3064'],
    [660, '#5c1c54'],
    [780, '#341040'],
  ] as const) {
    for (let x = -40; x < WIDTH + 80; x += chance.between(70, 130)) {
      // Peaks rise with their distance from the middle, which leaves a valley round the sun: x 100
      // adds 130 to the height, x 600 nothing.
      const top = foot - chance.between(70, 170) - Math.abs(x - 600) * 0.26;
      const peak = `M${x - 110} ${HEIGHT}C${x - 70} ${foot - 60} ${x - 66} ${top} ${x} ${top}S${x + 56} ${foot - 60} ${x + 110} ${HEIGHT}Z`;
      pen.fill(peak, colour);
    }
    // This haze goes on after each range, so it veils that range and those behind but not the
    // nearer ones.
    pen.fill(ALL, pen.linear([0, foot - 220], [0, foot + 60], '#ffb06000', '#ff886040'));
  }
}

export function poster(temple: Picture): Picture {
  const novice = figure(560, pen => waving(pen, { mascot: NOVICE, accent: '#ffe9a0' }));
  const chance = seeded(6);
  const draw = (pen: Pen) => {
    sunrise(pen);

    pen.image(temple, { x: 230, y: 22, width: 740, height: 740 });
    // The banks come after the temple to hide its foot, and before the novice so that he stands in
    // front.
    for (const x of [170, 1030, 600]) cloudBank(pen, { x, y: x === 600 ? 790 : 750, scale: 0.75 });
    pen.image(novice, { x: 110, y: 450, width: 300, height: 300 });
    lotusLeaf(pen, { x: 980, y: 722, scale: 1.25 });
    lotus(pen, { x: 980, y: 712, scale: 0.95 });
    for (let count = 0; count < 18; count++) {
      // Odd counts go right and even ones left, at least 290 from the middle, which keeps petals
      // off the temple's centre.
      const x = 600 + (count % 2 ? 1 : -1) * chance.between(290, 570);
      pen.at({ x, y: 40 + count * 23, turn: chance.between(0, 6), scale: chance.between(0.2, 0.36) }, () =>
        lotusPetal(pen),
      );
      sparkle(pen, 600 + (x - 600) * chance.between(0.5, 1), chance.between(30, 420), chance.between(7, 18));
    }
  };
  return paint(WIDTH, HEIGHT, draw);
}
