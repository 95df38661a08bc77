// Small helpers for elements. Text always goes in as text, never as markup.
import type { Size } from '../../../common/box.ts';

/** An element that the page's own markup must hold. */
export function byId<Type extends HTMLElement = HTMLElement>(id: string): Type {
  const element = document.getElementById(id);
  if (!element) throw new Error(`The page lacks the element "${id}"`);
  return element as Type;
}

type Markup = 'innerHTML' | 'outerHTML' | 'style' | 'dataset';

export type ElementOptions<Tag extends keyof HTMLElementTagNameMap> = Partial<
  Omit<HTMLElementTagNameMap[Tag], Markup>
> & {
  /** Attributes that have no property: "aria-label", "role" … */
  attrs?: Record<string, string>;
  data?: Record<string, string>;
  css?: Partial<CSSStyleDeclaration>;
};

/** `el('button', { className: 'btn', onclick: save }, 'Lưu')` */
export function el<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  options: ElementOptions<Tag> = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  const { attrs = {}, data = {}, css = {}, ...properties } = options;
  const element = document.createElement(tag);
  Object.assign(element, properties);
  Object.assign(element.dataset, data);
  Object.assign(element.style, css);
  for (const [name, value] of Object.entries(attrs)) element.setAttribute(name, value);
  element.append(...children);
  return element;
}

const CONTROLS = 'button, input, textarea, select';

/** Builds a box anew, with the keyboard's place in it kept. */
export function rebuild(box: HTMLElement, content: (Node | string)[]): void {
  const focused = [...box.querySelectorAll(CONTROLS)].indexOf(document.activeElement!);
  box.replaceChildren(...content);
  box.querySelectorAll<HTMLElement>(CONTROLS)[focused]?.focus({ preventScroll: true });
}

/** Scrolls a box so that this child stands in its middle. */
export function scrollToMiddle(box: HTMLElement, child: HTMLElement): void {
  box.scrollTop = child.offsetTop - (box.clientHeight - child.offsetHeight) / 2;
}

/** Any value as text that is safe between tags and inside a double-quoted attribute. */
export function esc(value: unknown): string {
  return String(value ?? '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;');
}

/** Puts the styles of a shared script into the page, once however often it asks. */
export function addStyles(id: string, css: string): void {
  if (document.getElementById(id)) return;
  document.head.append(el('style', { id, textContent: css }));
}

/** Writes only a text that differs: rewriting one between press and release can cost the click on it. */
export function setText(element: Element | null, text: string): void {
  if (element && element.textContent !== text) element.textContent = text;
}

/** Lights a button of a row of choices, or puts it out. */
export function markActive(button: Element, isActive: boolean): void {
  button.classList.toggle('is-active', isActive);
  button.setAttribute('aria-pressed', String(isActive));
}

export const frameSize = (): Size => ({ width: window.innerWidth, height: window.innerHeight });
