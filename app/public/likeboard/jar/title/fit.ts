// How large the raised lettering may be on its plaque, and where it stands.
import { clamp, readNumber } from '../../../../common/numbers.ts';
import type { JarLettering } from '../../../../types/jar.ts';
import { FONTS, materialOf, paintedSkinOf } from './materials.ts';

export interface LetteringOptions {
  label?: string;
  skin?: string;
  fontSize?: number;
  color?: string;
  depth?: number;
  gloss?: number;
  font?: JarLettering;
  /** The plaque, in jar units. */
  boxWidth?: number;
  boxHeight?: number;
}

export type MeasureText = (
  text: string,
  size: number,
  family: string,
) => { width: number; ascent: number; descent: number };

/**
 * Material depth and drift are stated for this size and scaled by size / 54; it is also the size
 * used when none is given.
 */
export const CO_CHU_GOC = 54;

/**
 * Text or a missing value that gives no finite number takes the fallback, while a finite one
 * outside the range is pulled to its nearer end.
 */
function numberIn(value: unknown, min: number, max: number, fallback: number): number {
  const number = readNumber(value);
  return Number.isFinite(number) ? clamp(number, min, max) : fallback;
}

/**
 * Measures twice: at the wanted size to find how far to shrink, then at the final size to place
 * the text.
 */
export function fitLettering(options: LetteringOptions, measure: MeasureText) {
  const { font = 'auto' } = options;
  const label = String(options.label ?? '');
  const skin = paintedSkinOf(options.skin);
  const material = materialOf(skin, options.color);
  const family = FONTS[font !== 'auto' && Object.hasOwn(FONTS, font) ? font : material.font];
  const wanted = numberIn(options.fontSize, 16, 80, CO_CHU_GOC);
  const strength = numberIn(options.depth, 0, 2, 1);
  const width = numberIn(options.boxWidth, 40, Infinity, 242);
  const height = numberIn(options.boxHeight, 20, Infinity, 56);
  const depthAt = (size: number) => (material.depth * strength * size) / CO_CHU_GOC;

  const full = measure(label, wanted, family);
  const borders = 0.09 * wanted;
  // With the default box of 242, a cute label measured 300 wide gives 233 / (300 + 4.86 + 1.1 +
  // 3), about 0.75, so 54 becomes about 41.
  const across = (width - 9) / (full.width + borders + material.drift * strength + 3);
  const down = (height - 6) / (full.ascent + full.descent + borders + depthAt(wanted) + 2);
  // The 1 keeps short labels at the wanted size; lettering shrinks to fit but is not enlarged.
  const size = wanted * Math.min(1, across, down);
  const { ascent, descent } = measure(label, size, family);
  const depth = depthAt(size);
  const drift = (material.drift * strength * size) / CO_CHU_GOC;
  // The letters and their sides are centred as one block: ascent 30, descent 2 and depth 4 in a
  // height of 56 put the baseline at 10 + 30 = 40.
  return {
    ...{ label, skin, material, family, width, height, size, ascent, descent, depth, drift },
    gloss: numberIn(options.gloss, 0, 1, 0.8),
    rimWidth: Math.max(0.65, 0.045 * size),
    x: (width - drift) / 2,
    baseline: (height - (ascent + descent + depth)) / 2 + ascent,
  };
}

export type Lettering = ReturnType<typeof fitLettering>;
