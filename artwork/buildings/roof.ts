/*
 * Builds curved, tiled roofs out of sheets, tubes and balls added to a Model. buildRoof makes a
 * Slope for each side, described in that side's own frame with x along the eaves, y up and z
 * outward, and turns the frame into place. Boards, tiles, eaves and hips get their positions from
 * the slope's point function, so they follow one shared curve. A ridge with gables or a gourd
 * closes the top, while a roof with its own `run` stays open there.
 */
import * as THREE from 'three';
import { type Model, type Paint, type Spot, sweep } from './model.ts';
import { PAINTS } from './paints.ts';

export interface Roof {
  /** Half the width and half the depth at the eaves. */
  width: number;
  depth: number;
  /**
   * Height gained from the eaves to the inner end of the roof, that is over `run` if given and
   * otherwise over `depth`.
   */
  rise: number;
  /** How far in from the eaves the tiles reach. A roof that stops short of `depth` is a storey's skirt. */
  run?: number;
  sides?: 4 | 8;
  tile: Paint;
  trim: Paint;
  dragons?: boolean;
}

/** One face of a roof. `inward` is measured from the eaves, level. */
interface Slope {
  run: number;
  halfWidth(inward: number): number;
  point(x: number, inward: number, above?: number): Spot;
}

const TILE = { width: 0.19, length: 0.2 };
/**
 * The part of the depth that the end slopes climb before the upright gable takes over.
 */
const GABLE_SHARE = 0.58;

const hasRidge = (roof: Roof) => roof.run === undefined && roof.width > roof.depth;
/**
 * Half the length of the ridge. A width of 3 and a depth of 2 give 3 - 2 * 0.58 = 1.84.
 */
const ridgeReach = (roof: Roof) => roof.width - roof.depth * GABLE_SHARE;
const cornerSize = (roof: Roof) => Math.min(1, roof.depth * (roof.sides === 8 ? 0.3 : 0.55));

/**
 * The curve gets steeper inward: halfway in, the roof has reached only 40.5% of its rise. The end
 * slopes of a ridge roof are measured against the full depth too, so neighbouring faces have equal
 * height at equal distance from the eaves.
 */
function heightAt(roof: Roof, inward: number): number {
  const share = inward / (roof.run ?? roof.depth);
  return roof.rise * (0.62 * share + 0.38 * share ** 2);
}

function slopeOf(roof: Roof, side: number): Slope {
  const isEnd = side % 2 === 1;
  const spread = Math.tan(Math.PI / (roof.sides ?? 4));
  // `length` is half the eaves of this side, or its distance from the middle for eight sides, and
  // `reach` is how far the eaves lie from the middle.
  const [length, reach] = isEnd ? [roof.depth, roof.width] : [roof.width, roof.depth];
  const size = cornerSize(roof);
  const narrowest = hasRidge(roof) && !isEnd ? ridgeReach(roof) : 0;
  return {
    run: roof.run ?? roof.depth * (hasRidge(roof) && isEnd ? GABLE_SHARE : 1),
    // A long side narrows towards the hips until it is as wide as the ridge, then keeps that
    // width. With width 3 and depth 2 this happens 1.16 in, just where the end slopes stop.
    halfWidth: inward => Math.max(narrowest, (length - inward) * spread),
    point(x, inward, above = 0) {
      // The eaves lie straight and sweep up only near the corners, like the ends of a boat.
      const fromCorner = length * spread - Math.abs(x);
      // Runs from 1 at the corner to 0 at 1.8 corner sizes away. The clamp matters, because a
      // negative base with the power 2.6 would give NaN. Along a hip both neighbouring faces get
      // the same lift, so they still meet.
      const nearness = Math.max(0, 1 - fromCorner / (size * 1.8));
      const lift = size * 0.62 * nearness ** 2.6 * Math.max(0, 1 - inward / (size * 2));
      return [x, heightAt(roof, inward) + lift + above, reach - inward];
    },
  };
}

