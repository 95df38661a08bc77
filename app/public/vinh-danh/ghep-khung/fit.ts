// Fits a name into a box by its ink, since Vietnamese marks reach far above and below a line.

export interface Ruler {
  font: string;
  measureText(text: string): Pick<TextMetrics, 'width'> & Partial<TextMetrics>;
}

export interface FitOptions {
  weight?: number;
  family?: string;
  maxFont?: number;
  minFont?: number;
  padding?: number;
}

/** The extents are counted from the pen; one to the left may be negative. */
export type Ink = Record<'left' | 'right' | 'ascent' | 'descent' | 'width' | 'height', number>;

export interface NameFit {
  /** Empty when not even "…" fits. */
  text: string;
  fontSize: number;
  metrics: Ink;
  ellipsized: boolean;
  padding: number;
}

const NO_INK: Ink = { left: 0, right: 0, ascent: 0, descent: 0, width: 0, height: 0 };
const ROUNDING_PX = 1e-7;

export const fontOf = (size: number, { weight = 700, family = 'Arial, sans-serif' }: FitOptions): string =>
  `${weight} ${size}px ${family}`;

export const tidyName = (name: unknown): string =>
  String(name ?? '')
    .normalize('NFC')
    .replace(/\s+/g, ' ')
    .trim();

export function inkOf(ruler: Ruler, text: string, size: number, options: FitOptions): Ink {
  if (text === '') return { ...NO_INK };
  ruler.font = fontOf(size, options);
  const {
    width: advance,
    actualBoundingBoxLeft: left = 0,
    actualBoundingBoxRight: right = advance,
    actualBoundingBoxAscent: ascent = 1.08 * size,
    actualBoundingBoxDescent: descent = 0.28 * size,
  } = ruler.measureText(text);
  return { left, right, ascent, descent, width: Math.max(advance, left + right), height: ascent + descent };
}

/** The longest beginning that fits with "…" behind it. */
function shorten(name: string, fits: (text: string) => boolean): string {
  const characters = [...name];
  const beginning = (count: number) => characters.slice(0, count).join('');
  let [fewest, most] = [0, characters.length];
  while (fewest < most) {
    const middle = Math.ceil((fewest + most) / 2);
    if (fits(`${beginning(middle)}…`)) fewest = middle;
    else most = middle - 1;
  }
  const text = `${beginning(fewest).trimEnd()}…`;
  return fits(text) ? text : '';
}

/** Shrinks the whole name down to `minFont`, further only while it is too tall, and then shortens it. */
export function fitNameText(
  ruler: Ruler,
  given: unknown,
  width: number,
  height: number,
  options: FitOptions = {},
): NameFit {
  const name = tidyName(given);
  const padding = Math.max(0, options.padding ?? 2);
  const largest = Math.floor(options.maxFont ?? 48);
  const smallest = Math.max(1, Math.floor(options.minFont ?? 24));
  const roomOf = (side: number) => Math.max(0, side - 2 * padding) + ROUNDING_PX;
  const fits = (text: string, size: number) => {
    const ink = inkOf(ruler, text, size, options);
    return ink.width <= roomOf(width) && ink.height <= roomOf(height);
  };
  const answer = (text: string, fontSize: number): NameFit => ({
    text,
    fontSize,
    metrics: inkOf(ruler, text, fontSize, options),
    ellipsized: text !== name,
    padding,
  });

  if (name === '') return answer('', largest);
  for (let size = largest; size >= smallest; size--) if (fits(name, size)) return answer(name, size);
  let size = smallest;
  while (size > 1 && inkOf(ruler, name, size, options).height > roomOf(height)) size--;
  // a name that was only too tall is whole now, and needs no "…"
  return answer(fits(name, size) ? name : shorten(name, text => fits(text, size)), size);
}
