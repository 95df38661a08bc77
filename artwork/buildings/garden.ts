/*
 * Grows plants and rocks out of many small solids that are added to a `Model`. Leaves, grass
 * blades and palm fronds all go through one helper that draws a flat diamond, and crowns gather
 * hundreds of these round a ball. Sizes and directions come from the model's random source, so
 * order matters: one extra draw or solid changes what is built after it. Some plants take a spot,
 * while others grow round the origin and rely on the caller to place them with `model.at`.
 */
import * as THREE from 'three';
import { type Model, type Paint, type Spot, sweep, vector } from './model.ts';
import { PAINTS } from './paints.ts';

/** The shades of a crown, from its shadowed underside to its sunlit top. */
export const FOLIAGE = {
  green: ['#1f5c28', '#3c8a2c', '#8fbf38'],
  pine: ['#123f2c', '#226a3c', '#529a48'],
  peach: ['#d84a80', '#ff8db4', '#ffd3e0'],
  apricot: ['#d8860e', '#ffc21e', '#ffe873'],
} as const;
type Shades = (typeof FOLIAGE)[keyof typeof FOLIAGE];

/**
 * Picks a unit vector spread evenly over the sphere. The height is drawn evenly and turned into an
 * angle by `acos`; drawing the angle itself evenly would crowd the poles.
 */
function anyDirection(model: Model): THREE.Vector3 {
  const height = model.between(-1, 1);
  return new THREE.Vector3().setFromSphericalCoords(1, Math.acos(height), model.between(0, Math.PI * 2));
}

/**
 * Draws a diamond from `root` to `root + reach`, widest at 45% of the way and twice `width`
 * across. It works on clones, so callers may go on using both vectors.
 */
function leaf(model: Model, root: THREE.Vector3, reach: THREE.Vector3, width: number, paint: Paint): void {
  const side = reach.clone().cross(anyDirection(model).setY(1.2)).setLength(width);
  const middle = root.clone().addScaledVector(reach, 0.45);
  const corners = [root, middle.clone().add(side), middle.clone().sub(side), root.clone().add(reach)];
  model.sheet(1, 1, (across, along) => corners[across + along * 2]!.toArray(), { ...paint, finish: 'sheer' });
}

/** A cushion of single leaves round a dark core. */
export function leafClump(model: Model, centre: Spot, radius: number, shades: Shades, flatness = 0.7): void {
  model.ball([radius * 0.72, radius * flatness * 0.7, radius * 0.72], centre, { colour: shades[0] });
  for (let count = 0; count < 60 + radius * radius * 900; count++) {
    const out = anyDirection(model);
    // A leaf facing up lands on 1.4 to 2.4 and takes shade 1 or 2; one facing down lands on -0.6
    // to 0.4 and takes shade 0, where the clamp catches a rounded -1.
    const shade = shades[Math.max(0, Math.min(2, Math.round(0.9 + out.y + model.between(-0.5, 0.5))))]!;
    const root = out.clone().multiplyScalar(radius * model.between(0.72, 1));
    root.setY(root.y * flatness).add(vector(centre));
    const reach = anyDirection(model).cross(out).addScaledVector(out, 0.4).setLength(0.19);
    leaf(model, root, reach, 0.06, { colour: shade, mottle: 0.12 });
  }
}

/** A tree about 3.5 high with a bent trunk and a clump of leaves on every bough. */
export function tree(model: Model, shades: Shades): void {
  // Compares the array itself, so a copy with the same pine colours would get the rounder clumps.
  const isPine = shades === FOLIAGE.pine;
  const trunk = sweep(5, (share): Spot => [Math.sin(share * 5.5) * 0.2, share * 2.9, 0]);
  model.tube(trunk, share => 0.05 + 0.2 * (1 - share) ** 2, PAINTS.bark);
  for (let bough = 0; bough < 13; bough++) {
    const share = bough / 12;
    // Boughs shorten toward the top: the first reaches about 1.15 and the last, at share 1,
    // exactly 0.
    const reach = 1.15 * Math.sqrt(1 - share ** 1.5) * model.between(0.8, 1.1);
    // 2.4 radians is close to the golden angle, which keeps boughs from lining up above one
    // another.
    const tip: Spot = [Math.sin(bough * 2.4) * reach, 1.75 + share * 1.45, Math.cos(bough * 2.4) * reach];
    const elbow: Spot = [tip[0] * 0.6, tip[1] - 0.4, tip[2] * 0.6];
    model.tube([trunk[2 + Math.round(share * 2)]!, elbow, tip], along => 0.07 - 0.045 * along, PAINTS.bark);
    leafClump(model, tip, model.between(0.42, 0.6), shades, isPine ? 0.36 : 0.7);
  }
}

export function bamboo(model: Model, height: number): void {
  for (let stem = 0; stem < 11; stem++) {
    const out = new THREE.Vector3(Math.sin(stem * 2.4), 0, Math.cos(stem * 2.4));
    const tall = height * model.between(0.65, 1);
    // The cube bends a stem late: it is 0.3 from the middle at the foot, 0.39 halfway up and 1 at
    // the tip.
    const point = (share: number) =>
      out
        .clone()
        .multiplyScalar(0.3 + share ** 3 * 0.7)
        .setY(share * tall);
    const line = sweep(9, share => point(share).toArray());
    model.tube(line, share => 0.055 - 0.04 * share, { colour: '#8fb02e', finish: 'glazed', mottle: 0.12 });
    for (const joint of line.slice(1, 6)) model.ball([0.06, 0.02, 0.06], joint, PAINTS.cane);
    for (let count = 0; count < 130; count++) {
      const root = point(model.between(0.5, 1)).addScaledVector(anyDirection(model), 0.22);
      const reach = anyDirection(model).setY(-0.3).setLength(0.38);
      leaf(model, root, reach, 0.045, { colour: FOLIAGE.green[1 + (count % 2)]!, mottle: 0.15 });
    }
  }
}

