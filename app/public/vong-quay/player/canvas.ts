import type { Pen } from '../renderer/pen.ts';

/** A cleared canvas with one pixel for each of the screen's; `scale` is how much the page enlarges it. */
export function freshPen(canvas: HTMLCanvasElement, scale = 1): Pen {
  const density = scale * devicePixelRatio;
  const width = Math.round(canvas.offsetWidth * density);
  const height = Math.round(canvas.offsetHeight * density);
  if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
  const pen = canvas.getContext('2d')!;
  pen.resetTransform();
  pen.clearRect(0, 0, width, height);
  return pen;
}
