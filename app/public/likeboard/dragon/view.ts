/*
 * Runs the board on one canvas: it loads the artwork, follows the viewers' photos and paints
 * frames by the clock. Data, size and motion may be set at once, as painting does nothing until a
 * painter exists. New data or a new photo goes through `paintData`, which renews the painter's
 * still picture, while the loop calls only `paint`. A new size needs a new painter.
 */
import { DRAGON_CANVAS } from '../../../common/likeboard/geometry.ts';
import { clamp } from '../../../common/numbers.ts';
import { type BoardData, clean } from './board-data.ts';
import { type Layers, load } from './layers.ts';
import { Painter } from './painter.ts';
import { Photos } from './photos.ts';
import { FPS, FRAMES } from './timeline.ts';

export interface DragonOptions {
  base?: string;
  data?: Partial<BoardData>;
  motion?: boolean;
}

/** The dragon board on a canvas. Its loop runs only while the board moves. */
export class DragonView {
  /** Settles with the first frame; fails when the artwork cannot be loaded. */
  readonly ready: Promise<void>;
  private readonly canvas: HTMLCanvasElement;
  private readonly photos = new Photos(() => this.paintData());
  /** Both are absent before the artwork has come and after the end. */
  private layers: Layers | undefined;
  private painter: Painter | undefined;
  private data: BoardData;
  private motion: boolean;
  private frame = 0;
  private isPaused = false;
  private isDestroyed = false;
  private request = 0;

  constructor(canvas: HTMLCanvasElement, { base = '.', data = {}, motion = true }: DragonOptions = {}) {
    this.canvas = Object.assign(canvas, DRAGON_CANVAS);
    this.data = clean(data);
    this.motion = motion;
    this.ready = load(base).then(layers => {
      // The view may have been destroyed while the artwork was loading; going on would bring the
      // layers and the loop back.
      if (this.isDestroyed) return;
      this.layers = layers;
      this.photos.follow(this.data.top);
      this.paintAnew();
      this.restartLoop();
    });
  }

  setData(change: Partial<BoardData>): void {
    // The change is laid over the current data before cleaning, so keys that it leaves out keep
    // their values.
    const data = clean({ ...this.data, ...change });
    // Equal data ends here, which spares rebuilding the still picture.
    if (JSON.stringify(data) === JSON.stringify(this.data)) return;
    this.data = data;
    if (this.layers) this.photos.follow(this.data.top);
    this.paintData();
  }

  /** Gives the canvas as many pixels as it shows on the screen, and never more than the artwork has. */
  setWidth(shownPx: number): void {
    const width = clamp(Math.round(shownPx), 1, DRAGON_CANVAS.width);
    // Setting a canvas size clears the canvas even when the number is the same, so an unchanged
    // width must stop here.
    if (width === this.canvas.width) return;
    const height = Math.round((width * DRAGON_CANVAS.height) / DRAGON_CANVAS.width);
    Object.assign(this.canvas, { width, height });
    this.paintAnew();
  }

  setMotion(motion: boolean): void {
    this.motion = motion;
    // Needed when motion is switched off: no tick follows then, and this call alone shows the
    // resting pose.
    this.paint();
    this.restartLoop();
  }

  seek(frame: number): void {
    this.pause();
    // A frame that is not a number becomes 0; others are held between 0 and 179.
    this.frame = clamp(Math.floor(frame) || 0, 0, FRAMES - 1);
    this.paint();
  }

  play(): void {
    this.isPaused = false;
    this.restartLoop();
  }

  pause(): void {
    this.isPaused = true;
    cancelAnimationFrame(this.request);
  }

  destroy(): void {
    this.pause();
    this.isDestroyed = true;
    this.layers = this.painter = undefined;
    // An empty list drops the loaded photos, and those still on their way are no longer wanted
    // when they arrive.
    this.photos.follow([]);
  }

  private restartLoop(): void {
    // Cancels the pending tick first, so two loops never run side by side.
    cancelAnimationFrame(this.request);
    if (!this.layers || this.isPaused || !this.motion) return;
    const firstFrame = this.frame;
    let startedAt: number | undefined;
    const tick = (now: number) => {
      // The clock starts with the first tick, so the loop goes on from the current frame without a
      // jump.
      startedAt ??= now;
      this.request = requestAnimationFrame(tick);
      // Counted from elapsed time, so a slow screen skips frames but keeps the pace. Starting at
      // frame 100, 3 seconds later it is (100 + 90) % 180 = 10.
      const frame = (firstFrame + Math.floor(((now - startedAt) * FPS) / 1000)) % FRAMES;
      // Screens refresh more often than 30 times a second, so many ticks find the same frame and
      // paint nothing. The next tick is already booked, so the loop also outlives a hidden page.
      if (frame === this.frame || document.hidden) return;
      this.frame = frame;
      this.paint();
    };
    this.request = requestAnimationFrame(tick);
  }

  private paintAnew(): void {
    if (!this.layers) return;
    this.painter = new Painter(this.canvas, this.layers);
    this.paintData();
  }

  private paintData(): void {
    this.painter?.setData(this.data, this.photos.loaded);
    this.paint();
  }

  private paint(): void {
    this.painter?.paint(this.frame, this.motion);
  }
}
