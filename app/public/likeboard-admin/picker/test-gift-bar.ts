// The bar under the preview that tries the whole overlay with a test gift.
import type { GiftRow } from '../../../types/rows.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { countToFire, fireTestGift } from '../../shared/lib/gifts/test-gift.ts';
import { insistentRead } from '../../shared/lib/insistent-read.ts';
import { setImage } from '../../shared/lib/picture.ts';
import { readRows } from '../../shared/lib/read-rows.ts';
import { noticeLine } from '../frame/controls.ts';
import { askByPrice, cheapestFirst } from './gift-dialog.ts';

export function startTestGiftBar(socket: Channel): void {
  const countBox = byId<HTMLInputElement>('ban-thu-so');
  const bao = noticeLine('ban-thu-bao');
  let catalogue: GiftRow[] = [];
  // Undefined until the catalogue has been read or the user has picked. Firing is refused while it
  // is.
  let chosen: GiftRow | undefined;

  // Sets the gift and redraws the button together, so that what is shown is what will be fired. A
  // price of 0 is still written; only a missing one is omitted.
  function datQua(gift: GiftRow | undefined): void {
    chosen = gift;
    const price = gift?.diamond_count == null ? '' : ` · ${gift.diamond_count} xu`;
    byId('ban-thu-ten').textContent = gift ? gift.name + price : 'Chọn quà…';
    setImage(byId('ban-thu-anh'), gift?.image_url);
  }

  const napKho = insistentRead(
    async () => {
      const rows = await readRows<GiftRow>('/api/gifts');
      // A failed read still draws the button, so it shows the present choice, or the prompt to
      // choose, while there is no catalogue.
      if (!rows) datQua(chosen);
      return rows;
    },
    rows => {
      catalogue = cheapestFirst(rows);
      // An earlier choice survives a refreshed catalogue. Without one, the gift named exactly Rose
      // or Hoa hồng is taken, then the cheapest; an empty catalogue leaves none.
      datQua(chosen ?? catalogue.find(({ name }) => /^(rose|hoa hồng)$/i.test(name)) ?? catalogue[0]);
    },
  );

  async function fire(): Promise<void> {
    // Held in a constant because the choice may change during the request, and the message must
    // name the gift that was sent.
    const gift = chosen;
    if (!gift) return bao('Chọn một món quà trước đã.', 'loi');
    const count = countToFire(countBox);
    // Written back so that the field shows the number really fired, which may differ from what was
    // typed.
    countBox.value = String(count);
    if ((await fireTestGift(gift, count)).ok) bao(`Đã bắn ${gift.name} ×${count}`);
    else bao('Không bắn được — mất kết nối tới app.', 'loi');
  }

  // Closing the dialog gives null, which keeps the gift chosen at that moment.
  byId('ban-thu-qua').onclick = async () =>
    datQua((await askByPrice(catalogue, { id: 'ban-thu-kho', chosen })) ?? chosen);
  byId('ban-thu-nut').onclick = fire;
  countBox.addEventListener('keydown', event => event.key === 'Enter' && void fire());
  socket.on('gifts-updated', napKho);
  void napKho();
}
