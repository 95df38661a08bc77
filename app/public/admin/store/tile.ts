/*
 * Builds one product's tile for the store grid: a frame with picture, clip, label and optional
 * button, and the title below. The order of appending matters, as later children lie after earlier
 * ones in the frame. Hovering drives the clip, while a click on the frame opens the large preview.
 */
import type { StoreProduct } from '../../../types/cloud.ts';
import { el } from '../../shared/lib/dom.ts';
import { gaVongChoVideo } from '../../shared/lib/media/hover-preview.ts';
import { moXemTruoc } from './preview.ts';

/** `button` is absent for a product that the library holds already. */
export function veTheHieuUng(product: StoreProduct, button?: HTMLElement): HTMLElement {
  const { id, title, description, anh, goi, loai, viTriCat = 'giua' } = product;
  const frame = el('div', { className: 'khung-video', data: { cat: viTriCat } });
  const name = el(
    'p',
    { className: 'ten-video', title: description ? `${title} — ${description}` : title },
    title,
  );
  const tile = el('div', { className: 'store-tile fade-in', data: { id } }, frame, name);
  // Either sign is enough to mark a pack.
  tile.classList.toggle('is-pack', Boolean(goi) || loai === 'combo');
  if (anh) frame.append(pictureOf(anh));
  addPreview(tile, frame, product);
  frame.append(...labelOf(product), ...(button ? [button] : []));
  return tile;
}

function pictureOf(src: string): HTMLElement {
  const image = el('img', { loading: 'lazy', alt: '', draggable: false, src });
  // A picture that fails to load leaves no broken image behind.
  image.onerror = () => image.remove();
  return image;
}

/** Nothing loads before the pointer comes: thirty clips would take the bandwidth of the live stream. */
function addPreview(tile: HTMLElement, frame: HTMLElement, product: StoreProduct): void {
  const src = product.videoXemTruoc;
  if (!src) return;
  const clip = el('video', { preload: 'none', muted: true, loop: true, playsInline: true, src });
  frame.append(clip);
  const { vao, ra } = gaVongChoVideo(frame, clip);
  // The handlers sit on the whole tile, so pointing at the title starts the clip too.
  tile.onpointerenter = vao;
  tile.onpointerleave = ra;
  frame.classList.add('cursor-pointer');
  frame.title = 'Bấm để xem video';
  frame.onclick = () => moXemTruoc(product);
}

/**
 * Being owned wins: such a product shows no sticker even if it has one.
 */
function labelOf({ daCo, nhan }: StoreProduct): HTMLElement[] {
  if (daCo) return [el('span', { className: 'store-label is-owned' }, 'Đã có')];
  return nhan ? [el('span', { className: 'store-label is-sticker' }, `🔥 ${nhan}`)] : [];
}
