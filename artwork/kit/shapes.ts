// Outlines are SVG path text, so that they can be written by hand, joined with + and measured.

export type Point = readonly [x: number, y: number];

export type { Box } from '../../app/common/box.ts';

export const TURN = Math.PI * 2;

export const mix = (from: number, to: number, share: number): number => from + (to - from) * share;

export const clamp = (value: number, low = 0, high = 1): number => Math.min(high, Math.max(low, value));

/** `count` numbers from `from` to `to`, both included. */
export const spread = (count: number, from = 0, to = 1): number[] =>
  Array.from({ length: count }, (_, index) => mix(from, to, count === 1 ? 0.5 : index / (count - 1)));

/** `count` angles evenly round a circle. */
export const angles = (count: number, first = 0): number[] =>
  Array.from({ length: count }, (_, index) => first + (TURN * index) / count);

/** Angles are radians, clockwise from the right. */
export const polar = (x: number, y: number, radius: number, angle: number): Point => [
  x + Math.cos(angle) * radius,
  y + Math.sin(angle) * radius,
];

export const polyline = (points: readonly Point[]): string =>
  `M${points.map(([x, y]) => `${x.toFixed(2)} ${y.toFixed(2)}`).join('L')}`;

export const polygon = (points: readonly Point[]): string => `${polyline(points)}Z`;

export const ellipse = (x: number, y: number, rx: number, ry: number): string =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0Z`;

export const circle = (x: number, y: number, radius: number): string => ellipse(x, y, radius, radius);

/** A circle with a hole: the inner one runs the other way round. */
export const annulus = (x: number, y: number, outer: number, inner: number): string =>
  `${circle(x, y, outer)}M${x - inner} ${y}a${inner} ${inner} 0 1 1 ${2 * inner} 0a${inner} ${inner} 0 1 1 ${-2 * inner} 0Z`;

/** An open curve along a circle. */
export const arc = (x: number, y: number, radius: number, from: number, to: number): string =>
  polyline(spread(64, from, to).map(angle => polar(x, y, radius, angle)));

export function roundRect(x: number, y: number, width: number, height: number, radius = 0): string {
  const r = Math.min(radius, width / 2, height / 2);
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx * r} ${dy * r}`;
  const [across, down] = [width - 2 * r, height - 2 * r];
  return `M${x + r} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}Z`;
}

/** A star with one point straight up. */
export const star = (x: number, y: number, outer: number, inner = outer / 2, points = 5): string =>
  polygon(angles(points * 2, -TURN / 4).map((angle, index) => polar(x, y, index % 2 ? inner : outer, angle)));

/** A heart, `2 * size` wide. */
export function heart(x: number, y: number, size: number): string {
  const at = (dx: number, dy: number) => `${x + dx * size} ${y + dy * size}`;
  const right = `C${at(0.22, -1.02)} ${at(1, -0.98)} ${at(1, -0.28)}C${at(1, 0.22)} ${at(0.42, 0.6)} ${at(0, 0.9)}`;
  const left = `C${at(-0.42, 0.6)} ${at(-1, 0.22)} ${at(-1, -0.28)}C${at(-1, -0.98)} ${at(-0.22, -1.02)} ${at(0, -0.52)}`;
  return `M${at(0, -0.52)}${right}${left}Z`;
}
