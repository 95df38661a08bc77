// Drawings from the Noto and Fluent emoji sets. Borrow their anatomy, not their look.
import { loadPicture, type Picture } from './canvas.ts';
import type { Look, Pen } from './pen.ts';
import { ellipse } from './shapes.ts';
import { ask } from './studio.ts';

export type IconName = `${'noto' | 'fluent-emoji'}/${string}`;

export interface Outline {
  path: string;
  /** Its fill in the drawing, `#rrggbb`. */
  colour: string;
  /** Of that fill, from 0 to 1. */
  lightness: number;
  rule: CanvasFillRule;
  matrix: DOMMatrix;
}

const svgOf = async (name: IconName): Promise<string> => (await ask(`icon/${name}`)).text();

/** The drawing as it is, `size` pixels square: for small props and particles. */
export async function loadIcon(name: IconName, size = 512): Promise<Picture> {
  const svg = (await svgOf(name)).replace('<svg', `<svg width="${size}" height="${size}"`);
  return loadPicture(`data:image/svg+xml,${encodeURIComponent(svg)}`);
}

/** The middle of a gradient stands for it; what fades out is shading, which embossing replaces. */
function solidFill(shape: Element, host: Element): string | null {
  const { fill, opacity } = getComputedStyle(shape);
  if (fill === 'none' || Number(opacity) < 0.6) return null;
  if (!fill.startsWith('url')) return fill;
  const stops = [...host.querySelectorAll(`${fill.match(/#[^")]+/)?.[0]} stop`)].map(stop =>
    getComputedStyle(stop),
  );
  if (stops.some(stop => stop.stopOpacity === '0')) return null;
  return stops[stops.length >> 1]?.stopColor ?? null;
}

function outlineOf(shape: SVGGraphicsElement, host: Element): Outline[] {
  const fill = shape.closest('defs,clipPath') ? null : solidFill(shape, host);
  if (!fill) return [];
  const [red = 0, green = 0, blue = 0] = fill.match(/\d+/g)!.map(Number);
  const { x, y, width, height } = shape.getBBox();
  return [
    {
      path: shape.getAttribute('d') ?? ellipse(x + width / 2, y + height / 2, width / 2, height / 2),
      colour: `#${((1 << 24) | (red << 16) | (green << 8) | blue).toString(16).slice(1)}`,
      lightness: (0.3 * red + 0.59 * green + 0.11 * blue) / 255,
      rule: getComputedStyle(shape).fillRule as CanvasFillRule,
      matrix: DOMMatrix.fromMatrix(shape.getCTM()!),
    },
  ];
}

/** The filled shapes of a drawing from back to front, in a square of 128 round the origin. */
export async function loadOutlines(name: IconName): Promise<Outline[]> {
  const host = document.body.appendChild(document.createElement('div'));
  host.innerHTML = (await svgOf(name)).replace('<svg', '<svg width="128" height="128"');
  const shapes = [...host.querySelectorAll<SVGGraphicsElement>('path,ellipse,circle')];
  const outlines = shapes.flatMap(shape => outlineOf(shape, host));
  host.remove();
  return outlines;
}

/** Embosses a drawing shape by shape; `lookOf` maps each to one of our materials, or to `null` to leave it out. */
export function gild(
  pen: Pen,
  outlines: readonly Outline[],
  lookOf: (outline: Outline, index: number) => Look | null,
): void {
  for (const [index, outline] of outlines.entries()) {
    const look = lookOf(outline, index);
    if (!look) continue;
    const { a, b, c, d, e, f } = outline.matrix;
    pen.at({ x: -64, y: -64 }, () => {
      pen.context.transform(a, b, c, d, e, f);
      pen.part(outline.path, { bevel: 6, shadow: 1.5, rule: outline.rule, ...look });
    });
  }
}
