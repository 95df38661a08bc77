/*
 * Turns a movie's sprites into a list of drawing steps and runs that list on a square canvas
 * whenever the clock reaches another frame. A change of the host's size or of a filled picture
 * rebuilds the list, while the running animation only reads it. Shapes and mattes are not drawn
 * here, so a movie has to pass isOfPictures to look complete. Loaded pictures are kept per movie
 * and shared by its loops.
 */
import type { Size } from '../../../../common/box.ts';
import { el } from '../dom.ts';
import { keptPen, MOVING, shrunk } from '../kept-canvas.ts';
import { loadImage } from '../picture.ts';
import { ScreenCanvas, shownWidth } from '../screen-canvas.ts';
import { type SvgaMovie, type SvgaPose, type SvgaSprite, slotSize } from './svga-movie.ts';

type Pen = CanvasRenderingContext2D;
type Picture = HTMLImageElement | HTMLCanvasElement;
/** Draws one or more sprites of a frame. */
type Part = (pen: Pen, frame: number) => void;

const FAINTEST = 0.05;

/**
 * A sprite without frames gives a set of size 0 and does not count as still, so frames[0] exists
 * wherever a still sprite is drawn.
 */
const standsStill = ({ frames }: SvgaSprite): boolean =>
  new Set(frames.map(({ alpha, transform, maskPath }) => JSON.stringify([alpha, transform, maskPath?._d])))
    .size === 1;

/** True for a movie of pictures alone, without shapes and mattes. */
export const isOfPictures = ({ sprites }: SvgaMovie): boolean =>
  sprites.every(
    ({ imageKey, matteKey, frames }) =>
      !matteKey && !imageKey.endsWith('.matte') && frames.every(({ shapes }) => !shapes?.length),
  );

const pictures = new WeakMap<SvgaMovie, Promise<[key: string, picture: HTMLImageElement][]>>();

function picturesOf(movie: SvgaMovie): Promise<[key: string, picture: HTMLImageElement][]> {
  const load = async ([key, base64]: [string, string]): Promise<[string, HTMLImageElement]> => [
    key,
    await loadImage(`data:image/png;base64,${base64}`),
  ];
  const known = pictures.get(movie) ?? Promise.all(Object.entries(movie.images).map(load));
  pictures.set(movie, known);
  return known;
}

/**
 * Repeats a movie of pictures in a host for as long as the show lasts, in no more pixels than it shows. What stands
 * still in it is drawn once.
 */
export class PictureLoop {
  private readonly host: HTMLElement;
  private readonly canvas: ScreenCanvas;
  private readonly resizes = new ResizeObserver(() => this.fit());
  private readonly movie: SvgaMovie;
  private readonly still: Set<SvgaSprite>;
  private readonly paths = new Map<string, Path2D>();
  private readonly filled = new Map<string, HTMLCanvasElement>();
  private parts: Part[] = [];
  /**
   * Canvas pixels for one unit of the movie.
   */
  private scale = 1;
  private request = 0;

  constructor(host: HTMLElement, movie: SvgaMovie) {
    this.host = host;
    this.movie = movie;
    this.still = new Set(movie.sprites.filter(standsStill));
    const css = { position: 'absolute', width: '100%', height: '100%' };
    this.canvas = new ScreenCanvas(el('canvas', { width: 1, height: 1, css }), () => this.fit());
    host.append(this.canvas.element);
    // Observing reports the size once by itself, which brings about the first fit and the first
    // list.
    this.resizes.observe(host);
  }

  /** Fills the box of an image key. Give it again when it has been drawn anew. */
  setPicture(key: string, picture: HTMLCanvasElement): void {
    this.filled.set(key, picture);
    // Sheets hold pixels already drawn, so a changed picture shows only after a rebuild.
    void this.prepare();
  }

  loop(): void {
    let shown = -1;
    const { FPS, frames } = this.movie;
    const tick = (now: number) => {
      this.request = requestAnimationFrame(tick);
      // The frame follows the page's clock, not a count of ticks: at 20 FPS and 60 frames, 4000 ms
      // gives 80 % 60 = 20. Late ticks skip frames instead of slowing the movie.
      const frame = Math.floor((now * FPS) / 1000) % frames;
      if (frame !== shown) this.draw(frame);
      shown = frame;
    };
    this.request = requestAnimationFrame(tick);
  }

  dispose(): void {
    cancelAnimationFrame(this.request);
    this.resizes.disconnect();
    this.canvas.close();
  }

  private fit(): void {
    const { width, height } = this.movie.videoSize;
    const movieSide = Math.max(width, height);
    const side = Math.min(movieSide, shownWidth(this.host));
    // A host without width keeps the old canvas, and an unchanged side spares the rebuild.
    if (side === 0 || side === this.canvas.pen.canvas.width) return;
    this.canvas.resize(side, side);
    // A 600×400 movie in a host 300 pixels wide gets side 300 and scale 0.5.
    this.scale = side / movieSide;
    void this.prepare();
  }

  private draw(frame: number): void {
    const pen = this.canvas.begin();
    pen.resetTransform();
    pen.clearRect(0, 0, pen.canvas.width, pen.canvas.height);
    for (const part of this.parts) part(pen, frame);
  }

  private async prepare(): Promise<void> {
    const pictures = new Map<string, Picture>(await picturesOf(this.movie));
    // The map is this call's own, so filled pictures replace the movie's without touching the
    // shared list.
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
        // A moving sprite closes the sheet to keep the stacking order: still A and B, moving C,
        // still D become three parts, AB, C and D.
        sheet = undefined;
        const share = Math.min(1, MOVING * this.scale);
        const copy = shrunk(picture, picture.width * share, picture.height * share);
        parts.push((pen, frame) => this.drawSprite(pen, sprite.frames[frame]!, copy, box));
      }
    }
    // Swapped in only when complete, so frames drawn during the wait still use the former list.
    this.parts = parts;
  }

  private addSheet(parts: Part[]): Pen {
    const { width, height } = this.canvas.pen.canvas;
    const sheet = keptPen(width, height);
    sheet.imageSmoothingQuality = 'high';
    parts.push(pen => {
      // drawSprite leaves its alpha and transform on the pen, which would otherwise distort the
      // sheet.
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
    // Centres the movie in the square: 600×400 at scale 0.5 on 300 pixels gives left 0 and top 50.
    const [left, top] = [
      (pen.canvas.width - s * videoSize.width) / 2,
      (pen.canvas.height - s * videoSize.height) / 2,
    ];
    pen.globalAlpha = pose.alpha;
    pen.setTransform(s * a, s * b, s * c, s * d, s * tx + left, s * ty + top);
    // A clip can only be taken back by restore; without it the next sprites would be cut too.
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
