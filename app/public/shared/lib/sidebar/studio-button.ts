/*
 * Builds the button that asks the app to open its Studio window. It starts hidden, and two tests
 * must pass before it appears: the user agent belongs to the app, and the app reports that it has
 * the window. A click posts the request, and a refusal is explained by a toast or by an offer to
 * sign in.
 */
import { trongApp } from '../../../../common/app-window.ts';
import { type ApiReply, callApi } from '../api.ts';
import { whileBusy } from '../busy-button.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';
import { hoiDialog } from '../layers/question.ts';
import { thongBao } from '../layers/toast.ts';

type StudioReply = ApiReply<{ error?: string; needLogin?: boolean; matMang?: boolean }>;

async function tellWhyNot({ noAnswer, status, data, error }: StudioReply): Promise<void> {
  // The cases go from the most basic cause to the general one. No answer at all comes first, as
  // status and data then have nothing to tell; a missing login comes before a lost connection, and
  // the reply's own error is left for the rest.
  if (noAnswer) return thongBao('Không gọi được app. Thử lại.', 'loi');
  if (status === 401 || data.needLogin) {
    const why = data.error || 'Máy này chưa đăng nhập tài khoản Morvantine.';
    const question = `${why}\n\nĐăng nhập lại để mở VZL Studio?`;
    if (await hoiDialog(question, 'Đăng nhập')) location.href = '/admin/';
    return;
  }
  if (data.matMang) {
    return thongBao('Chưa kết nối được máy chủ — kiểm tra mạng rồi bấm lại VZL Studio.');
  }
  thongBao(error, 'loi');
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
    const reply: StudioReply = await whileBusy(button, () => callApi('/api/cua-so/studio', request));
    if (!reply.ok) await tellWhyNot(reply);
  };
  if (trongApp(navigator.userAgent)) void showIfAble(button);
  return button;
}

async function showIfAble(button: HTMLElement): Promise<void> {
  const { ok, data } = await callApi<{ studio?: boolean }>('/api/cua-so/kha-nang');
  // A failed request leaves the button hidden, and so does any answer other than exactly true.
  if (ok) button.hidden = data.studio !== true;
}
