/*
 * Adds building parts to the model that the caller passes in, from plain boxes, turned profiles,
 * tubes and balls; nothing is returned. Mirrored parts go through `pair`, and parts that run round
 * a rectangle go through `eachFace`, which turns the model so that one face's code serves all
 * four. For terraces, paving, stairs and railings, `width` and `depth` are half lengths measured
 * from the middle, while a door's `width` is its full width. Heights run along y, and z grows
 * toward the viewer.
 */
import { type Model, type Paint, type Spot, sweep } from './model.ts';
import { PAINTS } from './paints.ts';

const { gold, stone, stucco, darkTimber } = PAINTS;

/** Builds once on each side of the middle; `side` is -1 on the left and 1 on the right. */
export function pair(build: (side: number) => void): void {
  build(-1);
  build(1);
}

/** Builds on each of the four faces of a rectangle, given that face's half length and its distance. */
export function eachFace(
  model: Model,
  width: number,
  depth: number,
  build: (half: number, reach: number, face: number) => void,
): void {
  for (let face = 0; face < 4; face++) {
    // Odd faces swap the two: with width 3 and depth 2, faces 0 and 2 get half 3 and reach 2,
    // faces 1 and 3 get half 2 and reach 3.
    const [half, reach] = face % 2 ? [depth, width] : [width, depth];
    model.at([0, 0, 0], () => build(half, reach, face), { turn: (face * Math.PI) / 2 });
  }
}

/** A silk lantern that hangs from `hook`. */
export function lantern(model: Model, hook: Spot, scale = 1): void {
  const hang = () => {
    model.turned([0, -0.85, 0.04, -0.84, 0.012, -0.55, 0.012, 0], [0, 0, 0], gold, 6);
    model.ball([0.17, 0.19, 0.17], [0, -0.38, 0], PAINTS.silk);
    for (const y of [-0.22, -0.6]) model.turned([0, 0, 0.09, 0, 0.09, 0.05, 0, 0.05], [0, y, 0], gold);
    for (let rib = 0; rib < 8; rib++) {
      // The rib bulges from radius 0.07 at its ends to 0.175 halfway, just outside the silk's
      // 0.17, so it stays visible.
      const line = sweep(
        3,
        (share): Spot => [0.07 + Math.sin(share * Math.PI) * 0.105, -0.2 - share * 0.36, 0],
      );
      model.at([0, 0, 0], () => model.tube(line, 0.008, gold), { turn: (rib * Math.PI) / 4 });
    }
  };
  // The parts are laid out downward from the origin, so scaling there keeps the lantern attached
  // to its hook.
  model.at(hook, hang, { scale });
}

/**
 * Rounding the slab count up keeps slabs at most 0.4 wide and fills the area exactly: a half width
 * of 1.1 gives 6 columns of about 0.367. Each slab is cut 0.03 short, and the lower earth layer
 * shows in the joints.
 */
export function paving(model: Model, width: number, depth: number, [x, y, z]: Spot, paint: Paint): void {
  const [columns, rows] = [Math.ceil(width / 0.2), Math.ceil(depth / 0.2)];
  const [across, along] = [(width * 2) / columns, (depth * 2) / rows];
  model.box([width * 2, 0.02, depth * 2], [x, y, z], PAINTS.earth);
  for (let column = 0.5; column < columns; column++)
    for (let row = 0.5; row < rows; row++)
      model.box(
        [across - 0.03, 0.04, along - 0.03],
        [x - width + column * across, y, z - depth + row * along],
        paint,
      );
}

