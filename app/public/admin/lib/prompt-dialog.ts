import { el } from '../../shared/lib/dom.ts';
import { askInLayer } from '../../shared/lib/layers/ask-in-layer.ts';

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
  const field = el('input', { className: 'input', maxLength: MAX_TYPED, value: initial });
  const cancel = el('button', { type: 'button', className: 'btn btn-sm' }, 'Huỷ');
  const confirm = el('button', { type: 'button', className: 'btn btn-sm btn-primary' }, okText);
  const dialog = el(
    'div',
    { className: 'w-[320px]' },
    el('label', { className: 'grid gap-3' }, el('span', { className: 'dialog-text' }, message), field),
    el('div', { className: 'dialog-actions' }, cancel, confirm),
  );
  const answered = askInLayer<string>(answer => {
    const submit = () => answer(field.value.trim() || (choPhepRong ? '' : null));
    confirm.onclick = submit;
    cancel.onclick = () => answer(null);
    return { dialog, onEnter: () => (document.activeElement === cancel ? answer(null) : submit()) };
  });
  field.focus();
  field.select();
  return answered;
}
