// Pictures of gifts and viewers. TikTok's hosts refuse a foreign referrer, and its addresses expire: no
// broken-image mark may reach the stream.
import { atLast } from '../../../common/again.ts';
import { wait } from '../../../common/waiting.ts';
import { el } from './dom.ts';

type Address = string | null | undefined;

const RETRY_MS = 2000;

/** For a picture that has failed: whether it comes after all, while it is still wanted. */
export async function comesBack(url: string, isWanted: () => boolean): Promise<boolean> {
  await wait(RETRY_MS);
  await atLast(() => loadImage(url), isWanted);
  return isWanted();
}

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
  image.onerror = async () => {
    const mark = standIn();
    image.replaceWith(mark);
    if (await comesBack(url, () => mark.isConnected)) mark.replaceWith(picture(url, { fallback, lazy }));
  };
  image.src = url;
  return image;
}

/** Of a picture on the web. TikTok gives the same file from several hosts, and signs its address anew all the time. */
const webFileOf = (url: Address): string | undefined => /^https?:\/\/[^/]+([^?]*)/.exec(url ?? '')?.[1];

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
  const wish = shown.get(image);
  const show = (address: Address) => {
    // or the viewer before would show under the new name until the picture has come
    const before = webFileOf(image.getAttribute('src'));
    if (!address || (before && before !== webFileOf(address))) image.removeAttribute('src');
    image.hidden = !address;
    if (address) image.src = address;
  };
  image.referrerPolicy = 'no-referrer';
  image.onerror = async () => {
    const failed = image.getAttribute('src');
    show(failed === placeholderUrl ? null : placeholderUrl);
    if (url && failed === url && (await comesBack(url, () => shown.get(image) === wish))) show(url);
  };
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
