// What the page's two gift choosers share: a dialog with a search field over a grid of tiles.
import type { GiftRow } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { doc, khop, SEARCH_HINT } from '../../shared/lib/gifts/gift-search.ts';
import { addGiftStyles } from '../../shared/lib/gifts/gift-tile.ts';
import { picture } from '../../shared/lib/picture.ts';

export function giftTile(gift: GiftRow, price: Node | string, onclick: () => void): HTMLElement {
  return el(
    'button',
    { type: 'button', className: 'gift-tile kq-o', title: gift.name, onclick },
    el('span', { className: 'lp-anh' }, picture(gift.image_url, { lazy: true })),
    el('b', { className: 'kq-ten' }, gift.name),
    price,
  );
}

export const emptyNote = (text: string): HTMLElement => el('p', { className: 'empty-state' }, text);

export const closeButton = (onclick: () => void): HTMLElement =>
  el('button', { type: 'button', className: 'btn btn-sm', onclick }, 'Đóng');

/** `tilesOf` is given the gifts that the search leaves, at once and at every keystroke. */
export function searchedTiles(catalogue: readonly GiftRow[], tilesOf: (found: GiftRow[]) => HTMLElement[]) {
  addGiftStyles();
  const grid = el('div', { className: 'kq-luoi' });
  const attrs = { 'aria-label': 'Tìm quà' };
  const search = el('input', { className: 'input', type: 'search', placeholder: SEARCH_HINT, attrs });
  const draw = () => {
    const query = doc(search.value);
    grid.replaceChildren(...tilesOf(catalogue.filter(gift => khop(gift, query))));
  };
  search.oninput = draw;
  draw();
  return { search, grid };
}
