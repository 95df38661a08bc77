// The SVGA player, which a page loads as the plain script /vao-phong/vendor/svga.min.js.
import type * as Svga from 'svgaplayerweb';
import { within } from '../../../../common/waiting.ts';
import { MOVING, shrunk } from '../kept-canvas.ts';
import { loadImage } from '../picture.ts';
import { ScreenCanvas } from '../screen-canvas.ts';
import { type SvgaMovie, slotSize } from './svga-movie.ts';

/** Whoever has no more time goes on without the movie; it may still come. */
export const MOVIE_LIMIT_MS = 8000;

export const hasSvgaPlayer = (): boolean => typeof SVGA !== 'undefined';

const movies = new Map<string, Promise<SvgaMovie>>();

/** Parses a file once for the page's life. One that fails or takes long is loaded anew for the next caller. */
export function loadMovie(url: string): Promise<SvgaMovie> {
  const known = movies.get(url);
  if (known) return known;
  const movie = new Promise<SvgaMovie>((resolve, reject) => {
    new SVGA.Parser().load(url, parsed => resolve(parsed as SvgaMovie), reject);
  });
  movies.set(url, movie);
  const forget = () => movies.delete(url);
  within(MOVIE_LIMIT_MS, movie).then(loaded => {
    if (loaded) return;
    console.warn(`[${url}]`, 'nạp khung quá 8s');
    forget();
  }, forget);
  return movie;
}

const pictures = new WeakMap<SvgaMovie, Promise<[key: string, picture: HTMLImageElement][]>>();

export function picturesOf(movie: SvgaMovie): Promise<[key: string, picture: HTMLImageElement][]> {
  const load = async ([key, base64]: [string, string]): Promise<[string, HTMLImageElement]> => [
    key,
    await loadImage(`data:image/png;base64,${base64}`),
  ];
  const known = pictures.get(movie) ?? Promise.all(Object.entries(movie.images).map(load));
  pictures.set(movie, known);
  return known;
}

/** All that the player asks of a canvas. */
function asHost(canvas: ScreenCanvas): HTMLCanvasElement {
  const width = { get: () => canvas.pen.canvas.width };
  const height = { get: () => canvas.pen.canvas.height };
  const places = { width, height, clientWidth: width, clientHeight: height };
  return Object.defineProperties({ getContext: () => canvas.begin() } as never, places);
}

/**
 * Plays movies fitted into a host. In a div it makes a canvas with no fewer pixels than the movie, to which style
 * sheets must give no size; a canvas as host is filled as it is.
 */
export class SvgaPlayer {
  private readonly player: Svga.Player;
  private readonly resizes = new ResizeObserver(() => this.redraw());
  private movie: SvgaMovie | null = null;
  private standsAt: number | null = null;
  /** The image keys that carry pictures from outside. */
  private readonly filled = new Set<string>();

  constructor(host: HTMLDivElement | ScreenCanvas, movie?: SvgaMovie) {
    this.player = new SVGA.Player(host instanceof ScreenCanvas ? asHost(host) : host);
    if (host instanceof HTMLElement) this.resizes.observe(host);
    if (movie) this.setMovie(movie);
  }

  /** Stops, and forgets the pictures put into the movie before. */
  setMovie(movie: SvgaMovie): void {
    this.stop();
    this.player.clearDynamicObjects();
    this.filled.clear();
    // the player decodes every picture of a movie that it is given
    if (movie !== this.movie) this.player.setVideoItem(movie);
    this.movie = movie;
  }

  /** Fills the box of an image key, also while the movie plays. A canvas needs no decoding, so it never comes late. */
  setPicture(key: string, picture: HTMLCanvasElement): void {
    this.filled.add(key);
    this.put(key, picture, (this.movie && slotSize(this.movie, key)) ?? picture);
    this.redraw();
  }

  /** From now on the movie's own pictures are drawn from copies for this scale. */
  async shrinkTo(scale: number): Promise<void> {
    const { movie } = this;
    if (!movie) return;
    const own = await picturesOf(movie);
    if (movie !== this.movie) return;
    const share = Math.min(1, MOVING * scale);
    for (const [key, picture] of own) {
      const { naturalWidth: width, naturalHeight: height } = picture;
      if (!this.filled.has(key))
        this.put(key, shrunk(picture, width * share, height * share), { width, height });
    }
  }

  /** Resolves at the end, with the canvas cleared. It never does after a stop, or while the page gets no frames. */
  playOnce(): Promise<void> {
    return new Promise(resolve => {
      this.player.onFinished(resolve);
      this.prepare(1);
      this.player.startAnimation();
    });
  }

  /** Repeats the whole movie, or `length` frames of it from `location`. */
  loop(range?: { location: number; length: number }): void {
    this.prepare(0);
    if (range) this.player.startAnimationWithRange(range);
    else this.player.startAnimation();
  }

  /** Shows one frame, and keeps it fitted when the host changes its size. */
  stand(frame: number): void {
    this.standsAt = frame;
    this.redraw();
  }

  pause(): void {
    this.player.pauseAnimation();
  }

  stop(): void {
    this.standsAt = null;
    this.player.stopAnimation(true);
  }

  dispose(): void {
    this.stop();
    this.resizes.disconnect();
  }

  private put(key: string, picture: HTMLCanvasElement, box: { width: number; height: number }): void {
    const fit = [box.width / picture.width, 0, 0, box.height / picture.height, 0, 0];
    // the player draws whatever is no text as it is, though its types know only addresses
    this.player.setImage(picture as unknown as string, key, fit);
  }

  private prepare(loops: number): void {
    this.standsAt = null;
    this.player.loops = loops;
  }

  private redraw(): void {
    if (this.movie && this.standsAt !== null) this.player.stepToFrame(this.standsAt);
  }
}
