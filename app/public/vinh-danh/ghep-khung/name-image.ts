// Writes a name into the picture that a v3 frame carries on its plate.
import type { FrameNameBox } from '../../../types/honour.ts';
import {
  type FitOptions,
  fitNameText,
  fontOf,
  type Ink,
  inkOf,
  type NameFit,
  type Ruler,
  tidyName,
} from './fit.ts';
import { GEOMETRY } from './geometry.ts';

/**
 * Used for measuring and for drawing alike; a different face in one of them would put the text off
 * centre or out of its box.
 */
export const NAME_FACE = { weight: 800, family: '"Segoe UI", "Be Vietnam Pro", Arial, sans-serif' };

const TWO_LINES = { lowestBox: 56, belowShare: 0.55, leastGain: 1.15, minFont: 8 };

interface Line {
  text: string;
  ink: Ink;
  /** As a share of the box's height. */
  middle: number;
}

/**
 * `oneLine` is kept even when two lines win, while `fontSize` and `lines` say what is really
 * drawn. An empty name has no lines.
 */
export interface NamePlan {
  width: number;
  height: number;
  oneLine: NameFit;
  fontSize: number;
  lines: Line[];
}

function contextOf(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  const context = canvas.getContext('2d');
  if (!context) throw new Error('A 2D canvas context is required.');
  return context;
}

/** Where the pen starts so that the ink, not the font's line, stands in the middle. */
const penOf = (ink: Ink, width: number, middle: number) => ({
  x: (width + ink.left - ink.right) / 2,
  y: middle + (ink.ascent - ink.descent) / 2,
});

/** The split between two words at which both parts stay whole and are largest. */
function bestSplit(ruler: Ruler, name: string, width: number, height: number, padding: number) {
  // Each part gets half the height, so the largest font and the padding are halved too.
  const options = {
    ...NAME_FACE,
    maxFont: Math.floor(height / 2),
    minFont: TWO_LINES.minFont,
    padding: Math.max(1, Math.round(padding / 2)),
  };
  // Relies on a tidied name with single spaces. One word alone has no split, and the size stays 0.
  const words = name.split(' ');
  let best = { parts: [] as string[], size: 0 };
  for (let count = 1; count < words.length; count++) {
    const parts = [words.slice(0, count).join(' '), words.slice(count).join(' ')];
    const fits = parts.map(part => fitNameText(ruler, part, width, height / 2, options));
    // Both lines are drawn in one size, so the smaller fit decides. On a tie the earlier split
    // stays.
    const size = Math.min(...fits.map(fit => fit.fontSize));
    if (size > best.size && !fits.some(fit => fit.ellipsized)) best = { parts, size };
  }
  return best;
}

export function planName(ruler: Ruler, name: string, nameBox: FrameNameBox | null): NamePlan {
  // `||` rather than `??`, so that a width of 0 also falls back to the nominal box.
  const width = Math.max(1, Math.round(nameBox?.rong || GEOMETRY.text.width));
  const height = Math.max(1, Math.round(nameBox?.cao || GEOMETRY.text.height));
  // Half the outline lies outside the letters, 0.08 of a font size that is at most the box's
  // height. With an outline a height of 44 gives 2 + 4 = 6, without one 2.
  const padding = 2 + (nameBox?.vien ? Math.ceil(0.08 * height) : 0);
  const minFont = nameBox?.minFont ?? Math.max(10, Math.round(0.45 * height));
  const oneLine = fitNameText(ruler, name, width, height, {
    ...NAME_FACE,
    maxFont: height,
    minFont,
    padding,
  });
  const { text, fontSize, metrics } = oneLine;
  const plan = { width, height, oneLine, fontSize, lines: text ? [{ text, ink: metrics, middle: 0.5 }] : [] };

  // In a box 100 high, a line of size 40 is cramped and one of 60 is not.
  const isCramped = height >= TWO_LINES.lowestBox && fontSize < TWO_LINES.belowShare * height;
  if (!text || !nameBox?.haiDong || !isCramped) return plan;
  const { parts, size } = bestSplit(ruler, tidyName(name), width, height, padding);
  // Two lines must be clearly larger: against one line of 40, a size of 44 loses and 48 wins. The
  // 0 of a name without a split loses here too.
  if (size < TWO_LINES.leastGain * fontSize) return plan;
  // Measured again, because each part was fitted at a size of its own. The lines are centred at
  // 0.25 and 0.75 of the height.
  const lines = parts.map((part, index) => ({
    text: part,
    ink: inkOf(ruler, part, size, NAME_FACE),
    middle: 0.25 + index / 2,
  }));
  return { ...plan, fontSize: size, lines };
}

export function veAnhTen(
  canvas: HTMLCanvasElement,
  name: string,
  nameBox: FrameNameBox | null,
): NameFit & { dong: string[] } {
  const context = contextOf(canvas);
  // Planned before the canvas is resized, since its size comes out of the plan; the drawing
  // settings can only follow after that.
  const { width, height, oneLine, fontSize, lines } = planName(context, name, nameBox);
  Object.assign(canvas, { width, height }); // also clears it, and its context's settings
  context.font = fontOf(fontSize, NAME_FACE);
  context.textAlign = 'left';
  context.fillStyle = nameBox?.mau ?? '#ffffff';
  context.strokeStyle = nameBox?.vien ?? 'transparent';
  context.lineJoin = 'round';
  context.lineWidth = Math.max(2, 0.16 * fontSize);
  for (const { text, ink, middle } of lines) {
    const { x, y } = penOf(ink, width, middle * height);
    // The outline goes first, so that the fill covers its inner half and the letters keep their
    // full weight.
    context.strokeText(text, x, y);
    context.fillText(text, x, y);
  }
  // `text` and `metrics` still describe the single line; `dong` holds the lines as drawn.
  return { ...oneLine, fontSize, dong: lines.map(line => line.text) };
}

/** The name alone, in the name box of the nominal frame. */
export function renderNameTexture(
  canvas: HTMLCanvasElement,
  name: unknown,
  options: FitOptions & { color?: string } = {},
): NameFit & { inkX: number; inkY: number } {
  const { width, height } = GEOMETRY.text;
  Object.assign(canvas, { width, height });
  const context = contextOf(canvas);
  // Set before the fit, since the ink's extents are measured from the point that the alignment
  // defines.
  context.textAlign = 'left';
  const fit = fitNameText(context, name, width, height, options);
  const { x, y } = penOf(fit.metrics, width, height / 2);
  context.font = fontOf(fit.fontSize, options);
  context.fillStyle = options.color ?? '#ffffff';
  context.fillText(fit.text, x, y);
  // The top left corner of the ink. With an ascent of 30 and a descent of 10 in the height of 44,
  // the pen stands at 32 and the ink runs from 2 to 42.
  return { ...fit, inkX: x - fit.metrics.left, inkY: y - fit.metrics.ascent };
}
