/*
 * Lets the user edit the wheel's slots as plain text, one slot to a line. The given slots are
 * joined into a text area, and saving splits the text again, drops blank lines and answers the
 * promise with the result. Cancelling answers null, so a caller can tell it from a saved list.
 */
import { GIOI_HAN, withoutEmptyEnd } from '../../../common/wheel/sets.ts';
import { el } from '../../shared/lib/dom.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

/**
 * Blank lines go before the cut, so they do not use up places within the limit.
 */
const slotsIn = (text: string): string[] =>
  text
    .split('\n')
    .map(line => line.trim())
    .filter(line => line !== '')
    .slice(0, GIOI_HAN.TOI_DA_O);

/** The slots as lines to edit; null when the dialog was closed without saving. */
export function askForSlots(slots: readonly string[]): Promise<string[] | null> {
  const attrs = { 'aria-label': 'Sửa hàng loạt' };
  const value = withoutEmptyEnd(slots).join('\n');
  const lines = el('textarea', { id: 'vq-hl-chu', className: 'input', rows: 12, value, attrs });
  // Both handlers name `answer` before its declaration; that works because they run only on a
  // click, after openDialog has returned.
  const cancel = (): void => answer(null);
  const save = (): void => {
    const given = slotsIn(lines.value);
    // A single line is refused and the dialog stays open with the text intact. Text without any
    // content is answered as an empty list.
    if (given.length === 1) thongBao('Cần ít nhất 2 dòng', 'loi');
    else answer(given);
  };
  const dialog = el(
    'div',
    { id: 'vq-hl', attrs },
    el('h2', { className: 'card-title' }, 'Sửa hàng loạt'),
    el('p', { className: 'hint' }, 'Mỗi dòng là một ô (tối đa 18 dòng).'),
    lines,
    el(
      'div',
      { className: 'dialog-actions' },
      el('button', { id: 'vq-hl-huy', type: 'button', className: 'btn', onclick: cancel }, 'Huỷ'),
      el('button', { id: 'vq-hl-luu', type: 'button', className: 'btn btn-primary', onclick: save }, 'Lưu'),
    ),
  );
  const { answer, answered } = openDialog<string[]>(dialog);
  lines.focus();
  return answered;
}
