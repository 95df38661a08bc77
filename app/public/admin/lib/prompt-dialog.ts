import { el } from '../../shared/lib/dom.ts';
import { dongKhiBamNen } from '../../shared/lib/float-layer.ts';
import { chotHoatAnh } from './placeholders.ts';

const MAX_TYPED = 40;

/**
 * Asks for one line of text inside the page. Gives null when cancelled, and for an empty field as well unless
 * `choPhepRong` makes that an answer.
 */
export function promptDialog(
  message: string,
  initial = '',
  okText = 'Thêm',
  choPhepRong = false,
): Promise<string | null> {
  const before = document.activeElement;
  const field = el('input', { className: 'input', maxLength: MAX_TYPED, value: initial });
  const cancel = el('button', { type: 'button', className: 'btn btn-sm' }, 'Huỷ');
  const confirm = el('button', { type: 'button', className: 'btn btn-sm btn-primary' }, okText);
  const layer = el(
    'div',
    { className: 'vzl-lop-mo' },
    el(
      'div',
      { className: 'dialog fade-in w-[320px]', attrs: { role: 'dialog', 'aria-modal': 'true' } },
      el('label', { className: 'grid gap-3' }, el('span', { className: 'dialog-text' }, message), field),
      el('div', { className: 'dialog-actions' }, cancel, confirm),
    ),
  );

  return new Promise(resolve => {
    const listening = new AbortController();
    const answer = (text: string | null) => {
      listening.abort();
      layer.remove();
      if (before instanceof HTMLElement) before.focus({ preventScroll: true });
      resolve(text);
    };
    const submit = () => answer(field.value.trim() || (choPhepRong ? '' : null));
    const onKey = (event: KeyboardEvent) => {
      // Enter and Escape also end a word that an input method is composing
      if (event.isComposing || !['Enter', 'Escape'].includes(event.key)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (event.repeat) return;
      if (event.key === 'Enter' && document.activeElement !== cancel) submit();
      else answer(null);
    };
    window.addEventListener('keydown', onKey, { capture: true, signal: listening.signal });
    cancel.onclick = () => answer(null);
    confirm.onclick = submit;
    dongKhiBamNen(layer, () => answer(null));
    document.body.append(layer);
    chotHoatAnh(layer);
    field.focus();
    field.select();
  });
}
