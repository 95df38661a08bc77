// Sweets and toys with the detail that a large picture needs, each round its origin.
import {
  angles,
  bead,
  circle,
  ellipse,
  gloss,
  heart,
  leafWidth,
  matte,
  type Pen,
  type Place,
  type Point,
  polar,
  polygon,
  roundRect,
  spread,
  swell,
} from '../kit/index.ts';
import { candy, face, plush, tint } from '../mascot/index.ts';

const LEAF_GREEN = '#62c860';

export function largeStrawberry(pen: Pen, place: Place): void {
  pen.at(place, () => {
    candy(
      pen,
      'M0 -42C34 -56 60 -30 52 2C46 30 16 60 0 60C-16 60 -46 30 -52 2C-60 -30 -34 -56 0 -42Z',
      '#f8345c',
    );
    // The rows of seeds narrow with the fruit: four across 72 at the top, then three across 52,
    // two across 26 and one at the tip.
    for (const [y, count, reach] of [
      [-12, 4, 36],
      [8, 3, 26],
      [26, 2, 13],
      [44, 1, 0],
    ] as const) {
      for (const x of spread(count, -reach, reach))
        pen.part(ellipse(x, y, 2.8, 4.4), { material: matte('#ffeaa0'), shadow: 1.5 });
    }
    pen.wire('M0 -46Q0 -60 8 -66', 7, { material: matte('#48a048') });
    for (const turn of [0, 3.14, 0.7, 2.44, 1.57])
      pen.at({ y: -46, turn }, () =>
        plush(pen, swell(`M0 0H${40 - 14 * Math.sin(turn)}`, leafWidth(9)), LEAF_GREEN, { shadow: 2 }),
      );
  });
}

export function peach(pen: Pen, place: Place): void {
  const fruit = 'M0 -76C20 -56 74 -48 74 12C74 60 30 74 0 64C-30 74 -74 60 -74 12C-74 -48 -20 -56 0 -76Z';
  pen.at(place, () => {
    plush(pen, fruit, '#ffd8a8', { lift: 0.08 });
    // The blush reaches past the fruit, so it is clipped to the same outline that was filled
    // before.
    pen.clipped(fruit, () => tint(pen, ellipse(6, -46, 70, 62), '#ff94b0', 20));
    pen.fill(swell('M0 -70C-26 -30 -24 30 0 64', leafWidth(2.6)), '#e0606080', { blur: 0.8 });
    pen.fill(swell('M-56 6Q-54 -24 -34 -36', leafWidth(5)), '#ffffffb0', { blur: 1.5 });
    pen.mirrored(0, () =>
      plush(pen, swell('M0 64Q36 46 80 62', leafWidth(16)), LEAF_GREEN, { profile: 'ridge' }),
    );
  });
}

export function largeDaisy(pen: Pen, place: Place): void {
  pen.at(place, () => {
    // Ten petals reach from 16 to 100 from the middle. The centre has radius 32 and follows them
    // to cover their inner ends.
    pen.around(0, 0, 10, () => plush(pen, ellipse(58, 0, 42, 20), '#fffdf8'));
    candy(pen, circle(0, 0, 32), '#ffc428');
  });
}

export function largeBone(pen: Pen, place: Place): void {
  // The four knobs and the shaft are joined into one path, so the bone is drawn as a single shape.
  const knobs = [-46, 46].flatMap(x => [circle(x, -14, 19), circle(x, 14, 19)]).join('');
  pen.at(place, () => plush(pen, `${knobs}M-46 -14V14H46V-14Z`, '#fff2d8'));
}

export function largeBalloon(pen: Pen, place: Place, colour: string): void {
  pen.at(place, () => {
    candy(pen, 'M0 56L10 76H-10Z', colour);
    candy(pen, heart(0, 0, 72), colour);
  });
}

export function bee(pen: Pen, place: Place): void {
  const body = ellipse(0, 0, 58, 44);
  pen.at(place, () => {
    // Wings, sting and feelers come before the body, which hides the ends that reach into it.
    for (const turn of [0.6, 0])
      pen.at({ x: 6, y: -30, turn }, () => plush(pen, ellipse(0, -30, 20, 34), '#e0f4ff'));
    plush(pen, 'M52 -9L78 2L52 11Z', '#6a3c24');
    pen.stroke('M-36 -32Q-40 -54 -54 -58M-24 -38Q-22 -58 -32 -68', '#8a5430', 4);
    for (const [x, y] of [
      [-54, -58],
      [-32, -68],
    ] as const)
      bead(pen, x, y, 6, gloss('#ffb414'));
    plush(pen, body, '#ffd838');
    // The stripes are longer than the body is high and are clipped to it. Multiplying lets the
    // body's shading show through them.
    pen.clipped(body, () =>
      pen.stroke('M4 -46Q20 0 4 46M34 -46Q50 0 34 46', '#74482c', 15, { mode: 'multiply' }),
    );
    pen.at({ x: -26, y: -6, scale: 0.3 }, () => face(pen, { eyes: 'open', mouth: 'laugh' }, { brow: null }));
  });
}

