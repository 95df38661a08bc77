import { systemClock } from '../../../../common/clock.ts';
import { every } from '../../../../common/timers.ts';
import { el } from '../dom.ts';
import { MOVING, standingCopy } from '../kept-canvas.ts';
import { shownWidth } from '../screen-canvas.ts';
import { type RankImages, VZLTopFrames } from './player.ts';
import type { FrameOptions, RankSprite } from './timeline.ts';

const { SIZE, FPS, FRAMES, timeline } = VZLTopFrames;
const LOOP_MS = (1000 * FRAMES) / FPS;
/** The overlay scales its blocks without a word. */
const REFIT_MS = 10_000;
/** The side of the frame for which the layers' files are drawn. */
const ARTWORK_SIDE = 768;

/** Both the stage, on which the frame has its nominal size, and the layers on it hang by their corners. */
const CORNER = { position: 'absolute', top: '0', left: '0', transformOrigin: '0 0', willChange: 'transform' };

const poseOf = (sprite: RankSprite | undefined): Keyframe => {
  if (!sprite) return { opacity: 0 };
  const { a, b, c, d, tx, ty } = sprite.transform;
  return { opacity: sprite.alpha, transform: `matrix(${[a, b, c, d, tx, ty].join()})` };
};

/**
 * A rank frame that moves on the page all the time. The browser moves its layers by itself: no script runs, and nothing
 * is painted.
 */
export class LiveRankFrame {
  readonly element: HTMLElement;
  private readonly stage = el('div', { css: CORNER });
  private readonly images: RankImages;
  private readonly options: FrameOptions;
  private readonly resizes = new ResizeObserver(() => this.fit());
  private readonly stop = every(systemClock, REFIT_MS, 'rank frame', () => this.fit());
  private fittedTo = 0;
  private readonly animations: Animation[] = [];

  constructor(className: string, images: RankImages, options: FrameOptions) {
    this.images = images;
    this.options = options;
    this.element = el('div', { className, attrs: { 'aria-hidden': 'true' } }, this.stage);
    this.resizes.observe(this.element);
  }

  close(): void {
    this.stop();
    this.resizes.disconnect();
    this.endAnimations();
  }

  /** The browser would run them on for good, also those of layers that have left the page. */
  private endAnimations(): void {
    for (const animation of this.animations.splice(0)) animation.cancel();
  }

  /** The layers have no more pixels than they need, since shrinking them in every frame would make them glitter. */
  private fit(): void {
    const width = shownWidth(this.element);
    // Running unseen, they would cost the page a turn for every picture of the stream.
    for (const animation of this.animations) width === 0 ? animation.pause() : animation.play();
    if (width === 0 || width === this.fittedTo) return;
    this.fittedTo = width;
    this.stage.style.transform = `scale(${this.element.offsetWidth / SIZE})`;
    this.endAnimations();
    this.stage.replaceChildren(...this.layersAt(Math.min(1, (MOVING * width) / ARTWORK_SIDE)));
  }

  private layersAt(scale: number): HTMLCanvasElement[] {
    const { images, options } = this;
    const sizes = Object.entries(images).map(([key, { width, height }]) => [
      key,
      [Math.ceil(width * scale), Math.ceil(height * scale)],
    ]);
    const loop = Array.from({ length: FRAMES + 1 }, (_, frame) =>
      timeline(frame, Object.fromEntries(sizes), options),
    );
    return Array.from(
      new Map(loop.flat().map(sprite => [sprite.id, sprite])).values(),
      ({ id, key, layout }) => {
        const layer = standingCopy(images[key]!, layout.width, layout.height);
        const poses = loop.map(sprites => poseOf(sprites.find(sprite => sprite.id === id)));
        Object.assign(layer.style, CORNER, poses[0]);
        if (new Set(poses.map(pose => JSON.stringify(pose))).size > 1)
          this.animations.push(layer.animate(poses, { duration: LOOP_MS, iterations: Infinity }));
        return layer;
      },
    );
  }
}
