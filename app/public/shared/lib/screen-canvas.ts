import { systemClock } from '../../../common/clock.ts';
import { every } from '../../../common/timers.ts';

const RENEWED_MS = 10_000;
/** Until a new canvas has shown its first picture. */
const OVERLAP_FRAMES = 3;

function afterFrames(count: number, run: () => void): void {
  if (count === 0) run();
  else requestAnimationFrame(() => afterFrames(count - 1, run));
}

/** How many of the screen's pixels an element takes: the overlay scales its blocks. A passing animation does not count. */
export function shownWidth(element: HTMLElement): number {
  const block = element.closest<HTMLElement>('.khoi');
  const scale = block?.offsetWidth ? block.getBoundingClientRect().width / block.offsetWidth : 1;
  return Math.round(element.offsetWidth * scale * devicePixelRatio);
}

/**
 * For a canvas whose picture changes all the time. Drawn on directly, it copies all its pixels for every picture;
 * through this pen it hands them over. After a restart of the browser's graphics process it stays blank for good, and
 * no event tells: so this is for a canvas that is made anew for each effect. The others are ScreenCanvases.
 */
export function screenPen(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  // the two kinds of pens differ in nothing that anybody draws with
  const pen = canvas.transferControlToOffscreen().getContext('2d') as unknown as CanvasRenderingContext2D;
  // whoever wants to read the canvas reads through the same pen
  return Object.assign(canvas, { getContext: () => pen }).getContext();
}

/**
 * A canvas that moves for as long as the show lasts. Every few seconds a new one takes its place, unseen, so that it
 * outlives the graphics process. It must be positioned absolutely.
 */
export class ScreenCanvas {
  /** Whole pictures are drawn with it. Ask for it anew each time. */
  pen: CanvasRenderingContext2D;
  private shown: HTMLCanvasElement;
  private readonly stop: () => void;

  /** `repaint` draws the picture again, unless one is on its way all the same. */
  constructor(canvas: HTMLCanvasElement, repaint = () => {}) {
    this.shown = canvas;
    this.pen = screenPen(canvas);
    this.stop = every(systemClock, RENEWED_MS, 'canvas', () => {
      this.renew();
      repaint();
    });
  }

  get element(): HTMLCanvasElement {
    return this.shown;
  }

  resize(width: number, height: number): void {
    const { canvas } = this.pen;
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
  }

  close(): void {
    this.stop();
  }

  private renew(): void {
    const old = this.shown;
    const next = old.cloneNode() as HTMLCanvasElement;
    const { width, height } = this.pen.canvas;
    Object.assign(next, { width, height });
    next.style.opacity = '0.001';
    old.after(next);
    this.shown = next;
    this.pen = screenPen(next);
    afterFrames(OVERLAP_FRAMES, () => {
      next.style.opacity = '';
      old.remove();
    });
  }
}
