// One video tile of the deck page: the face that plays, and the small button that changes the clip.
import type { DeckTile } from '../../../types/rows.ts';
import { el, setText } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';
import { startTileGrid } from '../tiles/tile-grid.ts';
import { VideoTile } from '../tiles/video-tile.ts';
import { Deck } from './shared-deck.ts';

const CHANGE_HINT = 'Đổi video: tải mới từ máy hoặc chọn trong thư viện';
/** Below this width a tile has room for the icon of its small button alone. */
const NARROW_PX = 84;

class TileCard extends VideoTile {
  private readonly changeText = el('span', { className: 'tile-change-text' });
  private readonly change = el('button', { type: 'button', className: 'tile-change', title: CHANGE_HINT });

  constructor({ id }: DeckTile) {
    const face = el('button', { type: 'button', className: 'tile-face' });
    super(id, el('div', { className: 'deck-tile' }, face), face);
    this.change.append(iconNode('refresh'), this.changeText);
    this.change.onclick = () => this.withTile(slot => ChonVideo?.mo(slot));
    this.element.append(this.change);
  }

  override update(slot: DeckTile): void {
    super.update(slot);
    const text = slot.video_filename ? 'Đổi video' : 'Chọn video';
    setText(this.changeText, text);
    this.change.classList.toggle('is-wanted', !slot.video_filename);
  }

  protected override tooltipOf(slot: DeckTile): string {
    if (!slot.video_filename) return 'Ô trống — bấm để chọn video';
    const overlay = Deck.state.channels.find(({ id }) => id === slot.channel_id);
    const place = overlay ? ` · phát ở ${overlay.slug}` : '';
    return `${Deck.labelFor(slot)}${place}\nBấm để phát · chuột phải: Thiết lập / Xoá`;
  }
}

export function startTileCards(grid: HTMLElement): void {
  const add = startTileGrid(grid, slot => new TileCard(slot));
  new ResizeObserver(() => grid.classList.toggle('is-narrow', add.offsetWidth < NARROW_PX)).observe(grid);
}
