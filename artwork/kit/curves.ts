// Measuring curves, and giving them a width that swells and ends in a point.
import { type Box, clamp, mix, type Point, polygon, spread } from './shapes.ts';

/** Path text, or points close to each other. */
export type Curve = string | readonly Point[];

/** Half the width of a stroke at a share (0 to 1) of its length. */
export type Width = (share: number) => number;

export interface Station {
  x: number;
  y: number;
  /** The direction of the curve here. */
  turn: number;
  share: number;
}

const SVG = 'http://www.w3.org/2000/svg';
const probe = document.createElementNS(SVG, 'path');
document.body.appendChild(document.createElementNS(SVG, 'svg')).append(probe);

/** Asking the browser for points is slow, and the same feather is drawn many times. */
const measured = new Map<string, readonly Point[]>();

export function boundsOf(path: string): Box {
  probe.setAttribute('d', path);
  return probe.getBBox();
}

/** Points at equal distances along a path, both ends included. */
export function along(path: string, count = 48): readonly Point[] {
  const key = `${count} ${path}`;
  const known = measured.get(key);
  if (known) return known;
  probe.setAttribute('d', path);
  const points = spread(count, 0, probe.getTotalLength()).map((length): Point => {
    const { x, y } = probe.getPointAtLength(length);
    return [x, y];
  });
  measured.set(key, points);
  return points;
}

const pointsOf = (curve: Curve): readonly Point[] => (typeof curve === 'string' ? along(curve, 96) : curve);

function pointAt(points: readonly Point[], share: number): Point {
  const place = clamp(share) * (points.length - 1);
  const index = Math.min(points.length - 2, Math.floor(place));
  const [from, to] = [points[index]!, points[index + 1]!];
  return [mix(from[0], to[0], place - index), mix(from[1], to[1], place - index)];
}

/** The place and direction at a share of a curve; `pen.at` takes it as it is. */
export function stationAt(curve: Curve, share: number): Station {
  const points = pointsOf(curve);
  const step = 1 / (points.length - 1);
  const [x, y] = pointAt(points, share);
  const [before, after] = [pointAt(points, share - step), pointAt(points, share + step)];
  return { x, y, turn: Math.atan2(after[1] - before[1], after[0] - before[0]), share };
}

export const stations = (curve: Curve, count: number, from = 0, to = 1): Station[] =>
  spread(count, from, to).map(share => stationAt(curve, share));

/** The outline of a curve with a width: feathers, flames, horns, whiskers, petals, wires. */
export function swell(curve: Curve, width: Width | number): string {
  const places = stations(curve, pointsOf(curve).length);
  const side = (sign: number) =>
    places.map(({ x, y, turn, share }): Point => {
      const half = sign * (typeof width === 'number' ? width : width(share));
      return [x + Math.sin(turn) * half, y - Math.cos(turn) * half];
    });
  return polygon([...side(1), ...side(-1).reverse()]);
}

const hump = (share: number): number => Math.max(0, Math.sin(Math.PI * share));

/** Pointed at both ends, widest in the first half. */
export const leafWidth =
  (half: number): Width =>
  share =>
    half * hump(share ** 0.7) ** 0.9;

/** Narrow at the root, widest near its round tip. */
export const petalWidth =
  (half: number): Width =>
  share =>
    half * hump(share ** 1.6) ** 0.55;

/** Widest at the root. */
export const hornWidth =
  (half: number, tip = 0): Width =>
  share =>
    mix(half, tip, share ** 1.3);

/** A curve from the origin to the right that rolls up clockwise: its bend grows with the cube of its length. */
export function spiral(length: number, tightness = 34): Point[] {
  const steps = 120;
  const points: Point[] = [[0, 0]];
  let turn = -0.5;
  for (const share of spread(steps, 1 / steps, 1)) {
    const [x, y] = points.at(-1)!;
    turn += (0.5 + tightness * share ** 3.2) / steps;
    points.push([x + (Math.cos(turn) * length) / steps, y + (Math.sin(turn) * length) / steps]);
  }
  return points;
}
