import { callApi } from '../api.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';

/** Leaves the admin session of this browser. Only with an admin password is there one to leave. */
export function mountAppLogout(slot: HTMLElement): void {
  if (slot.childElementCount > 0) return;
  const button = el(
    'button',
    {
      type: 'button',
      className: 'btn btn-ghost btn-sm',
      title: 'Thoát phiên quản trị trên máy này (không liên quan tài khoản TikTok)',
    },
    iconNode('logout', 'vzl-icon--xs'),
    'Đăng xuất app',
  );
  button.onclick = async () => {
    await callApi('/logout', { method: 'POST' });
    location.href = '/login';
  };
  slot.append(button);
}
