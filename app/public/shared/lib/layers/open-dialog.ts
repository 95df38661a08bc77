import { el } from '../dom.ts';
import { chotHoatAnhVao } from '../entry-animations.ts';
import { keepFocusIn } from './keep-focus.ts';
import { addLayerStyles } from './layer-styles.ts';

/** The layer opened last is the last in the page, whichever script opened it; only that one hears keys. */
const isOnTop = (layer: HTMLElement): boolean =>
  [...document.querySelectorAll('.vzl-lop-mo:not([hidden])')].at(-1) === layer;

export interface OpenDialog<Answer> {
  /** Closes the dialog; only the first answer counts. */
  answer(value: Answer | null): void;
  answered: Promise<Answer | null>;
}

/**
 * Shows a dialog over the page until it is answered. Escape and a click beside it answer null; `onEnter` takes
 * the Enter key, wherever the focus is.
 */
export function openDialog<Answer>(dialog: HTMLElement, onEnter?: () => void): OpenDialog<Answer> {
  const before = document.activeElement;
  const layer = el('div', { className: 'vzl-lop-mo' }, dialog);
  const listening = new AbortController();
  let settle: (value: Answer | null) => void;
  const answered = new Promise<Answer | null>(resolve => {
    settle = resolve;
  });
  const answer = (value: Answer | null) => {
    if (listening.signal.aborted) return;
    listening.abort();
    layer.remove();
    if (before instanceof HTMLElement) before.focus({ preventScroll: true });
    settle(value);
  };
  const onKey = (event: KeyboardEvent) => {
    const act = event.key === 'Escape' ? () => answer(null) : event.key === 'Enter' ? onEnter : undefined;
    // both keys also end a word that an input method is composing
    if (!act || event.isComposing || !isOnTop(layer)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!event.repeat) act();
  };

  addLayerStyles();
  dialog.classList.add('dialog', 'fade-in');
  dialog.setAttribute('role', 'dialog');
  dialog.setAttribute('aria-modal', 'true');
  window.addEventListener('keydown', onKey, { capture: true, signal: listening.signal });
  closeOnClickBeside(layer, () => answer(null));
  keepFocusIn(dialog);
  document.body.append(layer);
  chotHoatAnhVao(layer);
  return { answer, answered };
}

/** On a click beside the dialog, unless the press began inside the dialog. */
function closeOnClickBeside(layer: HTMLElement, close: () => void): void {
  let pressedHere = false;
  layer.addEventListener('pointerdown', event => {
    pressedHere = event.target === layer;
  });
  layer.addEventListener('click', event => {
    if (pressedHere && event.target === layer) close();
  });
}
