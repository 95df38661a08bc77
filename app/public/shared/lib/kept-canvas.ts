import { el } from './dom.ts';

type NewPen = (width: number, height: number) => CanvasRenderingContext2D;

/**
 * The pen of a canvas that is drawn once and kept, to be copied from in every frame. It lies in ordinary memory: a
 * restart of the browser's graphics process empties what lies in its own, and without a graphics card newer browsers
 * keep every canvas there that could stand on the page. This one cannot, except in a browser that has no other kind.
 */
export const keptPen: NewPen = (width, height) =>
  globalThis.OffscreenCanvas
    ? (new OffscreenCanvas(width, height).getContext('2d', {
        willReadFrequently: true,
      }) as unknown as CanvasRenderingContext2D)
    : standingPen(width, height);

/**
 * The pen of a canvas that is drawn once and stands on the page. Newer browsers without a graphics card empty it when
 * their graphics process restarts, and tell so: `contextrestored` is the moment to draw it again.
 */
export const standingPen: NewPen = (width, height) =>
  el('canvas', { width, height }).getContext('2d', { willReadFrequently: true })!;

/** Pixels of a moving picture's copy for each that shows: at exactly its size it would blur between two pixels. */
export const MOVING = 1.5;

function drawWhole(pen: CanvasRenderingContext2D, picture: CanvasImageSource): void {
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(picture, 0, 0, pen.canvas.width, pen.canvas.height);
}

const sideOf = (length: number): number => Math.max(1, Math.ceil(length));

/** Shrinking a large picture in every frame is slow and grainy. */
export function shrunk(picture: CanvasImageSource, width: number, height: number): HTMLCanvasElement {
  const pen = keptPen(sideOf(width), sideOf(height));
  drawWhole(pen, picture);
  return pen.canvas;
}

/** The same for a canvas that stands on the page. It keeps the picture, to be drawn again from it. */
export function standingCopy(picture: CanvasImageSource, width: number, height: number): HTMLCanvasElement {
  const pen = standingPen(sideOf(width), sideOf(height));
  drawWhole(pen, picture);
  pen.canvas.addEventListener('contextrestored', () => drawWhole(pen, picture));
  return pen.canvas;
}
