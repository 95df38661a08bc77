// The lion and the horned dragon from the front; the kỳ lân and the turtle from the side, looking left.
import {
  angles,
  bead,
  cabochon,
  circle,
  ellipse,
  facets,
  flame,
  gem,
  hornWidth,
  INK,
  type Look,
  leaf,
  leafWidth,
  type Material,
  PEARL,
  type Pen,
  polar,
  polygon,
  RUBY,
  roundRect,
  spread,
  stationAt,
  stations,
  swell,
  WINE,
} from '../kit/index.ts';
import type { Livery } from './livery.ts';
import { dragonHead } from './serpent-dragon.ts';

/** The right eye of a face from the front, its inner corner at the origin. */
function fierceEye(pen: Pen, iris: Material): void {
  const lids = 'M0 2Q8 -14 32 -13Q26 8 0 2Z';
  pen.stroke(lids, '#1a0602', 4);
  pen.part(lids, { material: iris, lift: 0.2, depth: 0.4, shadow: 0 });
  pen.fill(ellipse(16, -5, 3, 6.5), '#100');
  pen.fill(circle(13, -7, 1.6), '#fff');
}

const fang = (pen: Pen, curve: string, half: number) =>
  pen.part(swell(curve, hornWidth(half)), { material: PEARL, lift: 0.14, shadow: 2 });

/** With its mane it has a radius of 150. */
export function lionHead(pen: Pen, { metal, pale, jewel, accent }: Livery): void {
  // Rows run from the back to the front, each starting nearer the face with shorter locks. Root
  // plus length gives 62 + 92 = 154, then 126, then 98, so the tips of one row show beyond the
  // next. In the opposite order the long locks would cover the short ones.
  for (const [material, root, length, count] of [
    [jewel, 62, 92, 12],
    [metal, 54, 72, 11],
    [pale, 46, 52, 10],
  ] as const) {
    // The turns cover the right half, from nearly straight down at 1.5 to nearly straight up at
    // -1.42, and `mirrored` adds the left. Both ends stop short of a quarter turn, 1.57, so a lock
    // does not fall on its own mirror image.
    for (const turn of spread(count, 1.5, -1.42)) {
      const [x, y] = polar(0, 8, root, turn);
      pen.mirrored(0, () =>
        pen.at({ x, y, turn: turn + 0.1, scale: [1, -1] }, () =>
          flame(pen, length, length / 5.2, { material, lift: 0.08, shadow: 5 }),
        ),
      );
    }
  }
  const hide = { material: metal, lift: 0.1, depth: 0.6 };
  pen.mirrored(0, () => {
    pen.part(ellipse(54, -56, 19, 21), hide);
    pen.part(ellipse(54, -54, 10, 12), { material: jewel, depth: -0.6, shadow: 0 });
  });
  pen.part('M0 -62C40 -68 66 -40 64 0C62 30 44 50 34 76H-34C-44 50 -62 30 -64 0C-66 -40 -40 -68 0 -62Z', {
    ...hide,
    shadow: 10,
  });
  // The turns are paired about 1.57, straight down, and run from the outside in: 1 and 2.14 lie
  // 0.57 to either side, 1.3 and 1.84 lie 0.27. The middle leaf comes last and ends on top.
  for (const turn of [1, 2.14, 1.3, 1.84, 1.57])
    pen.at({ y: 76, turn }, () => leaf(pen, 44, 9, { material: pale, lift: 0.06 }));
  pen.part('M-30 44H30C32 104 -32 104 -30 44Z', { material: pale, lift: 0.02 });
  pen.part('M-24 40H24C25 92 -25 92 -24 40Z', { material: WINE, depth: -0.5, shadow: 0 });
  pen.part(ellipse(0, 70, 11, 8), { material: RUBY, lift: 0.14 });
  pen.mirrored(0, () => {
    // The fang hangs from y = 46 and comes before the muzzle, whose lower edge is near y = 54
    // there and so hides the root.
    fang(pen, 'M19 46Q20 60 15 70', 5);
    pen.part(swell('M58 -4Q46 18 28 26', hornWidth(3, 8)), { ...hide, shadow: 3 });
    pen.at({ x: 16, y: -10 }, () => fierceEye(pen, accent));
    pen.part('M0 30C10 14 38 20 38 40C38 58 10 58 0 44Z', { material: pale, depth: 0.7, lift: 0.04 });
    pen.fill(circle(18, 38, 1.3) + circle(26, 36, 1.3) + circle(23, 44, 1.3), '#5a2800');
  });
  pen.part('M-10 -30Q0 -36 10 -30Q12 0 19 20H-19Q-12 0 -10 -30Z', { ...hide, lift: 0.15, shadow: 5 });
  pen.mirrored(0, () =>
    pen.at({ x: 7, y: -19, turn: -0.52, scale: [1, -1] }, () =>
      flame(pen, 52, 6.5, { ...hide, depth: 1, lift: 0.14 }),
    ),
  );
  pen.part('M-20 18Q0 11 20 18Q16 29 4 33V42H-4V33Q-16 29 -20 18Z', { material: INK, lift: 0.2, shadow: 2 });
  gem(pen, 0, -44, 7, 10, { material: jewel, setting: metal });
}

