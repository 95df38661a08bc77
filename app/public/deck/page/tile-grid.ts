import { el } from '../../shared/lib/dom.ts';
import { type GridView, vaLuoi } from '../../shared/lib/grid-patch.ts';
import type { DeckTile } from '../model/state.ts';
import { TileCard } from './tile-card.ts';

/** Below this width a tile has room for the icon of its small button alone. */
const NARROW_PX = 84;

export function startTileGrid(grid: HTMLElement): void {
  const cards = new Map<HTMLElement, TileCard>();
  const add = el('button', {
    type: 'button',
    className: 'tile-add',
    title: 'Thêm ô',
    attrs: { 'aria-label': 'Thêm ô' },
    onclick: () => void Deck.createSlot(),
  });
  add.textContent = '+';

  const view: GridView<DeckTile> = {
    cells: new Map(),
    tao(slot) {
      const card = new TileCard(slot);
      cards.set(card.element, card);
      return card.element;
    },
    va: (cell, slot) => cards.get(cell)?.update(slot),
    bo: cell => cards.delete(cell),
    cuoi: add,
  };
  const cardOf = (id: number) => cards.get(view.cells.get(id)!);

  Deck.on('slots', () => vaLuoi(grid, Deck.state.slots, view));
  Deck.on('slot', slot => cardOf(slot.id)?.update(slot));
  Deck.on('playing', () => {
    for (const card of cards.values()) card.mark();
  });
  new ResizeObserver(() => grid.classList.toggle('is-narrow', add.offsetWidth < NARROW_PX)).observe(grid);
}
