// The half of the TikTok card about the app's own Chrome, and its login to TikTok.
import { wait } from '../../../common/waiting.ts';
import type { ConnectionInfo, ReaderStatus, TikTokAccountState } from '../../../types/live.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

/** The reply of GET /api/connection/chrome/login. */
interface LoginState {
  /** null: Chrome is off and cannot be asked. */
  loggedIn: boolean | null;
  /** The profile holds a cookie store, so there may be a login to end. */
  daDungHoSo: boolean;
  /** The login page that the user asked for still stands in its window. */
  isOpen: boolean;
}

/** Stays until the advice has been followed. */
const LOGGED_IN = '✓ Đăng nhập xong. Giờ bấm Kết nối là chạy.';

const POLL_MS = 3000;
const LONGEST_LOGIN_MS = 5 * 60_000;

const BROWSER_SOURCE_LABELS = {
  'user-chrome': 'Đang dùng Chrome bạn tự mở (cổng gỡ lỗi 9222).',
  'app-chrome': 'App tự mở Chrome riêng, hồ sơ riêng — không đụng vào Chrome hằng ngày của bạn.',
};

export const browserMarkup = () => `
  <div class="panel grid content-start gap-3">
    <div class="flex flex-wrap items-center justify-between gap-2">
      <h3 class="text-sm">Trình duyệt đọc TikTok — Google Chrome</h3>
      <span id="tt-chrome"></span>
    </div>
    <p id="tt-chrome-chi-tiet" class="hint"></p>
    <div class="flex flex-wrap gap-2">
      <button type="button" id="tt-dang-nhap" class="btn btn-sm">${vzlIcon('login', 'vzl-icon--xs')} Đăng nhập TikTok</button>
      <button type="button" id="tt-dang-xuat" class="btn btn-sm" title="Xoá phiên đăng nhập TikTok khỏi Chrome riêng của app, để đăng nhập nick khác" hidden>${vzlIcon('logout', 'vzl-icon--xs')} Đăng xuất TikTok</button>
    </div>
    <p id="tt-dang-nhap-dong" class="min-h-[18px] text-[11px]" role="status"></p>
  </div>`;

const loginButton = () => byId<HTMLButtonElement>('tt-dang-nhap');
const logoutButton = () => byId<HTMLButtonElement>('tt-dang-xuat');

let isReading: () => boolean = () => false;

export function startBrowserBlock(channel: Channel, reading: () => boolean): void {
  isReading = reading;
  setChromeBadge('Đang kiểm tra…');
  loginButton().onclick = () => void login();
  logoutButton().onclick = () => void logout();
  channel.on('account-state', () => {
    const advises = byId('tt-dang-nhap-dong').textContent === LOGGED_IN && !isReading();
    if (!logoutButton().disabled && !advises) void refreshLoginState();
  });
}

export function setChromeBadge(text: string, cls = ''): void {
  const badge = byId('tt-chrome');
  badge.className = `badge min-h-[24px] text-[11px] ${cls}`;
  badge.textContent = text;
}

export function renderBrowserSource({ browserSource, chromeHidden }: ReaderStatus): void {
  const label = browserSource ? BROWSER_SOURCE_LABELS[browserSource] : '';
  byId('tt-chrome-chi-tiet').textContent = chromeHidden ? `${label} Cửa sổ đã thu nhỏ.` : label;
}

export function renderChrome({ chromePath, owned }: ConnectionInfo['chrome']): void {
  const details = byId('tt-chrome-chi-tiet');
  if (!chromePath) {
    loginButton().disabled = true;
    setChromeBadge('Không tìm thấy Chrome', 'badge-danger');
    details.textContent =
      'Cài Google Chrome, hoặc đặt biến môi trường CHROME_PATH trỏ tới file chạy của Chrome.';
    return;
  }
  if (owned) setChromeBadge('App đang chạy Chrome riêng', 'badge-ok');
  else setChromeBadge('Sẵn sàng');
  details.textContent ||= 'Bấm Kết nối là app tự mở Chrome — không cần mở sẵn gì cả.';
  void refreshLoginState();
}

const TONES = ['text-ink-muted', 'text-ok', 'text-warn', 'text-danger'] as const;