/** `cells` are column and row in a grid of hexagons. */
export function honeycomb(pen: Pen, place: Place, cells: readonly Point[]): void {
  const radius = 44;
  pen.at(place, () => {
    for (const [index, [column, row]] of cells.entries()) {
      // Columns lie 1.5 radii apart, here 66, and rows √3 radii, about 76. Odd columns are moved
      // down by half a row so that the cells interlock. Math.abs is needed because -1 % 2 is -1,
      // which would move the columns left of the middle up instead.
      const [x, y] = [column * radius * 1.5, (row + (Math.abs(column) % 2) / 2) * radius * Math.sqrt(3)];
      const cell = polygon(angles(6).map(angle => polar(x, y, radius, angle)));
      // The first cell and every third one after it are darker and have a negative depth, so the
      // order of `cells` decides which ones those are.
      pen.part(cell, {
        material: gloss(index % 3 ? '#ffa810' : '#e88008', '#903000'),
        depth: index % 3 ? 0.7 : -0.6,
      });
      pen.wire(cell, 10, { material: matte('#ffe08c', '#b86010') });
    }
  });
}

export function honeyPot(pen: Pen, place: Place): void {
  pen.at(place, () => {
    // The dipper is drawn first, since the pot and its neck then hide the lower end of the stick.
    pen.wire('M10 -60L52 -136', 11, { material: matte('#c8884c') });
    for (const step of [0, 1, 2])
      pen.at({ x: 48 + step * 6, y: -128 - step * 11, turn: 0.5 }, () =>
        plush(pen, ellipse(0, 0, step === 1 ? 22 : 17, 7), '#e0a460'),
      );
    candy(pen, 'M-52 -56C-100 -20 -92 80 -40 84H40C92 80 100 -20 52 -56Z', '#e08448');
    plush(pen, roundRect(-64, -76, 128, 28, 14), '#f0a064');
    // The honey is one wire 22 wide: a bar along the rim and four runs of different length. It
    // follows the neck so that it flows over it.
    pen.wire('M-46 -72H46M-40 -70V-34M-14 -70V-46M32 -70V-22M8 -70V-56', 22, {
      material: gloss('#ffb414', '#a03c00'),
      lift: 0.1,
    });
    plush(pen, ellipse(0, 26, 46, 34), '#fff4dc');
    candy(pen, heart(0, 26, 22), '#ffb414');
  });
}

export function iceCream(pen: Pen, place: Place): void {
  const cone = 'M-56 0H56L6 160Q0 170 -6 160Z';
  // A scoop is a ball with five lumps along its lower edge, all in one path. The lumps rise
  // towards the sides to follow the ball: at radius 60 the middle one sits 47 below the centre and
  // the outer ones 34.
  const scoop = (y: number, radius: number, colour: string) =>
    plush(
      pen,
      circle(0, y, radius) +
        spread(5, -0.85, 0.85)
          .map(share => circle(share * radius, y + radius * (0.78 - share * share * 0.3), radius * 0.28))
          .join(''),
      colour,
    );
  pen.at(place, () => {
    plush(pen, cone, '#f4bc70');
    // One set of slanting lines is drawn and then mirrored, which makes the crossed pattern of a
    // wafer.
    pen.clipped(cone, () =>
      pen.mirrored(0, () =>
        pen.stroke(
          spread(8, -60, 130)
            .map(y => `M-60 ${y}l120 100`)
            .join(''),
          '#c07c34',
          3,
        ),
      ),
    );
    scoop(-34, 60, '#ffb490');
    // The stick stands between the two scoops in drawing order, so the upper one hides its foot.
    pen.wire('M10 -130L46 -186', 13, { material: matte('#c07c48') });
    scoop(-108, 49, '#fff6e4');
    peach(pen, { x: -4, y: -172, scale: 0.36 });
  });
}
