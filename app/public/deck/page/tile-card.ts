// One video tile of the deck page: the face that plays, and the small button that changes the clip.
import { el } from '../../shared/lib/dom.ts';
import { nhanFileTha } from '../../shared/lib/file-drop.ts';
import { khiXinMenu } from '../menu/tile-menu.ts';
import type { DeckTile } from '../model/state.ts';

const CHANGE_HINT = 'Đổi video: tải mới từ máy hoặc chọn trong thư viện';

export class TileCard {
  readonly element: HTMLElement;
  private readonly id: number;
  private readonly face = el('button', { type: 'button', className: 'tile-face' });
  private readonly changeText = el('span', { className: 'tile-change-text' });
  private readonly change = el('button', { type: 'button', className: 'tile-change', title: CHANGE_HINT });
  private painted = '';

  constructor({ id }: DeckTile) {
    this.id = id;
    this.change.innerHTML = vzlIcon('refresh');
    this.change.append(this.changeText);
    this.element = el('div', { className: 'deck-tile' }, this.face, this.change);
    this.face.onclick = () => this.press();
    this.change.onclick = () => this.withTile(slot => ChonVideo?.mo(slot));
    khiXinMenu(this.element, (x, y) => this.withTile(slot => DeckMenu?.open(slot, x, y)));
    nhanFileTha(this.element, file => void Deck.uploadAndAssign(id, file));
    VZLTileSwap(this.element, 'deck', id, Deck.loadSlots);
  }

  update(slot: DeckTile): void {
    const signature = Deck.faceSignature(slot);
    if (signature !== this.painted) Deck.paintFace(this.face, slot);
    this.painted = signature;
    this.element.title = tooltipOf(slot);
    this.face.setAttribute('aria-label', Deck.labelFor(slot));
    const text = slot.video_filename ? 'Đổi video' : 'Chọn video';
    if (this.changeText.textContent !== text) this.changeText.textContent = text;
    this.change.classList.toggle('is-wanted', !slot.video_filename);
    this.mark();
  }

  mark(): void {
    const { playing, pending } = Deck.state;
    this.element.classList.toggle('is-playing', playing.has(this.id));
    this.element.classList.toggle('is-pending', pending.has(this.id));
    this.face.setAttribute('aria-pressed', String(playing.has(this.id)));
  }

  private press(): void {
    this.withTile(slot => (slot.video_filename ? void Deck.toggle(slot.id) : ChonVideo?.mo(slot)));
  }

  /** The tile as it is now; it may have gone in another window. */
  private withTile(act: (slot: DeckTile) => void): void {
    const slot = Deck.state.slots.find(({ id }) => id === this.id);
    if (slot) act(slot);
  }
}

function tooltipOf(slot: DeckTile): string {
  if (!slot.video_filename) return 'Ô trống — bấm để chọn video';
  const overlay = Deck.state.channels.find(({ id }) => id === slot.channel_id);
  const place = overlay ? ` · phát ở ${overlay.slug}` : '';
  return `${Deck.labelFor(slot)}${place}\nBấm để phát · chuột phải: Thiết lập / Xoá`;
}
