export interface GridView<Item> {
  /** The elements drawn so far, by the item's id; the grid keeps it. */
  cells: Map<number | string, HTMLElement>;
  /** Builds the element of a new item; `va` follows right after. */
  tao(item: Item): HTMLElement;
  /** Brings an element up to date. */
  va(cell: HTMLElement, item: Item): void;
  /** Called for the element of an item that is gone, after it has left the grid. */
  bo?(cell: HTMLElement): void;
  /** The "+" tile, kept behind the last item. */
  cuoi?: HTMLElement;
}

/**
 * Draws a list into a grid without rebuilding it: one element for each id as long as the id is listed, moved
 * only when it stands in the wrong place. Nothing blinks, and a running video or a focus survives.
 */
export function vaLuoi<Item extends { id: number | string }>(
  grid: HTMLElement,
  items: readonly Item[],
  view: GridView<Item>,
): void {
  const listed = new Set(items.map(item => item.id));
  for (const [id, cell] of view.cells) {
    if (listed.has(id)) continue;
    view.cells.delete(id);
    cell.remove();
    view.bo?.(cell);
  }
  items.forEach((item, index) => {
    let cell = view.cells.get(item.id);
    if (!cell) {
      cell = view.tao(item);
      view.cells.set(item.id, cell);
    }
    view.va(cell, item);
    place(grid, cell, index);
  });
  if (view.cuoi) place(grid, view.cuoi, items.length);
}

function place(grid: HTMLElement, cell: HTMLElement, index: number): void {
  const current = grid.children[index] ?? null;
  if (current !== cell) grid.insertBefore(cell, current);
}
