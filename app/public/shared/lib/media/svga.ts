// The SVGA player, which a page loads as the plain script /vao-phong/vendor/svga.min.js.
import type * as Svga from 'svgaplayerweb';
import { within } from '../../../../common/waiting.ts';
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

/**
 * Plays movies fitted into a host, in a canvas of its own with no fewer pixels than the movie. Style sheets must give
 * that canvas no size.
 */
export class SvgaPlayer {
  private readonly player: Svga.Player;
  private readonly resizes = new ResizeObserver(() => this.redraw());
  private movie: SvgaMovie | null = null;
  private standsAt: number | null = null;

  constructor(host: HTMLDivElement) {
    this.player = new SVGA.Player(host);
    this.resizes.observe(host);
  }

  /** Stops, and forgets the pictures put into the movie before. */
  setMovie(movie: SvgaMovie): void {
    this.stop();
    this.player.clearDynamicObjects();
    // the player decodes every picture of a movie that it is given
    if (movie !== this.movie) this.player.setVideoItem(movie);
    this.movie = movie;
  }

  /** Fills the box of an image key, also while the movie plays. A canvas needs no decoding, so it never comes late. */
  setPicture(key: string, picture: HTMLCanvasElement): void {
    const { width, height } = (this.movie && slotSize(this.movie, key)) ?? picture;
    const fit = [width / picture.width, 0, 0, height / picture.height, 0, 0];
    // the player draws whatever is no text as it is, though its types know only addresses
    this.player.setImage(picture as unknown as string, key, fit);
    this.redraw();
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

  private prepare(loops: number): void {
    this.standsAt = null;
    this.player.loops = loops;
  }

  private redraw(): void {
    if (this.movie && this.standsAt !== null) this.player.stepToFrame(this.standsAt);
  }
}
