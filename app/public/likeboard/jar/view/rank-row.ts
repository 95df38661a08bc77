// Lays the animated rank frames over the avatars of the donor row.
import { el } from '../../../shared/lib/dom.ts';
import { RANK_FRAMES_BASE, type RankImages, VZLTopFrames } from '../../../shared/lib/rank-frames/player.ts';

/** Half of the frame's own square; the row shows it at about a fifth. */
const CANVAS_SIDE = 256;

interface Framed {
  box: Element;
  canvas: HTMLCanvasElement;
  images: RankImages;
}

export interface AttachOptions {
  root?: Element | Document;
  assetBase?: string;
  effects?: boolean;
}

async function frameFor(cell: HTMLElement, assetBase: string): Promise<Framed[]> {
  const box = cell.querySelector('.hu-top-khung');
  const rank = Number(cell.dataset['hang']);
  if (!box || ![1, 2, 3].includes(rank)) return [];
  const images = await VZLTopFrames.load(rank, assetBase);
  const size = { width: CANVAS_SIDE, height: CANVAS_SIDE };
  const canvas = el('canvas', { className: 'vzl-rank-canvas', ...size, attrs: { 'aria-hidden': 'true' } });
  canvas.getContext('2d')!.scale(CANVAS_SIDE / VZLTopFrames.SIZE, CANVAS_SIDE / VZLTopFrames.SIZE);
  return [{ box, canvas, images }];
}

function mark({ box }: Framed, isFramed: boolean): void {
  box.classList.toggle('vzl-rank-ready', isFramed);
  box.closest('.hu-top')?.classList.toggle('vzl-ranks-ready', isFramed);
}

/** One loop for all, which runs only while one of them is laid out. Gives its stop. */
function animate(frames: readonly Framed[], effects: boolean): () => void {
  const { SIZE, FPS } = VZLTopFrames;
  let shown: Framed[] = [];
  let painted = -1;
  let request = 0;
  const paint = (now: number) => {
    request = requestAnimationFrame(paint);
    const frame = Math.floor((now / 1000) * FPS);
    if (frame === painted) return;
    painted = frame;
    for (const { canvas, images } of shown) {
      const ctx = canvas.getContext('2d')!;
      ctx.clearRect(0, 0, SIZE, SIZE);
      VZLTopFrames.draw(ctx, images, frame, { effects });
    }
  };
  const sizes = new ResizeObserver(() => {
    shown = frames.filter(({ canvas }) => canvas.offsetWidth > 0);
    cancelAnimationFrame(request);
    if (shown.length > 0) request = requestAnimationFrame(paint);
  });
  for (const { canvas } of frames) sizes.observe(canvas);
  return () => {
    sizes.disconnect();
    cancelAnimationFrame(request);
  };
}

/** Adds nothing until every layer has come, so a failure leaves the plain round frames. */
export function attach({
  root = document,
  assetBase = RANK_FRAMES_BASE,
  effects = true,
}: AttachOptions = {}) {
  const cells = [...root.querySelectorAll<HTMLElement>('.hu-top-o')];
  let isDestroyed = false;
  let undo = () => {};
  const ready = Promise.all(cells.map(cell => frameFor(cell, assetBase))).then(found => {
    if (isDestroyed) return;
    if (root.querySelector('.vzl-rank-canvas')) throw new Error('Khung Top đã được gắn vào phần tử này.');
    const frames = found.flat();
    for (const frame of frames) {
      frame.box.append(frame.canvas);
      mark(frame, true);
    }
    const stop = animate(frames, effects);
    undo = () => {
      stop();
      for (const frame of frames) {
        frame.canvas.remove();
        mark(frame, false);
      }
    };
  });
  const destroy = () => {
    isDestroyed = true;
    undo();
  };
  return { ready, destroy };
}
