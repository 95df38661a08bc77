// Goldsmith's work from many small parts. What has a direction grows from the origin to the right.
import { type Curve, leafWidth, spiral, stationAt, stations, swell } from './curves.ts';
import { cabochon } from './jewels.ts';
import { GOLD, JADE, type Material, PALE_GOLD, PEARL, RUBY } from './materials.ts';
import type { Look, Pen } from './pen.ts';
import { annulus, circle, mix, spread } from './shapes.ts';

/** Draws a curve given for length 1 at any length, so that it is measured only once. */
function stretched(pen: Pen, unitCurve: string, length: number, half: number, look: Look): void {
  const points = stations(unitCurve, 40).map(({ x, y }) => [(x * length) / 100, (y * length) / 100] as const);
  pen.part(swell(points, leafWidth(half)), { profile: 'ridge', ...look });
}

export function leaf(pen: Pen, length: number, half: number, look: Look = {}): void {
  stretched(pen, 'M0 0C35 3 70 0 100 -12', length, half, { shadow: 3, ...look });
}

/** A tongue of fire, a tuft of mane, a fin. */
export function flame(pen: Pen, length: number, half: number, look: Look = {}): void {
  stretched(pen, 'M0 0C35 -25 55 15 100 -18', length, half, look);
}

export interface Plumage extends Look {
  /** An enamel stripe down the feather. */
  inlay?: Material;
}

export function feather(pen: Pen, length: number, half: number, { inlay, ...look }: Plumage = {}): void {
  stretched(pen, 'M-6 0C40 12 75 5 100 -20', length, half, { shadow: 6, ...look });
  if (!inlay) return;
  const stripe = { material: inlay, profile: 'round', shadow: 1.5, lift: 0.1 } as const;
  stretched(pen, 'M2 2C40 11 66 6 89 -10', length, half * 0.55, stripe);
}

export interface FeatherRow extends Plumage {
  count: number;
  /** At the root and at the tip of the wing. */
  lengths: readonly [root: number, tip: number];
  half: number;
}

export interface Wing {
  /** From the shoulder to the tip. */
  bone: Curve;
  /** From the back to the front. */
  rows: readonly FeatherRow[];
  /** Where the first and the last feather point. */
  fan?: readonly [root: number, tip: number];
  /** The metal over the roots of the feathers; `null` for none. */
  arm?: (Look & { half: number }) | null;
}

/** A right wing: overlapping rows of feathers fanned along a bone. */
export function wing(pen: Pen, { bone, rows, fan = [1, -0.95], arm = { half: 10 } }: Wing): void {
  for (const { count, lengths, half, ...plumage } of rows) {
    for (const share of spread(count)) {
      const place = { ...stationAt(bone, share * 0.96), turn: mix(...fan, share ** 0.85) };
      pen.at(place, () => feather(pen, mix(...lengths, Math.sin(share * 2.1)), half, plumage));
    }
  }
  if (!arm) return;
  const width = (share: number) => arm.half * Math.abs(Math.sin(Math.PI * (0.15 + 0.85 * share))) ** 0.7;
  pen.part(swell(bone, width), { lift: 0.14, shadow: 6, ...arm });
}

/** The usual three rows, for a wing whose longest feather is `length`. */
export function royalRows(length: number, metal = GOLD, inlay = RUBY, middle = PALE_GOLD): FeatherRow[] {
  return [
    { count: 15, lengths: [length * 0.58, length], half: length / 8, material: metal, inlay, lift: 0.06 },
    { count: 16, lengths: [length * 0.4, length * 0.64], half: length / 11, material: middle, lift: 0.02 },
    { count: 17, lengths: [length * 0.22, length * 0.34], half: length / 15, material: metal, lift: 0.1 },
  ];
}

/** A tendril that rolls up clockwise round a bead, with leaves on its back. It reaches about half its length. */
export function scroll(pen: Pen, length: number, half: number, look: Look = {}): void {
  const curve = spiral(length);
  for (const share of [0.48, 0.37, 0.25, 0.13]) {
    const { x, y, turn } = stationAt(curve, share);
    const size = length * (0.31 - 0.21 * share);
    pen.at({ x, y, turn: turn - 0.5 }, () => leaf(pen, size, size / 6.5, { lift: 0.06, ...look }));
  }
  const stem = swell(curve, share => half * (0.35 + 0.65 * Math.sin(Math.PI * share ** 0.8)));
  pen.part(stem, { lift: 0.08, shadow: 3, ...look });
  pen.part(circle(...curve.at(-1)!, half * 1.15), { lift: 0.1, shadow: 2, ...look });
}

/** Pairs of leaves along a stem, growing towards its end. */
export function laurel(pen: Pen, stem: Curve, pairs: number, length: number, look: Look = {}): void {
  pen.part(swell(stem, length / 22), { shadow: 2, ...look });
  pen.at(stationAt(stem, 1), () => leaf(pen, length * 0.8, length / 6, look));
  for (const { share, ...place } of stations(stem, pairs, 0.97, 0.03)) {
    const size = length * (1 - 0.3 * share);
    for (const side of [1, -1]) {
      const turn = place.turn - side * 0.5;
      pen.at({ ...place, turn, scale: [1, side] }, () => leaf(pen, size, size / 4.8, look));
    }
  }
}

export interface Ring {
  x: number;
  y: number;
  inner: number;
  outer: number;
  metal?: Material;
  enamel?: Material;
  /** The stones in the channel, repeated all round. */
  stones?: readonly Material[];
  studs?: number;
  /** Pairs of leaves on each side of a stud. */
  leaves?: number;
}

/** Two rails round an enamel channel with leaves and studs. */
export function ring(pen: Pen, options: Ring): void {
  const {
    x,
    y,
    inner,
    outer,
    metal = GOLD,
    enamel = RUBY,
    stones = [JADE, PEARL],
    studs = 12,
    leaves = 3,
  } = options;
  const width = outer - inner;
  const middle = inner + width / 2;
  const rail = { material: metal, lift: 0.1, bend: 0.1, shadow: width / 12 };
  pen.part(annulus(x, y, outer - 2, inner + 2), { material: enamel, depth: 0.6, bend: 0.1 });
  pen.part(annulus(x, y, outer, outer - width * 0.26), rail);
  pen.part(annulus(x, y, inner + width * 0.26, inner), rail);
  const sprig = { material: metal, lift: 0.15, shadow: 1.5 };
  pen.around(x, y, studs, index => {
    pen.mirrored(0, () => {
      for (const share of spread(leaves, 0.7, 0.24)) {
        pen.at({ turn: (share * Math.PI) / studs }, () => {
          for (const side of [1, -1]) {
            pen.at({ y: -middle, turn: -side * 0.5, scale: [1, side] }, () =>
              leaf(pen, width / 3, width / 17, sprig),
            );
          }
        });
      }
    });
    cabochon(pen, 0, -middle, width * 0.155, { material: stones[index % stones.length]!, setting: metal });
  });
}

/** A calm face for a name, in a raised rim. */
export function plate(pen: Pen, path: string, face: Material, rim = 10, metal = GOLD): void {
  pen.part(path, { material: face, bevel: rim * 2, depth: 0.35, bend: 0.12, shadow: rim });
  pen.wire(path, rim, { material: metal, lift: 0.12, bend: 0.1, shadow: rim / 2 });
}
