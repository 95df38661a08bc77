import { el } from '../../shared/lib/dom.ts';

/** The "+" at the end of a grid of tiles. */
export const addTile = (title: string, onclick: () => void): HTMLButtonElement =>
  el(
    'button',
    { type: 'button', className: 'tile-add', title, attrs: { 'aria-label': title }, onclick },
    '+',
  );
