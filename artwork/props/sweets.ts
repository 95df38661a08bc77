// Sweets and cakes. What stands, stands on the origin; the rest lies round it.
import {
  angles,
  bead,
  circle,
  ellipse,
  gloss,
  type Pen,
  polar,
  polyline,
  roundRect,
  seeded,
  spread,
  stations,
  strewn,
  swell,
} from '../kit/index.ts';
import { candy, lineOf, plush } from '../mascot/index.ts';

export const PASTELS = ['#ff8cb8', '#ffc870', '#fff088', '#88e4b8', '#84c8ff', '#bc9cff'] as const;
/**
 * Indices wrap round, so 6 gives the first colour again. The index must be a whole number from 0
 * up, as a negative one would find nothing.
 */
export const pastel = (index: number): string => PASTELS[index % PASTELS.length]!;

export function strawberry(pen: Pen): void {
  candy(pen, 'M0 -20C26 -30 32 0 14 20Q0 36 -14 20C-32 0 -26 -30 0 -20Z', '#f8344c');
  for (const [x, y] of [
    [-14, -4],
    [0, -4],
    [14, -4],
    [-8, 8],
    [8, 8],
    [0, 19],
  ] as const)
    pen.fill(ellipse(x, y, 1.3, 2.2), '#fff0a0');
  // The leaf is drawn pointing down and turned about the top of the berry. Turns up to 1.3 fan it
  // out to the sides, while Math.PI points it straight up, like a stalk.
  for (const turn of [-1.3, 1.3, -0.6, 0.6, 0, Math.PI])
    pen.at({ y: -22, turn, scale: 0.5 }, () =>
      plush(pen, 'M0 0Q14 14 0 32Q-14 14 0 0Z', '#48c060', { shadow: 2 }),
    );
}

export function lollipop(pen: Pen, colour: string, stick = 90): void {
  pen.wire(`M0 0V${-stick}`, 6, { material: gloss('#fff8f0') });
  pen.at({ y: -stick }, () => {
    candy(pen, circle(0, 0, 34), '#fffafc');
    // The coil winds outwards from radius 2 to 29 over 15 radians, about 2.4 turns. Turns lie some
    // 11 apart and the band is 7 wide, so white shows between them, and its outer edge at 32.5
    // stays on the disc of 34.
    const coil = spread(120).map(share => polar(0, 0, 2 + share * 27, share * 15));
    pen.wire(polyline(coil), 7, { material: gloss(colour), shadow: 1, lift: 0.06 });
  });
}

export function bonbon(pen: Pen, colour: string): void {
  // The wrapper's ends begin at x = 12, inside the body's half width of 18, so the body drawn
  // after them hides the joint.
  pen.mirrored(0, () => candy(pen, 'M12 0L32 -14Q28 -5 34 0Q28 5 32 14Z', colour));
  candy(pen, ellipse(0, 0, 18, 14), colour);
  pen.clipped(ellipse(0, 0, 17, 13), () =>
    pen.stroke('M-14 14L-6 -14M-3 14L5 -14M8 14L16 -14', '#ffffffb0', 3.5),
  );
}

/** A white rope with stripes wound round it. */
export function candyRope(pen: Pen, curve: string, half: number, colour: string, stripes: number): void {
  // This stroke is 2 wider than the rope laid over it, which leaves a rim of 1 on either side.
  pen.stroke(curve, lineOf(colour), 2 * half + 2);
  pen.wire(curve, 2 * half, { material: gloss('#fffafc', colour), lift: 0.06 });
  for (const place of stations(curve, stripes, 0.004, 0.99)) {
    // The stripe is drawn from -1 to 1 across the rope and scaled by `half`, so it spans the full
    // width at any thickness. Its top is shifted against its bottom, which makes it look wound.
    pen.at({ ...place, scale: half }, () => pen.fill('M-1 1L-.1 -1H.9L0 1Z', colour, { mode: 'multiply' }));
  }
}

export function sprinkles(pen: Pen, curve: string, count: number, reach: number): void {
  // The count is also the seed, so the same count scatters the same way in each run. The draws
  // depend on their order: one more call to `chance` would move the sprinkles after it.
  const chance = seeded(count);
  for (const [index, { x, y }] of stations(curve, count).entries()) {
    pen.at({ x, y: y + chance.between(-reach, reach), turn: chance.between(0, 3) }, () =>
      pen.wire('M-2.5 0H2.5', 3, { material: gloss(pastel(index)), shadow: 1 }),
    );
  }
}