/** A platform laid block by block, with a paved top. */
export function terrace(
  model: Model,
  width: number,
  depth: number,
  height: number,
  paint: Paint = stone,
): void {
  const courses = Math.ceil(height / 0.19);
  // The core ends 0.03 behind the face of the blocks, so the gaps between them show rock instead
  // of a hole.
  model.box([width * 2 - 0.06, height - 0.04, depth * 2 - 0.06], [0, 0, 0], PAINTS.rock);
  eachFace(model, width, depth, (half, reach) => {
    for (let course = 0; course < courses; course++) {
      // Odd courses get one block more, which shifts the joints: a half length of 1 gives 4 blocks
      // of 0.5, then 5 of 0.4.
      const count = Math.ceil(half / 0.25) + (course % 2);
      const length = (half * 2) / count;
      for (let block = 0.5; block < count; block++) {
        const foot: Spot = [block * length - half, (course * height) / courses, reach - 0.05];
        model.box([length - 0.02, height / courses - 0.02, 0.1], foot, paint);
      }
    }
    model.box([half * 2 + 0.1, 0.07, 0.2], [0, height - 0.05, reach - 0.05], stucco);
  });
  // Slabs 0.04 thick starting 0.04 below `height` bring the walking surface exactly to `height`.
  paving(model, width - 0.1, depth - 0.1, [0, height - 0.04, 0], PAINTS.paving);
}

/** Steps that come down toward the viewer from `z`, between two rolling stone rails. */
export function stairs(model: Model, width: number, height: number, z: number): void {
  const count = Math.round(height / 0.12);
  const run = count * 0.16;
  // Each step is a box from the ground up, the tallest against the platform. Height 0.6 gives 5
  // steps, from 0.6 down to 0.12, over a run of 0.8.
  for (let step = 0; step < count; step++)
    model.box([width * 2, height * (1 - step / count), 0.16], [0, 0, z + (step + 0.5) * 0.16], stone);
  pair(side => {
    const rail = sweep(8, (share): Spot => {
      const y = height * (1 - share) + 0.17 + Math.sin(share * 15) * 0.04;
      return [side * width, y, z + share * run];
    });
    model.tube(rail, 0.1, stucco);
    model.ball([0.13, 0.2, 0.16], [side * width, 0.2, z + run], stucco);
  });
}

/** A stone railing round a terrace, open in front for the steps. */
export function balustrade(model: Model, width: number, depth: number, y: number, gap: number): void {
  eachFace(model, width - 0.08, depth - 0.08, (half, reach, face) => {
    // Only the front face, number 0, is open; `gap` is half the opening's width, since each side
    // starts that far from the middle.
    const start = face === 0 ? gap : 0;
    const count = Math.ceil((half - start) / 0.45);
    pair(side => {
      for (const x of sweep(count, share => side * (start + share * (half - start)))) {
        model.box([0.09, 0.34, 0.09], [x, y, reach], stucco);
        model.turned([0.02, 0, 0.06, 0.05, 0, 0.15], [x, y + 0.34, reach], gold, 6);
      }
      for (const lift of [0.09, 0.24])
        model.box([half - start, 0.05, 0.05], [(side * (half + start)) / 2, y + lift, reach], stucco);
    });
  });
}

/** A panelled door with a lit lattice above. */
export function latticeDoor(model: Model, width: number, height: number, [x, y, z]: Spot): void {
  model.box([width, height, 0.03], [x, y, z], PAINTS.window);
  model.box([width, height * 0.3, 0.06], [x, y, z], PAINTS.timber);
  // At least two bars, however narrow the door.
  const bars = Math.max(2, Math.round(width / 0.13));
  for (const offset of sweep(bars, share => (share - 0.5) * width))
    model.box([0.035, height, 0.08], [x + offset, y, z], darkTimber);
  for (const share of [0.3, 0.45, 0.82, 0.97])
    model.box([width, 0.035, 0.08], [x, y + height * share, z], darkTimber);
}

/**
 * The pane is a ball flattened to a disc. Boxes stand on their given y, so the upright bar starts
 * a full radius below the centre and the crossbar half its own thickness below.
 */
