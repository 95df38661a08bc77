import * as THREE from 'three';
import { mergeGeometries } from 'three/examples/jsm/utils/BufferGeometryUtils.js';

export type Spot = readonly [x: number, y: number, z: number];
/** Light shines through what is `sheer`: leaves and petals. */
export type Finish = 'matte' | 'sheer' | 'glazed' | 'metal' | 'lit' | 'water';

/** A colour and how it takes light. `mottle` is how far one brick, tile or leaf may differ from the next. */
export interface Paint {
  colour: string;
  finish?: Finish;
  mottle?: number;
}

export const vector = (spot: Spot) => new THREE.Vector3(...spot);

/** `count` + 1 values of `at`, from 0 to 1. */
export const sweep = <T>(count: number, at: (share: number) => T): T[] =>
  Array.from({ length: count + 1 }, (_, index) => at(index / count));

/** Collects the solids of a scene (y is up, z faces the viewer) and merges them into one mesh per finish. */
export class Model {
  readonly lamps: THREE.Vector3[] = [];
  readonly chance: () => number;
  private readonly solids = new Map<Finish, THREE.BufferGeometry[]>();
  private place = new THREE.Matrix4();

  constructor(chance: () => number) {
    this.chance = chance;
  }

  between(low: number, high: number): number {
    return low + (high - low) * this.chance();
  }

  /** Builds with the origin moved to `spot`, turned about the upright axis and scaled. */
  at(spot: Spot, build: () => void, { turn = 0, scale = 1, tilt = 0 } = {}): void {
    const outer = this.place;
    const rotation = new THREE.Quaternion().setFromEuler(new THREE.Euler(tilt, turn, 0, 'YXZ'));
    const size = new THREE.Vector3().setScalar(scale);
    this.place = outer.clone().multiply(new THREE.Matrix4().compose(vector(spot), rotation, size));
    build();
    this.place = outer;
  }

  add(shape: THREE.BufferGeometry, { colour, finish = 'matte', mottle = 0.03 }: Paint): void {
    const solid = (shape.index ? shape.toNonIndexed() : shape).applyMatrix4(this.place);
    const tint = new THREE.Color(colour).multiplyScalar(1 + this.between(-2, 2) * mottle);
    tint.offsetHSL(this.between(-0.06, 0.06) * mottle, 0, 0);
    const colours = new Float32Array(solid.getAttribute('position').count * 3);
    for (let index = 0; index < colours.length; index += 3) tint.toArray(colours, index);
    solid.deleteAttribute('uv').setAttribute('color', new THREE.BufferAttribute(colours, 3));
    if (!this.solids.has(finish)) this.solids.set(finish, []);
    this.solids.get(finish)!.push(solid);
  }

  /** A block that stands on `foot`. */
  box([width, height, depth]: Spot, [x, y, z]: Spot, paint: Paint): void {
    this.add(new THREE.BoxGeometry(width, height, depth).translate(x, y + height / 2, z), paint);
  }

  ball(radii: number | Spot, centre: Spot, paint: Paint): void {
    const size: Spot = typeof radii === 'number' ? [radii, radii, radii] : radii;
    const sides = Math.max(...size) > 0.14 ? 18 : 7;
    this.add(new THREE.SphereGeometry(1, sides, sides - 2).scale(...size).translate(...centre), paint);
  }

  /** A turned piece. `profile` holds radius and height by turns, from the foot upward. */
  turned(profile: readonly number[], foot: Spot, paint: Paint, sides = 14): void {
    const points = sweep(profile.length / 2 - 1, share => {
      const index = Math.round(share * (profile.length - 2));
      return new THREE.Vector2(profile[index], profile[index + 1]);
    });
    const shape = new THREE.LatheGeometry(points, sides, Math.PI / sides).translate(...foot).toNonIndexed();
    if (sides <= 8) shape.computeVertexNormals();
    this.add(shape, paint);
  }

  /** A round bar through `spots`, whose radius may change along the way. */
  tube(spots: readonly Spot[], radius: number | ((share: number) => number), paint: Paint): void {
    const curve = new THREE.CatmullRomCurve3(spots.map(vector));
    const rings = spots.length === 2 ? 1 : Math.min(40, spots.length * 3);
    const sides = 7;
    const shape = new THREE.TubeGeometry(curve, rings, 1, sides);
    const position = shape.getAttribute('position');
    for (let index = 0; index < position.count; index++) {
      const share = Math.floor(index / (sides + 1)) / rings;
      const centre = curve.getPointAt(share);
      const point = new THREE.Vector3().fromBufferAttribute(position, index);
      const reach = typeof radius === 'number' ? radius : radius(share);
      position.setXYZ(index, ...centre.lerp(point, reach).toArray());
    }
    this.add(shape, paint);
  }

  /** A sheet whose every point is given by two shares from 0 to 1. */
  sheet(columns: number, rows: number, at: (across: number, along: number) => Spot, paint: Paint): void {
    const shape = new THREE.PlaneGeometry(1, 1, columns, rows);
    const position = shape.getAttribute('position');
    for (let index = 0; index < position.count; index++) {
      const across = (index % (columns + 1)) / columns;
      position.setXYZ(index, ...at(across, Math.floor(index / (columns + 1)) / rows));
    }
    shape.computeVertexNormals();
    this.add(shape, paint);
  }

  /** An upright outline, given thickness about `z`. */
  slab(outline: THREE.Shape, depth: number, z: number, paint: Paint): void {
    const shape = new THREE.ExtrudeGeometry(outline, { depth, bevelEnabled: false, curveSegments: 8 });
    this.add(shape.translate(0, 0, z - depth / 2), paint);
  }

  /** A ring that faces the viewer. */
  hoop(radius: number, thickness: number, centre: Spot, paint: Paint, arc = Math.PI * 2): void {
    this.add(new THREE.TorusGeometry(radius, thickness, 6, 28, arc).translate(...centre), paint);
  }

  /** Warm light that spreads from `spot` onto what is near. */
  lamp(spot: Spot): void {
    this.lamps.push(vector(spot).applyMatrix4(this.place));
  }

  merged(): Map<Finish, THREE.BufferGeometry> {
    return new Map([...this.solids].map(([finish, solids]) => [finish, mergeGeometries(solids)]));
  }
}
