import { trongApp } from '../../../../common/app-window.ts';
import { goiApi } from '../api.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';

/** The app turns its one window into the control panel; elsewhere this tab does it and remembers the way back. */
export async function openControlPanel(): Promise<void> {
  if (trongApp(navigator.userAgent)) {
    const { ok } = await goiApi('/api/cua-so/bang-dieu-khien', { method: 'POST' });
    if (ok) return;
  }
  try {
    sessionStorage.setItem('vzl-trang-thiet-lap', location.href);
  } catch {
    // The panel then returns to the main page.
  }
  location.href = '/deck/pad.html?cheDo=app';
}

export const controlPanelButton = (): HTMLElement =>
  el(
    'button',
    {
      id: 'nav-control-panel',
      type: 'button',
      title:
        'Đổi cả cửa sổ sang Bảng điều khiển — phần thiết lập ẩn đi; bấm “Chuyển sang Bảng Thiết Lập” trên bảng để quay về',
      onclick: () => void openControlPanel(),
    },
    iconNode('control-panel', 'vzl-icon--sm vzl-icon--mono'),
    el('span', {}, 'Chuyển sang Bảng điều khiển'),
  );
