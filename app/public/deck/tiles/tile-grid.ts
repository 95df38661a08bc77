import type { DeckTile } from '../../../types/rows.ts';
import { type GridView, vaLuoi } from '../../shared/lib/grid-patch.ts';
import { addTile } from './add-tile.ts';
import type { VideoTile } from './video-tile.ts';

/** Keeps a grid in step with the deck. Gives its last tile, the "+" that adds one. */
export function startTileGrid(grid: HTMLElement, newTile: (slot: DeckTile) => VideoTile): HTMLElement {
  const tiles = new Map<HTMLElement, VideoTile>();
  const add = addTile('Thêm ô', () => void Deck.createSlot());
  const view: GridView<DeckTile> = {
    cells: new Map(),
    tao(slot) {
      const tile = newTile(slot);
      tiles.set(tile.element, tile);
      return tile.element;
    },
    va: (cell, slot) => tiles.get(cell)?.update(slot),
    bo: cell => tiles.delete(cell),
    cuoi: add,
  };

  Deck.on('slots', () => vaLuoi(grid, Deck.state.slots, view));
  Deck.on('slot', slot => {
    const cell = view.cells.get(slot.id);
    if (cell) view.va(cell, slot);
  });
  Deck.on('playing', () => {
    for (const tile of tiles.values()) tile.mark();
  });
  return add;
}
