/*
 * Lets the user pick one gift from a searchable grid in a dialog and hands the choice back as a
 * promise. Every keystroke filters the catalogue and rebuilds the tiles; a click on a tile answers
 * with its gift, the close button with null. The price signs on the tiles are exported for use
 * outside the dialog too.
 */
import type { GiftRow } from '../../../types/rows.ts';
import { el, scrollToMiddle } from '../../shared/lib/dom.ts';
import { doc, khop, SEARCH_HINT } from '../../shared/lib/gifts/gift-search.ts';
import { addGiftStyles } from '../../shared/lib/gifts/gift-tile.ts';
import { closeButton } from '../../shared/lib/layers/close-button.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

const NO_MATCH = 'Không có quà nào khớp tên này.';
const NO_CATALOGUE = 'Kho quà trống — kho đầy đủ tự về sau buổi live đầu tiên.';

/** "💎 99" in the theme's own sign, or "?" for a price not learnt yet. */
export const priceNodes = (price: number | null | undefined): (Node | string)[] =>
  price == null ? ['?'] : [el('i', { className: 'diamond' }), formatNumber(price)];

/** One gift of the catalogue; null when the dialog was closed without a choice. */
export function tqMoKho(catalogue: readonly GiftRow[], chosenId?: string): Promise<GiftRow | null> {
  addGiftStyles();
  const search = el('input', {
    className: 'input',
    type: 'search',
    placeholder: SEARCH_HINT,
    attrs: { 'aria-label': 'Tìm quà' },
    // The arrow puts off the lookup: `draw` is a constant declared further down, and naming it
    // directly here would throw.
    oninput: () => draw(),
  });
  const grid = el('div', { className: 'kq-luoi' });
  // The text is settled once, by whether the catalogue holds anything; `draw` only shows or hides
  // it.
  const empty = el('p', { className: 'empty-state' }, catalogue.length > 0 ? NO_MATCH : NO_CATALOGUE);

  const draw = () => {
    const query = doc(search.value);
    const found = catalogue.filter(gift => khop(gift, query));
    // `answer` comes from `openDialog` below, so it may be used only inside the click handler,
    // which runs after that.
    grid.replaceChildren(...found.map(gift => tileOf(gift, gift.id === chosenId, () => answer(gift))));
    grid.hidden = found.length === 0;
    empty.hidden = found.length > 0;
  };
  const close = closeButton(() => answer(null));
  const head = el('div', { className: 'tq-tim' }, search, close);
  const attrs = { 'aria-label': 'Chọn quà để bắn thử' };
  const dialog = el('div', { className: 'tq-kho', attrs }, head, grid, empty);
  const { answer, answered } = openDialog<GiftRow>(dialog);
  draw();
  // Needs the tiles just drawn. Without a `chosenId`, or with one the catalogue lacks, nothing is
  // found and the grid stays at its top.
  const chosen = grid.querySelector<HTMLElement>('.kq-chon');
  if (chosen) scrollToMiddle(grid, chosen);
  search.focus();
  return answered;
}

function tileOf(gift: GiftRow, isChosen: boolean, onclick: () => void): HTMLElement {
  // A gift without a picture address gets the emoji in its place.
  const picture = gift.image_url
    ? el('img', { loading: 'lazy', referrerPolicy: 'no-referrer', alt: '', src: gift.image_url })
    : '🎁';
  return el(
    'button',
    {
      type: 'button',
      className: `gift-tile kq-o${isChosen ? ' kq-chon' : ''}`,
      title: gift.name,
      attrs: { 'aria-pressed': String(isChosen) },
      onclick,
    },
    el('span', { className: 'kq-anh' }, picture),
    el('b', { className: 'kq-ten' }, gift.name),
    el('span', { className: 'tq-gia' }, ...priceNodes(gift.diamond_count)),
  );
}
