// Page global DeckMenu: the menu and the settings panel of a video tile.
import type { DeckTile } from '../../types/rows.ts';
import { closeFloatLayer } from '../shared/lib/layers/float-layer.ts';
import { openMenuAt } from '../shared/lib/layers/tile-menu.ts';
import { Deck } from './page/shared-deck.ts';
import { moThietLap } from './settings/tile-settings.ts';

const ID = 'slot-context-menu';

function open(slot: DeckTile, x: number, y: number): void {
  // another window may change the tile while its menu is open
  const now = () => Deck.slotById(slot.id) ?? slot;
  const items = [
    { text: slot.video_filename ? '🔄 Đổi video' : '🔄 Chọn video', act: () => Deck.chooseClip(now()) },
    { text: '⚙️ Thiết lập', act: () => moThietLap(now(), ID, x, y) },
    { text: '🗑️ Xoá ô', danger: true, act: () => void Deck.deleteSlot(slot.id) },
  ];
  openMenuAt(ID, items, x, y);
}

globalThis.DeckMenu = { open, close: closeFloatLayer };
