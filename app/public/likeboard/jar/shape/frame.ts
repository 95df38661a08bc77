// Every shape of the jar is given in jar units, in which its box is 440 wide.

export type Point = readonly [x: number, y: number];

/** Where the jar's box is on the screen: its top left corner, and pixels for each unit. */
export interface JarFrame {
  ox: number;
  oy: number;
  s: number;
}

export const toScreen = ({ ox, oy, s }: JarFrame, [x, y]: Point): Point => [ox + x * s, oy + y * s];

export const toJar = ({ ox, oy, s }: JarFrame, [x, y]: Point): Point => [(x - ox) / s, (y - oy) / s];

export const isSameFrame = (a: JarFrame, b: JarFrame | null): boolean =>
  a.ox === b?.ox && a.oy === b.oy && a.s === b.s;

export const between = (from: Point, to: Point, share: number): Point => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
];
