/*
 * Draws one gift list into its block as a grid, with a cell view or an empty place at each
 * position. Cell views come from the scene and are not owned here; empty places, the last gold
 * choice and the scrolling are kept between draws. A draw puts the places in order first and then
 * hands the list to the scrolling, if there is any.
 */
import { cellNumber, cellsOf } from '../../../common/layers/cells.ts';
import type { GiftList, OverlayLayersState } from '../../../types/layers.ts';
import { el } from '../../shared/lib/dom.ts';
import { arrange } from '../../shared/lib/keyed-list.ts';
import type { CellView } from './cell.ts';
import { tinhVang } from './gold.ts';
import { BoardScroll } from './scroll.ts';

export interface BoardScene {
  state: OverlayLayersState;
  isLive: boolean;
  viewOf(cellId: string): CellView;
}

/** One gift list as a grid of places. */
export class GiftBoard {
  private readonly element: HTMLElement;
  private readonly editing: boolean;
  /**
   * Indexed by place and filled on demand, so it has gaps where cells stand.
   */
  private readonly emptyPlaces: HTMLElement[] = [];
  private gold: string[] = [];
  private scroll: BoardScroll | undefined;

  constructor(element: HTMLElement, editing: boolean) {
    this.element = element;
    this.editing = editing;
  }

  veDs(list: GiftList, scene: BoardScene): void {
    const { element } = this;
    // A list without cells is not due even while live. In edit mode the block shows regardless, so
    // that its empty places can be clicked.
    const isDue = cellsOf(list).length > 0 && (scene.isLive || scene.state.config.qua.hienKhi !== 'live');
    element.className = `qua-bang kieu-${list.kieu}`;
    element.hidden = !this.editing && !isDue;
    element.style.gridTemplateColumns = `repeat(${list.cot}, max-content)`;
    // The previous choice goes in along with the new state, so it has to outlive the draw.
    this.gold = tinhVang(list, scene.state, this.gold);
    const places = list.o.map((_, index) => this.drawPlace(list, index, scene));
    // Renewed on each draw, because a reused cell view may stand at another index now.
    for (const [index, place] of places.entries()) place.dataset['cho'] = String(index);
    arrange(element, places);
    // Forgets the empty places beyond the end of a list that has become shorter.
    this.emptyPlaces.length = places.length;
    if (list.cuon === 'tat') this.stopScrolling();
    else this.scroll ??= new BoardScroll(element, this.editing);
    this.scroll?.datCuon(list);
  }

  stopScrolling(): void {
    this.scroll?.undo();
    this.scroll = undefined;
  }

  private drawPlace(list: GiftList, index: number, { state, viewOf }: BoardScene): HTMLElement {
    const cell = list.o[index];
    if (!cell) {
      const title = this.editing ? 'Bấm để đặt quà vào chỗ này' : '';
      this.emptyPlaces[index] ??= el('div', { className: 'qo-trong', title });
      return this.emptyPlaces[index];
    }
    const view = viewOf(cell.id);
    const isGold = this.gold.includes(cell.id);
    view.draw({ cell, list, options: state.config.qua, isGold, number: cellNumber(state, cell.id) });
    return view.element;
  }
}
