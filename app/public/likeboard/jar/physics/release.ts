// A new bead appears above the mouth, where there is most room.
import { type Point, toScreen } from '../shape/frame.ts';
import type { JarScreenBead } from './bead.ts';
import type { Scene } from './scene.ts';

const HEIGHT_ABOVE_BOX = 140;
const TRIES = 6;
const MOST_RAISES = 8;

/**
 * Pixels from the point to the nearest bead's edge: negative inside a bead, Infinity without a
 * crowd.
 */
function clearance(crowd: readonly JarScreenBead[], [x, y]: Point): number {
  let least = Infinity;
  for (const bead of crowd)
    least = Math.min(least, Math.sqrt((bead.x - x) ** 2 + (bead.y - y) ** 2) - bead.r);
  return least;
}

/** For a bead of this radius on the screen. */
export function releasePoint(
  beads: readonly JarScreenBead[],
  scene: Scene,
  r: number,
  random: () => number,
): Point {
  const { frame, geometry } = scene;
  const br = r / frame.s;
  const mouthY = frame.oy + geometry.yMieng * frame.s;
  const crowd = beads.filter(bead => bead.y < mouthY && !bead.isCarried);
  const height = -HEIGHT_ABOVE_BOX - br - 30 * random();
  const tries = Array.from({ length: TRIES }, () => {
    // With a half mouth of 146 and `br` 40, the centre strays at most 106 units, which keeps the
    // bead within the mouth's width.
    const x = geometry.giua + (2 * random() - 1) * Math.max(4, geometry.nuaMieng - br);
    const point = toScreen(frame, [x, height]);
    return { point, room: clearance(crowd, point) };
  });
  let { point } = tries.reduce((best, next) => (next.room > best.room ? next : best));
  // Each raise lifts the point by 1.6 radii. After eight, 12.8 radii up, it is taken even if still
  // crowded.
  for (let raises = 0; raises < MOST_RAISES && clearance(crowd, point) <= r + 4; raises++)
    point = [point[0], point[1] - 1.6 * r];
  return point;
}

/** The oldest beads beyond the limit fade away, the spilled ones first. */
export function fadeBeyond(beads: readonly JarScreenBead[], most: number): void {
  if (beads.length <= most) return;
  const staying = beads.filter(bead => bead.mo === 0);
  const spilled = staying.filter(bead => !bead.trong && !bead.bay);
  // Both filters keep the list's order, and `JarWorld` appends new beads, so the oldest lead each
  // group.
  const inOrder = spilled.concat(staying.filter(bead => bead.trong || bead.bay));
  // Without the 0, 8 staying of 10 allowed would give `slice(0, -2)` and fade six beads.
  for (const bead of inOrder.slice(0, Math.max(0, staying.length - most))) bead.startFading();
}
