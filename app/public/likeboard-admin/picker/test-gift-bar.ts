// The bar under the preview that tries the whole overlay with a test gift.
import type { GiftRow } from '../../../types/rows.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { countToFire, fireTestGift } from '../../shared/lib/gifts/test-gift.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { setImage } from '../../shared/lib/picture.ts';
import { noticeLine } from '../frame/controls.ts';
import { closeButton, emptyNote, giftTile, searchedTiles } from './gift-dialog.ts';
import { readRows } from './gift-picker.ts';

const MOST_TILES = 400;

function moKho(catalogue: readonly GiftRow[], chosen: GiftRow | undefined): Promise<GiftRow | null> {
  const tileOf = (gift: GiftRow) => {
    const price = el('span', { className: 'text-gold' }, `${gift.diamond_count ?? '?'} xu`);
    const tile = giftTile(gift, price, () => answer(gift));
    tile.classList.toggle('kq-chon', gift.id === chosen?.id);
    return tile;
  };
  const nothing =
    catalogue.length > 0
      ? 'Không có quà nào khớp tên này.'
      : 'Kho quà trống — kết nối LIVE một lần để app học danh sách quà.';
  const { search, grid } = searchedTiles(catalogue, found =>
    found.length > 0 ? found.slice(0, MOST_TILES).map(tileOf) : [emptyNote(nothing)],
  );
  const head = el(
    'div',
    { className: 'flex items-center gap-3' },
    search,
    closeButton(() => answer(null)),
  );
  const dialog = el('div', { className: 'kq-hop', attrs: { 'aria-label': 'Chọn quà' } }, head, grid);
  const { answer, answered } = openDialog<GiftRow>(dialog);
  search.focus();
  return answered;
}

export function startTestGiftBar(socket: Channel): void {
  const countBox = byId<HTMLInputElement>('ban-thu-so');
  const bao = noticeLine('ban-thu-bao');
  let catalogue: GiftRow[] = [];
  let chosen: GiftRow | undefined;

  function datQua(gift: GiftRow | undefined): void {
    chosen = gift;
    const price = gift?.diamond_count == null ? '' : ` · ${gift.diamond_count} xu`;
    byId('ban-thu-ten').textContent = gift ? gift.name + price : 'Chọn quà…';
    setImage(byId('ban-thu-anh'), gift?.image_url);
  }

  async function napKho(): Promise<void> {
    const rows = (await readRows<GiftRow>('/api/gifts')) ?? [];
    catalogue = rows.sort((a, b) => (a.diamond_count ?? 0) - (b.diamond_count ?? 0));
    datQua(chosen ?? catalogue.find(({ name }) => /^(rose|hoa hồng)$/i.test(name)) ?? catalogue[0]);
  }

  async function fire(): Promise<void> {
    const gift = chosen;
    if (!gift) return bao('Chọn một món quà trước đã.', 'loi');
    const count = Math.round(countToFire(countBox));
    countBox.value = String(count);
    if ((await fireTestGift(gift, count)).ok) bao(`Đã bắn ${gift.name} ×${count}`);
    else bao('Không bắn được — mất kết nối tới app.', 'loi');
  }

  byId('ban-thu-qua').onclick = async () => datQua((await moKho(catalogue, chosen)) ?? chosen);
  byId('ban-thu-nut').onclick = fire;
  countBox.addEventListener('keydown', event => event.key === 'Enter' && void fire());
  socket.on('gifts-updated', napKho);
  void napKho();
}
