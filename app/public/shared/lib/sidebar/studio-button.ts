import { trongApp } from '../../../../common/app-window.ts';
import { type ApiReply, goiApi } from '../api.ts';
import { whileBusy } from '../busy-button.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';
import { kit } from './kit.ts';

type StudioReply = ApiReply<{ error?: string; needLogin?: boolean; matMang?: boolean }>;

async function tellWhyNot({ noAnswer, status, data, error }: StudioReply): Promise<void> {
  if (noAnswer) return kit.thongBao?.('Không gọi được app. Thử lại.', 'loi');
  if (status === 401 || data.needLogin) {
    const why = data.error || 'Máy này chưa đăng nhập tài khoản Morvantine.';
    const question = `${why}\n\nĐăng nhập lại để mở VZL Studio?`;
    if (await kit.hoiDialog?.(question, 'Đăng nhập')) location.href = '/admin/';
    return;
  }
  if (data.matMang) {
    return kit.thongBao?.('Chưa kết nối được máy chủ — kiểm tra mạng rồi bấm lại VZL Studio.');
  }
  kit.thongBao?.(error, 'loi');
}

/** Shown only in the app, and only when the app has the Studio window. */
export function studioButton(): HTMLElement {
  const button = el(
    'button',
    {
      id: 'nav-studio',
      className: 'nav-item',
      type: 'button',
      hidden: true,
      title: 'Mở VZL Studio — tạo video vinh danh, xuất webm trong suốt ngay trên máy này',
    },
    el('span', { className: 'nav-hinh' }, iconNode('video-library', 'vzl-icon--sm')),
    el('span', { className: 'nav-chu' }, 'VZL Studio'),
    el('span', { className: 'nav-moi' }, 'NEW'),
  );
  button.onclick = async () => {
    const request = { method: 'POST', fallback: 'Không mở được VZL Studio.' } as const;
    const reply: StudioReply = await whileBusy(button, () => goiApi('/api/cua-so/studio', request));
    if (!reply.ok) await tellWhyNot(reply);
  };
  if (trongApp(navigator.userAgent)) void showIfAble(button);
  return button;
}

async function showIfAble(button: HTMLElement): Promise<void> {
  const { ok, data } = await goiApi<{ studio?: boolean }>('/api/cua-so/kha-nang');
  if (ok) button.hidden = data.studio !== true;
}
