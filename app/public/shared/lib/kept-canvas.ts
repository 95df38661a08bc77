import { el } from './dom.ts';

type NewPen = (width: number, height: number) => CanvasRenderingContext2D;

/**
 * The pen of a canvas that is drawn once and kept, to be copied from in every frame. It lies in ordinary memory: a
 * restart of the browser's graphics process empties what lies in its own, and without a graphics card newer browsers
 * keep every canvas there that could stand on the page. This one cannot.
 */
export const keptPen: NewPen = (width, height) =>
  new OffscreenCanvas(width, height).getContext('2d', {
    willReadFrequently: true,
  }) as unknown as CanvasRenderingContext2D;

/**
 * The pen of a canvas that is drawn once and stands on the page. Newer browsers without a graphics card empty it when
 * their graphics process restarts, and tell so: `contextrestored` is the moment to draw it again.
 */
export const standingPen: NewPen = (width, height) =>
  el('canvas', { width, height }).getContext('2d', { willReadFrequently: true })!;

/** Pixels of a moving picture's copy for each that shows: at exactly its size it would blur between two pixels. */
export const MOVING = 1.5;

/** Shrinking a large picture in every frame is slow and grainy. */
export function shrunk(
  picture: CanvasImageSource,
  width: number,
  height: number,
  newPen = keptPen,
): HTMLCanvasElement {
  const pen = newPen(Math.max(1, Math.ceil(width)), Math.max(1, Math.ceil(height)));
  const draw = () => {
    pen.imageSmoothingQuality = 'high';
    pen.drawImage(picture, 0, 0, pen.canvas.width, pen.canvas.height);
  };
  draw();
  pen.canvas.addEventListener('contextrestored', draw);
  return pen.canvas;
}