/** Icing that hangs in drops from y = 0, `2 * half` wide. */
export function icing(pen: Pen, half: number, drop: number, colour: string): void {
  // A count of 0 would make the step infinite, so `half` must be at least 9.5. A half width of 98
  // gives count 5, step 9.8 and ten drips.
  const count = Math.round(half / 19);
  const step = half / count / 2;
  const drips = spread(count * 2, 0, count * 2 - 1).map(index => {
    // The sine makes the drips uneven yet repeatable, with control depths between 0.4 and 1 of
    // `drop`. The curve reaches three quarters of that, so a drop of 22 hangs 16.5 at most.
    const depth = drop * (0.7 + 0.3 * Math.sin(index * 2.4));
    // Drips run from right to left. Each one moves 1.6 steps for the drop and 0.4 for the notch,
    // so ten of them at step 9.8 cover 196, exactly twice a half width of 98, and end under the
    // left edge.
    return `c0 ${depth} ${-step * 1.6} ${depth} ${-step * 1.6} 0q${-step * 0.2} -3 ${-step * 0.4} 0`;
  });
  candy(pen, `M${-half} 0q0 -8 10 -8H${half - 10}q10 0 10 8v4${drips.join('')}Z`, colour);
}

export function cream(pen: Pen, colour: string): void {
  for (const [y, half] of [
    [-8, 30],
    [-22, 23],
    [-34, 15],
  ] as const)
    plush(pen, ellipse(0, y, half, 11), colour, { shadow: 3 });
  plush(pen, 'M-9 -38Q-2 -46 4 -56Q12 -44 8 -37Z', colour, { shadow: 0 });
}

export function cupcake(pen: Pen, paper: string, topping: string): void {
  plush(pen, 'M-30 -36H30L22 0H-22Z', paper);
  // The pleats are 1.3 times as far apart at the top as at the foot, to follow the flare of the
  // paper.
  for (const x of spread(6, -18, 18)) pen.stroke(`M${x * 1.3} -34L${x} -2`, '#ffffff90', 2);
  // The cream's tip at -56 comes to about y = -82 after scaling and shifting, which is why the
  // cherry sits at -80. A change of scale here has to move the cherry and the sprinkles too.
  pen.at({ y: -32, scale: [1.12, 0.9] }, () => cream(pen, topping));
  sprinkles(pen, 'M-24 -40L22 -44L-14 -54L12 -60', 9, 2);
  bead(pen, 2, -80, 8, gloss('#f02848'));
}

export function macaron(pen: Pen, colour: string): void {
  plush(pen, roundRect(-25, -12, 50, 12, 6), colour);
  plush(pen, roundRect(-23, -18, 46, 8, 4), '#fff8ec', { shadow: 2 });
  plush(pen, 'M-25 -18C-28 -36 28 -36 25 -18Q0 -14 -25 -18Z', colour, { shadow: 2 });
}

export function tieredCake(pen: Pen): void {
  for (const [y, half, sponge, glaze] of [
    [0, 96, '#ffe0a8', '#ff8cb4'],
    [-52, 68, '#ffb8d0', '#fffaf4'],
    [-100, 42, '#ffe0a8', '#98e4c8'],
  ] as const) {
    // A tier stands on its y and is 52 high. The second starts at -52, just on the first, and the
    // third at -100, sunk 4 into the second. The top is at -152, where the candles begin.
    plush(pen, roundRect(-half, y - 52, 2 * half, 52, 9), sponge, { bevel: 16 });
    pen.stroke(`M${2 - half} ${y - 17}H${half - 2}`, '#fffaf4', 5);
    pen.at({ y: y - 46 }, () => icing(pen, half + 2, 22, glaze));
    // The number of beads follows the width, 19 for the lowest tier. They lie about 10 apart and
    // are 9.2 wide, so they nearly touch.
    for (const x of spread(Math.round(half / 5), 4 - half, half - 4)) bead(pen, x, y - 3, 4.6);
  }
  // The berries belong on the ledges: 82 lies between the half widths 68 and 96, and 55 between 42
  // and 68.
  strewn(
    pen,
    [
      [-82, -64, 0.5],
      [82, -64, 0.5],
      [-55, -112, 0.46],
      [55, -112, 0.46],
    ],
    strawberry,
  );
  for (const [index, x] of [-22, 0, 22].entries()) {
    candyRope(pen, `M${x} -152v-22`, 3.4, pastel(index * 2), 3);
    // The glow fades to full transparency at its own radius, so the circle shows no edge. It goes
    // under the flame.
    pen.fill(circle(x, -188, 18), pen.radial(x, -188, 18, '#ffe890c0', '#ffe89000'));
    pen.part(`M${x} -200q11 18 0 21q-11 -3 0 -21Z`, {
      material: gloss('#ffc028', '#ff5000'),
      shadow: 0,
      lift: 0.1,
    });
  }
}

