// A partner's figures, customers, commissions and payouts.
import type { Commission, PartnerBooks } from '../../../types/partner.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { formatDate, formatDay, formatMoney } from '../../shared/lib/vietnamese.ts';
import { type Column, drawFigures, drawTable, pill } from './blocks.ts';
import { earned, isTopUp } from './commissions.ts';

/**
 * The list may be absent from the books, so the row type is taken from its non-null form.
 */
type Customer = NonNullable<PartnerBooks['khach']>[number];

const CUSTOMER_COLUMNS: Column<Customer>[] = [
  { head: 'Khách', cell: ({ so }) => so ?? '' },
  { head: 'Ngày cài', cell: ({ ganLuc }) => formatDate(ganLuc) },
  { head: 'Tổng chi', cell: ({ tongChi }) => formatMoney(tongChi), isAmount: true },
  { head: 'Hoa hồng', cell: ({ hoaHong }) => formatMoney(hoaHong), isAmount: true },
];

/**
 * Purchases and top-ups share these six columns and differ in three headings, which the caller
 * passes in.
 */
const ledgerColumns = (code: string, amount: string, commission: string): Column<Commission>[] => [
  { head: 'Ngày', cell: ({ luc }) => formatDate(luc) },
  { head: code, cell: ({ orderCode }) => orderCode ?? '' },
  { head: 'Khách', cell: ({ khach }) => khach ?? '' },
  { head: amount, cell: ({ soTienDon }) => formatMoney(soTienDon), isAmount: true },
  { head: commission, cell: ({ soTien }) => formatMoney(soTien), isAmount: true },
  { head: 'Trạng thái', cell: ({ daTra }) => pill(daTra ? 'Đã nhận' : 'Chờ nhận', daTra) },
];

/**
 * Fills every section from one reply. A missing customer count is drawn as 0 and a missing list as
 * an empty one, so a partner without customers sees the explaining texts. The customers and the
 * ledgers are revealed last, when their tables are already filled.
 */
export function drawBooks(books: PartnerBooks, nextPayoutDay: string | undefined): void {
  drawFigures('figures', [
    ['Khách đã cài', String(books.soKhach ?? 0)],
    ['Doanh thu khách tháng này', formatMoney(books.doanhThuThang)],
    ['Hoa hồng chờ nhận', formatMoney(books.choTra), true],
    ['Đã nhận', formatMoney(books.daNhan)],
  ]);
  const noCustomer = 'Chưa có khách nào. Dùng công cụ cài nhanh để cài Velmora cho khách.';
  drawTable('customers', CUSTOMER_COLUMNS, books.khach ?? [], noCustomer);
  drawLedgers(books.hoaHong ?? []);
  drawPayouts(books);
  if (nextPayoutDay) byId('next-payout').textContent = ` — kỳ kế tiếp ${formatDay(nextPayoutDay)}`;
  byId('customers-card').hidden = byId('ledgers').hidden = false;
}

/**
 * Both filters use the same test, so a commission lands in exactly one table. Without a kind, code
 * VZL912345 with 100 000 paid and 20 000 earned gives 20 % and counts as a top-up; with 10 000
 * earned it gives 10 % and is a purchase.
 */
function drawLedgers(commissions: Commission[]): void {
  const topUps = commissions.filter(isTopUp);
  const purchases = commissions.filter(commission => !isTopUp(commission));
  drawTable(
    'purchases',
    ledgerColumns('Đơn', 'Tiền đơn', 'Hoa hồng'),
    purchases,
    'Chưa có đơn nào của khách.',
  );
  drawTable(
    'top-ups',
    ledgerColumns('Mã nạp', 'Số tiền nạp', 'Hoa hồng 20%'),
    topUps,
    'Chưa có khách nào nạp KC.',
  );
  // Sums the commission, not the amount topped up. With 20 000 still unpaid and 30 000 and 10 000
  // paid out, the two lines read 20 000 and 40 000.
  byId('top-ups-pending').textContent = formatMoney(earned(topUps.filter(({ daTra }) => !daTra)));
  byId('top-ups-received').textContent = formatMoney(earned(topUps.filter(({ daTra }) => daTra)));
}

function drawPayouts({ chiTra }: PartnerBooks): void {
  const items = (chiTra ?? []).map(({ luc, soTien, ghiChu }) =>
    el(
      'li',
      {},
      `${formatDate(luc)} · `,
      el('b', { className: 'text-ink' }, formatMoney(soTien)),
      ghiChu ? ` · ${ghiChu}` : '',
    ),
  );
  // The old entries are replaced, so drawing the books again does not list a payout twice.
  byId('payouts').replaceChildren(...(items.length > 0 ? items : [el('li', {}, 'Chưa có lần chi trả nào.')]));
}
