import type { DeckSlot } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { khungTuDong } from './auto-fit.ts';
import { colorFor, cropClassFor, displayModeFor, labelFor, percentFor } from './values.ts';

/** Fills an element with a tile's face. Call it only when the tile's face signature has changed. */
export function paintFace(face: HTMLElement, slot: DeckSlot): void {
  face.replaceChildren();
  face.style.background = '';
  if (displayModeFor(slot) === 'text') {
    face.style.background = colorFor(slot);
    face.append(el('span', { className: 'tile-text' }, labelFor(slot)));
  } else if (slot.video_filename) paintPicture(face, slot);
  else face.append(el('span', { className: 'tile-plus' }, '+'));
}

function paintPicture(face: HTMLElement, slot: DeckSlot): void {
  const loading = el('span', { className: 'tile-loading' });
  const img = el('img', { className: `tile-img ${cropClassFor(slot)}`, draggable: false, alt: '' });
  if (slot.thumbnail_crop === 'auto') fitOnceLoaded(img);
  face.append(loading, img, el('span', { className: 'tile-hover' }));
  void globalThis.Thumbs?.get(slot.video_filename, percentFor(slot)).then(url => {
    // painted anew meanwhile, for another clip or another frame
    if (!img.isConnected) return;
    if (url) img.src = url;
    // a black square would tell nobody what it plays
    else img.replaceWith(el('span', { className: 'tile-text' }, labelFor(slot)));
    loading.remove();
  });
}

/** Unseen until then, or the figure would jump. */
function fitOnceLoaded(img: HTMLImageElement): void {
  img.style.visibility = 'hidden';
  const fit = () => {
    khungTuDong(img);
    img.style.visibility = '';
  };
  img.addEventListener('load', fit, { once: true });
}
