import type { Size } from '../../../../common/box.ts';
import { keptPen, MOVING, shrunk } from '../kept-canvas.ts';
import type { ScreenCanvas } from '../screen-canvas.ts';
import { picturesOf } from './svga.ts';
import { type SvgaMovie, type SvgaPose, type SvgaSprite, slotSize } from './svga-movie.ts';

type Pen = CanvasRenderingContext2D;
type Picture = HTMLImageElement | HTMLCanvasElement;
/** Draws one or more sprites of a frame. */
type Part = (pen: Pen, frame: number) => void;

const FAINTEST = 0.05;

const standsStill = ({ frames }: SvgaSprite): boolean =>
  new Set(frames.map(({ alpha, transform, maskPath }) => JSON.stringify([alpha, transform, maskPath?._d])))
    .size === 1;

/** True for a movie of pictures alone, without shapes and mattes. */
export const isOfPictures = ({ sprites }: SvgaMovie): boolean =>
  sprites.every(
    ({ imageKey, matteKey, frames }) =>
      !matteKey && !imageKey.endsWith('.matte') && frames.every(({ shapes }) => !shapes?.length),
  );

/** Repeats a movie of pictures for as long as the show lasts. What stands still in it is drawn once. */
export class PictureLoop {
  private readonly canvas: ScreenCanvas;
  private readonly movie: SvgaMovie;
  private readonly still: Set<SvgaSprite>;
  private readonly paths = new Map<string, Path2D>();
  private readonly filled = new Map<string, HTMLCanvasElement>();
  private parts: Part[] = [];
  private scale = 1;
  private request = 0;

  constructor(canvas: ScreenCanvas, movie: SvgaMovie) {
    this.canvas = canvas;
    this.movie = movie;
    this.still = new Set(movie.sprites.filter(standsStill));
  }

  /** Fills the box of an image key. Give it again when it has been drawn anew. */
  setPicture(key: string, picture: HTMLCanvasElement): void {
    this.filled.set(key, picture);
    void this.prepare();
  }

  /** The canvas has so many pixels for each of the movie's. */
  shrinkTo(scale: number): void {
    this.scale = scale;
    void this.prepare();
  }

  loop(): void {
    let shown = -1;
    const { FPS, frames } = this.movie;
    const tick = (now: number) => {
      this.request = requestAnimationFrame(tick);
      const frame = Math.floor((now * FPS) / 1000) % frames;
      if (frame !== shown) this.draw(frame);
      shown = frame;
    };
    this.request = requestAnimationFrame(tick);
  }

  dispose(): void {
    cancelAnimationFrame(this.request);
  }

  private draw(frame: number): void {
    const pen = this.canvas.begin();
    pen.resetTransform();
    pen.clearRect(0, 0, pen.canvas.width, pen.canvas.height);
    for (const part of this.parts) part(pen, frame);
  }

  private async prepare(): Promise<void> {
    const pictures = new Map<string, Picture>(await picturesOf(this.movie));
    for (const [key, picture] of this.filled) pictures.set(key, picture);
    const parts: Part[] = [];
    let sheet: Pen | undefined;
    for (const sprite of this.movie.sprites) {
      const picture = pictures.get(sprite.imageKey);
      if (!picture) continue;
      const box = (this.filled.has(sprite.imageKey) && slotSize(this.movie, sprite.imageKey)) || picture;
      if (this.still.has(sprite)) {
        sheet ??= this.addSheet(parts);
        this.drawSprite(sheet, sprite.frames[0]!, picture, box);
      } else {
        sheet = undefined;
        const share = Math.min(1, MOVING * this.scale);
        const copy = shrunk(picture, picture.width * share, picture.height * share);
        parts.push((pen, frame) => this.drawSprite(pen, sprite.frames[frame]!, copy, box));
      }
    }
    this.parts = parts;
  }

  private addSheet(parts: Part[]): Pen {
    const { width, height } = this.canvas.pen.canvas;
    const sheet = keptPen(width, height);
    sheet.imageSmoothingQuality = 'high';
    parts.push(pen => {
      pen.globalAlpha = 1;
      pen.resetTransform();
      pen.drawImage(sheet.canvas, 0, 0);
    });
    return sheet;
  }

  private drawSprite(pen: Pen, pose: SvgaPose, picture: Picture, { width, height }: Size): void {
    if (pose.alpha < FAINTEST) return;
    const { a, b, c, d, tx, ty } = pose.transform;
    const [s, { videoSize }] = [this.scale, this.movie];
    const [left, top] = [
      (pen.canvas.width - s * videoSize.width) / 2,
      (pen.canvas.height - s * videoSize.height) / 2,
    ];
    pen.globalAlpha = pose.alpha;
    pen.setTransform(s * a, s * b, s * c, s * d, s * tx + left, s * ty + top);
    pen.save();
    if (pose.maskPath) pen.clip(this.pathOf(pose.maskPath._d));
    pen.drawImage(picture, 0, 0, width, height);
    pen.restore();
  }

  private pathOf(text: string): Path2D {
    const path = this.paths.get(text) ?? new Path2D(text);
    this.paths.set(text, path);
    return path;
  }
}
