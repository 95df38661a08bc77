/*
 * Keeps a second rendering of a gift board in step with the original, so that a looping scroll can
 * show the copy where the board ends. Mutations anywhere in the board ask for a sync, the requests
 * are gathered by a timer, and the sync then compares both boards place by place. A place is
 * cloned anew only when its identity differs; otherwise just classes, texts and styles are carried
 * over.
 */
import { systemClock } from '../../../common/clock.ts';
import { coalesce } from '../../../common/timers.ts';
import { el } from '../../shared/lib/dom.ts';
import { rewindAnimations } from '../../shared/lib/restart-animation.ts';

/** A timer, not an animation frame: OBS stops the frames of a hidden source. */
const SYNC_MS = 50;

/** What gifts never change in a place. */
const identityOf = (place: Element): string =>
  [
    place.classList[0],
    place.getAttribute('data-id'),
    place.querySelector('img')?.src,
    place.querySelector('.qo-nhan')?.outerHTML,
  ].join('\n');

/** Replacing whole cells would restart their animations. */
function copyChanges(place: Element, twin: Element): void {
  twin.className = place.className;
  for (const selector of ['.qo-so', '.qo-cong', '.qo-dem', '.qo-dem-day']) {
    const [from, to] = [place, twin].map(cell => cell.querySelector<HTMLElement>(selector));
    if (!from || !to) continue;
    to.className = from.className;
    // An element with children gets only its class and style, since setting textContent would wipe
    // the children out.
    const hasNewText = from.childElementCount === 0 && to.textContent !== from.textContent;
    if (hasNewText) to.textContent = from.textContent;
    // Leaves a running animation alone when the sync was caused by some other cell.
    if (!hasNewText && to.style.cssText === from.style.cssText) continue;
    to.style.cssText = from.style.cssText;
    rewindAnimations(to);
  }
}

/** A board that scrolls in a loop is followed by a copy, which glows and counts like the board itself. */
export class LoopCopy {
  readonly copy = el('div', { attrs: { 'aria-hidden': 'true' } });
  readonly strip = el('div', { className: 'qua-dai' });
  private readonly board: HTMLElement;
  private readonly sync = coalesce(systemClock, SYNC_MS, 'gift board', () => this.dongBoSao());
  private readonly changes = new MutationObserver(() => this.sync.request());

  constructor(board: HTMLElement) {
    this.board = board;
    board.replaceWith(this.strip);
    this.strip.append(board, this.copy);
    // Only the board is watched, so what the sync writes into the copy cannot call for another
    // sync.
    this.changes.observe(board, { subtree: true, childList: true, attributes: true, characterData: true });
    this.dongBoSao();
  }

  undo(): void {
    this.changes.disconnect();
    this.sync.cancel();
    this.strip.replaceWith(this.board);
  }

  private dongBoSao(): void {
    const { board, copy } = this;
    copy.className = `${board.className} qua-bang-sao`;
    // Just this one property, because BoardScroll keeps the seam's margin in the same inline
    // style.
    copy.style.gridTemplateColumns = board.style.gridTemplateColumns;
    while (copy.childElementCount > board.childElementCount) copy.lastElementChild?.remove();
    for (const [index, place] of [...board.children].entries()) {
      const twin = copy.children[index];
      if (!twin) copy.append(place.cloneNode(true));
      else if (identityOf(twin) !== identityOf(place)) twin.replaceWith(place.cloneNode(true));
      else copyChanges(place, twin);
    }
  }
}
