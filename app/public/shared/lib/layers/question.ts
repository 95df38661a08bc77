// The questions that a page asks: yes or no, or a line of text.
import { LABEL_MAX } from '../../../../common/tiles.ts';
import { el } from '../dom.ts';
import { openDialog } from './open-dialog.ts';

export interface QuestionLook {
  /** Classes of the dialog. */
  dialog: string;
  okText: string;
  /** Classes of the button that agrees. */
  ok: string;
}

/** Gives what `read` finds when the user agrees, null for "Huỷ". */
function ask<Answer>(
  content: HTMLElement,
  { dialog: className, okText, ok }: QuestionLook,
  read: () => Answer,
  attrs: Record<string, string> = {},
): Promise<Answer | null> {
  const cancel = el('button', { type: 'button', className: 'btn btn-sm' }, 'Huỷ');
  const confirm = el('button', { type: 'button', className: `btn btn-sm ${ok}` }, okText);
  const buttons = el('div', { className: 'dialog-actions' }, cancel, confirm);
  const dialog = el('div', { className, attrs }, content, buttons);
  const { answer, answered } = openDialog<Answer>(dialog, () =>
    answer(document.activeElement === cancel ? null : read()),
  );
  cancel.onclick = () => answer(null);
  confirm.onclick = () => answer(read());
  // Enter is answered at its key-down, so a key press that arrives here belongs to the key that opened the
  // question, and would press the button that has just got the focus.
  dialog.addEventListener('keypress', event => event.key === 'Enter' && event.preventDefault());
  confirm.focus();
  return answered;
}

/** True only when the user agrees. */
export async function askYesNo(message: string, look: QuestionLook): Promise<boolean> {
  const text = el('p', { className: 'dialog-text' }, message);
  return (await ask(text, look, () => true, { 'aria-label': message })) ?? false;
}

/** One line of text as typed; null when cancelled. */
export function askText(message: string, initial: string, look: QuestionLook): Promise<string | null> {
  const field = el('input', { className: 'input', maxLength: LABEL_MAX, value: initial });
  const label = el('span', { className: 'dialog-text' }, message);
  const answered = ask(el('label', { className: 'grid gap-3' }, label, field), look, () => field.value);
  field.focus();
  field.select();
  return answered;
}

/** A yes-no question inside the page: true only when confirmed. */
export const hoiDialog = (chu: unknown, nutOk = 'Đồng ý', nguyHiem = false): Promise<boolean> =>
  askYesNo(String(chu), { dialog: 'card', okText: nutOk, ok: nguyHiem ? 'btn-danger' : 'btn-primary' });
