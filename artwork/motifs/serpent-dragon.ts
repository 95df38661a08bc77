// The long dragon of Vietnamese temples: a body along any curve, legs, and a head in profile.
import {
  along,
  bead,
  cabochon,
  circle,
  FIRE,
  flame,
  hornWidth,
  INK,
  type Material,
  PEARL,
  type Pen,
  RUBY,
  spread,
  stationAt,
  swell,
  WINE,
} from '../kit/index.ts';
import type { Livery } from './livery.ts';

/**
 * Builds a dragon, its pearl and its fire from layered calls on a Pen. The body samples its spine
 * into points and walks along them by share, from 0 at the tail to 1 at the neck, and one width
 * function sizes fins, skin and scale rows alike. The head lays down mane and jaws before eye,
 * brows and whiskers. Later parts cover the roots of earlier ones, so the order of calls matters.
 * Body, leg and head don't call one another; the caller places them.
 */
function scaleRow(pen: Pen, row: number, { metal, pale }: Livery): void {
  pen.part('M14 -47L-11 -48Q-18 -36 -11 -22L14 -22Z', { material: pale, bevel: 6, shadow: 3, lift: 0.08 });
  // Odd and even rows are shifted by about 10, so scales fall between those of the row before,
  // like bricks.
  for (const y of row % 2 ? [-14, 8, 29] : [-4, 18, 37]) {
    // Squashes scales toward the flank as if the body were round: at y = 37 the height is sqrt(1 -
    // 0.55) = 0.67, at y = -4 almost 1. The 0.8 cap keeps the root above zero for larger y.
    const scale = [1, Math.sqrt(1 - Math.min(0.8, (y / 50) ** 2))] as const;
    const look = { material: metal, shadow: 3, depth: 0.6, lift: 0.17 - 0.26 * (y / 45) ** 2 };
    pen.at({ y, scale }, () => pen.part('M16 -13C-4 -16 -18 -8 -24 0C-18 8 -4 16 16 13Z', look));
  }
}

/** `spine` runs from the tail to the neck, with the fins on its right hand. */
export function dragonBody(pen: Pen, spine: string, half: number, livery: Livery): void {
  const { metal, jewel } = livery;
  const points = along(spine, 300);
  // 300 points leave 299 gaps, so the first gap times 299 gives the length; this holds only while
  // the points are evenly spaced.
  const length = 299 * Math.hypot(points[1]![0] - points[0]![0], points[1]![1] - points[0]![1]);
  // Starts at 0.2 of `half` on the tail tip and peaks near share 0.72. From 0.8 on it stays at
  // about 0.99, because Math.min stops the sine from falling further and thinning the neck.
  const width = (share: number) => half * (0.2 + 0.8 * Math.sin(Math.min(1, share * 1.25) * 1.75) ** 0.8);
  const tail = stationAt(points, 0.01);
  for (const [index, turn] of spread(7, -0.9, 0.9).entries()) {
    const look = { material: index % 2 ? metal : jewel, lift: 0.12 };
    pen.at({ ...tail, turn: tail.turn + Math.PI + turn }, () =>
      flame(pen, half * (2.1 - Math.abs(turn)), half / 4, look),
    );
  }
  // The step follows the local width, so fins crowd together on the thin tail: with `half` 40 they
  // stand about 7 apart at the start and 25 at the thickest. `half` must be above zero, or share
  // would never advance.
  for (let share = 0.03; share < 0.98; share += (width(share) * 0.62) / length) {
    const size = width(share);
    const fin = () => flame(pen, size * 1.3 + 6, size * 0.27 + 1, { material: jewel, lift: 0.14 });
    pen.at(stationAt(points, share), () => pen.at({ y: size * 0.7, turn: 2.2, scale: [1, -1] }, fin));
  }
  pen.part(swell(points, width), { material: metal, lift: -0.15, shadow: 10 });
  // Rows advance by 0.36 of the width, about 16 units at the scale set below, while a scale is 40
  // long, so neighbouring rows overlap.
  for (let share = 0.005, row = 0; share < 1; share += (width(share) * 0.36) / length, row++) {
    pen.at({ ...stationAt(points, share), scale: width(share) / 45 }, () => scaleRow(pen, row, livery));
  }
}

