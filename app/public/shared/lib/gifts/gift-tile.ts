// A gift as markup: the tile of a gift grid and the small icon in a line of text.
import type { GiftRow } from '../../../../types/rows.ts';
import { addStyles, esc } from '../dom.ts';
import { type GiftGroup, nhanGia, timQua } from './gift-list.ts';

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

const LAZY = 'loading="lazy" referrerpolicy="no-referrer"';
const STYLES_ID = 'kho-qua-css';

export function addGiftStyles(): void {
  if (document.getElementById(STYLES_ID)) return;
  addStyles(STYLES_ID, GIFT_STYLES);
  // Errors of images do not bubble, but they can be caught on their way down.
  document.addEventListener('error', showGiftBox, true);
}

function showGiftBox({ target }: Event): void {
  if (target instanceof HTMLImageElement && target.parentElement?.classList.contains('kq-anh'))
    target.replaceWith('🎁');
}

const GIFT_STYLES = `
.kq-o { position: relative; display: grid; justify-items: center; align-content: start; cursor: pointer }
.kq-anh { display: grid; place-items: center; width: 48px; height: 48px; font-size: 30px; line-height: 1 }
.kq-anh img { width: 48px; height: 48px; object-fit: contain }
.kq-ten { display: -webkit-box; max-width: 100%; overflow: hidden; -webkit-box-orient: vertical;
  -webkit-line-clamp: 2; line-height: 1.3; overflow-wrap: anywhere }
.kq-o.kq-chon { border-color: var(--brand, #ff4b6c); box-shadow: inset 0 0 0 1px var(--brand, #ff4b6c) }
.kq-o.kq-chon::after { content: "✓"; position: absolute; top: 5px; right: 5px; display: grid;
  place-items: center; width: 18px; height: 18px; border-radius: 50%; background: var(--brand-fill, #d9264b);
  color: #fff; font-size: 12px; font-weight: 700; line-height: 1 }
.kq-icon { display: inline-block; object-fit: contain; vertical-align: middle }
.dialog.kq-hop { display: flex; flex-direction: column; gap: 12px; width: 768px; height: 720px; max-width: 100%;
  max-height: 100% }
.kq-luoi { flex: 1; min-height: 0; overflow-y: auto; display: grid; align-content: start; gap: 8px;
  grid-template-columns: repeat(auto-fill, minmax(104px, 1fr)) }
.kq-hop .hint { font-weight: 400 }
.kq-hop .kq-dem { flex: 1; align-self: center }
.kq-hop .kq-trong { flex: 1; align-content: center }
`;
