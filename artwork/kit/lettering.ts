/*
 * Draws text on a pen, either flat in one paint or embossed as a body whose mask is the text. Both
 * ways end in `setText`, which sets font, alignment and outline on the context it is given. The
 * fonts must be loaded first, since a canvas silently falls back to another font.
 */
import type { Look, Paint, Pen } from './pen.ts';

/** Each has all Vietnamese letters. The studio loads them before a recipe runs. */
export const FONTS = {
  round: '800 {size} "Baloo 2 Variable"',
  heavy: '400 {size} "Paytone One"',
  plain: '700 {size} "Be Vietnam Pro"',
  serif: '900 {size} "Playfair Display Variable"',
} as const;

export interface Text {
  text: string;
  x: number;
  /** The baseline. */
  y: number;
  size: number;
  font?: keyof typeof FONTS;
  align?: CanvasTextAlign;
  /** A wider text is squeezed. */
  maxWidth?: number;
  /** Makes the letters this much fatter on each side: an outline to lay behind them. */
  grow?: number;
}

const cssFont = (font: keyof typeof FONTS, size: number): string =>
  FONTS[font].replace('{size}', `${size}px`);

export async function loadFonts(): Promise<void> {
  const names = Object.keys(FONTS) as (keyof typeof FONTS)[];
  await Promise.all(names.map(name => document.fonts.load(cssFont(name, 20), 'Aăđễ')));
}

function setText(context: CanvasRenderingContext2D, options: Text): void {
  const { text, x, y, size, font = 'heavy', align = 'center', maxWidth, grow = 0 } = options;
  context.font = cssFont(font, size);
  context.textAlign = align;
  context.lineJoin = 'round';
  // A stroke is centred on the outline, so half of it falls outside: a `grow` of 3 needs a width
  // of 6.
  context.lineWidth = grow * 2;
  // A canvas ignores a width of 0 and keeps the old one, so without this check plain text would be
  // stroked too.
  if (grow) context.strokeText(text, x, y, maxWidth);
  context.fillText(text, x, y, maxWidth);
}

/** Flat text. */
export function write(pen: Pen, text: Text, paint: Paint): void {
  pen.washed({}, () => {
    pen.context.fillStyle = paint;
    pen.context.strokeStyle = paint;
    setText(pen.context, text);
  });
}

/** Embossed text. */
export function letters(pen: Pen, text: Text, look: Look = {}): void {
  const { x, y, size, font = 'heavy', align = 'center', grow = 0 } = text;
  pen.context.font = cssFont(font, size);
  // Measuring needs the font set above.
  const width = Math.min(pen.context.measureText(text.text).width, text.maxWidth ?? Infinity);
  const left = x - (align === 'center' ? width / 2 : align === 'right' ? width : 0);
  const margin = grow + size / 6;
  // With size 60 and no `grow` the margin is 10, so the box runs from 70 above the baseline to 22
  // below it.
  const box = {
    x: left - margin,
    y: y - size - margin,
    width: width + 2 * margin,
    height: size * 1.2 + 2 * margin,
  };
  pen.body(box, mask => setText(mask, text), { bevel: size / 16, lift: 0.12, ...look });
}
