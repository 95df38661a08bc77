/*
 * Makes a button that uploads a video into one tile. A file picked by a click and a file the
 * caller hands over both go through send, which locks the button, shows the progress text, waits
 * for the upload and then calls khiXong.
 */
import { el } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';
import { Deck } from '../page/shared-deck.ts';

const NOTE = 'Bấm để chọn, hoặc kéo thả file vào đây. Trùng với video đã có thì dùng lại bản cũ.';

export interface UploadButton {
  button: HTMLButtonElement;
  /** Uploads a file for the tile; whatever comes of it, `khiXong` follows. */
  send(file: File): Promise<void>;
}

export function uploadButton(slotId: number, khiXong: () => void): UploadButton {
  const line = el('strong', {}, 'Tải video mới từ máy');
  const text = el('span', { className: 'min-w-0' }, line, el('small', { className: 'hint' }, NOTE));
  const button = el('button', { type: 'button', className: 'cv-tai' }, iconNode('import'), text);

  const send = async (file: File) => {
    // Files handed over by the caller bypass the disabled button, so a second one is dropped here.
    if (button.disabled) return;
    button.disabled = true;
    button.setAttribute('aria-busy', 'true');
    line.textContent = 'Đang tải lên…';
    await Deck.uploadAndAssign(slotId, file);
    khiXong();
  };
  button.onclick = () => Deck.pickVideoFile(file => void send(file));
  return { button, send };
}
