import { el } from '../dom.ts';

/** The "×" in the corner of a dialog that Escape closes too. */
export const closeButton = (close: () => void): HTMLButtonElement =>
  el(
    'button',
    {
      type: 'button',
      className: 'btn btn-ghost btn-sm btn-icon text-lg',
      title: 'Đóng (Esc)',
      attrs: { 'aria-label': 'Đóng' },
      onclick: close,
    },
    '×',
  );
