/*
 * Lays out the ground of a scene: a round lawn edged with rocks, shrubs and tufts, then ponds,
 * bare patches and stones to step on. Outlines come from two small helpers, one for circles and
 * one for wobbly ovals. A pond's water, rim stones and lotus plants share the second, which keeps
 * them in line with one another.
 */
import * as THREE from 'three';
import { boulder, FOLIAGE, grassTuft, leafClump, lotusPlant } from './garden.ts';
import { type Model, type Paint, type Spot, sweep } from './model.ts';
import { PAINTS } from './paints.ts';

/**
 * The lawn's top is at y = 0, so this small height keeps the water above the grass.
 */
export const WATER_LEVEL = 0.04;
const FLOWERS = ['#ffffff', '#ffd21e', '#ff7fae'];

const around = (angle: number, radius: number, y: number): Spot => [
  Math.sin(angle) * radius,
  y,
  Math.cos(angle) * radius,
];

/** The lawn that a scene stands on, with its ledge of rocks and its fringe of shrubs. */
export function island(model: Model, radius: number): void {
  model.turned([0, -0.9, radius * 0.8, -0.7, radius - 0.1, -0.2], [0, 0, 0], PAINTS.earth, 40);
  model.turned(
    [radius - 0.1, -0.2, radius, -0.08, radius - 0.15, 0, radius - 0.3, 0, 0, 0],
    [0, 0, 0],
    PAINTS.grass,
    40,
  );
  // Dividing by the radius spaces the rocks 0.4 to 0.7 apart along the edge, whatever the island's
  // size.
  for (let angle = 0; angle < Math.PI * 2; angle += model.between(0.4, 0.7) / radius) {
    const size = model.between(0.38, 0.6);
    boulder(model, [size, size * 0.9, size], around(angle, radius - 0.25, -size * 0.8));
    boulder(model, [0.6, 0.55, 0.6], around(angle + 0.05, radius - 0.8, -0.85));
    // Angle 0 faces the viewer, and 0.97 leaves about 14° on either side of it free of shrubs.
    const isPath = Math.cos(angle) > 0.97;
    if (!isPath && model.chance() < 0.5)
      leafClump(model, around(angle, radius - 0.15, 0.02), model.between(0.2, 0.38), FOLIAGE.green);
  }
  for (let tuft = 0; tuft < radius * 50; tuft++) {
    const foot = around(model.between(0, Math.PI * 2), radius - model.between(0.1, 0.75), 0);
    // Remainders 0 to 2 find a colour; the other nine give undefined, and so a tuft without
    // flowers.
    grassTuft(model, foot, FLOWERS[tuft % 12]);
  }
}

const shore = (width: number, depth: number, angle: number, share: number): [number, number] => {
  // Three waves fit the full turn exactly, so the outline closes without a step while it swings 7%
  // either way.
  const wobble = share * (1 + Math.sin(angle * 3 + 1) * 0.07);
  return [Math.sin(angle) * width * wobble, Math.cos(angle) * depth * wobble];
};

/** A flat, roundish patch of water or bare earth. */
export function patch(model: Model, width: number, depth: number, [x, y, z]: Spot, paint: Paint): void {
  const point = (across: number, along: number): Spot => {
    const [dx, dz] = shore(width, depth, across * Math.PI * 2, along);
    return [x + dx, y, z + dz];
  };
  model.sheet(80, 30, point, paint);
}

export function lotusPond(model: Model, width: number, depth: number, x: number, z: number): void {
  patch(model, width, depth, [x, WATER_LEVEL, z], PAINTS.water);
  for (const angle of sweep(Math.round((width + depth) * 12), share => share * Math.PI * 2)) {
    // A share of 1.03 sets the stones just outside the water's edge.
    const [dx, dz] = shore(width, depth, angle, 1.03);
    const size = model.between(0.13, 0.22);
    boulder(model, [size, size * 0.75, size], [x + dx, 0.05, z + dz], PAINTS.stone);
  }
  for (let plant = 0; plant < (width + depth) * 5; plant++) {
    const [dx, dz] = shore(width, depth, plant * 2.4, model.between(0.5, 0.85));
    lotusPlant(model, [x + dx, WATER_LEVEL, z + dz], plant % 3 === 0);
  }
}

export function steppingStones(model: Model, from: Spot, to: Spot, count: number): void {
  // `count` must be 2 or more, as a single stone would make `sweep` divide 0 by 0.
  for (const share of sweep(count - 1, along => along)) {
    const centre = new THREE.Vector3(...from).lerp(new THREE.Vector3(...to), share).toArray();
    boulder(model, [0.42, 0.08, 0.26], centre, PAINTS.stone);
  }
}
