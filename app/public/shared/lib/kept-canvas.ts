import { el } from './dom.ts';

/**
 * The pen of a canvas that is drawn once and kept, to be copied from in every frame. It lies in ordinary memory: a
 * restart of the browser's graphics process empties what lies in its own.
 */
export const keptPen = (width: number, height: number): CanvasRenderingContext2D =>
  el('canvas', { width, height }).getContext('2d', { willReadFrequently: true })!;

/** Pixels of a moving picture's copy for each that shows: at exactly its size it would blur between two pixels. */
export const MOVING = 1.5;

/** Shrinking a large picture in every frame is slow and grainy. */
export function shrunk(picture: CanvasImageSource, width: number, height: number): HTMLCanvasElement {
  const pen = keptPen(Math.max(1, Math.ceil(width)), Math.max(1, Math.ceil(height)));
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(picture, 0, 0, pen.canvas.width, pen.canvas.height);
  return pen.canvas;
}
