// Frames of one picture, one video, or a stack of layers that the style sheet moves.
import { atLast } from '../../../common/again.ts';
import type { FolderFrame, FrameLayer } from '../../../types/honour.ts';
import { el } from '../../shared/lib/dom.ts';
import { releaseMedia } from '../../shared/lib/media/release-media.ts';
import { setImage } from '../../shared/lib/picture.ts';
import { type BuiltFrame, percent } from './frame.ts';

const SPARKLES = 7;

/** One that fails to load is hidden. */
export function framePicture(url: string, className: string): HTMLImageElement {
  const image = el('img', { className, alt: '', draggable: false });
  setImage(image, url);
  return image;
}

export function singleFrame({ anh }: FolderFrame): BuiltFrame {
  // A query may follow the ending: `a.webm?v=2` becomes a video, `a.webm.png` a picture.
  if (!/\.webm(\?|$)/i.test(anh)) return { element: framePicture(anh, 'vd-anh-khung') };
  const video = el('video', {
    className: 'vd-anh-khung',
    muted: true,
    loop: true,
    playsInline: true,
  });
  let isStopped = false;
  // Each call gives the video fresh handlers and sets the source again, so a later try does not
  // depend on a promise that is already settled.
  const load = () =>
    new Promise((onloadeddata, onerror) => {
      Object.assign(video, { onloadeddata, onerror, src: anh });
      video.play().catch(() => {}); // the avatar and the name show without it
    });
  void atLast(load, () => !isStopped);
  return {
    element: video,
    // The flag comes first, so that anything the release sets off already finds the loading called
    // off.
    stop() {
      isStopped = true;
      releaseMedia(video);
    },
  };
}

function layerPicture({ anh, chuyen, tam }: FrameLayer, { rong, cao }: FolderFrame): HTMLElement {
  // A space inside `chuyen` would split the class in two; `a b` becomes `vd-lop-a-b`.
  const image = framePicture(anh, `vd-lop-anh vd-lop-${chuyen.replace(/\s/g, '-')}`);
  // `tam` is a point in canvas pixels. As a share it holds at any card size: 256 of 1024 becomes
  // 25%.
  if (tam) image.style.transformOrigin = `${percent(tam[0], rong)} ${percent(tam[1], cao)}`;
  return image;
}

function lightSweep(ring: FrameLayer): HTMLElement {
  const sweep = el('div', { className: 'vd-quet' });
  // The ring's own picture is the mask, so the light shows only where that picture is opaque.
  sweep.style.setProperty('-webkit-mask-image', `url("${ring.anh}")`);
  return sweep;
}

function sparkle(index: number, { lo, rong, cao }: FolderFrame): HTMLElement {
  const angle = (index / SPARKLES) * 2 * Math.PI + 0.4;
  // In percent of the canvas width, cycling through 1.12, 1.20 and 1.28 times the hole's radius.
  // With a radius of 300 on a width of 1000, index 1 lies at 36%. The delays differ as well, so
  // the sparkles do not twinkle in step.
  const radius = (lo.r / rong) * 100 * (1.12 + (index % 3) * 0.08);
  const css = {
    left: `${50 + Math.cos(angle) * radius}%`,
    top: `${(lo.cy / cao) * 100 + Math.sin(angle) * radius}%`,
    animationDelay: `${(index * 0.53) % 2.4}s`,
  };
  return el('i', { className: 'vd-lap-lanh', css });
}

export function dungLop(entry: FolderFrame): BuiltFrame {
  // One part for each layer in the same order, so an index found in `entry.lop` also holds in
  // `parts` when the sweep is put in. There is no stop(), as nothing here runs from script.
  const parts = entry.lop.map(layer => layerPicture(layer, entry));
  const rings = entry.lop.filter(layer => layer.chuyen === 'vong');
  // right above the ring, so that wings and crown cover the sweep
  if (rings[0]) parts.splice(entry.lop.indexOf(rings[0]) + 1, 0, lightSweep(rings.at(-1)!));
  const sparkles = Array.from({ length: SPARKLES }, (_, index) => sparkle(index, entry));
  return { element: el('div', { className: 'vd-anh-khung vd-lop' }, ...parts, ...sparkles) };
}
