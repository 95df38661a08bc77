/*
 * Builds temple halls, gates and towers by stacking walls, roofs and fittings at set or running
 * heights. One storey routine serves both the halls and the bell tower, and a hall repeats storey,
 * roof and lanterns, each level smaller than the one below. Widths and depths of storeys and halls
 * count from the centre to the column line, while heights are full. The caller's tile and trim are
 * passed on unchanged to each roof.
 */
import * as THREE from 'three';
import {
  balustrade,
  column,
  eachFace,
  lantern,
  latticeDoor,
  moonWindow,
  pair,
  stairs,
  terrace,
} from './fittings.ts';
import { type Model, type Paint, type Spot, sweep } from './model.ts';
import { PAINTS } from './paints.ts';
import { buildRoof } from './roof.ts';

const { gold, lacquer, ochre, stucco, stone, timber } = PAINTS;

export interface Roofing {
  tile: Paint;
  trim: Paint;
}

interface Storey {
  width: number;
  depth: number;
  height: number;
  bays: number;
}

/** Lacquered beams and gilt brackets under the eaves. */
function beams(model: Model, width: number, depth: number, y: number): void {
  eachFace(model, width, depth, (half, reach) => {
    model.box([half * 2 + 0.3, 0.16, 0.14], [0, y - 0.16, reach], lacquer);
    // Gaps between brackets stay at 0.4 or less: a half width of 0.78 gives 4 gaps of 0.39.
    for (const x of sweep(Math.ceil(half * 5), share => (share * 2 - 1) * half))
      model.box([0.1, 0.08, 0.3], [x, y - 0.12, reach + 0.05], gold);
  });
}

/**
 * Columns stand on the outer line and the walls `porch` behind it. The walls rise 0.2 above
 * `height`, so that they run into the roof laid there.
 */
function storey(model: Model, { width, depth, height, bays }: Storey, porch: number): void {
  const bay = (width * 2) / bays;
  model.box([(width - porch) * 2, height + 0.2, (depth - porch) * 2], [0, 0, 0], ochre);
  beams(model, width, depth, height);
  eachFace(model, width, depth, (half, reach, face) => {
    // The first column is dropped because the neighbouring face puts one on that corner. Five bays
    // thus give five columns to the front.
    for (const x of sweep(face % 2 ? 2 : bays, share => (share * 2 - 1) * half).slice(1))
      column(model, height, [x, 0, reach]);
    // Walls no taller than 1 get no round windows, which leaves out a hall's upper storeys of
    // 0.85.
    if (face % 2 && height > 1)
      pair(side => moonWindow(model, 0.22, [side * half * 0.42, height * 0.45, reach - porch]));
  });
  for (let index = 0.5; index < bays; index++) {
    // Bay centres are drawn toward the middle because the wall is narrower than the column line:
    // with width 2, five bays and a porch of 0.28, the first moves from -1.6 to -1.488.
    const x = (index * bay - width) * (1 - porch / width / 2);
    latticeDoor(model, bay * 0.7, height * 0.82, [x, 0, depth - porch]);
  }
  pair(side => model.lamp([side * width * 0.5, height * 0.55, depth + 0.35]));
}

export interface Hall extends Roofing {
  width: number;
  depth: number;
  roofs: number;
}

/** A worship hall under one to three stacked roofs. It stands on y = 0. */
export function hall(model: Model, { width, depth, roofs, ...roofing }: Hall): void {
  let floor: Storey = { width, depth, height: 1.65, bays: width > 1.7 ? 5 : 3 };
  let y = 0;
  for (let level = 1; level <= roofs; level++) {
    const isTop = level === roofs;
    // `at` runs its callback at once, so the callback still sees this level's `floor`.
    model.at([0, y, 0], () => storey(model, floor, level === 1 ? 0.28 : 0.05));
    y += floor.height;
    const eaves = { width: floor.width + 0.62, depth: floor.depth + 0.62, ...roofing };
    // The lower roofs' run of 1.02 equals the overhang of 0.62 plus the 0.4 that the next storey
    // loses in width, so the three figures belong together.
    if (isTop) buildRoof(model, y - 0.08, { ...eaves, rise: eaves.depth * 0.76, dragons: eaves.width > 2 });
    else buildRoof(model, y - 0.08, { ...eaves, rise: 0.6, run: 1.02 });
    pair(side => lantern(model, [side * (eaves.width - 0.2), y + 0.15, eaves.depth - 0.2]));
    y += 0.42;
    floor = { ...floor, width: floor.width - 0.4, depth: floor.depth - 0.36, height: 0.85 };
  }
  model.box([0.95, 0.3, 0.06], [0, 1.15, depth + 0.14], gold);
  // Slightly deeper than the gold board, so its face stands 0.01 in front and leaves a gilt
  // border.
  model.box([0.85, 0.21, 0.08], [0, 1.195, depth + 0.14], lacquer);
  for (const x of [-0.26, 0, 0.26]) model.hoop(0.055, 0.02, [x, 1.3, depth + 0.19], gold);
}

