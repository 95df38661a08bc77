// The animated frames of the ranks 1 to 3. The caller draws the avatar under the frame, in the circle `avatar`.
import { TOP_FRAME } from '../../../../common/jar/geometry.ts';
import { loadImage } from '../picture.ts';
import { FPS, FRAMES, type FrameOptions, PARTS, type RankLayer, timeline } from './timeline.ts';

export const RANK_FRAMES_BASE = '/likeboard/top-frames';

export type RankImages = { [Key in RankLayer]?: HTMLImageElement };

export interface MountOptions extends FrameOptions {
  rank?: number | string;
  base?: string;
  speed?: number;
}

/** Paints into a square of 512, over what is there. */
function draw(
  ctx: CanvasRenderingContext2D,
  images: RankImages,
  frame: number,
  options?: FrameOptions,
): void {
  // The images' own pixel sizes, from which timeline works out each layer's scale.
  const sizes = Object.entries(images).map(([key, { width, height }]) => [key, [width, height]]);
  for (const { key, alpha, transform } of timeline(frame, Object.fromEntries(sizes), options)) {
    if (alpha < 0.001) continue;
    const { a, b, c, d, tx, ty } = transform;
    ctx.save();
    // Multiplied, not set, so a fade that the caller has put on the context still holds; the
    // transform likewise adds to the caller's.
    ctx.globalAlpha *= alpha;
    ctx.transform(a, b, c, d, tx, ty);
    ctx.drawImage(images[key]!, 0, 0);
    ctx.restore();
  }
}

async function load(rank: number | string, base = '.', loader = loadImage): Promise<RankImages> {
  // Text such as '2' passes too, and Number below gives it the same path as 2. The function is
  // async, so a wrong rank rejects the promise and does not throw at the call.
  if (![1, 2, 3].includes(Number(rank))) throw new Error('rank must be 1, 2 or 3');
  // The layers load side by side, and one that fails rejects the whole set.
  const layers = PARTS.map(async key => [key, await loader(`${base}/layers/top-${Number(rank)}/${key}.png`)]);
  return Object.fromEntries(await Promise.all(layers));
}

/** Plays one rank's frame on a canvas of its own. */
function mount(
  canvas: HTMLCanvasElement,
  { rank = 1, base = '.', speed = 1, ...options }: MountOptions = {},
) {
  canvas.width = canvas.height = TOP_FRAME.size;
  const ctx = canvas.getContext('2d')!;
  let images: RankImages | undefined;
  let state: 'playing' | 'paused' | 'destroyed' = 'playing';
  // Counts only the time spent playing, so a pause does not make the frame jump.
  let playedMs = 0;
  let lastAt: number | undefined;
  let request = 0;

  const paint = (now: number) => {
    // Asks for no further picture either; the loop starts again once the images are there.
    if (!images) return;
    // The first picture after a start or a pause has no lastAt and adds 0 ms.
    playedMs += now - (lastAt ?? now);
    lastAt = now;
    ctx.clearRect(0, 0, canvas.width, canvas.height);
    // At 30 FPS and speed 1, 1500 ms played give frame 45. Numbers past the last frame are fine,
    // since timeline wraps them.
    draw(ctx, images, Math.floor((playedMs / 1000) * FPS * speed), options);
    if (state === 'playing') request = requestAnimationFrame(paint);
  };
  const turn = (next: typeof state) => {
    // Destroyed is final: neither play nor pause leads out of it.
    if (state === 'destroyed' || state === next) return;
    state = next;
    lastAt = undefined;
    cancelAnimationFrame(request);
    if (next === 'playing') request = requestAnimationFrame(paint);
  };
  const ready = load(rank, base).then(loaded => {
    images = loaded;
    // A play during loading may have left a request pending; together with the next one it would
    // run two loops.
    cancelAnimationFrame(request);
    // A paused frame is painted once as well, so it shows a still picture; paint then asks for no
    // more.
    if (state !== 'destroyed') request = requestAnimationFrame(paint);
  });
  return {
    ready,
    destroy: () => turn('destroyed'),
    pause: () => turn('paused'),
    play: () => turn('playing'),
  };
}

export const VZLTopFrames = Object.freeze({
  SIZE: TOP_FRAME.size,
  FPS,
  FRAMES,
  names: ['Vàng • Ruby', 'Bạc • Sapphire', 'Đồng • Amber'],
  parts: PARTS,
  avatar: TOP_FRAME.avatar,
  timeline,
  draw,
  load,
  mount,
});
