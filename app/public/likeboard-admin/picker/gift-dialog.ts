// What the page's gift choosers share: a dialog with a search field over a grid of tiles.
import type { GiftRow } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { doc, khop, SEARCH_HINT } from '../../shared/lib/gifts/gift-search.ts';
import { addGiftStyles } from '../../shared/lib/gifts/gift-tile.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { picture } from '../../shared/lib/picture.ts';

/**
 * Only the number of tiles drawn is capped. askByPrice cuts after the search has filtered, so a
 * gift far down the catalogue can still be found by typing its name.
 */
const MOST_TILES = 400;

/**
 * Both dialogs build their tiles here and differ in `price`: askByPrice passes a ready element,
 * the larger dialog passes a coin label or an empty value. The full name is also the tooltip, to
 * which a caller may append.
 */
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
    // The query is prepared once for each draw and then reused for the whole catalogue.
    const query = doc(search.value);
    grid.replaceChildren(...tilesOf(catalogue.filter(gift => khop(gift, query))));
  };
  search.oninput = draw;
  // The first draw runs before this function returns, so whatever `tilesOf` touches directly must
  // already be initialised by the caller. Names declared later may be used only inside click
  // handlers.
  draw();
  return { search, grid };
}

/**
 * Sorts a copy, as callers pass lists they keep. A missing price counts as 0, so prices 5, null, 1
 * come out as null, 1, 5.
 */
export const cheapestFirst = (gifts: readonly GiftRow[]): GiftRow[] =>
  [...gifts].sort((a, b) => (a.diamond_count ?? 0) - (b.diamond_count ?? 0));

/** A chooser with one tile for each gift and its price. `id` is the dialog's, and begins those of its parts. */
export function askByPrice(
  catalogue: readonly GiftRow[],
  { id, title, chosen }: { id: string; title?: string; chosen?: GiftRow | undefined },
): Promise<GiftRow | null> {
  const tileOf = (gift: GiftRow) => {
    const price = el('span', { className: 'text-gold' }, `${gift.diamond_count ?? '?'} xu`);
    // `answer` is declared further down, after the tiles have been drawn. The arrow reads it only
    // on a click, when the dialog is open.
    const tile = giftTile(gift, price, () => answer(gift));
    // Without a `chosen` gift the right side is undefined, which equals no gift's id, so no tile
    // is marked.
    tile.classList.toggle('kq-chon', gift.id === chosen?.id);
    return tile;
  };
  // An empty grid has two causes: a search that matches nothing, or a catalogue that has not been
  // filled yet. The catalogue does not change while the dialog is open, so the text is settled
  // once.
  const nothing =
    catalogue.length > 0
      ? 'Không có quà nào khớp tên này.'
      : 'Kho quà trống — kết nối LIVE một lần để app học danh sách quà.';
  const { search, grid } = searchedTiles(catalogue, found =>
    found.length > 0 ? found.slice(0, MOST_TILES).map(tileOf) : [emptyNote(nothing)],
  );
  const close = closeButton(() => answer(null));
  search.id = `${id}-tim`;
  grid.id = `${id}-luoi`;
  close.id = `${id}-dong`;
  const dialog = el(
    'div',
    { id, className: 'kq-hop', attrs: { 'aria-label': title ?? 'Chọn quà' } },
    title ? el('h2', { className: 'card-title' }, title) : '',
    el('div', { className: 'flex items-center gap-3' }, search, close),
    grid,
  );
  const { answer, answered } = openDialog<GiftRow>(dialog);
  search.focus();
  return answered;
}