/** Horns to y = -150, chin to y = 110. */
export function hornedDragonHead(pen: Pen, { metal, pale, jewel, accent }: Livery): void {
  const armour = (path: string, lift = 0.2) => {
    pen.part(path, { material: metal, profile: 'chisel', lift, shadow: 5 });
    pen.wire(path, 1.8, { material: pale, lift: 0.08, shadow: 0 });
  };
  pen.mirrored(0, () => {
    for (const turn of spread(5, 0.9, -0.6))
      pen.at({ x: 36, y: 6, turn }, () => flame(pen, 82, 13, { material: jewel, lift: 0.14 }));
    const horn = 'M26 -36C80 -56 92 -100 62 -152';
    pen.part(swell(horn, hornWidth(18)), { material: pale, lift: 0.02 });
    // Rings across the horn, in a frame whose x axis follows the curve. Half their height is about
    // 15.6 at share 0.15 and 5.3 at 0.75, so they shrink with the taper. `share` is split off
    // because the rest alone is the place for the pen.
    for (const { share, ...place } of stations(horn, 7, 0.15, 0.75))
      pen.at(place, () =>
        pen.wire(`M0 ${-17 * (1 - share ** 1.3)}Q4 0 0 ${17 * (1 - share ** 1.3)}`, 2.6, {
          material: metal,
          shadow: 1,
        }),
      );
    armour('M34 20L88 22L52 -4L98 -30L40 -30Z');
  });
  armour('M-34 40H34L24 98L0 118L-24 98Z');
  pen.part('M-26 44H26L17 90L0 98L-17 90Z', { material: jewel, lift: 0.25, depth: -0.4, shadow: 0 });
  // The gradient and the circle share one radius, and the outer colour is the same white at zero
  // alpha, so the glow fades out at the rim without an edge.
  pen.fill(circle(0, 78, 20), pen.radial(0, 78, 20, '#ffffff', '#ffffff00'));
  pen.mirrored(0, () => {
    // The first fang stands in the jaw and points up; the other two hang down, and their roots at
    // y = 52 and 62 disappear under the face plate, which is drawn next.
    fang(pen, 'M13 94L12 80', 3.6);
    fang(pen, 'M23 52Q25 74 19 88', 5);
    fang(pen, 'M9 62V76', 3.2);
  });
  armour('M0 -58L38 -44L56 -6L34 30L28 58L0 68L-28 58L-34 30L-56 -6L-38 -44Z', 0.16);
  pen.mirrored(0, () => {
    armour('M18 14L60 -2L34 40Z');
    pen.fill(circle(32, -6, 24), pen.radial(32, -6, 24, '#ff80ffa0', '#ff80ff00'));
    pen.at({ x: 16, y: 2, turn: -0.18 }, () => fierceEye(pen, accent));
    // The brow comes after the eye because its lower edge cuts across the upper lid; drawn earlier
    // it would leave the eye round and open.
    armour('M8 2L22 -30L72 -46L48 -20Z', 0.26);
    pen.fill('M9 54L21 42L20 55Z', '#f0a0ff');
  });
  // Each plate is 28 high and the next sits 18 further up, so it laps 10 over the one below. The
  // list therefore runs from the bottom to the top.
  for (const y of [40, 22, 4, -14]) armour(`M0 ${y + 14}L12 ${y - 4}L0 ${y - 14}L-12 ${y - 4}Z`, 0.26);
  armour('M0 -100L16 -46L0 -22L-16 -46Z', 0.24);
  gem(pen, 0, -46, 7, 12, { material: jewel, setting: pale, sides: 4 });
}

