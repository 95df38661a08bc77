// Gems, pearls, glass and the light that they throw.
import { boundsOf, leafWidth, swell } from './curves.ts';
import { GOLD, type Material, PEARL, RUBY, tone } from './materials.ts';
import type { Pen } from './pen.ts';
import { angles, circle, type Point, polygon, star, TURN } from './shapes.ts';

export interface Cut {
  material?: Material;
  /** The metal round the stone; `null` for a loose one. */
  setting?: Material | null;
  sides?: number;
}

/** Flat facets of sharply different brightness inside any outline round the origin. */
export function facets(pen: Pen, outline: readonly Point[], material: Material): void {
  const count = outline.length;
  const corner = (index: number) => outline[index % count]!;
  const table = outline.map(([x, y], index): Point => {
    const [nextX, nextY] = corner(index + 1);
    return [(x + nextX) * 0.3, (y + nextY) * 0.3];
  });
  const facet = (points: Point[], brightness: number) => {
    pen.fill(polygon(points), tone(material, brightness));
    pen.stroke(polygon(points), tone(material, brightness + 0.22, 0.6), 0.8 / pen.scale);
  };
  const matrix = pen.context.getTransform();
  for (const [index, inner] of table.entries()) {
    const [x, y] = inner;
    const angle = Math.atan2(matrix.a * x + matrix.c * y, -(matrix.b * x + matrix.d * y));
    const before = table.at(index - 1)!;
    const flicker = index % 2 ? 1 : -1;
    facet([corner(index), corner(index + 1), inner], 0.5 + 0.33 * Math.cos(angle + 0.7) + 0.1 * flicker);
    facet([corner(index), inner, before], 0.58 + 0.3 * Math.cos(2 * angle + 1.6));
    facet([inner, before, [0, 0]], 0.6 - 0.16 * Math.cos(angle + 0.4) + 0.06 * flicker);
  }
}

/** A cut stone in a setting with claws. */
export function gem(pen: Pen, x: number, y: number, rx: number, ry = rx, cut: Cut = {}): void {
  const { material = RUBY, setting = GOLD, sides = 8 } = cut;
  const outline = (grow: number) =>
    angles(sides).map((angle): Point => [Math.sin(angle) * (rx + grow), -Math.cos(angle) * (ry + grow)]);
  const rim = 1.5 + Math.min(rx, ry) * 0.26;
  pen.at({ x, y }, () => {
    if (setting) pen.part(polygon(outline(rim)), { material: setting, bevel: rim * 0.7, lift: 0.08 });
    facets(pen, outline(0), material);
    if (!setting || rx < 10) return;
    for (const claw of outline(0.5)) {
      pen.part(circle(...claw, rim * 0.4), { material: setting, shadow: 1.5, lift: 0.15 });
    }
  });
}

/** A pearl, a bead or a stud. */
export function bead(pen: Pen, x: number, y: number, radius: number, material = PEARL): void {
  pen.part(circle(x, y, radius), { material, lift: 0.08, shadow: Math.min(4, radius / 2) });
}

/** A round polished stone in a rim. */
export function cabochon(pen: Pen, x: number, y: number, radius: number, cut: Cut = {}): void {
  const { material = RUBY, setting = GOLD } = cut;
  if (setting) pen.part(circle(x, y, radius * 1.4), { material: setting, bevel: radius * 0.4, lift: 0.1 });
  bead(pen, x, y, radius, material);
}

/** Thin needles of light with a soft core; `colour` is `#rrggbb`. */
export function sparkle(pen: Pen, x: number, y: number, radius: number, colour = '#ffd978'): void {
  const core = pen.radial(
    x,
    y,
    radius * 0.62,
    '#fff',
    `${colour}a0`,
    `${colour}48`,
    `${colour}18`,
    `${colour}00`,
  );
  pen.fill(circle(x, y, radius), core);
  pen.fill(star(x, y, radius, radius * 0.085, 4), '#fff');
  pen.at({ x, y, turn: TURN / 8 }, () => pen.fill(star(0, 0, radius * 0.42, radius * 0.05, 4), '#fff'));
}

export interface Glazing {
  /** `#rrggbb`. */
  tint?: string;
  /** How far the glass shows inward from its edge. */
  band?: number;
  /** Curves that become tapered highlights. */
  highlights?: readonly string[];
}

/** A body of glass: almost clear inside, denser towards its edge, with a dark hairline for light grounds. */
export function glass(
  pen: Pen,
  path: string,
  { tint = '#cfeaff', band = 14, highlights = [] }: Glazing = {},
): void {
  const { x, y, width, height } = boundsOf(path);
  pen.stroke(path, 'rgba(30,30,70,.4)', band * 0.2);
  pen.clipped(path, () => {
    pen.fill(path, pen.linear([x, y], [x + width, y + height], `${tint}26`, `${tint}0a`, `${tint}22`));
    pen.stroke(path, `${tint}90`, band * 1.5, { blur: band * 0.55 });
    pen.stroke(path, `${tint}70`, band * 0.75, { blur: band * 0.06 });
    pen.stroke(path, pen.linear([x, y], [x + width, y + height], '#fff', '#ffffff70', '#fff'), band * 0.3);
  });
  for (const curve of highlights) {
    pen.fill(swell(curve, leafWidth(band * 0.42)), '#fff', { alpha: 0.72, blur: band * 0.04 });
  }
}
