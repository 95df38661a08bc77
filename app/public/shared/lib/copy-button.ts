import { copyText } from './copy-text.ts';
import { el } from './dom.ts';
import { iconNode } from './icon-markup.ts';
import { thongBao } from './layers/toast.ts';

/** Makes a button copy a read-only field. It says so for a moment, and only when the text was really copied. */
export function copyOnClick(
  button: HTMLElement,
  field: HTMLInputElement,
  copiedText: string,
  copiedMs: number,
): void {
  const atRest = [...button.childNodes];
  let timer: ReturnType<typeof setTimeout> | undefined;
  button.onclick = async () => {
    if (!(await copyText(field.value, field)))
      return thongBao('Trình duyệt không cho chép. Địa chỉ đã được chọn sẵn — bấm Ctrl+C để chép.', 'loi');
    // the shorter words must not move the row
    button.style.minWidth = `${button.offsetWidth}px`;
    button.textContent = copiedText;
    clearTimeout(timer);
    timer = setTimeout(() => button.replaceChildren(...atRest), copiedMs);
  };
}

const COPIED_MS = 1400;

/** The button "Sao chép" of a read-only field. */
export function copyButton(field: HTMLInputElement): HTMLButtonElement {
  const button = el(
    'button',
    { type: 'button', className: 'btn' },
    iconNode('copy', 'vzl-icon--xs'),
    'Sao chép',
  );
  copyOnClick(button, field, '✓ Đã chép', COPIED_MS);
  return button;
}
