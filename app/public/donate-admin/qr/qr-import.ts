// Fills the bank fields from a picture of the streamer's own QR code. The picture never leaves the machine.
import { openFileField } from '../../shared/lib/pick-file.ts';
import { button, field, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { markChanged } from '../design/changed.ts';
import { checkPicture } from '../design/rules.ts';
import type { Area } from './printed-name.ts';
import { findCode, readPrintedName } from './readers.ts';
import { parse } from './vietqr.ts';

const MOST_PIXELS = 40_000_000;

const tell = (text: string) => setTextOf('qr-status', text);

/**
 * Runs only when the code itself carries no name. The bank and account number are already in the
 * form by then, so failing here costs the user nothing but typing the name.
 */
async function fillPrintedName(picture: ImageBitmap, code: Area, accountNumber: string): Promise<void> {
  tell('Đã điền ngân hàng và số tài khoản. Mã QR không chứa tên — đang đọc tên in trên ảnh…');
  // A failed reading is logged and yields undefined, which then takes the same path as a name that
  // was not found.
  const name = await readPrintedName(picture, code, accountNumber).catch(error =>
    console.warn('[ocr]', error),
  );
  const nameField = field('account-name');
  // The field is read after the wait, because the user may have typed a name meanwhile; that one
  // is kept.
  if (!name || nameField.value.trim()) {
    tell(
      'Đã điền ngân hàng và số tài khoản. Chưa đọc được tên trên ảnh — hãy nhập tên chủ tài khoản rồi lưu.',
    );
    nameField.focus();
    return;
  }
  nameField.value = name;
  markChanged();
  tell(`Đã đọc tên in trên ảnh: ${name}. Kiểm tra lại cho đúng tên chủ tài khoản rồi bấm Lưu thiết lập.`);
}

async function fillFrom(picture: ImageBitmap): Promise<void> {
  // The file size says little about the decoded size, so pixels are limited too: 8000 × 5000 just
  // passes.
  if (picture.width * picture.height > MOST_PIXELS)
    throw new Error('Ảnh quá lớn. Hãy cắt gọn vùng chứa mã QR.');
  const code = await findCode(picture);
  if (!code) throw new Error('Chưa đọc được QR. Hãy chọn ảnh rõ hơn hoặc cắt sát vùng mã QR.');
  // Parsing throws before the first field is written, so a refused code leaves the form as it was.
  const { bankCode, accountNumber, accountName } = parse(code.text);
  field('bank-code').value = bankCode;
  field('account-number').value = accountNumber;
  // Also when it is empty: an earlier holder's name must not stay with the new account.
  field('account-name').value = accountName;
  markChanged();
  if (accountName) tell('Đã điền ngân hàng, số tài khoản và tên từ QR. Kiểm tra lại rồi bấm Lưu thiết lập.');
  else await fillPrintedName(picture, code.area, accountNumber);
}

export class QrImport {
  isBusy = false;

  constructor() {
    // A file chosen while another is being read is ignored, so two readings never fill the form at
    // once.
    openFileField(button('pick-bank-qr'), field('bank-qr-file'), file => this.isBusy || this.read(file));
  }

  private async read(file: File): Promise<void> {
    this.isBusy = true;
    tell('Đang đọc mã QR trên máy…');
    let picture: ImageBitmap | undefined;
    try {
      checkPicture(file);
      picture = await createImageBitmap(file);
      // The wait keeps the bitmap open until the name has been read as well; closing it earlier
      // would leave nothing to draw from.
      await fillFrom(picture);
    } catch (error) {
      // The browser's own errors, which are of other classes, speak English.
      const isOurs = error instanceof Error && error.name === 'Error';
      tell(isOurs ? error.message : 'Không đọc được QR.');
    } finally {
      picture?.close();
      this.isBusy = false;
    }
  }
}
