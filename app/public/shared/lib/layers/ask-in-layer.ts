import { el } from '../dom.ts';
import { dongKhiBamNen } from './float-layer.ts';
import { giuTieuDiem } from './keep-focus.ts';

/** The layer opened last is the last in the page, whichever script opened it; only that one hears keys. */
const isOnTop = (layer: HTMLElement): boolean =>
  [...document.querySelectorAll('.vzl-lop-mo:not([hidden])')].at(-1) === layer;

/**
 * Shows a dialog over the page until it is answered. Escape and a click beside it answer null; `onEnter` takes
 * the Enter key, wherever the focus is.
 */
export function askInLayer<Answer>(
  build: (answer: (value: Answer | null) => void) => { dialog: HTMLElement; onEnter?: () => void },
): Promise<Answer | null> {
  const before = document.activeElement;
  return new Promise(resolve => {
    const listening = new AbortController();
    const answer = (value: Answer | null) => {
      listening.abort();
      layer.remove();
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
      resolve(value);
    };
    const { dialog, onEnter } = build(answer);
    dialog.classList.add('dialog', 'fade-in');
    dialog.setAttribute('role', 'dialog');
    dialog.setAttribute('aria-modal', 'true');
    const layer = el('div', { className: 'vzl-lop-mo' }, dialog);
    const onKey = (event: KeyboardEvent) => {
      const act = event.key === 'Escape' ? () => answer(null) : event.key === 'Enter' ? onEnter : undefined;
      // both keys also end a word that an input method is composing
      if (!act || event.isComposing || !isOnTop(layer)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (!event.repeat) act();
    };
    window.addEventListener('keydown', onKey, { capture: true, signal: listening.signal });
    dongKhiBamNen(layer, () => answer(null));
    giuTieuDiem(dialog);
    document.body.append(layer);
    globalThis.chotHoatAnhVao?.(layer);
  });
}
