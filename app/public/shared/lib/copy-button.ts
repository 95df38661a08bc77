import { copyText } from './copy-text.ts';
import { el } from './dom.ts';
import { iconNode } from './icon-markup.ts';
import { thongBao } from './layers/toast.ts';

const COPIED_MS = 1400;

/** The button "Sao chép" of a read-only field. It says "Đã chép" only when the text was really copied. */
export function copyButton(field: HTMLInputElement): HTMLButtonElement {
  const button = el('button', { type: 'button', className: 'btn' });
  const rest = () => button.replaceChildren(iconNode('copy', 'vzl-icon--xs'), 'Sao chép');
  button.onclick = async () => {
    if (!(await copyText(field.value, field)))
      return thongBao('Trình duyệt không cho chép. Địa chỉ đã được chọn sẵn — bấm Ctrl+C để chép.', 'loi');
    // the shorter words must not move the row
    button.style.minWidth = `${button.offsetWidth}px`;
    button.textContent = '✓ Đã chép';
    setTimeout(rest, COPIED_MS);
  };
  rest();
  return button;
}