function layTiles(model: Model, slope: Slope, tile: Paint): void {
  // Rounds to whole rows and stretches them to fit: a run of 1.16 makes 6 rows of about 0.193.
  const rows = Math.max(2, Math.round(slope.run / TILE.length));
  const length = slope.run / rows;
  for (let row = 0; row < rows; row++) {
    // Measured halfway up the row and counted out from the middle, so a half width of 1 gives 5
    // columns on either side and 11 tiles.
    const count = Math.floor(slope.halfWidth((row + 0.5) * length) / TILE.width);
    for (let column = -count; column <= count; column++) {
      // A tile fills 86% of its column and arches by 0.065. Its lower edge is raised by 0.035 to
      // lie over the row below, and the first row hangs 0.03 past the eaves.
      const curve = (across: number, along: number) =>
        slope.point(
          (column + (0.5 - across) * 0.86) * TILE.width,
          (row + along) * length - 0.03,
          Math.sin(across * Math.PI) * 0.065 + (1 - along) * 0.035,
        );
      model.sheet(4, 1, curve, tile);
    }
  }
}

function edgeEaves(model: Model, slope: Slope, trim: Paint): void {
  const half = slope.halfWidth(0);
  // The cosine packs the points closer together near the corners, where the eaves bend upward.
  const eaves = (inward: number, above: number) =>
    sweep(14, share => slope.point(-Math.cos(share * Math.PI) * (half - inward), inward, above));
  model.tube(eaves(0.03, -0.07), 0.055, PAINTS.lacquer);
  model.tube(eaves(0.02, -0.14), 0.02, PAINTS.gold);
  const count = Math.floor(half / TILE.width);
  for (let column = -count; column <= count; column++)
    model.ball([0.062, 0.062, 0.03], slope.point(column * TILE.width, -0.035, 0.03), trim);
}

/** The blade that curls up from a corner, toward +x, with its row of flames. */
function cornerBlade(model: Model, trim: Paint): void {
  const blade: Spot[] = [
    [-0.15, -0.1, 0],
    [0.1, 0.08, 0],
    [0.2, 0.32, 0],
    [0.1, 0.53, 0],
    [-0.08, 0.55, 0],
    [-0.12, 0.42, 0],
    [-0.02, 0.38, 0],
  ];
  model.tube(blade, share => 0.1 - 0.07 * share, trim);
  for (const [x, y] of blade.slice(1, 4)) flame(model, [x, y, 0], 0.17, 0.2, trim);
  for (const step of [1, 2]) flame(model, [-0.28 * step, -0.19 * step ** 0.8, 0], -0.08, 0.3, trim);
}

/**
 * The tube starts at 24% of the flame's height in radius and narrows to nothing at the tip.
 */
function flame(model: Model, [x, y, z]: Spot, lean: number, height: number, paint: Paint): void {
  const spine: Spot[] = [
    [x, y, z],
    [x + lean * 0.8, y + height * 0.45, z],
    [x + lean, y + height, z],
  ];
  model.tube(spine, share => height * 0.24 * (1 - share), paint);
}

/**
 * Each face draws only the hip on its +x edge, and the next face supplies the other one. On a
 * ridge roof the hips end where the gable begins.
 */
function hip(model: Model, roof: Roof, slope: Slope): void {
  const run = hasRidge(roof) ? roof.depth * GABLE_SHARE : slope.run;
  const line = sweep(8, share => slope.point(slope.halfWidth(share * run), share * run, 0.07));
  model.tube(line, 0.045 + 0.05 * cornerSize(roof), roof.trim);
  // Points the blade's +x outward along the corner: -45 degrees for four sides, -67.5 for eight.
  const turn = Math.PI / (roof.sides ?? 4) - Math.PI / 2;
  model.at(line[0]!, () => cornerBlade(model, roof.trim), { turn, scale: cornerSize(roof) });
}

/** A dragon that undulates along the ridge from x = `length` and faces the middle. */
function ridgeDragon(model: Model, length: number): void {
  const { gold } = PAINTS;
  // Two and a half waves, flattening from 0.17 to 0.13 as the body thins towards the tail. The
  // length has to exceed 0.7 for the body to run outward.
  const body = sweep(14, (share): Spot => {
    const wave = Math.cos(share * Math.PI * 5) * (0.17 - share * 0.04);
    return [0.62 + share * (length - 0.7), 0.26 + wave, 0];
  });
  model.tube(body, share => 0.085 - 0.05 * share, gold);
  for (const spot of body) flame(model, spot, 0.08, 0.19, gold);
  model.ball([0.16, 0.1, 0.09], [0.54, 0.48, 0], gold);
  flame(model, [0.48, 0.48, 0], -0.17, 0.16, gold);
  for (const lean of [0.1, 0.25]) flame(model, [0.58, 0.5, 0], lean, 0.3, gold);
}

