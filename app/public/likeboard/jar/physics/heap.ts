// What runs over lies as a low heap on the page's bottom edge, or gifts would bury the streamer.
import type { JarScreenBead } from './bead.ts';
import type { Scene } from './scene.ts';

/** Of the page's height. */
const HIGHEST = 1 / 8;
/** The surface is uneven, and what lands while the oldest fade needs room too. */
const MEAN_HEIGHT = 1 / 16;
/** How much of a space beads cover that lie close. */
const DENSITY = 0.8;
/** Pixels in one step. */
const STILL_PIXELS = 0.3;

const areaOf = (r: number): number => Math.PI * r * r;

/** The area of beads that the heap holds. */
function roomInHeap({ page, wall }: Scene): number {
  const height = page.height * MEAN_HEIGHT;
  return DENSITY * (page.width * height - wall.areaBetween(page.height - height, page.height));
}

/** Above the page it only waits behind others, and nobody has seen it yet. */
const lies = ({ r, x, y, startX, startY }: JarScreenBead): boolean =>
  y > r && Math.abs(x - startX) + Math.abs(y - startY) < STILL_PIXELS;

/** The oldest make room; what has come to lie too high goes as well. What still falls stays. */
export function lowerHeap(beads: readonly JarScreenBead[], scene: Scene): void {
  const { page, wall } = scene;
  const heap = beads.filter(bead => bead.isFree && bead.mo === 0 && !bead.bay && !wall.carries(bead));
  let room = roomInHeap(scene);
  for (const bead of heap.reverse()) {
    const isHigh = bead.y - bead.r < page.height * (1 - HIGHEST);
    if (!isHigh) room -= areaOf(bead.r);
    if (isHigh ? lies(bead) : room < 0) bead.startFading();
  }
}

/** Of beads of these radii, how many of the first would only be pushed out again by the others. */
export function countSurplus(radii: readonly number[], scene: Scene): number {
  let room = roomInHeap(scene) + DENSITY * scene.wall.areaBetween(-Infinity, Infinity);
  let surplus = radii.length;
  while (surplus > 0 && room > 0) room -= areaOf(radii[--surplus]!);
  return surplus;
}
