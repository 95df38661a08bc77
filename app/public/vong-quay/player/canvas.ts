import type { ScreenCanvas } from '../../shared/lib/screen-canvas.ts';
import type { Pen } from '../renderer/pen.ts';

/** A cleared canvas with one pixel for each of the screen's; `scale` is how much the page enlarges it. */
export function freshPen(canvas: ScreenCanvas, scale: number): Pen {
  const density = scale * devicePixelRatio;
  const width = Math.round(canvas.element.offsetWidth * density);
  const height = Math.round(canvas.element.offsetHeight * density);
  canvas.resize(width, height);
  const pen = canvas.begin();
  pen.resetTransform();
  pen.clearRect(0, 0, width, height);
  return pen;
}
