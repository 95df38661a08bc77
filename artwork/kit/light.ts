// The one lighting of all artwork: a key light from the top left, a bounce from below, a rim from the right.
import type { Finish } from './materials.ts';

type Vector = readonly [x: number, y: number, z: number];

const lobe = ([x, y, z]: Vector, [a, b, c]: Vector, sharpness: number): number =>
  Math.max(0, (x * a + y * b + z * c) / Math.hypot(a, b, c)) ** sharpness;

const KEY: Vector = [-0.45, -0.7, 0.55];

const diffuse = (normal: Vector): number =>
  0.1 + 0.66 * lobe(normal, [-0.3, -0.5, 0.8], 1.3) + 0.24 * lobe(normal, [0.6, 0.75, 0.1], 4);

/** Brightness from the normal of a surface and the view ray mirrored at it. */
const BRIGHTNESS: Record<Finish, (normal: Vector, mirrored: Vector) => number> = {
  matte: diffuse,
  gloss: (normal, mirrored) =>
    diffuse(normal) -
    0.03 +
    0.5 * lobe(mirrored, KEY, 36) +
    0.08 * lobe(mirrored, KEY, 5) +
    0.22 * lobe(mirrored, [0.6, 0.75, -0.2], 7),
  metal: (normal, mirrored) =>
    0.3 +
    0.3 * lobe(normal, [-0.35, -0.75, 0.55], 1.5) -
    0.25 * (1 - normal[2]) ** 2 +
    0.42 * lobe(mirrored, KEY, 7) +
    0.3 * lobe(mirrored, KEY, 60) +
    0.42 * lobe(mirrored, [0.6, 0.75, -0.1], 5) +
    0.12 * lobe(mirrored, [0.8, -0.3, 0.4], 8) +
    0.3 * lobe(mirrored, [0.7, -0.55, 0.4], 22) -
    0.36 * lobe(mirrored, [0.2, 0.66, 0.7], 9),
};

const SIDE = 512;
const tables = new Map<Finish, Float32Array>();

function tabulate(finish: Finish): Float32Array {
  return Float32Array.from({ length: SIDE * SIDE }, (_, index) => {
    const x = ((index % SIDE) / (SIDE - 1)) * 2 - 1;
    const y = (Math.floor(index / SIDE) / (SIDE - 1)) * 2 - 1;
    const z = Math.sqrt(Math.max(0, 1 - x * x - y * y));
    return BRIGHTNESS[finish]([x, y, z], [2 * z * x, 2 * z * y, 2 * z * z - 1]);
  });
}

/** Brightness by the slope of a surface. It is looked up, since a picture asks millions of times. */
export function lightOn(finish: Finish): (slopeX: number, slopeY: number) => number {
  const table = tables.get(finish) ?? tabulate(finish);
  tables.set(finish, table);
  const half = (SIDE - 1) / 2;
  return (slopeX, slopeY) => {
    const unit = half / Math.sqrt(slopeX * slopeX + slopeY * slopeY + 1);
    return table[Math.round(half + slopeY * unit) * SIDE + Math.round(half + slopeX * unit)]!;
  };
}
