import { el } from '../dom.ts';
import { MOVING, shrunk } from '../kept-canvas.ts';
import { ScreenCanvas, shownWidth } from '../screen-canvas.ts';
import { type RankImages, VZLTopFrames } from './player.ts';
import type { FrameOptions } from './timeline.ts';

const { SIZE, draw } = VZLTopFrames;
/** The side of the frame for which the layers' files are drawn. */
const ARTWORK_SIDE = 768;

/** A rank frame that moves on the page all the time, in no more pixels than it shows. */
export class LiveRankFrame {
  private readonly canvas: ScreenCanvas;
  private readonly options: FrameOptions;
  private copies: RankImages = {};
  private readonly images: RankImages;

  constructor(className: string, images: RankImages, options: FrameOptions) {
    this.images = images;
    this.options = options;
    const canvas = el('canvas', { className, width: 0, attrs: { 'aria-hidden': 'true' } });
    this.canvas = new ScreenCanvas(canvas, () => this.fit());
  }

  get element(): HTMLCanvasElement {
    return this.canvas.element;
  }

  paint(frame: number): void {
    if (this.canvas.pen.canvas.width === 0) this.fit();
    const { pen } = this.canvas;
    const scale = pen.canvas.width / SIZE;
    pen.setTransform(scale, 0, 0, scale, 0, 0);
    pen.clearRect(0, 0, SIZE, SIZE);
    draw(pen, this.copies, frame, this.options);
  }

  close(): void {
    this.canvas.close();
  }

  private fit(): void {
    const side = Math.min(SIZE, shownWidth(this.element));
    if (side === this.canvas.pen.canvas.width) return;
    this.canvas.resize(side, side);
    const scale = Math.min(1, (MOVING * side) / ARTWORK_SIDE);
    const copies = Object.entries(this.images).map(([key, { width, height }]) => [
      key,
      shrunk(this.images[key as keyof RankImages]!, width * scale, height * scale),
    ]);
    this.copies = Object.fromEntries(copies);
  }
}