export function arecaPalm(model: Model, height: number, [x, y, z]: Spot): void {
  const trunk = sweep(12, (share): Spot => [x + share ** 2 * 0.2, y + share * height, z]);
  model.tube(trunk, 0.06, { colour: '#a39880' });
  for (const joint of trunk) model.ball([0.072, 0.02, 0.072], joint, PAINTS.bark);
  for (let frond = 0; frond < 11; frond++) {
    const out = new THREE.Vector3(Math.sin(frond * 2.4), 0, Math.cos(frond * 2.4));
    for (const share of sweep(17, along => along)) {
      // The linear term lifts and the square pulls down, so the tip of frond 0 ends 0.35 below the
      // crown and that of frond 10 ends 0.65 above it.
      const droop = share * (0.5 + frond * 0.1) - share ** 2 * 0.85;
      const root = out
        .clone()
        .multiplyScalar(share * 0.9)
        .setY(droop)
        .add(vector(trunk.at(-1)!));
      for (const side of [-1, 1]) {
        const reach = new THREE.Vector3(out.z * side, -0.5, -out.x * side).addScaledVector(out, 0.6);
        leaf(model, root, reach.setLength(0.32 - share * 0.12), 0.035, { colour: '#4f9e2e', mottle: 0.2 });
      }
    }
  }
}

export function grassTuft(model: Model, foot: Spot, flower?: string): void {
  for (let blade = 0; blade < 7; blade++) {
    const reach = anyDirection(model).setY(1.6).setLength(model.between(0.12, 0.26));
    leaf(model, vector(foot), reach, 0.025, { colour: '#7db834', mottle: 0.2 });
    // `add` changes `reach` into the blade's tip, so this must come after the leaf is drawn.
    if (flower && blade < 3) model.ball(0.04, reach.add(vector(foot)).toArray(), { colour: flower });
  }
}

/** A ring of cupped petals of length 1 round the origin. */
export function petalRing(model: Model, count: number, radius: number, tilt: number, paint: Paint): void {
  const petal = (across: number, along: number): Spot => {
    // The petal's width along its length, down to nothing at the tip. A sine rounded below zero
    // would give NaN under the fractional power, and `|| 0` turns that into 0.
    const swell = Math.sin(Math.PI * (0.1 + 0.9 * along) ** 0.9) ** 0.8 || 0;
    return [(across - 0.5) * 0.62 * swell, along, swell * (0.2 - (across - 0.5) ** 2 * 0.7)];
  };
  for (let index = 0; index < count; index++) {
    // `tilt` leans the petals outward and also shifts them round the ring, so changing it spins
    // the ring too.
    const turn = ((index + tilt) * 2 * Math.PI) / count;
    model.at(
      [Math.sin(turn) * radius, 0, Math.cos(turn) * radius],
      () => model.sheet(4, 5, petal, { ...paint, finish: 'sheer' }),
      {
        turn,
        tilt,
      },
    );
  }
}

export function lotusPlant(model: Model, [x, y, z]: Spot, blooms: boolean): void {
  const radius = model.between(0.14, 0.25);
  model.turned([0, 0, radius * 0.8, 0.005, radius, 0.03], [x, y + model.between(0.01, 0.05), z], {
    colour: '#4aa544',
    mottle: 0.2,
  });
  if (!blooms) return;
  const flower = () => {
    petalRing(model, 8, 0.1, 1.05, { colour: '#ff6fa5' });
    petalRing(model, 6, 0.1, 0.45, { colour: '#ffb5d0' });
    model.ball(0.14, [0, 0.5, 0], { colour: '#ffd21e' });
  };
  model.at([x, y + 0.09, z], flower, { scale: 0.27 });
}

export function boulder(model: Model, size: Spot, centre: Spot, paint: Paint = PAINTS.rock): void {
  const shape = new THREE.IcosahedronGeometry(1, 2);
  const position = shape.getAttribute('position');
  // Drawn once for the whole rock: the mesh repeats its shared corners, and the same cuts must
  // move each copy alike or cracks would open.
  const cuts = sweep(13, () => anyDirection(model));
  for (let index = 0; index < position.count; index++) {
    const point = new THREE.Vector3().fromBufferAttribute(position, index);
    // Pulls a point that lies beyond 0.72 along a cut back onto that plane; a point at 1 moves by
    // 0.28.
    for (const cut of cuts) point.addScaledVector(cut, -Math.max(0, point.dot(cut) - 0.72));
    position.setXYZ(index, ...point.toArray());
  }
  shape
    .scale(...size)
    .translate(...centre)
    .computeVertexNormals();
  model.add(shape, paint);
}

/** A limestone peak with scrub on its ledges. */
export function karstPeak(model: Model, height: number, [x, y, z]: Spot): void {
  for (let crag = 0; crag < 9; crag++) {
    const reach = crag * 0.13;
    const tall = height * (1 - crag * 0.085);
    const [cragX, cragZ] = [x + Math.sin(crag * 2.4) * reach, z + Math.cos(crag * 2.4) * reach * 0.6];
    boulder(model, [0.75, tall * 0.62, 0.7], [cragX, y + tall * 0.5, cragZ], {
      colour: '#9a9aa0',
      mottle: 0.12,
    });
    // A crag cut level would end at 0.5 + 0.72 × 0.62, about 0.95 of `tall`, which is where the
    // scrub sits.
    leafClump(model, [cragX, y + tall * 0.95, cragZ + 0.1], 0.45, FOLIAGE.green, 0.55);
  }
}
