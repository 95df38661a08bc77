// Whether merit reaches the cloud.
import type {
  DropReason,
  MeritQueueReport,
  TempleAdminState,
  VerificationReport,
} from '../../../types/temple.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId } from '../../shared/lib/dom.ts';
import { button, notice, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { formatNumber, formatTime } from '../../shared/lib/vietnamese.ts';
import type { TempleState } from '../frame/temple-state.ts';

/**
 * Turns the temple's state into short status lines: what waits to be sent, what was dropped and
 * why, the verified IDs, the last exchanges with the cloud, and OBS. `draw` rewrites them on each
 * state, while the line functions only make text. The order of this table is the order in which
 * the reasons are listed.
 */
const DROP_REASONS: [DropReason, string][] = [
  ['hong', 'sai dữ liệu'],
  ['doc', 'máy chủ lỗi mãi'],
  ['cu', 'quá 47 giờ'],
  ['day', 'hàng đầy'],
  ['trang', 'trang không dùng bộ Chùa quá 6 giờ'],
];

const items = (count: number): string => `${formatNumber(count)} món`;

function queueLine({ hangDoi, giu409 }: MeritQueueReport): string {
  const hold = ' (đang giữ — chế độ Quà + Donate mà Trang Donate chưa dùng bộ Chùa, tối đa 6 giờ)';
  return hangDoi === 0 ? 'Không có' : items(hangDoi) + (giu409 ? hold : '');
}

function droppedLine({ daBo, boLyDo }: MeritQueueReport): string {
  // Reasons with a zero count are left out: 3 of 'hong' and 2 of 'cu' give two parts joined by a
  // comma.
  const reasons = DROP_REASONS.filter(([reason]) => boLyDo[reason] > 0);
  return `${items(daBo)} — ${reasons.map(([reason, words]) => `${formatNumber(boLyDo[reason])} ${words}`).join(', ')}`;
}

/**
 * The most telling fact wins: verified names first, then their bare number, then codes waiting,
 * then codes sent without a match.
 */
function verificationLine({ ganDay, daXacMinh, cho, daGui }: VerificationReport): string {
  // With 5 verified and 3 listed the total is added; with 3 and 3 the names already say it all.
  const total = daXacMinh > ganDay.length ? ` · tổng ${formatNumber(daXacMinh)}` : '';
  if (ganDay.length > 0) return `✅ Đã xác minh ${ganDay.map(({ id }) => `@${id}`).join(', ')}${total}`;
  if (daXacMinh > 0) return `✅ Đã xác minh ${formatNumber(daXacMinh)} ID`;
  if (cho > 0) return `${formatNumber(cho)} mã chờ gửi`;
  return daGui > 0 ? `Đã gửi ${formatNumber(daGui)} mã, chưa khớp ai` : 'Chưa có bình luận mã VZL…';
}

/**
 * An empty `failure` means there is none. Otherwise it takes the place of the text, and the error
 * class goes away again with the next state that has no failure.
 */
function showLine(id: string, failure: string, text: string): void {
  setTextOf(id, failure || text);
  byId(id).classList.toggle('error', failure !== '');
}

function draw(state: TempleAdminState): void {
  const { guiLuc, daGui, hoiLuc, xacMinh } = state;
  setTextOf('st-hang-doi', queueLine(state));
  byId('st-bo-hop').hidden = state.daBo === 0;
  setTextOf('st-bo', droppedLine(state));
  showLine('st-xac-minh', xacMinh.loi, verificationLine(xacMinh));
  showLine(
    'st-gui',
    state.loiGui,
    guiLuc ? `${formatTime(guiLuc)} · đã gửi ${items(daGui)}` : 'Chưa gửi lần nào',
  );
  showLine('st-hoi', state.loiHoi, hoiLuc ? `Cập nhật ${formatTime(hoiLuc)}` : 'Chưa có số');
  setTextOf('st-obs', state.obs ? 'Đang mở' : 'Chưa mở URL trong OBS');
}

export function startStatus(temple: TempleState): void {
  temple.onState(draw);
  onPress('dong-bo', async () => {
    await whileBusy(button('dong-bo'), () => temple.call('/sync', {}));
    notice('Đã kiểm tra lại.');
  });
}
