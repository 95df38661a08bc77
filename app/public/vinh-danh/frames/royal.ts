import { el } from '../../shared/lib/dom.ts';
import { LiveRankFrame } from '../../shared/lib/rank-frames/live-frame.ts';
import { RANK_FRAMES_BASE, type RankImages, VZLTopFrames } from '../../shared/lib/rank-frames/player.ts';
import type { BuiltFrame } from './frame.ts';

/** Null after a failure, which is not tried again. */
const loads = new Map<number, Promise<RankImages | null>>();

function imagesOf(rank: number): Promise<RankImages | null> {
  const load =
    loads.get(rank) ??
    VZLTopFrames.load(rank, RANK_FRAMES_BASE).catch(error => {
      console.error('[vinh-danh]', error);
      return null;
    });
  loads.set(rank, load);
  return load;
}

export function royalFrame(rank: number): BuiltFrame {
  const element = el('div', { className: 'vd-anh-khung' });
  let frame: LiveRankFrame | undefined;
  let isStopped = false;
  void imagesOf(rank).then(images => {
    if (!images || isStopped) return;
    frame = new LiveRankFrame('vd-anh-khung', images, { label: false });
    element.append(frame.element);
  });
  return {
    element,
    stop() {
      isStopped = true;
      frame?.close();
    },
  };
}
