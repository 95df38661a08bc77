import { el } from '../../shared/lib/dom.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { button } from './parts.ts';

/** Lays a grid of tiles over the page; gives the way to close it. */
export function moLop(id: string, title: string, grid: HTMLElement, ...tools: HTMLElement[]): () => void {
  const dongLop = () => answer(null);
  const close = button('btn btn-sm', dongLop, 'Đóng');
  const head = el(
    'header',
    { className: 'dialog-head' },
    el('h2', { className: 'card-title' }, title),
    ...tools,
    close,
  );
  const { answer } = openDialog(el('div', { id, className: 'vp-hop-chon', ariaLabel: title }, head, grid));
  (tools[0] ?? close).focus();
  return dongLop;
}
