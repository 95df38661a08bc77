/*
 * Asks yes/no questions in a modal layer and hands the answer back as a promise. hoiDialog puts
 * each question on the shared stack `open`, and the buttons, the callback given to dongKhiBamNen
 * and the keys all end in that question's `answer`. It takes the question off the stack, gives the
 * focus back and then resolves. One key listener on the window serves the whole stack.
 */
import { el } from './dom.ts';
import { dongKhiBamNen } from './float-layer.ts';

interface Question {
  layer: HTMLElement;
  cancel: HTMLButtonElement;
  confirm: HTMLButtonElement;
  answer: (yes: boolean) => void;
  /**
   * Read from performance.now(), the clock that event.timeStamp also runs on, so the two can be
   * compared.
   */
  openedAt: number;
}

/** The questions on the page, the newest last; only that one hears keys. */
const open: Question[] = [];

function onKey(event: KeyboardEvent): void {
  const top = open.at(-1);
  if (!top || !['Enter', 'Escape', 'Tab'].includes(event.key)) return;
  // Otherwise Enter would also click the focused button, and Tab would move the focus out of the
  // dialog.
  event.preventDefault();
  event.stopImmediatePropagation();
  // The key press that opened the question is no answer to it, nor is a key that is still held down.
  if (event.repeat || event.timeStamp <= top.openedAt) return;
  const onCancel = document.activeElement === top.cancel;
  if (event.key === 'Tab') (onCancel ? top.confirm : top.cancel).focus();
  else top.answer(event.key === 'Enter' && !onCancel);
}

function draw(chu: unknown, nutOk: string, nguyHiem: boolean): Omit<Question, 'answer' | 'openedAt'> {
  const cancel = el('button', { type: 'button', className: 'btn btn-sm' }, 'Huỷ');
  const look = nguyHiem ? 'btn-danger' : 'btn-primary';
  const confirm = el('button', { type: 'button', className: `btn btn-sm ${look}` }, nutOk);
  const text = el('p', { className: 'dialog-text' }, String(chu));
  const box = el(
    'div',
    { className: 'card dialog fade-in', attrs: { role: 'alertdialog', 'aria-modal': 'true' } },
    text,
    el('div', { className: 'dialog-actions' }, cancel, confirm),
  );
  box.setAttribute('aria-label', text.textContent);
  return { layer: el('div', { className: 'vzl-lop-mo vzl-hoi' }, box), cancel, confirm };
}

function close(question: Question): void {
  open.splice(open.indexOf(question), 1);
  if (open.length === 0) window.removeEventListener('keydown', onKey, true);
  question.layer.remove();
}

export function hoiDialog(chu: unknown, nutOk = 'Đồng ý', nguyHiem = false): Promise<boolean> {
  // Must be read before the confirm button takes the focus below.
  const before = document.activeElement;
  return new Promise(resolve => {
    const question: Question = {
      ...draw(chu, nutOk, nguyHiem),
      openedAt: performance.now(),
      answer(yes) {
        // A second answer stops here. Without this, indexOf in close would give -1 and splice
        // would remove the newest question instead.
        if (!open.includes(question)) return;
        close(question);
        if (before instanceof HTMLElement) before.focus({ preventScroll: true });
        resolve(yes);
      },
    };
    question.cancel.onclick = () => question.answer(false);
    question.confirm.onclick = () => question.answer(true);
    dongKhiBamNen(question.layer, () => question.answer(false));
    open.push(question);
    // Adding the same function again in the capture phase changes nothing, so stacked questions
    // still share one listener.
    window.addEventListener('keydown', onKey, true);
    document.body.append(question.layer);
    globalThis.chotHoatAnhVao?.(question.layer);
    question.confirm.focus();
  });
}
