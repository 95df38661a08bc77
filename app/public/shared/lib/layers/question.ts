import { el } from '../dom.ts';
import { askInLayer } from './ask-in-layer.ts';

/** A yes-no question inside the page: true only when confirmed. */
export async function hoiDialog(chu: unknown, nutOk = 'Đồng ý', nguyHiem = false): Promise<boolean> {
  const cancel = el('button', { type: 'button', className: 'btn btn-sm' }, 'Huỷ');
  const look = nguyHiem ? 'btn-danger' : 'btn-primary';
  const confirm = el('button', { type: 'button', className: `btn btn-sm ${look}` }, nutOk);
  const answered = askInLayer<boolean>(answer => {
    cancel.onclick = () => answer(false);
    confirm.onclick = () => answer(true);
    const dialog = el(
      'div',
      { className: 'card', attrs: { 'aria-label': String(chu) } },
      el('p', { className: 'dialog-text' }, String(chu)),
      el('div', { className: 'dialog-actions' }, cancel, confirm),
    );
    // Enter is answered at its key-down, so a key press that arrives here belongs to the key that opened the
    // question, and would press the button that has just got the focus.
    dialog.addEventListener('keypress', event => event.key === 'Enter' && event.preventDefault());
    return { dialog, onEnter: () => answer(document.activeElement !== cancel) };
  });
  confirm.focus();
  return (await answered) === true;
}
