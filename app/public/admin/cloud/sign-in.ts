import { messageOf } from '../../../common/message-of.ts';
import type { CloudStatus, RememberedLogin } from '../../../types/cloud.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { loadStore } from '../store/tab.ts';
import { apiCloud, asksFor } from './api.ts';
import { openRegistration } from './registration.ts';
import { veCloud } from './status.ts';

let daNhoDangNhap: RememberedLogin | null = null;

const nameField = () => byId<HTMLInputElement>('cloud-username');
const passwordField = () => byId<HTMLInputElement>('cloud-password');

export async function loadDaNho(): Promise<void> {
  daNhoDangNhap = await apiCloud<RememberedLogin>('/remembered').catch(() => null);
  nameField().value ||= daNhoDangNhap?.username ?? '';
  passwordField().placeholder = daNhoDangNhap?.coMatKhau ? 'Dùng mật khẩu đã lưu' : '';
}

async function changeAccount(status: CloudStatus): Promise<void> {
  await loadDaNho();
  veCloud(status);
  void loadStore();
}

export async function signIn(): Promise<void> {
  const username = nameField().value.trim();
  const password = passwordField().value;
  const ghiNho = byId<HTMLInputElement>('cloud-ghi-nho').checked;
  const dungMatKhauDaNho =
    !password && daNhoDangNhap?.coMatKhau === true && daNhoDangNhap.username === username;
  if (!username || !(password || dungMatKhauDaNho)) return thongBao('Nhập tên đăng nhập và mật khẩu.');
  const body = { username, password, ghiNho, dungMatKhauDaNho };
  await whileBusy(byId('btn-cloud-login'), async () => {
    try {
      const { status } = await apiCloud<{ status: CloudStatus }>('/login', { body });
      passwordField().value = '';
      await changeAccount(status);
    } catch (error) {
      thongBao(messageOf(error));
      if (asksFor(error, 'needMatKhau')) await loadDaNho();
    }
  });
}

/** Through the sign-in box: when the sign-in fails, the new account stands there for the next try. */
export async function signUp(): Promise<void> {
  const account = await openRegistration(nameField().value.trim());
  if (!account) return;
  nameField().value = account.phone;
  passwordField().value = account.password;
  await signIn();
}

export async function signOut(): Promise<void> {
  const question =
    'Đăng xuất tài khoản đám mây trên máy này?\n\n  • Luật, video và thiết lập trên máy giữ nguyên';
  if (!(await hoiDialog(question, 'Đăng xuất', true))) return;
  try {
    const { status } = await apiCloud<{ status: CloudStatus }>('/logout', { method: 'POST' });
    await changeAccount(status);
  } catch (error) {
    thongBao(messageOf(error));
  }
}
