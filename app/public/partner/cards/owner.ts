// What only the maker's own account sees: all partners, their roles and their payouts.
import { messageOf } from '../../../common/message-of.ts';
import { Generations } from '../../../common/waiting.ts';
import type { ListedPartner, PartnerOwnerList, PartnerPayoutInfo } from '../../../types/partner.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { keepTrying } from '../../shared/lib/keep-trying.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { formatDate, formatMoney } from '../../shared/lib/vietnamese.ts';
import { read, send } from './api.ts';
import { type Column, drawFigures, drawTable, showStatus } from './blocks.ts';

/**
 * whoIs and actionsFor can be named here because function declarations are hoisted. As const
 * arrows further down they would throw when this array is built.
 */
const COLUMNS: Column<ListedPartner>[] = [
  { head: 'Partner', cell: whoIs },
  { head: 'Mã', cell: ({ maPartner }) => maPartner || '—' },
  { head: 'Khách', cell: ({ soKhach }) => String(soKhach ?? 0), isAmount: true },
  { head: 'Doanh thu tháng', cell: ({ doanhThuThang }) => formatMoney(doanhThuThang), isAmount: true },
  { head: 'Chờ trả', cell: ({ choTra }) => formatMoney(choTra), isAmount: true },
  { head: 'Đã trả', cell: ({ daNhan }) => formatMoney(daNhan), isAmount: true },
  { head: '', cell: actionsFor },
];

/**
 * Tells the newest load of the list from older ones, so that a late reply or error of an older
 * load does not overwrite what a newer one has drawn.
 */
const reads = new Generations();

const tellFailure = (error: unknown) => showStatus('owner-status', messageOf(error), true);

const nameOf = ({ ten, so, email }: ListedPartner) => ten || so || email;

export function startOwner(): Promise<void> {
  byId('page-title').textContent = 'Quản lý Partner';
  byId('tagline').textContent = 'Quản lý đối tác của Velmora và xem trước giao diện partner nhìn thấy.';
  byId('owner').hidden = byId('owner-preview').hidden = false;
  byId('add-partner').onsubmit = event => {
    event.preventDefault();
    void whileBusy(byId('add-partner-button'), addPartner);
  };
  // Puts the boxes on the page before the list has arrived; both counts read 0 until then.
  drawTotals(undefined);
  return napChu();
}

const readPartners = () => read<PartnerOwnerList>('/chu-partner', 'Không tải được danh sách partner.');

/** The list on the page may be hours old. */
async function newestOf({ id }: ListedPartner): Promise<ListedPartner> {
  // Looks the partner up by id in a fresh reply. One that has been removed meanwhile ends the
  // action with an error, which the button's handler shows in the status line.
  const partner = (await readPartners()).partners?.find(other => other.id === id);
  if (!partner) throw new Error('Partner này không còn trong danh sách.');
  return partner;
}

/**
 * Loads the list and draws it, with keepTrying in charge of further attempts. A failure is shown
 * and then thrown again, because a swallowed error would look like success to keepTrying. A reply
 * without partners leaves the page as it was.
 */
async function napChu(): Promise<void> {
  const isNewest = reads.next();
  let failure = '';
  await keepTrying(async () => {
    try {
      const { tong, partners } = await readPartners();
      if (!partners || !isNewest()) return;
      // Clears the status line just when it still holds this load's own error. A message such as
      // the one that change writes before reloading must stay readable.
      if (failure && byId('owner-status').textContent === failure) showStatus('owner-status', '');
      drawTotals(tong);
      drawTable('partners', COLUMNS, partners, 'Chưa có partner nào. Thêm partner bằng ô phía trên.');
    } catch (error) {
      if (isNewest()) tellFailure(error);
      failure = messageOf(error);
      throw error;
    }
  }, isNewest);
}

function drawTotals(totals: PartnerOwnerList['tong']): void {
  drawFigures('owner-figures', [
    ['Partner', String(totals?.soPartner ?? 0)],
    ['Khách do partner cài', String(totals?.soKhach ?? 0)],
    ['Doanh thu khách tháng này', formatMoney(totals?.doanhThuThang)],
    ['Hoa hồng chờ trả', formatMoney(totals?.choTra), true],
  ]);
}

function whoIs({ ten, so, khoa, nhanTien }: ListedPartner): HTMLElement {
  const bank = nhanTien
    ? el(
        'p',
        { className: 'hint' },
        `${nhanTien.chuTaiKhoan} · ${nhanTien.nganHang} · ${nhanTien.soTaiKhoan}`,
      )
    : el('p', { className: 'text-gold' }, 'Chưa có thông tin nhận tiền');
  const account = el('p', { className: 'hint' }, [so, khoa && 'đã khoá'].filter(Boolean).join(' · '));
  return el('div', { className: 'min-w-40 whitespace-normal' }, el('b', {}, ten || '—'), account, bank);
}