/** From the shoulder at the origin, about 130 downward. */
export function dragonLeg(pen: Pen, { metal, pale, jewel, accent }: Livery): void {
  for (const turn of spread(4, -0.7, 0.35)) {
    pen.at({ x: 32, y: 62, turn }, () => flame(pen, 62, 9, { material: jewel, lift: 0.12 }));
  }
  pen.part(swell('M0 -8C50 40 45 80 -30 105', hornWidth(25, 12)), { material: metal, lift: 0.05 });
  for (const [index, turn] of spread(5, -0.1, 1.6).entries()) {
    pen.at({ y: -10, turn }, () => flame(pen, 54, 10, { material: index % 2 ? pale : metal, lift: 0.06 }));
  }
  cabochon(pen, 0, -10, 10, { material: accent, setting: metal });
  for (const turn of spread(4, 1.35, 3.4)) {
    pen.at({ x: -28, y: 104, turn }, () => {
      // The talon comes first so that the toe, which ends at x = 32, covers its root at x = 30.
      pen.part(swell('M30 -2Q52 -4 62 -20', hornWidth(6)), { material: PEARL, lift: 0.1 });
      pen.wire('M0 1Q18 7 32 -1', 16, { material: metal, lift: 0.08 });
    });
  }
}

function maneAndHorns(pen: Pen, { metal, pale, jewel }: Livery): void {
  for (const [index, turn] of spread(11, -1.05, 1.55).entries()) {
    pen.at({ x: 15, y: 5, turn }, () =>
      flame(pen, 120 + 18 * Math.sin(index * 2.1), 15, { material: jewel, lift: 0.12 }),
    );
  }
  for (const turn of spread(9, -0.8, 1.45)) {
    pen.at({ x: 10, y: 5, turn }, () => flame(pen, 85, 11, { material: metal, lift: 0.1 }));
  }
  // The far horn is drawn first with a lift of -0.08; the near one follows at 0.05 and stands out
  // over it.
  for (const x of [-26, 0]) {
    const look = { material: pale, lift: 0.05 + x / 200 };
    pen.at({ x, turn: x / 150 }, () => {
      pen.part(swell('M22 -72Q14 -98 26 -118', hornWidth(7, 1)), look);
      pen.part(swell('M-25 -30C10 -85 60 -76 102 -122', hornWidth(12, 1)), look);
    });
  }
}

function jaws(pen: Pen, { metal, pale, jewel }: Livery): void {
  pen.part('M-10 10L-135 10L-120 66L-20 50Z', { material: WINE });
  pen.part(swell('M-40 35C-90 55 -120 20 -165 45', hornWidth(9)), { material: RUBY, lift: 0.2 });
  for (const step of [0, 1, 2, 3, 4]) {
    const place = { x: -112 + step * 22, y: 74 - step * 4, turn: 1.2 - step * 0.1 };
    pen.at(place, () => flame(pen, 52 - step * 3, 8, { material: jewel, lift: 0.12 }));
  }
  const tooth = { material: PEARL, lift: 0.15, shadow: 2 };
  // Upper and lower teeth interlock, the lower ones set to the right. Index 0 makes the front pair
  // fangs, 27 long against 12. The gum rises 3 per tooth along the lower jaw, and the jaws drawn
  // afterwards cover the roots.
  for (const [index, x] of spread(6, -130, -55).entries()) {
    const [long, gum] = [index ? 12 : 27, 68 - index * 3];
    pen.part(`M${x - 6} 12Q${x - 5} ${16 + long * 0.7} ${x + 2} ${16 + long}L${x + 6} 12Z`, tooth);
    pen.part(`M${x + 6} ${gum}L${x + 9} ${gum - 6 - long * 0.7}L${x + 17} ${gum}Z`, tooth);
  }
  pen.part('M20 20C20 70 -30 62 -60 72C-90 84 -125 88 -130 66C-100 66 -60 56 -32 30Z', {
    material: metal,
    lift: 0.08,
  });
  pen.part(
    'M30 0C30 -45 -25 -62 -58 -40C-75 -24 -95 -20 -112 -26C-125 -46 -158 -36 -152 -6C-150 12 -140 20 -122 17C-90 12 -70 26 -36 32C0 48 30 35 30 0Z',
    { material: metal, lift: 0.1, depth: 0.75 },
  );
  for (const x of [-106, -96, -86])
    pen.wire(`M${x} -21q6 9 1 17`, 4, { material: metal, lift: 0.1, shadow: 2 });
  pen.wire('M-150 0C-140 26 -110 8 -80 16C-55 22 -40 30 -24 36', 9, { material: pale, lift: 0.1 });
  pen.part(circle(-135, -20, 13), { material: metal, lift: 0.12 });
  pen.part(circle(-139, -17, 5), { material: INK, shadow: 0 });
}