/** A railed terrace with front steps, on which `build` then works. */
export function podium(model: Model, width: number, depth: number, height: number, build: () => void): void {
  terrace(model, width, depth, height);
  stairs(model, Math.min(0.75, width * 0.4), height, depth);
  balustrade(model, width, depth, height, Math.min(0.8, width * 0.45));
  model.at([0, height, 0], build);
}

function archway(model: Model, half: number, height: number): void {
  const opening = half * 0.58;
  // Sets the centre of the round arch so that its crown comes at 0.78 of the height: for a height
  // of 1.65 and a half width of 0.68, 0.893 + 0.394 gives 1.287.
  const spring = height * 0.78 - opening;
  const wall = new THREE.Shape().moveTo(-half, 0).lineTo(-opening, 0);
  // The clockwise arc goes over the top, and `absarc` joins itself to the last point, which draws
  // the left jamb.
  wall.absarc(0, spring, opening, Math.PI, 0, true).lineTo(opening, 0).lineTo(half, 0);
  model.slab(wall.lineTo(half, height).lineTo(-half, height), 0.6, 0, ochre);
  model.hoop(opening + 0.03, 0.045, [0, spring, 0.3], lacquer, Math.PI);
  pair(side => {
    model.box([0.16, height, 0.7], [side * half, 0, 0], stucco);
    model.box([0.09, height * 0.55, 0.72], [side * half, height * 0.25, 0], lacquer);
    model.box([0.24, 0.2, 0.78], [side * half, 0, 0], stone);
  });
  model.box([half * 2 + 0.2, 0.1, 0.74], [0, height - 0.08, 0], lacquer);
  lantern(model, [0, height * 0.86, 0.15], 0.65);
}

/** A free-standing pillar with a lantern box and a lotus bud on top. */
export function gatePillar(model: Model, height: number, foot: Spot): void {
  const top = height - 0.75;
  model.turned([0.32, 0, 0.32, 0.2, 0.22, 0.3, 0.2, top, 0.32, top + 0.08, 0, top + 0.08], foot, stucco, 4);
  // Radii reach to the corners of the four-sided shaft, so 0.22 puts its flat sides 0.156 from the
  // centre. This strip, 0.16 deep to either side, just stands out.
  model.box([0.14, top - 0.6, 0.32], [foot[0], foot[1] + 0.45, foot[2]], lacquer);
  model.turned([0.18, top + 0.08, 0.18, top + 0.32], foot, PAINTS.window, 4);
  model.turned([0, top + 0.3, 0.36, top + 0.33, 0.1, top + 0.46], foot, stucco, 4);
  model.turned([0.05, top + 0.42, 0.14, top + 0.54, 0.1, top + 0.66, 0, top + 0.82], foot, gold);
}

/** The gate of three arches that opens a temple's yard. */
export function tripleGate(model: Model, roofing: Roofing): void {
  archway(model, 0.68, 1.65);
  buildRoof(model, 1.65, { width: 1.15, depth: 0.75, rise: 0.3, run: 0.48, ...roofing });
  model.box([1.2, 0.75, 0.5], [0, 1.75, 0], ochre);
  moonWindow(model, 0.15, [0, 2.14, 0.26]);
  buildRoof(model, 2.42, { width: 1, depth: 0.65, rise: 0.48, ...roofing });
  pair(side => {
    model.at([side * 1.25, 0, 0], () => {
      archway(model, 0.5, 1.12);
      buildRoof(model, 1.12, { width: 0.76, depth: 0.58, rise: 0.42, ...roofing });
    });
    gatePillar(model, 2.1, [side * 2.2, 0, 0.1]);
    model.lamp([side * 0.9, 0.7, 0.9]);
  });
}

