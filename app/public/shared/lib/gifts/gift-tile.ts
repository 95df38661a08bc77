// A gift as markup: the tile of a gift grid and the small icon in a line of text.
import type { GiftRow } from '../../../../types/rows.ts';
import { addStyles, esc } from '../dom.ts';
import { type GiftGroup, nhanGia, timQua } from './gift-list.ts';
import styles from './gifts.css' with { type: 'text' };

const LAZY = 'loading="lazy" referrerpolicy="no-referrer"';
const STYLES_ID = 'kho-qua-css';

export interface TileOptions {
  /** Marked as chosen. */
  chon?: boolean;
  /** Further attributes for the tile's opening tag; the caller escapes every value in it. */
  data?: string;
}

export function oQua(gift: GiftRow | GiftGroup, { chon = false, data = '' }: TileOptions = {}): string {
  addGiftStyles();
  const picture = gift.image_url ? `<img src="${esc(gift.image_url)}" alt="" ${LAZY}>` : '🎁';
  const price = nhanGia(gift);
  return (
    `<button type="button" class="gift-tile kq-o${chon ? ' kq-chon' : ''}" ${data}>` +
    `<span class="kq-anh">${picture}</span><span class="kq-ten">${esc(gift.name)}</span>` +
    `${price && `<span class="gift-coin">${price}</span>`}</button>`
  );
}

/** The picture of a chosen gift, or its name when the catalogue has none. */
export function icon(
  catalogue: readonly GiftRow[],
  pick: { id?: unknown; ten?: unknown },
  { co = 32 }: { co?: number } = {},
): string {
  addGiftStyles();
  const gift = timQua(catalogue, pick);
  const name = esc(pick?.ten || gift?.name || '—');
  if (!gift?.image_url) return name;
  const title = gift.diamond_count == null ? name : `${name} · ${gift.diamond_count} xu`;
  return (
    `<img class="kq-icon luat-qua-anh" src="${esc(gift.image_url)}" alt="${name}" title="${title}" ` +
    `width="${co}" height="${co}" ${LAZY}>`
  );
}

export function addGiftStyles(): void {
  if (document.getElementById(STYLES_ID)) return;
  addStyles(STYLES_ID, styles);
  // Errors of images do not bubble, but they can be caught on their way down.
  document.addEventListener('error', showGiftBox, true);
}

function showGiftBox({ target }: Event): void {
  if (target instanceof HTMLImageElement && target.parentElement?.classList.contains('kq-anh'))
    target.replaceWith('🎁');
}