export function moonWindow(model: Model, radius: number, [x, y, z]: Spot): void {
  model.ball([radius, radius, 0.02], [x, y, z], PAINTS.window);
  model.hoop(radius, radius * 0.16, [x, y, z], PAINTS.lacquer);
  model.hoop(radius * 0.45, radius * 0.08, [x, y, z + 0.02], darkTimber);
  model.box([radius * 2, 0.03, 0.07], [x, y - 0.015, z], darkTimber);
  model.box([0.03, radius * 2, 0.07], [x, y - radius, z], darkTimber);
}

/**
 * Profiles are pairs of radius and height. Shaft and gold ring stretch with `height`, but the
 * stone base keeps its size.
 */
export function column(model: Model, height: number, foot: Spot, paint: Paint = PAINTS.lacquer): void {
  model.turned([0.085, 0, 0.1, height * 0.35, 0.08, height], foot, paint);
  model.turned([0.16, 0, 0.15, 0.07, 0.09, 0.13], foot, stucco);
  model.turned([0.1, height * 0.72, 0.11, height * 0.75, 0.1, height * 0.78], foot, gold);
}

/**
 * Stands at the model's origin, so a caller places it through `model.at`. The bowl's profile
 * closes at 0.55, just under the rim, where the three sticks begin.
 */
export function incenseUrn(model: Model): void {
  model.turned([0.3, 0, 0.3, 0.1, 0, 0.1], [0, 0, 0], stone, 8);
  model.turned([0.1, 0.1, 0.08, 0.2, 0.26, 0.3, 0.28, 0.42, 0.21, 0.52, 0.3, 0.58, 0, 0.55], [0, 0, 0], gold);
  pair(side => model.hoop(0.09, 0.025, [side * 0.31, 0.52, 0], gold));
  for (const x of [-0.08, 0, 0.08]) {
    model.box([0.018, 0.35, 0.018], [x, 0.55, 0], PAINTS.lacquer);
    model.ball(0.025, [x, 0.9, 0], PAINTS.window);
  }
}

export function stoneLamp(model: Model, foot: Spot): void {
  model.turned([0.18, 0, 0.16, 0.08, 0.07, 0.12, 0.06, 0.4, 0.18, 0.48, 0, 0.48], foot, stone, 6);
  model.turned([0.1, 0.48, 0.1, 0.68], foot, PAINTS.window, 6);
  model.turned([0, 0.66, 0.25, 0.68, 0.08, 0.78, 0.03, 0.84, 0.05, 0.88, 0, 0.95], foot, stone, 6);
  // The lamp point sits 0.35 in front of the axis, clear of the roof's 0.25 radius.
  model.lamp([foot[0], foot[1] + 0.7, foot[2] + 0.35]);
}

/** The five-coloured Buddhist flag on its pole. */
export function flag(model: Model, height: number, [x, y, z]: Spot): void {
  model.turned([0.1, 0, 0.035, 0.2, 0.025, height], [x, y, z], PAINTS.lacquer);
  model.ball(0.07, [x, y + height, z], gold);
  const colours = ['#1f55c8', '#ffd21e', '#e0231a', '#ffffff', '#ff8a1e'];
  // Maps shares of the whole flag to one waving surface, so separately drawn pieces meet at their
  // seams. The wave is zero at `across` 0, which keeps that edge on the pole.
  const cloth = (across: number, down: number): Spot => [
    x + across * 0.95,
    y + height - 0.1 - down * 0.6 - across * 0.12 + Math.sin(across * 7) * 0.04,
    z + Math.sin(across * 7) * 0.09,
  ];
  colours.forEach((colour, stripe) => {
    // Five colours fill the first five sixths as upright stripes; the last sixth repeats them
    // stacked, one fifth of the height each.
    model.sheet(2, 1, (across, down) => cloth((stripe + across) / 6, down), { colour });
    model.sheet(2, 1, (across, down) => cloth((5 + across) / 6, (stripe + down) / 5), { colour });
  });
}
