// The bank details that a partner's commission is paid to.
import { messageOf } from '../../../common/message-of.ts';
import type { PartnerOverview, PartnerPayoutInfo, PayoutSchedule } from '../../../types/partner.ts';
import { callApiOrThrow } from '../../shared/lib/api.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { keepTrying } from '../../shared/lib/keep-trying.ts';
import { forget } from '../../shared/lib/page-memory.ts';
import { openFileField } from '../../shared/lib/pick-file.ts';
import { PAYOUT_REMINDED_KEY } from '../../shared/lib/sidebar/partner-notices.ts';
import { formatDate, formatDay } from '../../shared/lib/vietnamese.ts';
import { send } from './api.ts';
import { pill, showStatus } from './blocks.ts';
import { thuNho } from './qr-picture.ts';

/**
 * The answer's shape for both reading and saving the details; null or a missing field means that
 * none are stored.
 */
type Details = { nhanTien?: PartnerPayoutInfo | null };

/** The picture that was chosen here and is not saved yet. */
let qrMoi: string | null = null;
/** The cloud account that the form was filled for. */
let account = '';

const field = (id: 'holder' | 'bank' | 'account-number' | 'qr-file') => byId<HTMLInputElement>(id);

const tell = (text: string, isFailure = false) => showStatus('payout-status', text, isFailure);

/**
 * Draws the card from the overview, wires the form, then fills it. The text fields come from the
 * overview, while the stored picture needs a request of its own, so it appears last.
 */
export async function napNhanTien({ chiTra, nhanTien }: PartnerOverview, owner: string): Promise<void> {
  // Kept for save(), which names this account in its request, so the details go to the account
  // whose data filled the form.
  account = owner;
  byId('payout').hidden = false;
  drawSchedule(chiTra ?? {});
  drawState(nhanTien);
  keepUpperCase(field('holder'));
  openFileField(byId('qr-tile'), field('qr-file'), file => void choosePicture(file));
  byId('payout-form').onsubmit = event => {
    event.preventDefault();
    void whileBusy(byId('save-payout'), save);
  };
  // With nothing stored, the fields stay as they are and no picture is asked for.
  if (!nhanTien) return;
  field('holder').value = nhanTien.chuTaiKhoan ?? '';
  field('bank').value = nhanTien.nganHang ?? '';
  field('account-number').value = nhanTien.soTaiKhoan ?? '';
  await keepTrying(async () => {
    const { nhanTien: stored } = await callApiOrThrow<Details>('/api/cloud/partner/nhan-tien');
    // A picture that was chosen meanwhile is newer, whether it is saved already or not.
    if (stored?.anhQr && byId('qr-picture').hidden) showPicture(stored.anhQr);
  });
}

function drawSchedule({ ngay, keTiep }: PayoutSchedule): void {
  // Without a next date the paragraph keeps the text it already has. A missing day of the month
  // alone falls back to 15.
  if (!keTiep) return;
  byId('payout-schedule').replaceChildren(
    'Hoa hồng được thanh toán vào ',
    el('b', {}, `ngày ${ngay ?? 15} hằng tháng`),
    ' — kỳ kế tiếp ',
    el('b', {}, formatDay(keTiep)),
    '. Kiểm tra kỹ tên và mã QR để nhận tiền đúng hạn.',
  );
}

/**
 * Runs on loading and again after a save, so the pill and the class is-missing follow the latest
 * answer.
 */
function drawState(details: Details['nhanTien']): void {
  const text = details ? `Đã cập nhật ${formatDate(details.capNhatLuc)}` : 'Chưa cập nhật';
  byId('payout-state').replaceChildren(pill(text, Boolean(details)));
  byId('payout').classList.toggle('is-missing', !details);
}

/** Changing the text while a Vietnamese keyboard composes a letter would break the letter apart. */
function keepUpperCase(input: HTMLInputElement): void {
  const raise = () => {
    // The selection is read before the value is replaced, since setting a value moves the caret to
    // the end. An "a" typed into NGUYEN before its last letter leaves the caret at 6, and it
    // returns to 6.
    const { value, selectionStart, selectionEnd } = input;
    if (value === value.toUpperCase()) return;
    input.value = value.toUpperCase();
    input.setSelectionRange(selectionStart, selectionEnd);
  };
  // While letters are being composed the text is left alone; compositionend then raises the
  // finished text.
  input.addEventListener('input', event => (event as InputEvent).isComposing || raise());
  input.addEventListener('compositionend', raise);
}

function showPicture(url: string): void {
  byId<HTMLImageElement>('qr-picture').src = url;
  byId('qr-picture').hidden = false;
  byId('qr-empty').hidden = true;
}

/**
 * Only prepares and shows the picture; it is sent with the next save. If the file can't be read,
 * an earlier choice stays in qrMoi and on the page.
 */
async function choosePicture(file: File): Promise<void> {
  try {
    qrMoi = await thuNho(file);
    showPicture(qrMoi);
    tell('Đã chọn ảnh — bấm Lưu thông tin.');
  } catch {
    tell('Không đọc được ảnh.', true);
  }
}

/**
 * Sends the fields and, if one waits, the new picture. After a failure qrMoi is kept, so the next
 * press sends the picture again.
 */
async function save(): Promise<void> {
  // Taken once before the request, so that the picture sent can be compared with qrMoi afterwards.
  // The holder is raised here too, because a value set by script fires no input event: " nguyen
  // van a " goes out as "NGUYEN VAN A".
  const details = {
    chuTaiKhoan: field('holder').value.trim().toUpperCase(),
    nganHang: field('bank').value.trim(),
    soTaiKhoan: field('account-number').value.trim(),
    anhQr: qrMoi ?? undefined,
  };
  tell('Đang lưu…');
  try {
    const { nhanTien, note } = await send<Details>(
      `/partner/nhan-tien?account=${encodeURIComponent(account)}`,
      details,
    );
    // One that was chosen during the request still waits to be saved.
    if (qrMoi === details.anhQr) qrMoi = null;
    drawState(nhanTien);
    tell(note || 'Đã lưu.');
    // Reached only after a successful save; a failed one leaves the remembered key in place.
    forget(PAYOUT_REMINDED_KEY);
  } catch (error) {
    tell(messageOf(error), true);
  }
}