/** Looks to the left; it reaches from -235 to 150 across and from -130 to 150 down. */
export function dragonHead(pen: Pen, livery: Livery): void {
  const { metal, pale, jewel, accent } = livery;
  maneAndHorns(pen, livery);
  jaws(pen, livery);
  for (const turn of spread(5, -0.5, 0.82)) {
    pen.at({ x: -18, y: 12, turn }, () => flame(pen, 56, 8, { material: pale, lift: 0.05 }));
  }
  pen.part('M-72 -13Q-52 -44 -24 -33Q-30 -1 -72 -13Z', { material: INK });
  pen.part(circle(-46, -21, 10), { material: accent, lift: 0.28, shadow: 0 });
  pen.fill('M-47 -31Q-41 -21 -47 -11Q-53 -21 -47 -31Z', '#100');
  // Counts down so that the longest brow, the pale one at step 0, is drawn last and lies on top.
  for (const step of [2, 1, 0]) {
    const place = { x: -74 + step * 10, y: -21 - step * 9, turn: -0.42 - step * 0.12 };
    pen.at(place, () => flame(pen, 74 - step * 8, 8, { material: step ? jewel : pale, lift: 0.1 }));
  }
  for (const whisker of [
    'M-128 -2C-190 10 -165 -75 -205 -80C-235 -83 -235 -48 -215 -50',
    'M-118 4C-130 60 -195 40 -188 95C-183 122 -155 120 -150 104',
  ]) {
    pen.part(swell(whisker, hornWidth(3.8, 1)), { material: metal, lift: 0.18 });
  }
}

/** The flaming pearl that a dragon chases. */
export function flamingPearl(pen: Pen, radius: number, fire: Material, stone = PEARL): void {
  // Negative turns keep the flames on the upper side, longest near the top: a radius of 20 gives
  // about 34 at the left end and 50 overhead.
  for (const turn of spread(9, -3, -0.1)) {
    const length = radius * (1.7 + 0.8 * Math.sin(-turn) ** 2);
    pen.at({ turn }, () => flame(pen, length, radius / 3, { material: fire, lift: 0.18 }));
  }
  bead(pen, 0, 0, radius, stone);
}

/** A fire that burns upward from the origin, red outside and white at its heart. */
export function blaze(pen: Pen, height: number, fire = FIRE): void {
  const tongues =
    'M0 6C-30 4 -34 -22 -26 -46C-22 -38 -18 -36 -15 -36C-22 -60 -2 -72 -4 -100C16 -86 22 -66 17 -48C23 -50 27 -56 28 -64C42 -34 34 4 0 6Z';
  // One outline is drawn three times, shrinking toward the origin. Material stays the same, so the
  // rising lift is what brightens the inner layers; a height of 150 gives scales of 1.5, 1.08 and
  // 0.66.
  for (const [share, lift] of [
    [1, -0.08],
    [0.72, 0.16],
    [0.44, 0.4],
  ] as const) {
    pen.at({ scale: (share * height) / 100 }, () =>
      pen.part(tongues, { material: fire, profile: 'ridge', depth: 0.7, lift, shadow: share === 1 ? 3 : 0 }),
    );
  }
}