/** Overlapping scales that fill an outline. */
function scaled(pen: Pen, path: string, look: Look): void {
  // The ground is painted outside the clip, because inside it the shadow round the body would be
  // cut off.
  pen.part(path, { ...look, shadow: 8 });
  pen.clipped(path, () => {
    // Columns run from right to left, so the round tip of a scale lies over its right neighbour,
    // as on a body that faces left. Odd columns sit 10 lower than even ones, about half a row. The
    // test takes the bare grid point, and the clip trims whatever sticks out.
    for (const [column, x] of spread(22, 150, -140).entries())
      for (const y of spread(12, -150, 70))
        if (pen.context.isPointInPath(new Path2D(path), ...pixelOf(pen, x, y)))
          pen.at({ x, y: y + (column % 2) * 10 - 5 }, () =>
            pen.part('M-10 -11C4 -13 12 -6 16 0C12 6 4 13 -10 11Z', { ...look, depth: 0.6, shadow: 2.5 }),
          );
    pen.stroke(path, '#14002870', 16, { blur: 6 });
  });
}

/**
 * `isPointInPath` applies the current transform to the path but not to the point, so the point has
 * to be turned into canvas pixels first. Without this the test would go wrong once the pen is
 * moved or scaled.
 */
function pixelOf(pen: Pen, x: number, y: number): [number, number] {
  const point = pen.context.getTransform().transformPoint({ x, y });
  return [point.x, point.y];
}

/**
 * The leg covers the roots of the tuft, and the hoof covers the end of the leg. `lift` tells the
 * far legs, at -0.04 and drawn before the body, from the near ones, at 0.1 and drawn after it.
 */
function hoofedLeg(pen: Pen, curve: string, { metal, pale, jewel }: Livery, lift: number): void {
  pen.at(stationAt(curve, 0.5), () => {
    for (const turn of [-2.5, -2, -1.5]) pen.at({ turn }, () => flame(pen, 50, 8, { material: pale, lift }));
  });
  // Half the width by share: 17.4 at the top, 25.7 at 0.1, where the thigh is widest, and 9 at the
  // end. `Math.min` shapes the short swelling at the top, the power the long taper.
  pen.part(
    swell(curve, share => 9 + 21 * (1 - share) ** 2.2 * Math.min(1, 0.4 + share * 6)),
    { material: jewel, lift: lift + 0.04 },
  );
  pen.at(stationAt(curve, 1), () => {
    pen.part('M-2 -11L22 -16V15L-2 11Z', { material: metal, bevel: 6, lift });
    for (const turn of spread(4, -0.8, 0.8))
      pen.at({ x: -16, turn }, () => leaf(pen, 26, 5, { material: pale, lift }));
  });
}

