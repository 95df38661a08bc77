/*
 * Builds a thatched hut and the things that stand about a village or a building site, such as
 * fences, scaffolds and piles. Cane poles, drawn as thin bars between two spots, are the common
 * part. Work that goes round a rectangle is handed to `eachFace`, whose callbacks draw one side as
 * if it were the front, from -half to half at z = reach.
 */
import { eachFace, lantern, latticeDoor, moonWindow, pair, terrace } from './fittings.ts';
import { type Model, type Spot, sweep } from './model.ts';
import { PAINTS } from './paints.ts';

const { cane, straw, freshTimber } = PAINTS;

export function pole(model: Model, from: Spot, to: Spot, radius = 0.04): void {
  model.tube([from, to], radius, cane);
}

/** Five shaggy layers of straw, laid stalk by stalk. */
function thatch(model: Model, width: number, depth: number, rise: number): void {
  eachFace(model, width, depth, (half, reach) => {
    // `across` runs from right to left because `up` starts at the eaves; the two reversals
    // together keep the triangles facing outward.
    const point = (across: number, up: number, above: number): Spot => [
      (1 - across * 2) * (half - up * depth),
      rise * Math.sin(up * 1.2) * 1.07 + above,
      reach - up * depth,
    ];
    model.sheet(2, 6, (across, up) => point(across, up, 0), PAINTS.bark);
    for (let stalk = 0; stalk < half * 600; stalk++) {
      const across = model.chance();
      // Layers start 0.19 apart and blades are 0.26 long, so each layer overlaps the next, and the
      // first hangs slightly past the eaves.
      const start = (stalk % 5) * 0.19 - model.between(0, 0.06);
      const lift = model.between(0.1, 0.17);
      // The lower end stands off by `lift` while the upper end lies close, which makes the straw
      // shaggy. Dividing by `half` keeps blades 0.044 wide at the eaves on any face.
      const blade = (side: number, along: number) =>
        point(across + (side * 0.022) / half, start + along * 0.26, lift * (1 - along) + 0.03 + side * 0.015);
      model.sheet(1, 1, blade, straw);
    }
  });
  const reach = width - depth + 0.25;
  model.ball([reach + 0.1, 0.17, 0.24], [0, rise, 0], straw);
  for (const x of sweep(4, share => (share * 2 - 1) * reach * 0.8))
    pair(side => pole(model, [x, rise - 0.1, side * 0.5], [x, rise + 0.4, -side * 0.18], 0.03));
}

export function thatchedHut(model: Model): void {
  terrace(model, 1.95, 1.5, 0.3, PAINTS.rock);
  model.box([3, 1.9, 2], [0, 0.3, -0.1], { colour: '#d9a866' });
  eachFace(model, 1.5, 1, (half, reach) => {
    for (const x of sweep(Math.round(half * 22), share => (share * 2 - 1) * half))
      pole(model, [x, 0.3, reach - 0.05], [x, 0.8, reach - 0.05]);
  });
  for (const x of [-1.7, -0.6, 0.6, 1.7]) pole(model, [x, 0.3, 1.3], [x, 2.15, 1.3], 0.07);
  latticeDoor(model, 0.8, 1.35, [0, 0.3, 1]);
  pair(side => moonWindow(model, 0.25, [side * 1.05, 1.25, 0.92]));
  // A quarter turn swings local z to x, so 1.52 puts the window just outside the end wall at 1.5.
  model.at([0, 0, 0], () => moonWindow(model, 0.3, [0.1, 1.25, 1.52]), { turn: Math.PI / 2 });
  model.at([0, 2, 0], () => thatch(model, 2.3, 1.75, 1.5));
  model.box([1, 0.15, 0.4], [0, 0, 1.7], PAINTS.stone);
  lantern(model, [1.95, 2.05, 1.55], 1.1);
  pair(side => model.lamp([side * 0.9, 1.2, 1.6]));
}

