// The pieces that boxes and scenes are made of.
import type { TempleEffect } from '../../../types/temple.ts';
import { el } from '../../shared/lib/dom.ts';
import { isPageShown } from '../../shared/lib/page-shown.ts';
import { comesBack, picture } from '../../shared/lib/picture.ts';
import { monQua, soVN, viewerInitial } from './figures.ts';

/** What is false, null or empty is left out. */
export type Child = Node | string | false | null | undefined;

const present = (children: Child[]) => children.filter((child): child is Node | string => Boolean(child));

export const div = (className: string, ...children: Child[]): HTMLElement =>
  el('div', { className }, ...present(children));

export const span = (className: string, ...children: Child[]): HTMLElement =>
  el('span', { className }, ...present(children));

export const bold = (text: string): HTMLElement => el('b', {}, text);

/** Gives the styles their custom properties: `{ drift: '12px' }` sets `--drift`. */
export function styled(element: HTMLElement, values: Record<string, string | number>): HTMLElement {
  for (const [name, value] of Object.entries(values)) element.style.setProperty(`--${name}`, String(value));
  return element;
}

/** A picture that is left out while it cannot be loaded. */
export function photo(url: string | null | undefined, className = '', lazy = false): HTMLElement | null {
  if (!url) return null;
  const image = picture(url, { lazy });
  image.className = className;
  image.onerror = async () => {
    const place = document.createComment('');
    image.replaceWith(place);
    if (await comesBack(url, () => place.isConnected)) place.replaceWith(photo(url, className, lazy)!);
  };
  return image;
}

/** One of the temple's own pictures; WebP unless the name says otherwise. */
export const art = (name: string, className = ''): HTMLElement =>
  photo(`/donate-overlay/chua/${name.includes('.') ? name : `${name}.webp`}`, className)!;

export const huyHieu = (url: string | null): HTMLElement | null => photo(url, 'idol');

export const vongAnh = (name: string, url: string | null): HTMLElement =>
  div('avatar', viewerInitial(name), photo(url));

export const diamond = (): HTMLElement => art('kc.svg', 'diamond');

export const merit = (kc: number): HTMLElement => div('figure', soVN(kc), diamond());

export const giftLine = (className: string, ritual: TempleEffect<'nghi-le'>): HTMLElement =>
  div(className, photo(ritual.anh, 'gift-picture'), `${monQua(ritual)} · +${soVN(ritual.xu)}`, diamond());

export const promiseBox = (label: string, promise: string, ...lines: Child[]): HTMLElement =>
  div('promise', div('promise-label', label), div('promise-text', promise), ...lines);

export const roof = (): HTMLElement => art('mai-chua', 'roof');

export const rooflessFrame = (className: string, ...content: Child[]): HTMLElement =>
  div(
    `frame ${className}`,
    art('goc-vang', 'corner top left'),
    art('goc-vang-tr', 'corner top right'),
    art('goc-vang-bl', 'corner bottom left'),
    art('goc-vang-br', 'corner bottom right'),
    div('content', ...content),
  );

export function khungChua(className: string, ...content: Child[]): HTMLElement {
  const frame = rooflessFrame(className, ...content);
  frame.prepend(roof());
  return frame;
}

const drawnFrom = new WeakMap<Element, string>();

/** Rebuilds an element's content only when the data behind it has changed. */
export function fill(element: Element, data: unknown, build: () => Child[]): void {
  const key = JSON.stringify(data);
  if (drawnFrom.get(element) === key) return;
  drawnFrom.set(element, key);
  element.replaceChildren(...present(build()));
}

/**
 * Adds something short-lived to a layer that holds at most `most`; the oldest make room. Off air it would be seen by
 * nobody, and a browser keeps what is animated until a frame is drawn: hundreds of megabytes in a long break.
 */
export function addPassing(
  layer: Element,
  element: HTMLElement,
  lifeMs: number,
  most = Number.POSITIVE_INFINITY,
): void {
  if (!isPageShown()) return;
  while (layer.childElementCount >= most) layer.firstElementChild?.remove();
  layer.append(element);
  setTimeout(() => element.remove(), lifeMs);
}

export class Bar {
  private readonly filling = div('bar-fill');
  readonly element = div('bar', this.filling);

  glideTo(percent: number): void {
    this.filling.style.width = `${percent.toFixed(1)}%`;
  }

  set(percent: number): void {
    this.filling.style.transition = 'none';
    this.glideTo(percent);
    this.filling.getBoundingClientRect(); // the width must be laid out before the transition returns
    this.filling.style.transition = '';
  }

  chayThanh(from: number, to: number): void {
    this.set(from);
    this.glideTo(to);
  }
}
