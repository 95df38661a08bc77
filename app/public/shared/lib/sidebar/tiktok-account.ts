/*
 * Builds the strip that names the TikTok account and, when one is signed in, signs it out on a
 * click. Two announced values feed it, the account and the LIVE connection. Each paints its own
 * class and its own line of the shared tooltip. The caller gets both values with the element and
 * announces news through them.
 */
import type { TikTokAccountState } from '../../../../types/live.ts';
import { Announced } from '../announced.ts';
import { callApi } from '../api.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';
import { hoiDialog } from '../layers/question.ts';
import { thongBao } from '../layers/toast.ts';
import { type StatusLine, statusLineText } from '../reader-status.ts';

const ERROR_TEXT = 'Lỗi kết nối — xem Phát Video Tự Động';

type Account = TikTokAccountState | null | undefined;

/** The name in the strip and the line of its tooltip that speaks of the account. */
export function chuTaiKhoan(account: Account): { name: string; line: string } {
  if (account?.loggedIn === true) {
    return {
      name: account.username ? `@${account.username}` : 'Đã đăng nhập',
      line: 'Tài khoản TikTok app đang dùng để đọc dữ liệu LIVE. Bấm để đăng xuất.',
    };
  }
  // "Not signed in" is claimed only when the state says so and running is set. Null, undefined or
  // a browser that is not running all give the second answer.
  return account?.loggedIn === false && account.running
    ? { name: 'Chưa đăng nhập', line: 'Vào Phát Video Tự Động → Đăng nhập TikTok' }
    : { name: 'Chrome chưa chạy', line: 'Trạng thái tài khoản TikTok sẽ đọc được khi app mở Chrome' };
}

export interface AccountStrip {
  element: HTMLElement;
  account: Announced<Account>;
  connection: Announced<StatusLine>;
}

export function accountStrip(): AccountStrip {
  // Each painter knows only its own half of the tooltip, so both lines are kept here and joined
  // anew after either changes. An empty line is dropped and leaves no blank row.
  const lines = { account: '', connection: '' };
  const name = el('span', { className: 'nav-chu' }, 'Đang kiểm tra…');
  const element = el(
    'button',
    { id: 'nav-acct', type: 'button', disabled: true },
    el('span', { className: 'nav-cham' }),
    name,
    iconNode('logout', 'vzl-icon--xs'),
  );

  function paintTooltip(): void {
    element.title = [lines.account, lines.connection].filter(Boolean).join('\n');
  }

  const account = new Announced<Account>(state => {
    const text = chuTaiKhoan(state);
    const acctLoggedIn = state?.loggedIn === true;
    name.textContent = text.name;
    lines.account = text.line;
    // Signing out is all the button does, so it can be pressed only while an account is signed in.
    element.disabled = !acctLoggedIn;
    element.classList.toggle('da-vao', acctLoggedIn);
    paintTooltip();
  });

  const connection = new Announced<StatusLine>(reader => {
    // Reconnecting still counts as live, so a short break in the connection does not make the mark
    // flicker.
    const live = reader.status === 'connected' || reader.status === 'reconnecting';
    element.classList.toggle('dang-live', live);
    lines.connection = statusLineText(reader, ERROR_TEXT);
    paintTooltip();
  });

  element.onclick = async () => {
    const question = 'Đăng xuất tài khoản TikTok khỏi app? Phiên LIVE đang đọc sẽ bị ngắt.';
    if (!(await hoiDialog(question, 'Đăng xuất', true))) return;
    account.touch();
    // From the confirmation until the next account state is painted, the button is locked and
    // shows the sign-out in progress. Declining the question leaves the strip untouched.
    element.disabled = true;
    name.textContent = 'Đang đăng xuất…';
    const { ok, error, data } = await callApi<{ account?: TikTokAccountState }>(
      '/api/controls/account/logout',
      { method: 'POST', fallback: 'Không đăng xuất được' },
    );
    if (!ok) thongBao(error, 'loi');
    account.hear(data.account);
  };
  return { element, account, connection };
}
