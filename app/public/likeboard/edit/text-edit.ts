import { chuoi } from '../../../common/clean.ts';

export interface EditableText {
  /** Carries the mark while it is edited. */
  element: HTMLElement;
  /** Takes the typing: the element, or a part of it. */
  field: HTMLElement;
  text: string;
  longest: number;
  /** Is given the new text, or null when nothing has changed. */
  finish(text: string | null): void;
}

/** Lets the user type over a text until Enter, Escape or the loss of the focus. Gives the way to end and save. */
export function editInPlace({ element, field, text, longest, finish }: EditableText): () => void {
  const listening = new AbortController();
  const clean = (raw: string) => chuoi(raw.replace(/\s+/g, ' '), longest);
  const end = (saving: boolean) => {
    if (listening.signal.aborted) return;
    listening.abort();
    const typed = clean(field.textContent ?? '');
    field.removeAttribute('contenteditable');
    element.classList.remove('dang-sua-chu');
    element.scrollLeft = 0;
    getSelection()?.removeAllRanges();
    finish(saving && typed !== clean(text) ? typed : null);
  };
  const onKey = (event: KeyboardEvent) => {
    event.stopPropagation();
    // both keys also end a word that an input method is composing
    if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    end(event.key === 'Enter');
  };

  element.classList.add('dang-sua-chu');
  Object.assign(field, { textContent: text, contentEditable: 'plaintext-only', spellcheck: false });
  window.focus();
  field.focus({ preventScroll: true });
  getSelection()?.selectAllChildren(field);
  field.addEventListener('keydown', onKey, { signal: listening.signal });
  field.addEventListener('blur', () => end(true), { signal: listening.signal });
  return () => end(true);
}
