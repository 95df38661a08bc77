import { isTouched, watchTouches, whenUntouched } from './touched.ts';

export interface ListView<Item> {
  /** The elements drawn so far, by the item's id; the list keeps it. */
  cells: Map<number | string, HTMLElement>;
  /** Builds the element of a new item; `update` follows right after. */
  create(item: Item): HTMLElement;
  /** Brings an element up to date. Fields are written with `setField`, which spares the one in use. */
  update(cell: HTMLElement, item: Item): void;
  /** Called for the element of an item that is gone, after it has left the list. */
  removed?(cell: HTMLElement): void;
  /** An element kept behind the last item, such as a "+" tile. */
  tail?: HTMLElement;
  /** For an `update` that rebuilds: an element that is typed in, pressed or dragged gets it once it is let go. */
  spareTouched?: boolean;
}

/**
 * Draws a list without rebuilding it: one element for each id as long as the id is listed, moved only when it
 * stands in the wrong place, and never the one in the user's hand. Nothing blinks, and a running video, a focus
 * or a drag survives.
 */
export function patchList<Item extends { id: number | string }>(
  list: HTMLElement,
  items: readonly Item[],
  view: ListView<Item>,
): void {
  watchTouches();
  const listed = new Set(items.map(item => item.id));
  for (const [id, cell] of view.cells) {
    if (listed.has(id)) continue;
    view.cells.delete(id);
    cell.remove();
    view.removed?.(cell);
  }
  items.forEach((item, index) => {
    const cell = view.cells.get(item.id) ?? view.create(item);
    view.cells.set(item.id, cell);
    if (!view.spareTouched) view.update(cell, item);
    else whenUntouched(cell, () => view.cells.get(item.id) === cell && view.update(cell, item));
    place(list, cell, index);
  });
  if (view.tail) place(list, view.tail, items.length);
}

/** Makes these elements the list's children, as gently; for elements that may also move between lists. */
export function arrange(list: HTMLElement, cells: readonly HTMLElement[]): void {
  const wanted = new Set<Element>(cells);
  for (const child of [...list.children]) if (!wanted.has(child)) child.remove();
  for (const [index, cell] of cells.entries()) place(list, cell, index);
}

function place(list: HTMLElement, cell: HTMLElement, index: number): void {
  const current = list.children[index] ?? null;
  if (current === cell) return;
  const children = cell.parentElement === list && isTouched(cell) ? [...list.children] : null;
  // Moving an element takes its focus: those in its way go behind it instead.
  if (children) cell.after(...children.slice(index, children.indexOf(cell)));
  else list.insertBefore(cell, current);
}
