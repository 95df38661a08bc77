/*
 * Lets the user reorder rules by drag and drop. The start of a drag notes the card, moving over
 * another card marks the side where it would land, and a drop turns both cards into ids and saves
 * the new order. The cards are not moved here; they follow when the store draws the saved list.
 */
import type { EntryStore } from '../panel/store.ts';

const GRIP_PX = 24;

/** The list with one item put before or after another; null when that changes nothing. */
export function reordered<Item extends { id: string }>(
  items: Item[],
  id: string,
  targetId: string,
  isAfter: boolean,
): Item[] | null {
  const moved = items.find(item => item.id === id);
  const others = items.filter(item => item !== moved);
  // Looked up after the moved item is taken out, so the index needs no shift. With a, b, c and a
  // put after c, the others are b, c, the target is 1, and inserting at 2 gives b, c, a. Putting a
  // before b gives the old order and so null.
  const target = others.findIndex(item => item.id === targetId);
  if (!moved || target < 0) return null;
  others.splice(target + Number(isAfter), 0, moved);
  return others.some((item, index) => item !== items[index]) ? others : null;
}

const cardAt = ({ target }: Event) =>
  target instanceof Element ? target.closest<HTMLElement>('.vp-luat') : null;

function isInLowerHalf(card: HTMLElement, { clientY }: DragEvent): boolean {
  const { top, height } = card.getBoundingClientRect();
  // The exact middle counts as the lower half: with top 100 and height 40, a pointer at 120 lands
  // after the card.
  return clientY >= top + height / 2;
}

/** Lets the cards of a list be dragged by their handles. */
export function letReorder(list: HTMLElement, store: EntryStore): void {
  let dragged: HTMLElement | null = null;
  const clearLines = () => {
    for (const card of list.children) card.classList.remove('tha-tren', 'tha-duoi');
  };
  const forget = () => {
    dragged?.classList.remove('dang-keo');
    dragged = null;
    clearLines();
  };

  list.ondragstart = event => {
    const card = cardAt(event);
    if (!card || !event.dataTransfer || !(event.target as Element).matches('.vp-keo')) return;
    dragged = card;
    event.dataTransfer.effectAllowed = 'move';
    event.dataTransfer.setData('text/plain', card.dataset['id'] ?? '');
    event.dataTransfer.setDragImage(card, GRIP_PX, GRIP_PX);
    // the drag's picture is taken first
    requestAnimationFrame(() => dragged?.classList.add('dang-keo'));
  };
  list.ondragover = event => {
    const card = cardAt(event);
    clearLines();
    if (!dragged || !card || card === dragged) return;
    // A browser allows a drop only where dragover is cancelled, so the early return above also
    // refuses a drop on the card itself.
    event.preventDefault();
    card.classList.add(isInLowerHalf(card, event) ? 'tha-duoi' : 'tha-tren');
  };
  list.ondrop = event => {
    const card = cardAt(event);
    // Both ids are read before forget, which clears dragged.
    const [id, targetId] = [dragged?.dataset['id'], card?.dataset['id']];
    forget();
    if (!card || !id || !targetId) return;
    event.preventDefault();
    // Measured at the drop and not inside the callback, since the layout may have changed by the
    // time that runs.
    const isAfter = isInLowerHalf(card, event);
    void store.luu(config => {
      const quyTac = reordered(config.quyTac, id, targetId, isAfter);
      // A null from reordered is passed on in place of a patch when the order stays the same.
      return quyTac && { quyTac };
    });
  };
  // This event also ends a drag that was cancelled or dropped elsewhere, where ondrop does not
  // run.
  list.ondragend = forget;
}
