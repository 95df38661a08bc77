/*
 * Draws the open list as a grid of buttons in which child number i stands for `list.o[i]`.
 * `veLuoi` is the way in: it rebuilds the buttons only when the list's signature changes, then
 * writes the totals and the selection onto those present. Clicks and drops do not alter the grid
 * themselves. They go out through `parts`, and their effect shows when `veLuoi` is called with the
 * new state.
 */
import { cellNumber, cellText } from '../../../common/layers/cells.ts';
import type { GiftCell, GiftList, OverlayLayersState } from '../../../types/layers.ts';
import { byId, el, rebuild, setText } from '../../shared/lib/dom.ts';
import { picture } from '../../shared/lib/picture.ts';
import { isTouched, whenUntouched } from '../../shared/lib/touched.ts';
import { dinhDang } from '../../shared/lib/vietnamese.ts';
import type { ListParts } from './list-parts.ts';
import { withSwapped } from './reshape.ts';

/** The page's copy of the open list: "+" places a gift, a click selects a cell, a drag moves it. */
export class SlotGrid {
  private readonly grid = byId('ds-luoi');
  private readonly parts: ListParts;
  /** What the elements were built from: new totals must not take a dragged one away. */
  private chuKyLuoi = '';
  /**
   * Set only while a gift of this grid is being dragged, which lets the slots ignore any other
   * drag.
   */
  private draggedId: string | null = null;

  constructor(parts: ListParts) {
    this.parts = parts;
  }

  veLuoi(list: GiftList, state: OverlayLayersState): void {
    // Totals and selection are left out because they can be written onto existing buttons. The
    // list id is included since the drop handlers hold it: two lists with equal slots still need
    // their own buttons.
    const signature = JSON.stringify([list.id, list.kieu, list.cot, list.o]);
    if (signature !== this.chuKyLuoi) {
      // The press that leaves the label field also saves it; the answer must not take the pressed slot away.
      if (isTouched(this.grid)) {
        // Returning before the new signature is stored keeps the difference, so the later draw
        // still rebuilds. The totals are skipped too, as the present buttons may not match the new
        // slots by index.
        whenUntouched(this.grid, () => this.parts.store.veTatCa());
        return;
      }
      this.chuKyLuoi = signature;
      this.rebuild(list);
    }
    for (const [index, cell] of list.o.entries()) {
      const button = this.grid.children[index];
      // An empty slot has no total and cannot be selected.
      if (!cell || !button) continue;
      setText(button.querySelector('.ds-o-so'), dinhDang(cellNumber(state, cell.id)));
      button.classList.toggle('dang-chon', cell.id === this.parts.sections.oDangChon);
    }
  }

  private rebuild(list: GiftList): void {
    const slots = list.o.map((cell, cho) => {
      const slot = cell ? this.cellButton(cell) : this.emptyButton(list.id, cho);
      this.takeDrops(slot, list.id, cho);
      return slot;
    });
    // The old buttons are about to go, and a drag begun on one of them must not carry over to the
    // new slots.
    this.draggedId = null;
    // Replaces the whole class, so that of the previous kind does not remain.
    this.grid.className = list.kieu;
    this.grid.style.setProperty('--columns', String(list.cot));
    rebuild(this.grid, slots);
  }

  private emptyButton(ds: string, cho: number): HTMLElement {
    const onclick = () => this.parts.moKhoQua({ ds, cho });
    return el('button', { type: 'button', className: 'ds-cho', title: 'Đặt quà vào chỗ này', onclick }, '+');
  }

  private cellButton(cell: GiftCell): HTMLElement {
    const button = el(
      'button',
      {
        type: 'button',
        className: cell.vang ? 'ds-o vang' : 'ds-o',
        title: cell.nhan ? `${cell.ten} — ${cell.nhan}` : cell.ten,
        draggable: true,
        onclick: () => this.parts.sections.chonO(cell.id),
      },
      el('span', { className: 'lp-anh' }, picture(cell.anh)),
      el('span', { className: 'ds-o-chu' }, cellText(cell)),
      el('span', { className: 'ds-o-so' }),
    );
    // The id is kept in the field because browsers do not let a page read the dragged data during
    // dragover.
    button.ondragstart = ({ dataTransfer }) => {
      this.draggedId = cell.id;
      button.classList.add('dang-keo');
      dataTransfer!.effectAllowed = 'move';
      dataTransfer!.setData('text/plain', cell.id);
    };
    button.ondragend = () => {
      this.draggedId = null;
      button.classList.remove('dang-keo');
      this.markTarget(null);
    };
    return button;
  }

  private takeDrops(slot: HTMLElement, listId: string, index: number): void {
    // Cancelling dragover is what makes an element accept a drop. For a drag from elsewhere the
    // event is left alone, so the browser keeps its own behaviour.
    slot.ondragover = event => {
      if (!this.draggedId) return;
      event.preventDefault();
      this.markTarget(slot);
    };
    slot.ondrop = event => {
      const { draggedId } = this;
      event.preventDefault();
      // The two slots change places: A dragged to index 2 of [A, B, null] gives [null, B, A]. A
      // drop on its own slot, or of a gift that has since left the list, saves nothing.
      if (draggedId) this.parts.edits.suaDs(listId, list => withSwapped(list, draggedId, index));
    };
  }

  private markTarget(target: HTMLElement | null): void {
    // Passes over all slots, so at most one is marked; null clears the mark.
    for (const slot of this.grid.children) slot.classList.toggle('dich', slot === target);
  }
}