export function waterJar(model: Model, foot: Spot): void {
  // After the rim at 0.68 the profile goes back inward and down to the axis, which closes the jar
  // with a sunken surface.
  const profile = [0.18, 0, 0.33, 0.25, 0.35, 0.45, 0.22, 0.62, 0.26, 0.68, 0.19, 0.66, 0, 0.5];
  model.turned(profile, foot, { colour: '#74381c', finish: 'glazed' });
}

/**
 * Starts at x = 0 instead of being centred. The last upright may stand short of `length`: a length
 * of 1 gets six, the last at 0.85.
 */
export function caneFence(model: Model, length: number): void {
  for (let x = 0; x <= length; x += 0.17) pole(model, [x, 0, 0], [x, model.between(0.55, 0.72), 0], 0.035);
  for (const y of [0.2, 0.45]) pole(model, [-0.1, y, 0.04], [length + 0.1, y, 0.04], 0.028);
}

/** Lashed bamboo along the back and the ends of a building site. */
export function scaffold(model: Model, width: number, depth: number, height: number): void {
  eachFace(model, width, depth, (half, reach, face) => {
    if (face === 0) return;
    // There must be at least one gap, since `sweep` with a count of 0 divides 0 by 0. A half width
    // of 2 gives 3 gaps and 4 posts.
    const posts = sweep(Math.round(half * 1.6), share => (share * 2 - 1) * half);
    for (const x of posts) pole(model, [x, 0, reach], [x, height + model.between(0.1, 0.4), reach]);
    for (const y of [height * 0.5, height]) pole(model, [-half - 0.2, y, reach], [half + 0.2, y, reach]);
    pair(side => pole(model, [side * half, 0, reach], [0, height, reach], 0.03));
    model.box([half * 2, 0.05, 0.35], [0, height * 0.5, reach - 0.15], freshTimber);
  });
}

export function timberPile(model: Model): void {
  for (let layer = 0; layer < 3; layer++)
    for (let log = 0; log < 4 - layer; log++) {
      // The logs nest: each layer shifts by half a log's 0.3 and rises 0.26, the height at which
      // round logs of radius 0.15 touch.
      const foot: Spot = [(log + layer / 2 - 1.5) * 0.3, 0.15 + layer * 0.26, model.between(-0.9, -0.75)];
      const lay = () => {
        model.turned([0.15, 0, 0.15, 1.6], [0, 0, 0], PAINTS.timber);
        model.turned([0.13, 1.6, 0, 1.61], [0, 0, 0], freshTimber);
      };
      model.at(foot, lay, { tilt: Math.PI / 2 });
    }
}

export function brickPile(model: Model): void {
  for (let index = 0; index < 41; index++) {
    // Nine bricks make a layer, so 41 give four full layers and five bricks on top.
    const foot: Spot = [
      ((index % 3) - 1) * 0.34,
      Math.floor(index / 9) * 0.14,
      ((Math.floor(index / 3) % 3) - 1) * 0.2,
    ];
    model.at(foot, () => model.box([0.31, 0.12, 0.17], [0, 0, 0], PAINTS.brick), {
      turn: model.between(-0.1, 0.1),
    });
  }
}

/** Stakes and a string of pennants that mark where a hall will stand. */
export function stakeOut(model: Model, width: number, depth: number): void {
  const colours = ['#e0231a', '#ffd21e', '#1f75d8', '#ffffff'];
  eachFace(model, width, depth, (half, reach) => {
    model.box([0.12, 1.1, 0.12], [half, 0, reach], freshTimber);
    const string = (share: number): Spot => [
      (share * 2 - 1) * half,
      1 - Math.sin(share * Math.PI) * 0.25,
      reach,
    ];
    model.tube(sweep(4, string), 0.015, PAINTS.stucco);
    const count = Math.round(half * 5);
    for (let index = 0; index < count; index++) {
      // `1 - down` draws both lower corners to one point, so the sheet becomes a triangle hung
      // from the sagging string.
      const pennant = (across: number, down: number): Spot => {
        const [x, y, z] = string((index + 0.5 + (across - 0.5) * 0.8 * (1 - down)) / count);
        return [x, y - down * 0.34, z];
      };
      model.sheet(1, 1, pennant, { colour: colours[index % colours.length]! });
    }
  });
}
