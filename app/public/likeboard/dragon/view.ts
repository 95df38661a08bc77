import { DRAGON_CANVAS } from '../../../common/likeboard/geometry.ts';
import { clamp } from '../../../common/numbers.ts';
import { el } from '../../shared/lib/dom.ts';
import { type BoardData, clean } from './board-data.ts';
import { drawAround, type Layers, load } from './layers.ts';
import { drawData } from './paint-data.ts';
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
  private readonly context: CanvasRenderingContext2D;
  /** Fitting and shading texts is dear, so the data is drawn when it changes and only copied for each frame. */
  private readonly dataSheet = el('canvas', DRAGON_CANVAS).getContext('2d')!;
  private readonly photos = new Photos(() => this.paintData());
  /** Absent before the artwork has come and after the end. */
  private layers: Layers | undefined;
  private data: BoardData;
  private motion: boolean;
  private frame = 0;
  private isPaused = false;
  private isDestroyed = false;
  private request = 0;

  constructor(canvas: HTMLCanvasElement, { base = '.', data = {}, motion = true }: DragonOptions = {}) {
    this.context = Object.assign(canvas, DRAGON_CANVAS).getContext('2d')!;
    this.data = clean(data);
    this.motion = motion;
    this.ready = load(base).then(layers => {
      if (this.isDestroyed) return;
      this.layers = layers;
      this.setData({});
      this.restartLoop();
    });
  }

  setData(change: Partial<BoardData>): void {
    this.data = clean({ ...this.data, ...change });
    if (this.layers) this.photos.follow(this.data.top);
    this.paintData();
  }

  setMotion(motion: boolean): void {
    this.motion = motion;
    this.paint();
    this.restartLoop();
  }

  seek(frame: number): void {
    this.pause();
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
    this.layers = undefined;
    this.photos.follow([]);
  }

  private restartLoop(): void {
    cancelAnimationFrame(this.request);
    if (!this.layers || this.isPaused || !this.motion) return;
    const firstFrame = this.frame;
    let startedAt: number | undefined;
    const tick = (now: number) => {
      startedAt ??= now;
      this.request = requestAnimationFrame(tick);
      const frame = (firstFrame + Math.floor(((now - startedAt) * FPS) / 1000)) % FRAMES;
      if (frame === this.frame || document.hidden) return;
      this.frame = frame;
      this.paint();
    };
    this.request = requestAnimationFrame(tick);
  }

  private paintData(): void {
    if (!this.layers) return;
    this.dataSheet.clearRect(0, 0, DRAGON_CANVAS.width, DRAGON_CANVAS.height);
    drawData(this.dataSheet, this.data, this.photos.loaded);
    this.paint();
  }

  private paint(): void {
    const { context, layers, frame, motion, dataSheet } = this;
    if (layers) drawAround(context, layers, frame, motion, () => context.drawImage(dataSheet.canvas, 0, 0));
  }
}