function ridge(model: Model, roof: Roof): void {
  const reach = ridgeReach(roof);
  const size = cornerSize(roof);
  model.box([reach * 2, 0.2 * size, 0.14], [0, 0, 0], PAINTS.lacquer);
  model.box([reach * 2, 0.06, 0.2], [0, 0.2 * size, 0], roof.trim);
  for (let x = 0.15 - reach; x < reach; x += 0.26) model.ball(0.05 * size, [x, 0.12 * size, 0.07], roof.trim);
  // Everything in `end` is built for +x only; the half turn supplies the other end.
  for (const turn of [0, Math.PI]) {
    const end = () => {
      model.at([reach, 0.16 * size, 0], () => cornerBlade(model, roof.trim), { scale: size * 0.9 });
      if (roof.dragons) model.at([0, 0.22 * size, 0], () => ridgeDragon(model, reach - 0.2));
    };
    model.at([0, 0, 0], end, { turn });
  }
  model.at([0, 0.2 * size, 0], () => sunDisc(model), { scale: size });
}

function sunDisc(model: Model): void {
  model.ball([0.17, 0.17, 0.08], [0, 0.3, 0], PAINTS.silk);
  model.hoop(0.19, 0.045, [0, 0.3, 0], PAINTS.gold);
  for (const step of [-2, 2, -1, 1, 0]) {
    const foot: Spot = [Math.sin(step * 0.8) * 0.2, 0.3 + Math.cos(step * 0.8) * 0.2, 0];
    flame(model, foot, step * 0.05, 0.36 - Math.abs(step) * 0.07, PAINTS.gold);
  }
}

/** The carved triangle under an end of the ridge, facing the viewer. */
function gable(model: Model, roof: Roof): void {
  const half = roof.depth * (1 - GABLE_SHARE);
  const z = ridgeReach(roof);
  // Follows the profile of the long slopes from where the end slope stops, at about 49% of the
  // rise, up to the full rise in the middle.
  const edge = sweep(8, (share): Spot => {
    const x = (share * 2 - 1) * half;
    return [x, heightAt(roof, roof.depth - Math.abs(x)) + 0.05, z];
  });
  model.slab(new THREE.Shape(edge.map(([x, y]) => new THREE.Vector2(x, y))), 0.05, z - 0.06, PAINTS.lacquer);
  model.tube(edge, 0.075, roof.trim);
  model.hoop(half * 0.2, 0.035, [0, edge[0]![1] * 0.62 + roof.rise * 0.38, z], PAINTS.gold);
}

/** A tiled roof whose eaves lie at height `y`. */
export function buildRoof(model: Model, y: number, roof: Roof): void {
  const sides = roof.sides ?? 4;
  for (let side = 0; side < sides; side++) {
    const slope = slopeOf(roof, side);
    const boards = (across: number, along: number) =>
      slope.point((1 - across * 2) * slope.halfWidth(along * slope.run), along * slope.run);
    const face = () => {
      // A sheet in the tile colour at 30% strength lies under the tiles, so the gaps between them
      // look dark.
      model.sheet(24, 8, boards, {
        colour: `#${new THREE.Color(roof.tile.colour).multiplyScalar(0.3).getHexString()}`,
      });
      layTiles(model, slope, roof.tile);
      edgeEaves(model, slope, roof.trim);
      hip(model, roof, slope);
      if (hasRidge(roof) && side % 2 === 1) gable(model, roof);
    };
    model.at([0, y, 0], face, { turn: (side * 2 * Math.PI) / sides });
  }
  if (hasRidge(roof)) model.at([0, y + roof.rise, 0], () => ridge(model, roof));
  else if (roof.run === undefined) model.at([0, y + roof.rise - 0.08, 0], () => gourd(model));
}

function gourd(model: Model): void {
  // The numbers go in pairs, radius then height.
  model.turned([0.24, 0, 0.12, 0.12, 0.05, 0.6, 0, 1.05], [0, 0, 0], PAINTS.gold);
  model.ball(0.19, [0, 0.3, 0], PAINTS.gold);
  model.ball(0.13, [0, 0.57, 0], PAINTS.gold);
}
