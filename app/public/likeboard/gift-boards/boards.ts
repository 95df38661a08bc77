/*
 * Keeps a board for each block element and a view for each cell id, and carries them from one
 * state to the next. Each draw fills fresh maps, taking over what still applies, then discards
 * what only the old maps hold. Socket reports of effect times go straight to the cells, while a
 * change of connection draws the last state again.
 */
import type { OverlayLayersState } from '../../../types/layers.ts';
import { isLiveAfter } from '../../shared/lib/reader-status.ts';
import type { BoardLookup, GiftBoardsBlock, OverlayPage } from '../host/blocks.ts';
import { GiftBoard } from './board.ts';
import { CellView } from './cell.ts';

/** The gift lists on air: menus of gifts whose cells count and light up. */
export class GiftBoards implements GiftBoardsBlock {
  private readonly editing: boolean;
  private boards = new Map<HTMLElement, GiftBoard>();
  private cells = new Map<string, CellView>();
  private isLive = false;
  private state: OverlayLayersState | undefined;
  private lookup: BoardLookup = () => undefined;

  constructor({ socket, editing }: OverlayPage) {
    this.editing = editing;
    socket.on('qua-dem', ({ ds = [] }) => {
      for (const cell of this.cells.values()) cell.takeEffectTimes(ds);
    });
    socket.on('connection-status', ({ status }) => {
      this.isLive = isLiveAfter(status, this.isLive);
      // Whether a list shows can depend on being live, so the last state is drawn again; before
      // the first state there is nothing to draw.
      if (this.state) this.ve(this.state);
    });
  }

  ve(state: OverlayLayersState, lookup = this.lookup): void {
    this.state = state;
    this.lookup = lookup;
    const { boards, cells } = this;
    this.boards = new Map();
    this.cells = new Map();
    // Moves a known view into the new map or makes one. A cell that changes lists keeps its view,
    // and with it a running animation.
    const viewOf = (id: string) => {
      const view = cells.get(id) ?? new CellView();
      this.cells.set(id, view);
      return view;
    };
    for (const list of state.config.danhSach) {
      const element = lookup(list.id);
      // A list without an element is skipped, so its cells count as gone below.
      if (!element) continue;
      const board = boards.get(element) ?? new GiftBoard(element, this.editing);
      this.boards.set(element, board);
      board.veDs(list, { state, isLive: this.isLive, viewOf });
    }
    // Only after the last list is drawn is it known which cells are left over.
    for (const [id, cell] of cells) if (!this.cells.has(id)) cell.remove();
    for (const [element, board] of boards) if (!this.boards.has(element)) board.stopScrolling();
  }

  thu(id: string): void {
    this.phan(id)?.nhanQua();
  }

  phan(id: string): CellView | undefined {
    return this.cells.get(id);
  }

  dsCua(id: string): string | undefined {
    return this.phan(id)?.listId;
  }

  veLaiChu(id: string, text: string | null): void {
    const label = this.phan(id)?.label;
    // Null draws the label's current text again, which undoes what was typed over it.
    label?.veChu(text ?? label.text);
  }
}