function tower(pen: Pen, height: number, half: number, roof: string): void {
  plush(pen, roundRect(-half, -height, 2 * half, height, 4), '#fff0f4');
  const cone = `M${-half - 7} ${-height}Q${-half * 0.3} ${-height - half} 0 ${-height - half * 2.5}Q${half * 0.3} ${-height - half} ${half + 7} ${-height}Z`;
  // The pole starts a little below the tip of the roof and is drawn before it, so the roof hides
  // its foot.
  pen.stroke(`M0 ${-height - half * 2.3}v-20`, '#e8a838', 2);
  pen.at({ y: -height - half * 2.3 - 20 }, () => candy(pen, 'M1 0Q10 -2 20 5Q10 8 1 11Z', '#ff5c98'));
  candy(pen, cone, roof);
  pen.clipped(cone, () => {
    for (const rise of [0.4, 1, 1.6])
      pen.stroke(swell(`M${-half} ${-height - half * rise + 8}l${2 * half} -14`, 1), '#ffffffa0', 2);
  });
  // The icing is drawn at 0.6, so its width is divided by 0.6 first. A tower of half width 26 asks
  // for 53.3 and gets 32, while the drop of 14 shrinks to 8.4.
  pen.at({ y: -height + 3, scale: 0.6 }, () => icing(pen, (half + 6) / 0.6, 14, '#ffffff'));
  const window = `M-7 ${-height + 40}v-13a7 7 0 0 1 14 0v13Z`;
  pen.fill(window, pen.linear([0, 18 - height], [0, 40 - height], '#fff4a0', '#ffa838'));
  pen.wire(window, 2.6, { material: gloss(roof), shadow: 1 });
}

/** Its gate is left open for a photo 58 above the origin. */
export function candyCastle(pen: Pen): void {
  pen.at({ y: -60 }, () => tower(pen, 92, 26, '#ff7cb4'));
  pen.mirrored(0, () => {
    // Battlements 14 wide stand 20 apart, which leaves gaps of 6. They reach down to -48, behind
    // the wall whose top is at -54, so the wall must follow them.
    for (const x of spread(8, 10, 150)) plush(pen, roundRect(x - 7, -66, 14, 18, 4), '#ffc4dc');
    // The wall starts at x = -2, so the two mirrored halves overlap in the middle and leave no
    // gap.
    plush(pen, roundRect(-2, -54, 160, 54), '#ffc4dc', { bevel: 5 });
    pen.stroke('M60 -36H156M60 -18H156M112 -52v16M100 -36v18M124 -36v18M112 -18v16', '#ffffff90', 1.4);
    pen.at({ x: 70 }, () => tower(pen, 122, 22, '#b090ff'));
    pen.at({ x: 150 }, () => tower(pen, 80, 20, '#70d0f0'));
  });
}

export function doughnutRing(pen: Pen): void {
  pen.stroke(circle(0, 0, 55), '#8a4820', 23);
  pen.wire(circle(0, 0, 55), 21, { material: gloss('#f0b060') });
  // The edge waves between radius 59 and 63. Eleven is a whole number of waves, so the end of the
  // line meets its start.
  const edge = angles(90).map(angle => polar(0, 0, 61 + 2 * Math.sin(angle * 11), angle));
  // The inner circle is a second outline in the same path, and the evenodd rule turns it into the
  // hole.
  pen.part(`${polyline(edge)}Z${circle(0, 0, 45)}`, {
    material: gloss('#ff8cb8'),
    rule: 'evenodd',
    lift: 0.06,
    shadow: 2,
  });
  sprinkles(pen, circle(0, 0, 53), 30, 3);
}
