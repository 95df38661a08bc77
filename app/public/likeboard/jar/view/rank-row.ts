// Lays the animated rank frames over the avatars of the donor row.
import { LiveRankFrame } from '../../../shared/lib/rank-frames/live-frame.ts';
import { RANK_FRAMES_BASE, VZLTopFrames } from '../../../shared/lib/rank-frames/player.ts';

interface Framed {
  box: Element;
  frame: LiveRankFrame;
}

export interface AttachOptions {
  root?: Element | Document;
  assetBase?: string;
  effects?: boolean;
}

/**
 * Gives a list of one or none, which flattening later joins, so cells without a box or outside
 * ranks 1 to 3 drop out. A missing rank becomes NaN and drops out as well.
 */
async function imagesFor(cell: HTMLElement, assetBase: string) {
  const box = cell.querySelector('.hu-top-khung');
  const rank = Number(cell.dataset['hang']);
  if (!box || ![1, 2, 3].includes(rank)) return [];
  return [{ box, images: await VZLTopFrames.load(rank, assetBase) }];
}

function mark({ box }: Framed, isFramed: boolean): void {
  box.classList.toggle('vzl-rank-ready', isFramed);
  box.closest('.hu-top')?.classList.toggle('vzl-ranks-ready', isFramed);
}

/** Adds nothing until every layer has come, so a failure leaves the plain round frames. */
export function attach({
  root = document,
  assetBase = RANK_FRAMES_BASE,
  effects = true,
}: AttachOptions = {}) {
  const cells = [...root.querySelectorAll<HTMLElement>('.hu-top-o')];
  let isDestroyed = false;
  // Does nothing until frames are in place, so destroy can be called during loading.
  let undo = () => {};
  const ready = Promise.all(cells.map(cell => imagesFor(cell, assetBase))).then(found => {
    // Destroyed while loading: ready still resolves, but nothing is added.
    if (isDestroyed) return;
    // Looked up after loading, not before: of two calls that load at the same time, the later one
    // finds the canvases of the first and its ready promise rejects.
    if (root.querySelector('.vzl-rank-canvas')) throw new Error('Khung Top đã được gắn vào phần tử này.');
    const frames = found.flat().map(({ box, images }) => ({
      box,
      frame: new LiveRankFrame('vzl-rank-canvas', images, { effects }),
    }));
    for (const one of frames) {
      one.box.append(one.frame.element);
      mark(one, true);
    }
    undo = () => {
      for (const one of frames) {
        one.frame.close();
        one.frame.element.remove();
        mark(one, false);
      }
    };
  });
  const destroy = () => {
    isDestroyed = true;
    undo();
  };
  return { ready, destroy };
}
