// The large preview of a product's review clip.
import type { StoreProduct } from '../../../types/cloud.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { releaseMedia } from '../../shared/lib/media/release-media.ts';

/**
 * The ids here are the ones that opening and closing look up, and the heading also names the
 * dialog for screen readers.
 */
const MARKUP = `
  <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="xem-truoc-ten">
    <header class="dialog-head">
      <h2 id="xem-truoc-ten" class="truncate">Xem trước</h2>
      <button type="button" id="xem-truoc-dong" class="btn btn-sm shrink-0">Đóng</button>
    </header>
    <video id="xem-truoc-video" controls autoplay loop playsinline></video>
  </div>`;

/**
 * Must run before a preview is opened or closed, because both look up elements that are appended
 * here.
 */
export function startPreview(): void {
  const layer = el('div', { id: 'xem-truoc-lop', className: 'vzl-lop-mo', hidden: true });
  layer.innerHTML = MARKUP;
  layer.onclick = ({ target }) => {
    // Clicks inside the dialog bubble up to the layer with another target, so they leave it open.
    if (target === layer) dongXemTruoc();
  };
  document.body.append(layer);
  byId('xem-truoc-dong').onclick = dongXemTruoc;
}

export function moXemTruoc({ title, anh, videoXemTruoc }: StoreProduct): void {
  if (!videoXemTruoc) return;
  const video = byId<HTMLVideoElement>('xem-truoc-video');
  byId('xem-truoc-ten').textContent = title;
  // One video element serves every product, so the poster of the last one has to go when this one
  // has no picture.
  if (anh) video.poster = anh;
  else video.removeAttribute('poster');
  video.src = videoXemTruoc;
  byId('xem-truoc-lop').hidden = false;
  // Comes after the layer is shown, since a hidden button cannot take focus.
  byId('xem-truoc-dong').focus();
  video.play().catch(() => {}); // the player's own controls can still start it
}

export function dongXemTruoc(): void {
  // Hiding a video does not stop it, so the clip is let go first.
  releaseMedia(byId<HTMLVideoElement>('xem-truoc-video'));
  byId('xem-truoc-lop').hidden = true;
}
