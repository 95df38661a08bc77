import type { GiftRow } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { addGiftStyles } from '../../shared/lib/gifts/gift-tile.ts';
import { askInLayer } from '../../shared/lib/layers/ask-in-layer.ts';
import { closeButton } from '../../shared/lib/layers/close-button.ts';
import { soViet } from '../../shared/lib/vietnamese.ts';

const NO_MATCH = 'Không có quà nào khớp tên này.';
const NO_CATALOGUE = 'Kho quà trống — kho đầy đủ tự về sau buổi live đầu tiên.';

/** "💎 99" in the theme's own sign, or "?" for a price not learnt yet. */
export const priceNodes = (price: number | null | undefined): (Node | string)[] =>
  price == null ? ['?'] : [el('i', { className: 'diamond' }), soViet(price)];

/** One gift of the catalogue; null when the dialog was closed without a choice. */
export async function tqMoKho(catalogue: readonly GiftRow[], chosenId?: string): Promise<GiftRow | null> {
  addGiftStyles();
  const search = el('input', {
    className: 'input',
    type: 'search',
    placeholder: VZLTimQua.goiY,
    attrs: { 'aria-label': 'Tìm quà' },
    oninput: () => draw(),
  });
  const grid = el('div', { className: 'kq-luoi' });
  const empty = el('p', { className: 'empty-state' }, catalogue.length > 0 ? NO_MATCH : NO_CATALOGUE);
  let choose: (gift: GiftRow | null) => void = () => {};

  const draw = () => {
    const query = VZLTimQua.doc(search.value);
    const found = catalogue.filter(gift => VZLTimQua.khop(gift, query));
    grid.replaceChildren(...found.map(gift => tileOf(gift, gift.id === chosenId, () => choose(gift))));
    grid.hidden = found.length === 0;
    empty.hidden = found.length > 0;
  };
  const answered = askInLayer<GiftRow>(answer => {
    choose = answer;
    const head = el(
      'div',
      { className: 'tq-tim' },
      search,
      closeButton(() => answer(null)),
    );
    const attrs = { 'aria-label': 'Chọn quà để bắn thử' };
    return { dialog: el('div', { className: 'tq-kho', attrs }, head, grid, empty) };
  });
  draw();
  const chosen = grid.querySelector<HTMLElement>('.kq-chon');
  if (chosen) grid.scrollTop = chosen.offsetTop - (grid.clientHeight - chosen.offsetHeight) / 2;
  search.focus();
  return answered;
}

function tileOf(gift: GiftRow, isChosen: boolean, onclick: () => void): HTMLElement {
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
