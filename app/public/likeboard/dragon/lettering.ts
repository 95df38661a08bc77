/**
 * Draws single lines of text that shrink to fit a place, either plain with a shadow or in raised
 * gold. Both ways first let `fit` set font, alignment and a middle baseline, so `y` is the middle
 * of the line. They do so between `save` and `restore`, which keeps these settings from reaching
 * later drawing.
 */
export interface TextPlace {
  x: number;
  y: number;
  maxWidth: number;
  size: number;
  align?: CanvasTextAlign;
}

const SMALLEST_SIZE = 12;

const GOLD_STOPS = [
  [0, '#fffdea'],
  [0.4, '#ffe790'],
  [0.54, '#e4a142'],
  [0.78, '#fff1bb'],
  [1, '#bc6d18'],
] as const;

export function withStops(
  gradient: CanvasGradient,
  stops: readonly (readonly [number, string])[],
): CanvasGradient {
  for (const [offset, colour] of stops) gradient.addColorStop(offset, colour);
  return gradient;
}

/** Sets the largest type at which the text fits, and gives its size. */
function fit(
  context: CanvasRenderingContext2D,
  text: string,
  { size, maxWidth, align = 'center' }: TextPlace,
): number {
  Object.assign(context, { textAlign: align, textBaseline: 'middle', lineJoin: 'round' });
  for (let tried = size; ; tried--) {
    context.font = `700 ${tried}px "Segoe UI", Arial, sans-serif`;
    // Goes down one pixel at a time and gives up at the smallest size even if the text is still
    // too wide. A size of 26 is tried down to 12.
    if (tried <= SMALLEST_SIZE || context.measureText(text).width <= maxWidth) return tried;
  }
}

export function plainText(
  context: CanvasRenderingContext2D,
  text: string,
  place: TextPlace,
  colour: string,
): void {
  context.save();
  fit(context, text, place);
  const scale = context.getTransform().a; // a shadow does not follow it by itself
  Object.assign(context, {
    fillStyle: colour,
    shadowColor: '#330000',
    shadowBlur: 3 * scale,
    shadowOffsetY: scale,
  });
  // The width limit is passed on as well, so the browser squeezes a text that is too wide even at
  // the smallest size.
  context.fillText(text, place.x, place.y, place.maxWidth);
  context.restore();
}

export function goldText(context: CanvasRenderingContext2D, text: string, place: TextPlace): void {
  const { x, y } = place;
  context.save();
  const size = fit(context, text, place);
  context.fillStyle = '#803900';
  // Four brown copies, the farthest first, form the raised edge: depth 4 lies 1.8 to the right and
  // 4 down.
  for (const depth of [4, 3, 2, 1]) context.fillText(text, x + 0.45 * depth, y + depth);
  context.strokeStyle = '#722306';
  context.lineWidth = Math.max(1, 0.045 * size);
  // Stroked before the gold fill, which then covers the inner half of the outline and keeps the
  // letters from looking thin.
  context.strokeText(text, x, y);
  context.fillStyle = withStops(
    context.createLinearGradient(0, y - 0.48 * size, 0, y + 0.48 * size),
    GOLD_STOPS,
  );
  context.fillText(text, x, y);
  context.restore();
}