/** Prancing: from -230 to 220 across, from -210 to 150 down. */
export function kyLan(pen: Pen, livery: Livery): void {
  const { metal, pale, jewel, accent } = livery;
  for (const [index, turn] of spread(9, -1.7, 0.2).entries())
    pen.at({ x: 104, y: -14, turn }, () =>
      flame(pen, 128 - Math.abs(index - 3) * 9, 15, { material: index % 2 ? pale : metal, lift: 0.1 }),
    );
  hoofedLeg(pen, 'M-56 10L-110 52Q-120 60 -112 72L-92 108', livery, -0.04);
  hoofedLeg(pen, 'M64 10L46 62Q44 70 52 76L72 90L54 128', livery, -0.04);
  for (const place of stations('M-40 -100Q-20 -30 96 -44', 9))
    pen.at({ ...place, turn: place.turn - 1 }, () => flame(pen, 44, 9, { material: metal, lift: 0.12 }));
  scaled(
    pen,
    'M-100 -110L-40 -120C-36 -60 0 -40 60 -48C130 -56 134 40 70 44C20 40 -10 62 -56 52C-116 36 -112 -40 -100 -110Z',
    { material: jewel, lift: 0.16 },
  );
  for (const place of stations('M-30 52C-110 50 -108 -30 -100 -80', 12))
    pen.at(place, () =>
      pen.part(roundRect(-9, -7, 18, 22, 6), { material: pale, bevel: 5, lift: 0.06, shadow: 2 }),
    );
  hoofedLeg(pen, 'M84 -6L96 52Q98 60 108 64L134 78L138 126', livery, 0.1);
  hoofedLeg(pen, 'M-54 10L-128 -4Q-142 -6 -146 8L-156 44', livery, 0.1);
  for (const [x, y] of [
    [-54, 8],
    [84, -4],
  ] as const) {
    for (const turn of spread(5, -1.3, 0.5))
      pen.at({ x, y, turn }, () => flame(pen, 56, 9, { material: metal, lift: 0.12 }));
    cabochon(pen, x, y, 10, { material: accent, setting: metal });
  }
  pen.at({ x: -76, y: -112, scale: 0.66 }, () => {
    dragonHead(pen, livery);
    pen.part(swell('M-58 -40Q-70 -100 -50 -150', hornWidth(12)), { material: accent, lift: 0.16 });
  });
}

function clawedFoot(pen: Pen, curve: string, { metal }: Livery, lift: number): void {
  pen.at(stationAt(curve, 1), () => {
    for (const y of [-12, 0, 12]) fang(pen, `M0 ${y}q16 ${y / 2} 26 ${y / 2 - 5}`, 6);
  });
  pen.wire(curve, 38, { material: metal, lift });
  // Scales climb from the toes to the ankle, so upper ones overlap lower ones; in a row the middle
  // one comes last and sits 5 further along.
  for (const place of stations(curve, 5, 0.9, 0.2))
    for (const y of [-9, 9, 0])
      pen.at(place, () => pen.part(ellipse(y ? 0 : 5, y, 7, 5.5), { material: metal, lift, shadow: 2 }));
}

function turtleShell(pen: Pen, { metal, jewel, accent }: Livery): void {
  const dome = 'M-112 14C-104 -122 112 -122 124 14Q6 44 -112 14Z';
  pen.part(dome, { material: jewel, shadow: 8 });
  pen.clipped(dome, () => {
    for (const [x, y] of [
      [-96, 0],
      [108, 0],
      [-70, -48],
      [82, -48],
      [-20, -46],
      [32, -46],
      [-46, -2],
      [58, -2],
      [6, 0],
      [6, -90],
      [-46, -90],
      [58, -90],
    ] as const) {
      // A hexagon with a corner at the top, about 50 wide and 58 high. Neighbours in a row stand
      // 50 to 52 apart, so the wire of 5 closes the gaps; a new radius needs new centres.
      const plate = angles(6, Math.PI / 6).map(angle => polar(0, 0, 29, angle));
      pen.at({ x, y }, () => {
        facets(pen, plate, jewel);
        pen.wire(polygon(plate), 5, { material: metal, lift: 0.14, shadow: 3 });
      });
    }
    pen.stroke(dome, '#00103080', 20, { blur: 8 });
  });
  pen.wire(dome, 6, { material: metal, lift: 0.12 });
  for (const place of stations('M116 18Q6 46 -106 18', 10)) {
    pen.at(place, () => pen.part(roundRect(-14, -12, 28, 24, 8), { material: metal, bevel: 6, lift: 0.12 }));
    bead(pen, place.x, place.y, 4.5, accent);
  }
}

