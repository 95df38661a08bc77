// Pictures of gifts and viewers. TikTok's hosts refuse a foreign referrer, and its addresses expire: no
// broken-image mark may reach the stream.
import { el } from './dom.ts';

type Address = string | null | undefined;

export interface PictureOptions {
  /** The text that stands in for the picture, in a span of class "no-picture"; a gift box when left out. */
  fallback?: string;
  lazy?: boolean;
}

/** An image, or its stand-in when there is no address or once it has failed. Give it a box of its own. */
export function picture(url: Address, { fallback = '🎁', lazy = false }: PictureOptions = {}): HTMLElement {
  const standIn = () => el('span', { className: 'no-picture' }, fallback);
  if (!url) return standIn();
  const image = el('img', { alt: '', draggable: false, referrerPolicy: 'no-referrer' });
  if (lazy) image.loading = 'lazy';
  image.onerror = () => image.replaceWith(standIn());
  image.src = url;
  return image;
}

const shown = new WeakMap<Element, string>();

function isNew(element: Element, ...wish: Address[]): boolean {
  const key = wish.join('\n');
  if (shown.get(element) === key) return false;
  shown.set(element, key);
  return true;
}

/** Makes the picture the only content of a box. The same wish again changes nothing, also after a failure. */
export function showPicture(box: Element, url: Address, options: PictureOptions = {}): void {
  if (isNew(box, url, options.fallback)) box.replaceChildren(picture(url, options));
}

/** For an image that stays in the page: its stand-in is another picture; without one it is hidden. */
export function setImage(image: HTMLImageElement, url: Address, placeholderUrl?: string): void {
  if (!isNew(image, url, placeholderUrl)) return;
  const show = (address: Address) => {
    image.hidden = !address;
    if (address) image.src = address;
    else image.removeAttribute('src');
  };
  image.referrerPolicy = 'no-referrer';
  image.onerror = () => show(image.getAttribute('src') === placeholderUrl ? null : placeholderUrl);
  show(url || placeholderUrl);
}

/** What stands for a viewer without a photo: the first whole character of the name. */
export const initialOf = (name: Address): string => ([...(name ?? '').trim()][0] ?? '?').toUpperCase();

/** A placeholder through which an image's own background shows. */
export const TRANSPARENT_PIXEL =
  'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/** For canvases, which can draw a picture only once it has come. */
export const loadImage = (url: string): Promise<HTMLImageElement> =>
  new Promise((resolve, reject) => {
    const image = el('img', { referrerPolicy: 'no-referrer' });
    image.onload = () => resolve(image);
    image.onerror = () => reject(new Error(`Cannot load ${url}`));
    image.src = url;
  });
