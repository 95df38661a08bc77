/*
 * Hands back an empty element at once and fills it with a live rank frame when the images have
 * come. The stop flag is shared by both ends: it calls off the loading, and keeps a late arrival
 * from starting a frame after the card has dropped it.
 */
import { atLast, remembered } from '../../../common/again.ts';
import { el } from '../../shared/lib/dom.ts';
import { LiveRankFrame } from '../../shared/lib/rank-frames/live-frame.ts';
import { RANK_FRAMES_BASE, VZLTopFrames } from '../../shared/lib/rank-frames/player.ts';
import type { BuiltFrame } from './frame.ts';

const imagesOf = remembered((rank: number) => VZLTopFrames.load(rank, RANK_FRAMES_BASE));

export function royalFrame(rank: number): BuiltFrame {
  const element = el('div', { className: 'vd-anh-khung' });
  let frame: LiveRankFrame | undefined;
  let isStopped = false;
  void atLast(
    () => imagesOf(rank),
    () => !isStopped,
  ).then(images => {
    if (!images || isStopped) return;
    frame = new LiveRankFrame('vd-anh-khung', images, { label: false });
    element.append(frame.element);
  });
  return {
    element,
    stop() {
      isStopped = true;
      // Still undefined if the images have not come.
      frame?.close();
    },
  };
}
