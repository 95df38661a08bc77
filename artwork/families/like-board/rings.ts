// The rings round photos on the like board, each in a square of 512.

import { CROWN_PHOTO, RING_SCALES } from '../../../app/common/likeboard/geometry.ts';
import {
  AMETHYST,
  angles,
  circle,
  DIAMOND,
  FIRE,
  GOLD,
  gem,
  heart,
  JADE,
  PALE_GOLD,
  PEARL,
  type Pen,
  type Point,
  paint,
  plate,
  ROSE_GOLD,
  ROSE_QUARTZ,
  RUBY,
  ring,
  royalRows,
  SILVER,
  scroll,
  sparkle,
  tone,
  wing,
  write,
} from '../../kit/index.ts';
import { type Actor, cutOut, placed, type Scene, shine, sway, twinkle } from '../../kit/motion/index.ts';
import { phoenixBust, plume } from '../../motifs/birds.ts';
import { crystal } from '../../motifs/flowers.ts';
import { type Livery, RANK_LIVERIES, type Rank } from '../../motifs/livery.ts';
import { beading, crown, ribbonTail } from '../../motifs/regalia.ts';

export const SIDE = 512;
const MIDDLE = SIDE / 2;

/**
 * Draws at x 0, so the caller has to move the origin to the middle of the ring first. The metal
 * edge is a fifth of the size, 9.2 for a heart of 46, and follows the same outline as the jewel.
 */
function jewelHeart(pen: Pen, y: number, size: number, { metal, jewel }: Livery): void {
  pen.part(heart(0, y, size), { material: jewel, lift: 0.14, depth: 0.8 });
  pen.wire(heart(0, y, size), size / 5, { material: metal, lift: 0.14 });
}

export function tappingCrown(pen: Pen): void {
  const livery = RANK_LIVERIES[1];
  // The photo's place and diameter are fractions of the side. A diameter of 0.5 would give a
  // radius of 128 and an inner edge of 126, so the ring covers the photo's rim by 2 and no gap
  // shows.
  const inner = (CROWN_PHOTO.diameter * SIDE) / 2 - 2;
  pen.at({ x: CROWN_PHOTO.x * SIDE, y: CROWN_PHOTO.y * SIDE }, () => {
    // Long gold rays at even indices alternate with short pale ones. The count has to stay even,
    // or two long rays would meet where the circle closes.
    for (const [index, turn] of angles(32).entries()) {
      const reach = index % 2 ? 205 : 236;
      pen.at({ turn }, () =>
        pen.part(`M150 -17L${reach} 0L150 17Z`, {
          material: index % 2 ? PALE_GOLD : GOLD,
          profile: 'chisel',
          lift: 0.1,
        }),
      );
    }
    // The ribbons go down before the ring, so their upper ends are hidden under it; the crown,
    // scrolls and heart follow on top.
    pen.mirrored(0, () =>
      pen.at({ x: 30, y: 168, turn: -0.1, scale: 0.95 }, () => ribbonTail(pen, RUBY, GOLD)),
    );
    ring(pen, { x: 0, y: 0, inner, outer: inner + 40, studs: 12, stones: [PEARL] });
    pen.at({ y: -118, scale: [0.98, 0.82] }, () => crown(pen, 5, livery));
    pen.mirrored(0, () => pen.at({ x: 12, y: 176, turn: -0.3, scale: [1, -1] }, () => scroll(pen, 230, 7)));
    jewelHeart(pen, 176, 46, livery);
  });
}

const CRYSTAL_LIVERIES: Record<Rank, Livery> = {
  1: { metal: GOLD, pale: PEARL, jewel: ROSE_QUARTZ, accent: DIAMOND },
  2: { metal: SILVER, pale: DIAMOND, jewel: AMETHYST, accent: ROSE_QUARTZ },
  3: { metal: ROSE_GOLD, pale: PEARL, jewel: ROSE_QUARTZ, accent: PEARL },
};