/** From -220 to 170 across, from -110 to 100 down. */
export function sacredTurtle(pen: Pen, livery: Livery): void {
  const { metal, pale, jewel, accent } = livery;
  pen.part(swell('M110 20Q160 40 176 -10', hornWidth(15)), { material: metal, lift: 0.08 });
  clawedFoot(pen, 'M-30 30Q-26 66 -44 76', livery, -0.06);
  const neck = 'M-80 16C-140 20 -130 -30 -150 -62';
  // In the frame of the neck, positive y is the nape, so the flames shift 14 that way; the plates
  // drawn after the neck use negative y, the throat.
  for (const place of stations(neck, 5, 0.45, 1))
    pen.at(place, () =>
      pen.at({ y: 14, turn: 2.1, scale: [1, -1] }, () => flame(pen, 44, 9, { material: jewel, lift: 0.16 })),
    );
  pen.part(swell(neck, hornWidth(30, 21)), { material: metal, lift: 0.08 });
  for (const place of stations(neck, 7, 0.2, 0.9))
    pen.at(place, () => pen.part(roundRect(-7, -27, 15, 24, 6), { material: pale, bevel: 5, shadow: 2 }));
  pen.part(ellipse(4, 36, 100, 22), { material: pale });
  clawedFoot(pen, 'M84 26Q112 60 84 78', livery, 0.1);
  clawedFoot(pen, 'M-70 26Q-78 68 -108 74', livery, 0.1);
  turtleShell(pen, livery);
  pen.at({ x: -160, y: -70 }, () => {
    pen.part('M24 6C14 34 -30 30 -48 12Z', { material: pale, lift: 0.04 });
    pen.part('M34 0C36 -36 -10 -42 -34 -24C-52 -16 -62 -4 -56 14C-44 6 -24 18 2 12C18 22 32 16 34 0Z', {
      material: metal,
      lift: 0.12,
      depth: 0.8,
    });
    pen.part('M-22 -9Q-10 -26 6 -14Q-4 0 -22 -9Z', { material: INK, shadow: 1 });
    bead(pen, -7, -12, 5, jewel);
    pen.at({ x: -24, y: -16, turn: -0.3 }, () => flame(pen, 52, 6, { material: pale, lift: 0.1 }));
    pen.fill(circle(-46, -7, 2.2), '#3a1400');
    gem(pen, -10, -34, 6, 8, { material: accent, setting: metal });
  });
}

/** Its point is at the origin, its pommel 200 above. */
export function sword(pen: Pen, blade: Material, { metal, jewel }: Livery): void {
  pen.part('M0 0L11 -22V-146H-11V-22Z', { material: blade, profile: 'chisel', lift: 0.16 });
  pen.wire('M0 -150V-188', 9, { material: jewel, lift: 0.08 });
  pen.mirrored(0, () =>
    pen.part(swell('M0 -148Q24 -140 38 -160', hornWidth(8, 1.5)), { material: metal, lift: 0.14 }),
  );
  gem(pen, 0, -148, 7, 9, { material: jewel, setting: metal });
  bead(pen, 0, -192, 8, metal);
}

/** A breaker that curls to the left, about 130 wide and 80 high above the origin. */
export function breaker(pen: Pen, water: Material, foam: Material): void {
  const crest = (step: number) =>
    `M${84 - step * 9} ${-8 + step * 5}C${30 - step * 16} ${-4 + step * 8} ${34 - step * 12} ${-78 + step * 11} ${-14 - step * 2} ${-72 + step * 10}C${-46 + step * 5} ${-68 + step * 10} ${-46 + step * 5} ${-36 + step * 3} -26 ${-38 + step * 3}`;
  // A larger step lowers the crest. Painting from 3 to 0 leaves the tallest wave in front, with a
  // lift that rises from -0.01 to 0.2.
  for (const step of [3, 2, 1, 0])
    pen.part(swell(crest(step), leafWidth(12)), { material: water, lift: 0.2 - step * 0.07, shadow: 3 });
  // Foam follows a line half a step outside the tallest crest. The radius is about 4.4 at share
  // 0.42, 7.5 near 0.71 and 4.3 at the tip.
  for (const { x, y, share } of stations(crest(-0.5), 10, 0.42, 1))
    bead(pen, x, y, 3 + 4.5 * Math.sin((share - 0.35) * 4.4), foam);
}
