/*
 * Ties the deck's events to the tiles of one grid. A change to the list goes through patchList,
 * which creates, updates and removes tiles through the view; a change to one slot updates its cell
 * alone, and a playing event only renews the marks.
 */
import type { DeckTile } from '../../../types/rows.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { Deck } from '../page/shared-deck.ts';
import { addTile } from './add-tile.ts';
import type { VideoTile } from './video-tile.ts';

/** Keeps a grid in step with the deck. Gives its last tile, the "+" that adds one. */
export function startTileGrid(grid: HTMLElement, newTile: (slot: DeckTile) => VideoTile): HTMLElement {
  const tiles = new Map<HTMLElement, VideoTile>();
  const add = addTile('Thêm ô', () => void Deck.createSlot());
  const view: ListView<DeckTile> = {
    cells: new Map(),
    create(slot) {
      const tile = newTile(slot);
      tiles.set(tile.element, tile);
      return tile.element;
    },
    update: (cell, slot) => tiles.get(cell)?.update(slot),
    // The map must forget a removed cell, or playing events would go on marking a detached tile.
    removed: cell => tiles.delete(cell),
    tail: add,
  };

  Deck.on('slots', () => patchList(grid, Deck.state.slots, view));
  Deck.on('slot', slot => {
    const cell = view.cells.get(slot.id);
    if (cell) view.update(cell, slot);
  });
  Deck.on('playing', () => {
    for (const tile of tiles.values()) tile.mark();
  });
  return add;
}
