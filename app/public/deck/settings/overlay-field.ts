import { el } from '../../shared/lib/dom.ts';
import { Deck } from '../page/shared-deck.ts';
import { field } from './controls.ts';

interface OverlayFieldTexts {
  title: string;
  /** The entry for no overlay; it can be chosen only where a tile may do without. */
  none: string;
  isOptional: boolean;
  nameOf: (slug: string) => string;
}

/** Where a tile plays. The list is read again: an overlay may have come since the page was opened. */
export function overlayField(
  channelId: number | null,
  { title, none, isOptional, nameOf }: OverlayFieldTexts,
  choose: (channelId: number | null) => void,
): HTMLElement {
  const list = el('select', { className: 'input input-sm' });
  const overlays = field(title, list);
  let chosen = channelId;
  const draw = () => {
    const { channels } = Deck.state;
    overlays.hidden = !isOptional && channels.length === 0;
    const isKnown = channels.some(({ id }) => id === chosen);
    list.replaceChildren(
      ...(isKnown && !isOptional ? [] : [el('option', { value: '', disabled: !isOptional }, none)]),
      ...channels.map(({ id, slug }) => el('option', { value: String(id) }, nameOf(slug))),
    );
    // an overlay that cannot be listed leaves the box blank: the first entry would be a lie
    list.value = isKnown || (isOptional && chosen !== null) ? String(chosen) : '';
  };
  list.onchange = () => {
    chosen = list.value ? Number(list.value) : null;
    choose(chosen);
  };
  draw();
  void Deck.loadChannels().then(draw, () => {}); // the known overlays will do
  return overlays;
}