/** Counts what the login line said; an answer that comes late must not replace newer words. */
let said = 0;

function say(text: string, tone: (typeof TONES)[number] = 'text-ink-muted'): void {
  said++;
  const line = byId('tt-dang-nhap-dong');
  line.textContent = text;
  line.classList.remove(...TONES);
  line.classList.add(tone);
}

const readLogin = () => callApi<LoginState>('/api/connection/chrome/login');

export async function refreshLoginState(): Promise<void> {
  const before = said;
  const { ok, data } = await readLogin();
  if (ok && said === before) await showLoginState(data);
}

async function showLoginState({ loggedIn, daDungHoSo }: LoginState): Promise<void> {
  logoutButton().hidden = !(loggedIn ?? daDungHoSo);
  if (loggedIn === null) {
    const known = 'Chrome chưa chạy — hồ sơ này đã từng đăng nhập TikTok.';
    say(daDungHoSo ? known : 'Chrome chưa chạy — trạng thái đăng nhập sẽ kiểm tra khi mở.');
  } else if (loggedIn) {
    say('✓ Hồ sơ Chrome này đã đăng nhập TikTok.', 'text-ok');
    await nameAccount();
  } else say('Hồ sơ Chrome này chưa đăng nhập TikTok.', 'text-warn');
}

async function nameAccount(): Promise<void> {
  const before = said;
  const { ok, data } = await callApi<TikTokAccountState>('/api/controls/account');
  if (ok && said === before && data.loggedIn && data.username)
    say(`✓ Đang đăng nhập @${data.username}`, 'text-ok');
}

let logins = 0;

async function login(): Promise<void> {
  const turn = ++logins;
  const end = performance.now() + LONGEST_LOGIN_MS;
  loginButton().disabled = true;
  say('Đang mở Chrome…');
  const request = { method: 'POST', fallback: 'Không mở được Chrome' } as const;
  const { ok, error } = await callApi('/api/connection/chrome/login', request);
  if (ok) say('Đăng nhập TikTok trong cửa sổ vừa mở — trang này tự nhận ra khi xong.');
  else say(error, 'text-danger');
  const outcome = ok ? await endOfLogin(end, turn) : null;
  if (turn !== logins) return;
  loginButton().disabled = false;
  if (!outcome) return;
  if (!outcome.loggedIn) return void showLoginState(outcome);
  logoutButton().hidden = false;
  say(LOGGED_IN, 'text-ok');
}

/** The user is busy in the other window, so the page finds out by itself. Null: still unknown after all that time. */
async function endOfLogin(end: number, turn: number): Promise<LoginState | null> {
  while (performance.now() <= end && turn === logins) {
    await wait(POLL_MS);
    const { ok, data } = await readLogin();
    if (ok && (data.loggedIn || !data.isOpen)) return data;
  }
  return null;
}

const CALM_QUESTION = 'Đăng xuất nick TikTok khỏi app? Xong thì bấm "Đăng nhập TikTok" để vào nick khác.';
const STRONG_QUESTION =
  'App đang đọc LIVE bằng nick này. Đăng xuất sẽ NGẮT KẾT NỐI ngay — hiệu ứng ngừng nhận quà cho tới khi đăng nhập và kết nối lại. Vẫn đăng xuất?';

async function logout(): Promise<void> {
  const reading = isReading();
  if (!(await hoiDialog(reading ? STRONG_QUESTION : CALM_QUESTION, 'Đăng xuất', reading))) return;
  logins++; // a login that is still waited for ends here
  loginButton().disabled = true;
  logoutButton().disabled = true;
  say('Đang đăng xuất…');
  const request = { method: 'POST', fallback: 'Không đăng xuất được — thử lại.' } as const;
  const { ok, error } = await callApi('/api/controls/account/logout', request);
  loginButton().disabled = false;
  logoutButton().disabled = false;
  if (!ok) return say(error, 'text-danger');
  logoutButton().hidden = true;
  say('Đã đăng xuất. Bấm "Đăng nhập TikTok" để vào nick khác.', 'text-ok');
  thongBao('Đã đăng xuất TikTok', 'xong');
}
