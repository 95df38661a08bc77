import { el } from '../dom.ts';
import { releaseMedia } from './release-media.ts';

/** The class of a tile's frame while its clip runs; the tile's styles hide the still beneath. */
const PREVIEWING = 'dang-xem';

/**
 * The hover preview of one clip tile: call `vao` when the pointer enters and `ra` when it leaves. A spinner
 * shows at once, the clip appears when it really plays, and leaving frees its decoder.
 */
export function gaVongChoVideo(frame: HTMLElement, video: HTMLVideoElement): { vao(): void; ra(): void } {
  const source = video.src;
  const spinner = el('div', { className: 'tile-spinner' });
  let inside = false;
  let broken = false;
  const spin = (on: boolean) => spinner.classList.toggle('hien', on);
  const show = (on: boolean) => {
    video.style.opacity = on ? '1' : '0';
    frame.classList.toggle(PREVIEWING, on);
  };
  frame.append(spinner);

  // "canplay" comes before the first frame is on screen
  video.addEventListener('playing', () => {
    spin(false);
    if (inside) show(true);
  });
  video.addEventListener('waiting', () => inside && spin(true));
  video.addEventListener('error', () => {
    if (!video.hasAttribute('src')) return;
    broken = true;
    spin(false);
    show(false);
  });

  return {
    vao() {
      inside = true;
      if (broken) return;
      if (!video.hasAttribute('src')) video.src = source;
      spin(true);
      // leaving breaks the start off, and a broken file has its own event
      video.play().catch(() => {});
    },
    ra() {
      inside = false;
      spin(false);
      show(false);
      releaseMedia(video);
    },
  };
}
