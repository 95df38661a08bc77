// Two notices for partner accounts: missing payout details, and what came of an install ticket.
import type { PartnerOverview, PayoutSchedule, TicketResult } from '../../../../types/partner.ts';
import { callApi } from '../api.ts';
import { hoiDialog } from '../layers/question.ts';
import { thongBao } from '../layers/toast.ts';
import { recall, remember } from '../page-memory.ts';
import { formatDay } from '../vietnamese.ts';
import { isUnderPath } from './nav-items.ts';

/** The day on which the payout reminder was last shown. */
export const PAYOUT_REMINDED_KEY = 'vzl-nhac-nhan-tien';

/**
 * The limit holds for one page load and counts both the calls made for a status and the timed
 * repeats.
 */
const MAX_TICKET_CHECKS = 4;
const TICKET_PAUSE_MS = 30_000;

/**
 * Module state: it lasts until the page is loaded anew, however often a status is painted.
 */
let daNhac = false;
let lanHoiGan = 0;

/**
 * An empty schedule still gives a full text: day 15, and no sentence about the next date.
 */
export function payoutReminderText({ ngay = 15, keTiep }: PayoutSchedule): string {
  const next = keTiep ? ` Kỳ kế tiếp: ${formatDay(keTiep)}.` : '';
  return [
    'Cập nhật thông tin nhận hoa hồng',
    `Hoa hồng Partner được Morvantine chuyển khoản vào ngày ${ngay} hằng tháng.${next}`,
    'Vui lòng cập nhật mã QR ngân hàng và tên chủ tài khoản trong Trung tâm Partner để nhận tiền đúng hạn.',
  ].join('\n\n');
}

/** At most once a page and once a day, until the payout details are saved. */
export async function nhacNhanTien(): Promise<void> {
  if (daNhac || isUnderPath(location.pathname, '/partner')) return;
  // Set before the first await, so that a second status arriving during the request does not ask
  // again. It stays set when the request fails.
  daNhac = true;
  // The day is counted in UTC, so at UTC+7 it changes at 07:00 local time.
  const today = new Date().toISOString().slice(0, 10);
  if (recall(PAYOUT_REMINDED_KEY) === today) return;
  const { ok, data } = await callApi<PartnerOverview>('/api/cloud/partner');
  if (!ok || data.canNhanTien !== true || data.nhanTien) return;
  // Remembered before the question is answered, so declining also keeps it quiet for the rest of
  // that day.
  remember(PAYOUT_REMINDED_KEY, today);
  if (await hoiDialog(payoutReminderText(data.chiTra ?? {}), 'Cập nhật ngay')) {
    location.href = '/partner/#nhan-tien';
  }
}

export function partnerLinkText(result: TicketResult): { text: string; failed: boolean } {
  const code = result.partner?.maPartner ?? result.maPartner;
  // The name in the partner object goes before tenPartner, and a bare 'Partner' stands in for
  // both. With ten 'Lan' and code 'A7' this gives "Lan (A7)".
  const name = (result.partner?.ten ?? result.tenPartner ?? 'Partner') + (code ? ` (${code})` : '');
  if (result.ok === true) return { text: `Tài khoản này đã được gắn vào Partner ${name}.`, failed: false };
  if (result.lyDo === 'chinh-partner') {
    return {
      text: 'Máy này có vé cài đặt của chính bạn. Vé vẫn được giữ — khách đăng nhập tài khoản của họ là tự gắn.',
      failed: false,
    };
  }
  if (result.lyDo === 'da-co-partner') {
    return { text: result.note || 'Tài khoản đã thuộc một Partner.', failed: false };
  }
  const why = result.note || 'lỗi không rõ';
  return { text: `Không gắn được vào Partner ${name}: ${why}.`, failed: true };
}

export async function baoGanPartner(): Promise<void> {
  if (lanHoiGan >= MAX_TICKET_CHECKS) return;
  // Counted before the request, so failed checks use up the limit too.
  lanHoiGan += 1;
  const { ok, data } = await callApi<{ partnerCai?: unknown; ketQua?: TicketResult | null }>(
    '/api/cloud/partner-cai',
  );
  if (!ok) return;
  const { ketQua, partnerCai } = data;
  if (!ketQua?.luc) {
    // Without a luc there is no result to tell yet. Only a ticket that is still there is worth
    // another check, 30 seconds later.
    if (partnerCai) setTimeout(baoGanPartner, TICKET_PAUSE_MS);
    return;
  }
  // The luc of a result identifies it: one already announced in this browser is not announced
  // again, while a new value is. It is compared as text because that is how it is stored.
  if (recall('vzl-bao-gan-partner') === String(ketQua.luc)) return;
  remember('vzl-bao-gan-partner', String(ketQua.luc));
  const { text, failed } = partnerLinkText(ketQua);
  thongBao(text, failed ? 'loi' : 'thuong');
}
