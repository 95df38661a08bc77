/*
 * Shows short messages in one stack, made when the first is due. A message goes on a click or when
 * its time is up.
 */
import { el } from '../dom.ts';
import { chotHoatAnhVao } from '../entry-animations.ts';
import { addLayerStyles } from './layer-styles.ts';

export type ToastKind = 'thuong' | 'loi' | 'xong';

const ERROR_MS = 9000;
const NOTICE_MS = 4500;

function toastStack(): HTMLElement {
  // Found through the document, so page scripts with their own copy of this module share one
  // stack.
  const present = document.getElementById('kho-thong-bao');
  if (present) return present;
  addLayerStyles();
  const stack = el('div', { id: 'kho-thong-bao', attrs: { 'aria-live': 'polite' } });
  document.body.append(stack);
  return stack;
}

export function thongBao(chu: unknown, kieu: ToastKind = 'thuong'): void {
  const toast = el('div', { className: 'card fade-in' }, String(chu));
  if (kieu === 'loi' || kieu === 'xong') toast.classList.add(kieu);
  if (kieu === 'loi') toast.setAttribute('role', 'alert');
  const close = () => {
    clearTimeout(timer);
    toast.remove();
  };
  // An error stays 9 seconds, the other kinds 4.5.
  const timer = setTimeout(close, kieu === 'loi' ? ERROR_MS : NOTICE_MS);
  toast.addEventListener('click', close);
  toastStack().append(toast);
  chotHoatAnhVao(toast);
}
