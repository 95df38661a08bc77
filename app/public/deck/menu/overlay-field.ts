import { el } from '../../shared/lib/dom.ts';
import type { DeckTile } from '../model/state.ts';

/** Where the tile plays. The list is read again: an overlay may have come since the page was opened. */
export function overlayField(slot: DeckTile, choose: (channelId: number) => void): HTMLElement {
  const list = el('select', { className: 'input input-sm' });
  const field = el('label', { className: 'field' }, el('span', {}, 'Phát ở overlay'), list);
  let chosen = slot.channel_id;
  const draw = () => {
    const { channels } = Deck.state;
    field.hidden = channels.length === 0;
    const isKnown = channels.some(({ id }) => id === chosen);
    list.replaceChildren(
      ...(isKnown ? [] : [el('option', { value: '', disabled: true }, '— chọn overlay —')]),
      ...channels.map(({ id, slug }) => el('option', { value: String(id) }, slug)),
    );
    list.value = isKnown ? String(chosen) : '';
  };
  list.onchange = () => {
    chosen = Number(list.value);
    choose(chosen);
  };
  draw();
  void Deck.loadChannels().then(draw, () => {}); // the known overlays will do
  return field;
}
