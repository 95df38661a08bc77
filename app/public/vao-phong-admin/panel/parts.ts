// Small elements that the panel's cards and tiles are made of.
import { markChosen } from '../../likeboard-admin/frame/controls.ts';
import { el } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';

export const NO_CONNECTION = 'Không chạy thử được — mất kết nối tới app.';

/**
 * The explicit type matters inside a form, where a button without one would submit it.
 */
export const button = (className: string, onclick: () => unknown, ...content: (Node | string)[]) =>
  el('button', { type: 'button', className, onclick }, ...content);

export function iconButton(
  icon: string,
  label: string,
  title: string,
  onclick: () => unknown,
): HTMLButtonElement {
  const node = button('btn btn-sm btn-icon', onclick, iconNode(icon, 'vzl-icon--xs'));
  node.title = title;
  // The button holds nothing but an icon, so the label gives it a name for screen readers, while
  // the title is the tooltip.
  node.ariaLabel = label;
  return node;
}

export function ruleSwitch(isOn: boolean, set: (on: boolean) => unknown): HTMLInputElement {
  // The title is fixed when the switch is built. It follows a change because the rule's card
  // rebuilds its head when bat differs.
  const title = isOn ? 'Đang bật' : 'Đang tắt';
  const box = el('input', {
    type: 'checkbox',
    className: 'switch',
    checked: isOn,
    title,
    attrs: { role: 'switch' },
  });
  box.onchange = () => set(box.checked);
  return box;
}

/** Buttons of which one is lit. */
export function segments(
  labels: Record<string, string>,
  chosen: string,
  choose: (value: string) => unknown,
): HTMLElement {
  // Clicking only calls choose; the lit button does not move by itself. It changes when the caller
  // stores the value and builds the segments again.
  const buttons = Object.entries(labels).map(([value, label]) => {
    const node = button('seg-btn', () => choose(value), label);
    markChosen(node, value === chosen);
    return node;
  });
  return el('div', { className: 'seg' }, ...buttons);
}

/**
 * Browsers let images be dragged by default, which would start a drag of the picture itself.
 */
export const image = (src: string, className = 'vp-anh') =>
  el('img', { src, className, alt: '', loading: 'lazy', draggable: false });

export const emptyLine = (text: string) => el('p', { className: 'empty-state vp-rong' }, text);

/** A still of a clip; it stays empty when the clip gives none. */
export function anhVideo(filename: string, className = '', percent = 40): HTMLImageElement {
  const still = el('img', { className, alt: '', draggable: false });
  // The image is returned at once and gets its source later. Where Thumbs is absent, the optional
  // chain skips the then call as well.
  void globalThis.Thumbs?.get(filename, percent).then(url => {
    if (url) still.src = url;
  });
  return still;
}
