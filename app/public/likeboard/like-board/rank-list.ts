/*
 * Keeps one row element for each viewer and moves a window of five rows down the list. Drawing
 * removes the rows of those who left, adds or refreshes the others and pulls the offset back into
 * range. It neither starts nor stops the scroll timer, so setScrolling has to be called after it
 * when the number of rows may have changed.
 */
import { systemClock } from '../../../common/clock.ts';
import { rankMark } from '../../../common/likeboard/podium.ts';
import { every } from '../../../common/timers.ts';
import type { RankedViewer } from '../../../types/likeboard.ts';
import { el } from '../../shared/lib/dom.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { type PreviousRanks, ViewerFields } from './viewer-fields.ts';

const VISIBLE_ROWS = 5;
/**
 * The list shifts by this much for each row, so a row together with its gap must be exactly this
 * high.
 */
const ROW_STEP_PX = 32;
const SCROLL_STEP_MS = 3000;
const ENTER_MS = 500;
const CLIMB_MS = 900;
/** Neighbours swap places all the time; that is no news. */
const NOTABLE_CLIMB = 2;

function buildRow() {
  const fields = new ViewerFields('row');
  const medal = el('span', { className: 'medal' });
  return {
    fields,
    medal,
    element: el('div', { className: 'row' }, medal, fields.photo, fields.name, fields.likes),
  };
}

export class RankList {
  /** The first row in view. */
  offset = 0;
  /**
   * Keyed by viewer id, so a viewer keeps the same element through changes of rank.
   */
  private readonly rows = new Map<string, ReturnType<typeof buildRow>>();
  private readonly hint = el('div', { className: 'list-hint' }, 'Chưa có ai thả tim…');
  private readonly list: HTMLElement;
  private readonly onScroll: () => void;
  private stopScrolling: (() => void) | undefined;

  constructor(list: HTMLElement, onScroll: () => void) {
    this.list = list;
    this.onScroll = onScroll;
    list.append(this.hint);
  }

  draw(top: RankedViewer[], previous: PreviousRanks): void {
    for (const [id, { element, fields }] of this.rows) {
      if (top.some(viewer => viewer.id === id)) continue;
      fields.clear();
      element.remove();
      this.rows.delete(id);
    }
    for (const [index, viewer] of top.entries()) this.drawRow(viewer, index, previous);
    this.hint.hidden = top.length > 0;
    // With nine rows the offset can be 4; if six remain, the last offset is 1 and the window moves
    // back to it.
    this.scrollTo(Math.min(this.offset, this.lastOffset));
  }

  /** A list that fits its window, or that nobody sees, has no timer. */
  setScrolling(isSeen: boolean): void {
    if (isSeen && this.lastOffset > 0) {
      // A running timer is kept, so frequent draws do not put off the next step.
      this.stopScrolling ??= every(systemClock, SCROLL_STEP_MS, 'like board', () => {
        // Eight rows give the offsets 0, 1, 2, 3 and then 0 again.
        this.scrollTo((this.offset + 1) % (this.lastOffset + 1));
        // Called after the move, so that the listener reads the new offset.
        this.onScroll();
      });
      return;
    }
    // The offset stays, and scrolling later goes on from the same row.
    this.stopScrolling?.();
    this.stopScrolling = undefined;
  }

  private get lastOffset(): number {
    return Math.max(0, this.rows.size - VISIBLE_ROWS);
  }

  private scrollTo(offset: number): void {
    this.offset = offset;
    this.list.style.transform = `translateY(${-offset * ROW_STEP_PX}px)`;
  }

  private drawRow(viewer: RankedViewer, index: number, previous: PreviousRanks): void {
    const { id, rank } = viewer;
    // Without previous ranks the whole list is being filled for the first time, and the rows
    // appear without their entrance.
    const { element, medal, fields } = this.rows.get(id) ?? this.addRow(id, previous !== null);
    // Moving an element would restart its animations.
    element.style.order = String(index);
    element.dataset['rank'] = String(rank);
    medal.textContent = rankMark(rank);
    fields.show(viewer);
    // From 5 to 3 is a climb of 2 and animates; from 5 to 4 does not. Without an earlier rank the
    // difference is 0.
    if ((previous?.get(id) ?? rank) - rank >= NOTABLE_CLIMB) restartAnimation(element, 'rank-up', CLIMB_MS);
  }

  private addRow(id: string, isArrival: boolean) {
    const row = buildRow();
    this.rows.set(id, row);
    this.list.append(row.element);
    if (isArrival) restartAnimation(row.element, 'row-enter', ENTER_MS);
    return row;
  }
}
