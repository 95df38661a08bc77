import { systemClock } from '../../../common/clock.ts';
import { every } from '../../../common/timers.ts';
import { byId } from './dom.ts';
import { graphicsWitness } from './graphics-witness.ts';

const CHECKED_MS = 10_000;
/** In which a new canvas surely comes to show, however busy the graphics card is. */
const OVERLAP_MS = 2000;

/** How many of the screen's pixels an element takes: the overlay scales its blocks. A passing animation does not count. */
export function shownWidth(element: HTMLElement): number {
  const block = element.closest<HTMLElement>('.khoi');
  const scale = block?.offsetWidth ? block.getBoundingClientRect().width / block.offsetWidth : 1;
  return Math.round(element.offsetWidth * scale * devicePixelRatio);
}

/**
 * For a canvas whose picture changes all the time. Drawn on directly, it copies all its pixels for every picture;
 * through this pen it hands them over. After a restart of the browser's graphics process it stays blank for good, and
 * gets no event: so this is for a canvas that is made anew for each effect. The others are ScreenCanvases.
 */
export function screenPen(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  if (!canvas.transferControlToOffscreen) return canvas.getContext('2d')!; // an old phone's preview
  // the two kinds of pens differ in nothing that anybody draws with
  const pen = canvas.transferControlToOffscreen().getContext('2d') as unknown as CanvasRenderingContext2D;
  // whoever wants to read the canvas reads through the same pen
  return Object.assign(canvas, { getContext: () => pen }).getContext();
}

/** A new canvas in the old one's place, for each effect and, without a size, after it. */
export function freshCanvas(id: string, width = 0, height = 0): HTMLCanvasElement {
  const old = byId<HTMLCanvasElement>(id);
  const hidden = width === 0;
  const canvas = Object.assign(old.cloneNode() as HTMLCanvasElement, { width, height, hidden });
  old.replaceWith(canvas);
  return canvas;
}

/**
 * A canvas that moves for as long as the show lasts. After a restart of the graphics process a new one takes its place;
 * where nothing tells of a restart, one does so every few seconds, unseen. It must be positioned absolutely.
 */
export class ScreenCanvas {
  element: HTMLCanvasElement;
  pen: CanvasRenderingContext2D;
  /** Still shows while the new canvas is on its way to the screen. */
  private leaving: { canvas: HTMLCanvasElement; pen: CanvasRenderingContext2D } | undefined;
  private isEmpty = true;
  private witness = graphicsWitness();
  private readonly stop: () => void;

  /** `repaint` draws the picture again now and then, unless one is on its way all the same. */
  constructor(canvas: HTMLCanvasElement, repaint = () => {}) {
    this.element = canvas;
    this.pen = screenPen(canvas);
    this.stop = every(systemClock, CHECKED_MS, 'canvas', () => {
      if (!this.isSurelyKept()) this.renew();
      repaint();
    });
  }

  /** The pen for the next picture. */
  begin(): CanvasRenderingContext2D {
    if (!this.isEmpty) this.followUp();
    this.isEmpty = false;
    return this.pen;
  }

  show(isShown: boolean): void {
    if (!isShown) this.endOverlap();
    this.element.hidden = !isShown;
  }

  /** Not for every effect: without a graphics card, OBS's browser keeps the pictures of each former size for good. */
  resize(width: number, height: number): void {
    const { canvas } = this.pen;
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
  }

  close(): void {
    this.stop();
  }

  private isSurelyKept(): boolean {
    const before = this.witness;
    this.witness = graphicsWitness();
    return this.witness !== null && this.witness === before;
  }

  private renew(): void {
    this.endOverlap(); // whose timer comes late after a stall of the page
    const { width, height } = this.pen.canvas;
    const next = Object.assign(this.element.cloneNode() as HTMLCanvasElement, { width, height });
    this.element.after(next);
    const leaving = { canvas: this.element, pen: this.pen };
    this.leaving = leaving;
    this.element = next;
    this.pen = screenPen(next);
    this.isEmpty = true;
    if (next.offsetWidth > 0) {
      next.style.opacity = '0.001';
      systemClock.after(OVERLAP_MS, () => this.leaving === leaving && this.endOverlap());
    } else this.endOverlap();
  }

  /** The leaving canvas shows the last picture of the new one. */
  private followUp(): void {
    const pen = this.leaving?.pen;
    if (!pen || this.pen.canvas.width === 0) return;
    pen.resetTransform();
    Object.assign(pen, { globalAlpha: 1, globalCompositeOperation: 'copy' });
    pen.drawImage(this.pen.canvas, 0, 0, pen.canvas.width, pen.canvas.height);
  }

  private endOverlap(): void {
    this.element.style.opacity = '';
    this.leaving?.canvas.remove();
    this.leaving = undefined;
  }
}
