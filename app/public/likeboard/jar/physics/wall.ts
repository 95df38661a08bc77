import { DAY_THANH } from '../../../../common/jar/geometry.ts';
import { clamp } from '../../../../common/numbers.ts';
import { type JarFrame, type Point, toScreen } from '../shape/frame.ts';
import { extentOf, type JarGeometry } from '../shape/outlines.ts';
import type { JarScreenBead } from './bead.ts';

const SLIP = 0.9;
/** How far before the centre line a bead is stopped, in pixels. */
const SHORT_OF_LINE = 0.01;
/** Above the rim, as a share of the jar's height. */
const HIGHEST_MOUND = 0.6;

type Extent = ReturnType<typeof extentOf>;

interface Segment extends Extent {
  x: number;
  y: number;
  dx: number;
  dy: number;
}

function segmentOf(from: Point, to: Point): Segment {
  const { left, right, top, bottom } = extentOf([from, to]);
  return { left, right, top, bottom, x: from[0], y: from[1], dx: to[0] - from[0], dy: to[1] - from[1] };
}

const isNear = ({ x, y }: JarScreenBead, box: Extent, reach: number): boolean =>
  y + reach > box.top && y - reach < box.bottom && x + reach > box.left && x - reach < box.right;

/** A small bead may pass the whole wall in one step, or be pressed through it by a heavy one. */
function stopAtCentreLine(bead: JarScreenBead, { x, y, dx, dy }: Segment): void {
  const wayX = bead.x - bead.startX;
  const wayY = bead.y - bead.startY;
  const across = wayX * dy - wayY * dx;
  const onWay = ((x - bead.startX) * dy - (y - bead.startY) * dx) / across;
  const onWall = ((x - bead.startX) * wayY - (y - bead.startY) * wayX) / across;
  if (!(onWay >= 0 && onWay <= 1 && onWall >= 0 && onWall <= 1)) return;
  const share = Math.max(0, onWay - SHORT_OF_LINE / Math.hypot(wayX, wayY));
  bead.x = bead.startX + wayX * share;
  bead.y = bead.startY + wayY * share;
}

/** From either side: a bead that has spilled rolls down the outside. Tells whether it touched. */
function pushOut(bead: JarScreenBead, { x, y, dx, dy }: Segment, reach: number, rubs: boolean): boolean {
  const along = clamp(((bead.x - x) * dx + (bead.y - y) * dy) / (dx * dx + dy * dy), 0, 1);
  const awayX = bead.x - x - dx * along;
  const awayY = bead.y - y - dy * along;
  const distance = Math.sqrt(awayX * awayX + awayY * awayY);
  if (!(distance < reach && distance > 0)) return false;
  const normalX = awayX / distance;
  const normalY = awayY / distance;
  bead.x += normalX * (reach - distance);
  bead.y += normalY * (reach - distance);
  if (rubs) {
    const lost = ((bead.y - bead.py) * normalX - (bead.x - bead.px) * normalY) * (1 - SLIP);
    bead.px -= normalY * lost;
    bead.py += normalX * lost;
  }
  return true;
}

/** The glass, where it stands on the screen. */
export class Wall {
  private readonly segments: Segment[];
  private readonly whole: Segment;
  private readonly halfThickness: number;

  constructor({ thanh }: JarGeometry, frame: JarFrame) {
    const points = thanh.map(point => toScreen(frame, point));
    const { left, top, right, bottom } = extentOf(points);
    this.segments = points.slice(1).map((to, index) => segmentOf(points[index]!, to));
    this.whole = segmentOf([left, top], [right, bottom]);
    this.halfThickness = DAY_THANH * frame.s;
  }

  /** Whether what lies there lies in the jar, or is heaped on it. */
  carries({ x, y }: JarScreenBead): boolean {
    const { left, right, top, bottom } = this.whole;
    return x > left && x < right && y < bottom && y > top - (bottom - top) * HIGHEST_MOUND;
  }

  /** Of what the jar covers between two heights of the page. */
  areaBetween(upper: number, lower: number): number {
    const { left, right, top, bottom } = this.whole;
    return (right - left) * Math.max(0, Math.min(bottom, lower) - Math.max(top, upper));
  }

  /** Leaves the bead clear of the glass, on the side where the step found it. */
  hold(bead: JarScreenBead, rubs: boolean): void {
    const reach = bead.r + this.halfThickness;
    const sweep = reach + Math.abs(bead.x - bead.startX) + Math.abs(bead.y - bead.startY);
    if (!isNear(bead, this.whole, sweep)) return;
    let hasTouched = false;
    for (const segment of this.segments) {
      if (!isNear(bead, segment, sweep)) continue;
      stopAtCentreLine(bead, segment);
      hasTouched = pushOut(bead, segment, reach, rubs) || hasTouched;
    }
    bead.isPressed ||= hasTouched;
    // in a corner, one segment may have pushed it through the next
    if (hasTouched) for (const segment of this.segments) stopAtCentreLine(bead, segment);
  }
}