/**
 * The buttons depend on the row: the QR code needs payout details, and recording a payout needs a
 * sum due. The sum on the button is the one from the last drawing; recordPayout reads it afresh
 * before asking.
 */
function actionsFor(partner: ListedPartner): HTMLElement {
  const actions = el('div', { className: 'flex flex-wrap justify-end gap-2' });
  const add = (text: string, act: (partner: ListedPartner) => Promise<void>, look = '') => {
    const button = el('button', { type: 'button', className: `btn btn-sm ${look}` }, text);
    // Errors thrown inside an action end here, so the actions themselves can simply throw a
    // message for the status line.
    button.onclick = () => void whileBusy(button, () => act(partner)).catch(tellFailure);
    actions.append(button);
  };
  if (partner.nhanTien) add('Xem QR', moQrChu);
  if (partner.choTra > 0) add(`Đã chuyển ${formatMoney(partner.choTra)}`, recordPayout, 'is-gold');
  add('Gỡ partner', removePartner);
  return actions;
}

/**
 * Adding, paying and removing all go through here. The service's own note takes precedence over
 * the text in done, and the promise settles after the list has been loaded again, not right after
 * the change.
 */
async function change(path: string, body: object, done: string): Promise<void> {
  const { note } = await send(`/chu-partner/${path}`, body);
  showStatus('owner-status', note || done);
  await napChu();
}

async function addPartner(): Promise<void> {
  const so = byId<HTMLInputElement>('new-partner-account').value.trim();
  const ten = byId<HTMLInputElement>('new-partner-name').value.trim();
  const emptyForm = () => byId<HTMLFormElement>('add-partner').reset();
  // The form is emptied after a success; after a failure the input stays for another try. The
  // failure is handled here because the submit handler has no catch of its own.
  await change('vai-tro', { so, lam: true, ten }, 'Đã thêm partner.').then(emptyForm, tellFailure);
}

/** The service books whatever is due at that moment, so the question is asked again until it names that sum. */
async function recordPayout(listed: ListedPartner): Promise<void> {
  let partner = await newestOf(listed);
  // Suppose 500 000 is due: the question names it, and after a yes the sum is read again. If it is
  // now 600 000, it differs from agreed and the question comes again; if it is unchanged, the loop
  // ends and the payout is sent. With 0 due from the start, nothing is asked.
  for (let agreed = 0; partner.choTra !== agreed; partner = await newestOf(listed)) {
    agreed = partner.choTra;
    const question = `Ghi nhận đã chuyển khoản ${formatMoney(agreed)} hoa hồng cho ${nameOf(partner)}?`;
    // A no still reloads the list, since the sum just read may differ from the one in the row.
    if (!(await hoiDialog(question, 'Đã chuyển khoản'))) return napChu();
  }
  if (partner.choTra === 0) return napChu();
  const ghiChu = `Ghi nhận trong app ${formatDate(Date.now())}`;
  await change('chi-tra', { partnerId: partner.id, ghiChu }, 'Đã ghi.');
}

async function removePartner(partner: ListedPartner): Promise<void> {
  const question = `Gỡ vai trò Partner của ${nameOf(partner)}? Khách và sổ hoa hồng cũ vẫn giữ nguyên.`;
  if (!(await hoiDialog(question, 'Gỡ partner', true))) return;
  // The same path as for adding, with lam false. The email identifies a partner who has no so.
  await change('vai-tro', { so: partner.so || partner.email, lam: false }, 'Đã gỡ.');
}

async function moQrChu(listed: ListedPartner): Promise<void> {
  const { id, choTra } = await newestOf(listed);
  // Encoding keeps an id with a slash or question mark inside one path segment.
  const path = `/chu-partner/nhan-tien/${encodeURIComponent(id)}`;
  const { nhanTien } = await read<{ nhanTien?: PartnerPayoutInfo | null }>(path, 'Không tải được mã QR.');
  if (!nhanTien) throw new Error('Partner này chưa có thông tin nhận tiền.');
  const { chuTaiKhoan, nganHang, soTaiKhoan, anhQr } = nhanTien;
  const close = el('button', { type: 'button', className: 'btn' }, 'Đóng');
  const dialog = el(
    'div',
    { className: 'card overflow-y-auto text-center', attrs: { 'aria-label': 'Mã QR ngân hàng' } },
    el('div', {}, el('b', {}, chuTaiKhoan), el('p', { className: 'hint' }, `${nganHang} · ${soTaiKhoan}`)),
    anhQr ? el('img', { className: 'qr-large', alt: 'Mã QR ngân hàng', src: anhQr }) : '',
    el('p', {}, 'Hoa hồng chờ trả: ', el('b', { className: 'text-gold' }, formatMoney(choTra))),
    close,
  );
  // The dialog has to be opened first, because the answer function that the close button calls
  // comes from openDialog.
  const { answer } = openDialog(dialog);
  close.onclick = () => answer(null);
  close.focus();
}
