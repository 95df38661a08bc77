// The soft, outlined parts that every cute figure is made of.
import { blend, gloss, type Look, matte, type Pen } from '../kit/index.ts';

/** Shade leans to rose on warm colours and to violet on cool ones, never to grey. */
export function shadeOf(colour: string): string {
  const [red, blue] = [1, 5].map(start => Number.parseInt(colour.slice(start, start + 2), 16));
  return blend(colour, blue! > red! ? '#2c1c80' : '#8e1c28', 0.8);
}

export const lineOf = (colour: string): string =>
  blend(blend(colour, shadeOf(colour), 0.75), '#30101c', 0.25);

/** A matte part with a thin line of its own shade, which keeps it readable when small. */
export function plush(pen: Pen, path: string, colour: string, look: Look = {}): void {
  pen.stroke(path, lineOf(colour), 3.2);
  const material = matte(colour, shadeOf(colour));
  pen.part(path, {
    material,
    depth: 0.85,
    lift: 0.03,
    bend: 0.12,
    shadow: 7,
    shadowColour: '#50142860',
    ...look,
  });
}

/** A marking or a blush: colour laid on what is there, keeping its light and shade. */
export function tint(pen: Pen, path: string, colour: string, blur = 0.8): void {
  pen.fill(path, colour, { mode: 'multiply', blur });
}

/** Creases in cloth of `colour`: a dark line with a light one beside it. */
export function folds(pen: Pen, path: string, colour: string): void {
  pen.stroke(path, lineOf(colour), 3.5, { blur: 1.4, alpha: 0.55, mode: 'source-atop' });
  pen.at({ x: -2.5, y: -3 }, () =>
    pen.stroke(path, '#fff', 3, { blur: 1.8, alpha: 0.28, mode: 'source-atop' }),
  );
}

/** A glossy sweet with a line round it. */
export function candy(pen: Pen, path: string, colour: string): void {
  pen.stroke(path, lineOf(colour), 3);
  pen.part(path, { material: gloss(colour, '#70104c'), lift: 0.05, shadow: 4, shadowColour: '#50142870' });
}
