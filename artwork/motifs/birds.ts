// The phoenix and the eagle, without their wings, which the kit makes.
import {
  along,
  bead,
  cabochon,
  circle,
  feather,
  flame,
  gem,
  INK,
  leaf,
  type Material,
  mix,
  type Pen,
  spread,
  stationAt,
  stations,
  swell,
} from '../kit/index.ts';
import type { Livery } from './livery.ts';

/** A long tail feather with an eye at its end. */
export function plume(pen: Pen, curve: string, half: number, { metal, jewel, accent }: Livery): void {
  const points = along(curve, 96);
  // The points are taken as evenly spaced, so one step times the 95 steps between 96 points gives
  // the length. A curve 300 long with a `half` of 20 gets 300 / 20 / 0.62, about 24 pairs of
  // barbs.
  const length = 95 * Math.hypot(points[1]![0] - points[0]![0], points[1]![1] - points[0]![1]);
  // Pairs run from the tip to the root, so a barb covers the base of the one beyond it. They are
  // longest at the tip: 2.04 times `half` at share 0.94, 1.14 times at 0.04.
  for (const { share, ...place } of stations(points, Math.round(length / half / 0.62), 0.94, 0.04)) {
    const size = half * mix(1.1, 2.1, share);
    for (const side of [1, -1]) {
      pen.at({ ...place, turn: place.turn - side * 0.42, scale: [1, side] }, () =>
        leaf(pen, size, size / 5, { material: jewel, lift: 0.14, shadow: 2 }),
      );
    }
  }
  pen.part(swell(points, half / 8), { material: metal, lift: 0.14, shadow: 2 });
  // The eye is drawn for a `half` of 20 and scaled to fit.
  pen.at({ ...stationAt(points, 1), scale: half / 20 }, () => {
    pen.part('M-16 0C-12 -30 26 -28 54 0C26 28 -12 30 -16 0Z', { material: metal, bevel: 7, lift: 0.1 });
    pen.part('M-9 0C-6 -21 20 -19 41 0C20 19 -6 21 -9 0Z', { material: jewel, lift: 0.1, shadow: 1 });
    cabochon(pen, 7, 0, 7, { material: accent, setting: metal });
  });
}

/** Rows of small feathers over a neck or a breast, pointing back along `curve`. */
function hackles(
  pen: Pen,
  curve: string,
  width: (share: number) => number,
  rows: number,
  materials: readonly Material[],
): void {
  pen.part(swell(curve, width), { material: materials[0]!, shadow: 8 });
  // Rows climb the curve while their feathers point back down it, so a row covers the roots of the
  // one before.
  for (const [row, { share, ...place }] of stations(curve, rows, 0.06, 1).entries()) {
    const half = width(share);
    // The 0.99 keeps the last row in range: at share 1 with three materials the index is
    // floor(2.97) = 2, where the plain product would give 3 and no material.
    const material = materials[Math.floor(share * 0.99 * materials.length)]!;
    // Rows of four and three alternate, so feathers fall into the gaps of the row below; outer
    // ones come first and inner ones lap over them.
    for (const across of row % 2 ? [-0.75, 0.75, 0] : [-0.9, 0.9, -0.35, 0.35]) {
      pen.at(place, () =>
        pen.at({ y: across * half * 0.85, turn: Math.PI - across * 0.2 }, () =>
          leaf(pen, half * 1.1 + 12, half * 0.3 + 2, { material, lift: 0.12, shadow: 2 }),
        ),
      );
    }
  }
}

/** Breast at the origin, head 130 above it, looking to the left. */
export function phoenixBust(pen: Pen, livery: Livery): void {
  const { metal, pale, jewel, accent } = livery;
  for (const [index, turn] of spread(5, -1.25, 0.1).entries()) {
    const length = 92 - index * 5;
    pen.at({ x: 0, y: -140, turn }, () => {
      flame(pen, length, 10, { material: index % 2 ? metal : jewel, lift: 0.14 });
      if (index % 2 === 0) bead(pen, length, -length * 0.18, 6, accent);
    });
  }
  // The power of 0.7 thins the neck early: half the width is about 25 at the middle, where a
  // straight taper would give 28.5.
  hackles(pen, 'M0 22C-34 -30 40 -70 8 -126', share => mix(42, 15, share ** 0.7), 14, [jewel, metal, pale]);
  pen.part('M-28 -140C-50 -142 -66 -130 -70 -114C-56 -123 -44 -122 -26 -120Z', {
    material: metal,
    profile: 'ridge',
    lift: 0.16,
  });
  pen.part('M-34 -136C-26 -160 18 -162 24 -132C26 -112 0 -106 -14 -114C-22 -118 -30 -118 -38 -122Z', {
    material: pale,
    lift: 0.04,
  });
  for (const turn of [0.7, 0.25, -0.2])
    pen.at({ x: -6, y: -132, turn }, () => flame(pen, 48, 6, { material: jewel, lift: 0.14, shadow: 2 }));
  pen.part('M-26 -132Q-16 -147 0 -142Q-6 -126 -26 -132Z', { material: INK, shadow: 1 });
  bead(pen, -12, -136, 4.2, accent);
  gem(pen, -4, 4, 15, 21, { material: accent, setting: metal });
}

/** Breast at the origin, head 100 above it, looking to the left. */
export function eagleBust(pen: Pen, { metal, pale, jewel, accent }: Livery): void {
  hackles(pen, 'M0 30C-4 -20 10 -50 6 -96', share => mix(66, 38, share), 9, [jewel, metal, pale]);
  for (const turn of spread(6, -0.25, 1)) {
    pen.at({ x: 6, y: -122 + turn * 22, turn }, () =>
      feather(pen, 72, 12, { material: pale, lift: 0.04, shadow: 3 }),
    );
  }
  pen.part('M-40 -98L-84 -92Q-70 -78 -34 -76Z', { material: metal, lift: 0.02 });
  pen.part('M-56 -128C-40 -156 20 -158 40 -124C50 -96 30 -66 0 -62C-20 -62 -34 -72 -40 -90Z', {
    material: pale,
    depth: 0.7,
    lift: 0.06,
  });
  for (const turn of spread(5, 0.3, 1.6))
    pen.at({ x: 8 - turn * 20, y: -104 + turn * 12, turn }, () =>
      leaf(pen, 52, 9, { material: pale, lift: 0.08 }),
    );
  // The upper beak follows the head and the lower beak because it overlaps both and hides where
  // they meet.
  pen.part('M-50 -130C-88 -134 -112 -108 -98 -70C-92 -88 -84 -96 -66 -95L-24 -88Q-46 -102 -50 -130Z', {
    material: metal,
    lift: 0.12,
  });
  pen.fill(circle(-63, -117, 3), '#3a1400');
  pen.part('M-44 -113L-8 -127Q-10 -100 -44 -113Z', { material: INK, shadow: 1 });
  bead(pen, -24, -116, 7, accent);
  pen.fill(circle(-25, -116, 3), '#100');
  // The brow comes last because it has to cut the top off the round eye to give it its stare.
  pen.at({ x: -52, y: -115, turn: -0.3 }, () => leaf(pen, 74, 7.5, { material: metal, lift: 0.08 }));
}
