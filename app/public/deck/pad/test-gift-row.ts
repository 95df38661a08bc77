// One test gift with a count, fired through the rules as a real streak would come.
import type { GiftRow } from '../../../types/rows.ts';
import { onReconnect } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { countOf, countToFire, defaultTestGift, fireTestGift } from '../../shared/lib/gifts/test-gift.ts';
import { insistentRead } from '../../shared/lib/insistent-read.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import { readRows } from '../../shared/lib/read-rows.ts';
import { Deck } from '../page/shared-deck.ts';
import { priceNodes, tqMoKho } from './gift-chooser.ts';

const REMEMBERED = 'deckPad.quaThu';
const ERROR_MS = 6000;
const NOTICE_MS = 3000;

export class TestGiftRow {
  private readonly name = byId('tq-ten');
  private readonly picture = byId<HTMLImageElement>('tq-anh');
  private readonly count = byId<HTMLInputElement>('tq-sl');
  private readonly total = byId('tq-tong');
  private readonly note = byId('tq-bao');
  private catalogue: GiftRow[] = [];
  private gift: GiftRow | null = null;
  private readonly tqNapKho = insistentRead(
    () => this.tqDocKho(),
    rows => this.tqNhanKho(rows),
  );
  private noteTimer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    byId('tq-chon').onclick = async () => {
      const gift = await tqMoKho(this.catalogue, this.gift?.id);
      if (gift) this.tqDatQua(gift);
    };
    byId('tq-ban').onclick = () => void this.fire();
    this.picture.onerror = () => {
      this.picture.hidden = true;
    };
    this.count.oninput = () => this.tqVeTong();
    // a listener that gives back false would swallow every other key
    this.count.onkeydown = ({ key, repeat }) => {
      if (key === 'Enter' && !repeat) void this.fire();
    };
    Deck.socket.on('gifts-updated', () => void this.tqNapKho());
    onReconnect(Deck.socket, () => this.tqNapKho());
    void this.tqNapKho();
  }

  private async tqDocKho(): Promise<GiftRow[] | undefined> {
    const rows = await readRows<GiftRow>('/api/gifts');
    if (!rows && !this.gift) this.name.textContent = 'Kho quà trống';
    return rows;
  }

  private tqNhanKho(catalogue: GiftRow[]): void {
    this.catalogue = catalogue;
    const giftOf = (id: string | null) => this.catalogue.find(gift => gift.id === id);
    const { gift } = this;
    const next = gift
      ? (giftOf(gift.id) ?? gift) // its price or picture may have been learnt
      : (giftOf(recall(REMEMBERED)) ?? defaultTestGift(this.catalogue) ?? this.catalogue[0]);
    if (next) this.tqDatQua(next);
    else this.name.textContent = 'Kho quà trống';
  }

  private tqDatQua(gift: GiftRow): void {
    this.gift = gift;
    this.name.textContent = gift.name;
    this.picture.hidden = !gift.image_url;
    if (gift.image_url) this.picture.src = gift.image_url;
    remember(REMEMBERED, gift.id);
    this.tqVeTong();
  }

  private tqVeTong(): void {
    if (!this.gift) return;
    const { diamond_count: price } = this.gift;
    this.total.replaceChildren(...priceNodes(price === null ? null : price * countOf(this.count)));
  }

  private async fire(): Promise<void> {
    const { gift } = this;
    if (!gift) return this.tqBaoTin('Chọn một món quà trước đã.', true);
    const count = countToFire(this.count);
    this.count.value = String(count);
    const { ok } = await fireTestGift(gift, count);
    if (ok) this.tqBaoTin(`Đã bắn ${gift.name} ×${count} — luật nào khớp sẽ chạy trên overlay hiệu ứng.`);
    else this.tqBaoTin('Không bắn được — mất kết nối tới app.', true);
  }

  private tqBaoTin(text: string, isError = false): void {
    this.note.textContent = text;
    this.note.classList.toggle('error-text', isError);
    clearTimeout(this.noteTimer);
    this.noteTimer = setTimeout(
      () => {
        this.note.textContent = '';
      },
      isError ? ERROR_MS : NOTICE_MS,
    );
  }
}