/** An open timber tower of three roofs, with the great bell in its middle floor. */
export function bellTower(model: Model, roofing: Roofing): void {
  terrace(model, 1.05, 1.05, 0.4);
  model.at([0, 0.4, 0], () => storey(model, { width: 0.78, depth: 0.78, height: 1.4, bays: 1 }, 0.08));
  buildRoof(model, 1.75, { width: 1.35, depth: 1.35, rise: 0.42, run: 0.7, ...roofing });
  eachFace(model, 0.66, 0.66, (half, reach) => {
    column(model, 1.6, [half, 2.1, reach]);
    model.box([half * 2, 0.2, 0.3], [0, 2.05, reach - 0.1], timber);
  });
  // Pairs of radius and height. The thin neck ends at 2.42 + 1.3 = 3.72, level with the beams.
  const bell = [0.44, 0, 0.44, 0.07, 0.36, 0.14, 0.34, 0.6, 0.27, 0.8, 0.06, 0.88, 0.05, 1.3];
  model.turned(bell, [0, 2.42, 0], gold, 20);
  model.lamp([0.3, 2.7, 1.1]);
  beams(model, 0.66, 0.66, 3.75);
  buildRoof(model, 3.7, { width: 1.2, depth: 1.2, rise: 0.42, run: 0.72, ...roofing });
  model.at([0, 4.05, 0], () => storey(model, { width: 0.46, depth: 0.46, height: 0.7, bays: 1 }, 0.03));
  buildRoof(model, 4.7, { width: 1, depth: 1, rise: 0.8, ...roofing });
}

/** An eight-sided brick tower with a lit niche on every face. */
export function stupa(model: Model, floors: number, roofing: Roofing): void {
  model.turned([1.3, 0, 1.3, 0.2, 1.12, 0.2, 1.12, 0.4, 0, 0.4], [0, 0, 0], stone, 8);
  let y = 0.4;
  for (let floor = 0; floor < floors; floor++) {
    const reach = 0.8 - floor * 0.06;
    const height = floor === 0 ? 1.2 : 0.92;
    // `turned` measures to the corners, so the distance to a flat face is divided by the cosine of
    // 22.5°: 0.8 becomes 0.866.
    const corner = reach / Math.cos(Math.PI / 8);
    model.turned([corner, 0, corner, height + 0.2], [0, y, 0], PAINTS.brick, 8);
    const niche = () => {
      model.ball([0.13, 0.22, 0.03], [0, 0, reach], PAINTS.window);
      model.hoop(0.16, 0.03, [0, 0.07, reach], stucco, Math.PI);
      // 0.414 is the tangent of 22.5°, which puts the strip on one edge of the face. Eight faces
      // with one strip each cover the eight edges.
      model.box([0.07, height, 0.07], [reach * 0.414, -height / 2, reach], stucco);
    };
    for (let face = 0; face < 8; face++)
      model.at([0, y + height * 0.52, 0], niche, { turn: (face * Math.PI) / 4 });
    y += height;
    const eaves = { width: reach + 0.36, depth: reach + 0.36, sides: 8 as const, ...roofing };
    buildRoof(
      model,
      y - 0.05,
      floor === floors - 1 ? { ...eaves, rise: 0.65 } : { ...eaves, rise: 0.24, run: 0.44 },
    );
  }
}

/** A small shrine that stands over water on a single stone pillar, like a lotus on its stem. */
export function pillarShrine(model: Model, roofing: Roofing): void {
  model.turned([0.42, 0, 0.38, 1.6], [0, 0, 0], stone);
  for (let strut = 0; strut < 8; strut++) {
    const reach = strut % 2 ? 1.55 : 1.1;
    const line = sweep(3, (share): Spot => [0, 0.55 + share ** 1.6, 0.3 + share * (reach - 0.3)]);
    model.at([0, 0, 0], () => model.tube(line, 0.07, lacquer), { turn: (strut * Math.PI) / 4 });
  }
  // The deck is 0.14 thick, so its top at 1.64 is the floor for the rail and the hall.
  model.box([2.7, 0.14, 2.5], [0, 1.5, 0], timber);
  balustrade(model, 1.35, 1.25, 1.64, 0.5);
  model.at([0, 1.64, 0], () => hall(model, { width: 1.15, depth: 0.95, roofs: 1, ...roofing }));
  stairs(model, 0.45, 1.6, 1.25);
}
