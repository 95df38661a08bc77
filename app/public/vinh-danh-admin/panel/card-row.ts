// One card of the list: its head, which tells who stands on it, and its editor while it is open.
import { ANH_CHU_MAC_DINH } from '../../../common/room-entry/artwork.ts';
import type { FrameCatalogueEntry, HonourCard, HonourPeriod, ShownCard } from '../../../types/honour.ts';
import { el, setText } from '../../shared/lib/dom.ts';
import { setImage } from '../../shared/lib/picture.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { chep } from './copy.ts';
import { CardEditor } from './editor.ts';
import type { HonourStore } from './store.ts';

const PERIOD_WORDS: Record<HonourPeriod, string> = { phien: 'buổi live', tuan: 'tuần', thang: 'tháng' };

/**
 * An automatic card with nguon tuan and hang 2 reads "Tự động · tuần · hạng 2"; a manual one shows
 * neither period nor rank.
 */
const modeLine = ({ cheDo, nguon, hang }: HonourCard): string =>
  cheDo === 'tay' ? 'Bằng tay' : `Tự động · ${PERIOD_WORDS[nguon]} · hạng ${hang}`;

/**
 * Tells three kinds of empty card apart: automatic with nobody at its rank, manual with an ID that
 * has not been seen in the room, and manual with no ID typed yet.
 */
function nobodyLine({ cheDo, tiktokId, hang }: HonourCard): string {
  if (cheDo !== 'tay') return `Chưa có ai đủ hạng ${hang}`;
  return tiktokId ? `Chưa thấy @${tiktokId} trong phòng` : 'Chưa gõ @ID';
}

/**
 * Built once for a card and brought up to date by draw. Clicks go to the store, and the row takes
 * its look from the card and from store.dangMo at the next draw.
 */
export class CardRow {
  readonly element: HTMLElement;
  private readonly store: HonourStore;
  private readonly onAir = el('input', {
    type: 'checkbox',
    className: 'switch',
    title: 'Hiện / ẩn thẻ này',
    attrs: { role: 'switch' },
  });
  private readonly title = el('b');
  private readonly mode = el('small');
  private readonly opener = el('button', { type: 'button', className: 'vd-mo' }, this.title, this.mode);
  private readonly avatar = el('img', { alt: '' });
  private readonly name = el('b');
  private readonly coins = el('span');
  private readonly nobody = el('i');
  /**
   * Exists only while the card is open, so closed rows cost no controls to update.
   */
  private editor: CardEditor | undefined;

  constructor(id: string, store: HonourStore) {
    this.store = store;
    this.onAir.onchange = () => store.save(id, { bat: this.onAir.checked });
    this.opener.onclick = () => store.toggleEditor(id);
    // The id is encoded because it stands in a query: "a&b" goes out as a%26b instead of being cut
    // at the ampersand.
    const address = `${location.origin}/morvantine/vinhdanh.live?the=${encodeURIComponent(id)}`;
    const copy = el(
      'button',
      { type: 'button', className: 'btn btn-sm', title: 'Chép URL OBS chỉ của thẻ này' },
      'URL riêng',
    );
    copy.onclick = () => chep(address, 'Đã chép URL riêng của thẻ');
    const status = el('div', { className: 'vd-trang-thai' }, this.avatar, this.name, this.coins, this.nobody);
    const head = el('div', { className: 'vd-dau' }, this.onAir, this.opener, status, copy);
    this.element = el('div', { className: 'vd-dong', data: { id } }, head);
  }

  draw(card: ShownCard, catalogue: FrameCatalogueEntry[]): void {
    const isOpen = card.id === this.store.dangMo;
    this.element.classList.toggle('dang-mo', isOpen);
    this.element.classList.toggle('dang-tat', !card.bat);
    this.opener.ariaExpanded = String(isOpen);
    this.onAir.checked = card.bat;
    setText(this.title, card.ten);
    setText(this.mode, modeLine(card));
    this.veTrangThai(card);
    // Closing discards the editor with its controls. Opening the card again builds a new one,
    // which the draw below fills in the same pass.
    if (!isOpen) {
      this.editor?.element.remove();
      this.editor = undefined;
      return;
    }
    if (!this.editor) {
      this.editor = new CardEditor(card.id, this.store);
      this.element.append(this.editor.element);
    }
    this.editor.draw(card, catalogue);
  }

  private veTrangThai(card: ShownCard): void {
    const person = card.nguoi;
    // Without a person the image gets no address; a person whose avatar is null or undefined gets
    // the default picture.
    setImage(this.avatar, person && (person.avatar ?? ANH_CHU_MAC_DINH));
    setText(this.name, person?.ten ?? '');
    // A count of 0 is left out just like a missing one, so no "0 xu" appears beside the name.
    setText(this.coins, person?.xu ? ` · ${formatNumber(person.xu)} xu` : '');
    setText(this.nobody, person ? '' : nobodyLine(card));
  }
}