/** Wings and a crown for the first, crystals for the second, pearls and a heart for the third. */
export function crystalRing(pen: Pen, rank: Rank): void {
  const livery = CRYSTAL_LIVERIES[rank];
  const { metal, jewel, pale, accent } = livery;
  // RING_SCALES.crystal divides half the side to give the photo's radius, and 3 is taken off for
  // overlap. A scale of 1.6 would give 160 - 3 = 157.
  const inner = MIDDLE / RING_SCALES.crystal - 3;
  pen.at({ x: MIDDLE, y: MIDDLE }, () => {
    pen.mirrored(0, () => {
      if (rank === 1)
        wing(pen, {
          bone: 'M100 140C176 90 160 0 180 -84',
          rows: royalRows(88, pale, jewel, jewel),
          fan: [0.7, -1.1],
          arm: null,
        });
      // This return leaves the mirrored callback alone, and the ring is still drawn afterwards.
      // Rank 3 gets nothing in this pass; its pearls and heart come later.
      if (rank !== 2) return;
      // The order of the angles sets the overlap, not the place round the ring, and each length is
      // matched to its angle by index. The two lists must keep the same length. Turning before
      // moving out by 165 makes the crystals point away from the centre.
      for (const [index, turn] of [2.2, 1.25, 1.95, 1.5, 1.72, 0.42, 0.22, 0].entries()) {
        pen.at({ turn }, () =>
          pen.at({ y: -165 }, () =>
            crystal(pen, [56, 56, 70, 70, 86, 52, 68, 86][index]!, 21, index % 2 ? jewel : accent),
          ),
        );
      }
    });
    if (rank === 3) beading(pen, 0, 0, inner + 46, 14, PEARL);
    ring(pen, { x: 0, y: 0, inner, outer: inner + 38, metal, enamel: jewel, stones: [accent], studs: 10 });
    if (rank === 1) pen.at({ y: -140, scale: [0.8, 0.65] }, () => crown(pen, 5, livery));
    if (rank === 3) jewelHeart(pen, -190, 44, livery);
    // The ribbons shrink with the rank: 0.64, 0.58 and 0.52.
    pen.mirrored(0, () =>
      pen.at({ x: 30, y: 190, turn: -0.3, scale: 0.7 - rank * 0.06 }, () => ribbonTail(pen, jewel, metal)),
    );
    plate(pen, circle(0, 192, 52), jewel, 11, metal);
    const numeral = { text: String(rank), x: 0, y: 222, size: 86 };
    // The grown numeral goes first and the white one over it, which leaves a rim of the jewel's
    // tone round the digit.
    write(pen, { ...numeral, grow: 5 }, tone(jewel, 0.15));
    write(pen, numeral, '#fff');
  });
}

export function phoenixRing(): Scene {
  const livery: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: FIRE, accent: RUBY };
  const inner = MIDDLE / RING_SCALES.phoenix - 2;
  // Each layer is painted on the full square with the origin in the middle, so all of them line up
  // without offsets. Pivots are given in the square's own coordinates, which is why MIDDLE is
  // added to them.
  const layer = (draw: (pen: Pen) => void) =>
    cutOut(paint(SIDE, SIDE, pen => pen.at({ x: MIDDLE, y: MIDDLE }, () => draw(pen))));
  // Left and right are separate actors rather than one mirrored drawing, so that they can swing in
  // opposite directions about their own pivots. For the wings those are 366, 306 and 146, 306.
  const pair = (draw: (pen: Pen) => void, [x, y]: Point, turn: number, phase: number): Actor[] =>
    [1, -1].map(side => ({
      cutout: layer(pen => pen.at({ scale: [side, 1] }, () => draw(pen))),
      pivot: [MIDDLE + side * x, MIDDLE + y],
      moves: [sway(2, { turn: side * turn }, phase)],
    }));
  const wings = pair(
    pen =>
      wing(pen, {
        bone: 'M104 70C150 20 116 -60 160 -128',
        rows: royalRows(104, GOLD, RUBY, FIRE),
        fan: [0.75, -1],
        arm: { half: 8 },
      }),
    [110, 50],
    0.05,
    0,
  );
  const tails = pair(
    pen => {
      plume(pen, 'M0 128C40 190 100 140 150 156', 19, { ...livery, jewel: RUBY, accent: JADE });
      plume(pen, 'M0 128C6 170 30 186 66 196', 19, { ...livery, accent: JADE });
    },
    [0, 130],
    0.04,
    0.25,
  );
  // The hoop has no moves, so it holds still while wings, tails and bird sway around it. It is
  // also handed to shine for the passing light.
  const hoop: Actor = {
    cutout: layer(pen => {
      ring(pen, { x: 0, y: 0, inner, outer: inner + 28, studs: 10, stones: [PEARL] });
      gem(pen, 0, 140, 19, 24);
    }),
  };
  const bird: Actor = {
    cutout: layer(pen => pen.at({ y: -130, scale: [0.56, 0.5] }, () => phoenixBust(pen, livery))),
    pivot: [MIDDLE, 130],
    moves: [sway(2, { turn: 0.04 }, 0.1)],
  };
  const spark = cutOut(paint(128, 128, pen => sparkle(pen, 64, 64, 60)));
  // One painted sparkle is placed three times, with phases of 0, 1/3 and 2/3 so that the three
  // don't flash together.
  const sparks = (
    [
      [80, 130],
      [256, 396],
      [440, 230],
    ] as const
  ).map(([x, y], index): Actor => ({ cutout: placed(spark, x, y), moves: [twinkle(2, index / 3)] }));
  // Later actors cover earlier ones, from the tails up to the sparks. The moves and the shine are
  // all given 2, the length of the scene, so the last frame leads back into the first; change them
  // together. At 14 frames a second that makes 28 frames.
  return {
    width: SIDE,
    height: SIDE,
    seconds: 2,
    fps: 14,
    actors: [...tails, ...wings, hoop, ...shine(hoop, { period: 2 }), bird, ...sparks],
  };
}
