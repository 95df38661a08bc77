// The built-in frames. One loop paints them all in step, and runs only while there is one.
import { el } from '../../shared/lib/dom.ts';
import { LiveRankFrame } from '../../shared/lib/rank-frames/live-frame.ts';
import { RANK_FRAMES_BASE, type RankImages, VZLTopFrames } from '../../shared/lib/rank-frames/player.ts';
import type { BuiltFrame } from './frame.ts';

const { FPS, FRAMES } = VZLTopFrames;

/** Null after a failure, which is not tried again. */
const loads = new Map<number, Promise<RankImages | null>>();
const painted = new Set<LiveRankFrame>();
const loop = { isRunning: false, startedAt: undefined as number | undefined, frame: -1 };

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

function nhip(now: number): void {
  loop.isRunning = painted.size > 0;
  if (!loop.isRunning) return;
  requestAnimationFrame(nhip);
  loop.startedAt ??= now;
  const frame = Math.floor(((now - loop.startedAt) * FPS) / 1000) % FRAMES;
  if (frame === loop.frame || document.hidden) return;
  loop.frame = frame;
  for (const one of painted) one.paint(frame);
}

export function royalFrame(rank: number): BuiltFrame {
  const element = el('div', { className: 'vd-anh-khung' });
  let frame: LiveRankFrame | undefined;
  let isStopped = false;
  void imagesOf(rank).then(images => {
    if (!images || isStopped) return;
    frame = new LiveRankFrame('vd-anh-khung', images, { effects: true, label: false });
    element.append(frame.element);
    painted.add(frame);
    if (!loop.isRunning) requestAnimationFrame(nhip);
    loop.isRunning = true;
  });
  return {
    element,
    stop() {
      isStopped = true;
      if (!frame) return;
      painted.delete(frame);
      frame.close();
    },
  };
}
