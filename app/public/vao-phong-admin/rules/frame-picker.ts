/*
 * Opens a dialog with one tile for each frame in the store's state and lights the one the rule has
 * now. A click saves the new frame and closes the dialog without waiting for the reply.
 */
import { frameThumbnail } from '../../../common/room-entry/artwork.ts';
import type { RoomEntryRule } from '../../../types/room-entry.ts';
import { markChosen } from '../../likeboard-admin/frame/controls.ts';
import { el } from '../../shared/lib/dom.ts';
import { button, image } from '../panel/parts.ts';
import { moLop } from '../panel/picker.ts';
import type { EntryStore } from '../panel/store.ts';
import { frameName } from './words.ts';

export function moChonKhung(store: EntryStore, rule: RoomEntryRule): void {
  const tiles = (store.st?.khung ?? []).map(khung => {
    // The const close is assigned further down. That works because choose runs only on a click,
    // after moLop has returned.
    const choose = () => {
      void store.suaLuat(rule.id, { khung });
      close();
    };
    const tile = button('tile', choose, image(frameThumbnail(khung), ''), el('b', {}, frameName(khung)));
    markChosen(tile, khung === rule.khung);
    return tile;
  });
  const close = moLop(
    'vp-hop-khung',
    'Chọn khung tên',
    el('div', { id: 'vp-luoi-khung', className: 'tiles vp-luoi-khung' }, ...tiles),
  );
}
