// Questions inside the page. Embedded views such as an OBS dock may swallow the browser's own boxes.
import { LABEL_MAX } from '../../../common/tiles.ts';
import { el } from '../../shared/lib/dom.ts';
import { askInLayer } from '../../shared/lib/layers/ask-in-layer.ts';

const button = (className: string, text: string) =>
  el('button', { type: 'button', className: `btn btn-sm ${className}` }, text);

const box = (...children: HTMLElement[]) => el('div', { className: 'deck-dialog' }, ...children);

export async function confirmDialog(message: string, okText = 'Xoá'): Promise<boolean> {
  const cancel = button('', 'Huỷ');
  const confirm = button('btn-danger', okText);
  const answered = askInLayer<boolean>(answer => {
    cancel.onclick = () => answer(false);
    confirm.onclick = () => answer(true);
    return {
      dialog: box(
        el('p', { className: 'dialog-text' }, message),
        el('div', { className: 'dialog-actions' }, cancel, confirm),
      ),
      onEnter: () => answer(document.activeElement !== cancel),
    };
  });
  confirm.focus();
  return (await answered) ?? false;
}

/** The text as typed; null when cancelled. */
export function promptDialog(message: string, initial = ''): Promise<string | null> {
  const field = el('input', { className: 'input', maxLength: LABEL_MAX, value: initial });
  const cancel = button('', 'Huỷ');
  const save = button('btn-save', 'Lưu');
  const answered = askInLayer<string>(answer => {
    cancel.onclick = () => answer(null);
    save.onclick = () => answer(field.value);
    return {
      dialog: box(
        el('label', { className: 'field' }, el('span', {}, message), field),
        el('div', { className: 'dialog-actions' }, cancel, save),
      ),
      onEnter: () => answer(document.activeElement === cancel ? null : field.value),
    };
  });
  field.focus();
  field.select();
  return answered;
}
