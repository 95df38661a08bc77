/*
 * Makes the rail button that switches the whole window to the control panel; the click starts
 * openControlPanel and does not wait for its result.
 */
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';
import { openControlPanel } from '../switch-window.ts';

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
