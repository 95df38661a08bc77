/*
 * Shows cards one after another in a fixed element of the page. A new card goes into a single
 * waiting slot; from there it is drawn, hidden after 4.5 s, and the slot is looked at again 0.4 s
 * later. The timer doubles as the busy flag: while it is set, an offered card just replaces the
 * one waiting.
 */
import type { LikeCard } from '../../../types/likeboard.ts';
import { byId } from '../../shared/lib/dom.ts';
import { setImage, TRANSPARENT_PIXEL } from '../../shared/lib/picture.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

const SHOWN_MS = 4500;
const PAUSE_MS = 400;

/** "Vua Tap Tap": one card at a time, and of those that come meanwhile only the latest. */
export class StreakCard {
  private readonly element = byId('milestone');
  private readonly photo = byId<HTMLImageElement>('milestone-avatar');
  private waiting: LikeCard | undefined;
  /** Runs while a card is shown or leaving. */
  private timer: ReturnType<typeof setTimeout> | undefined;

  offer(card: LikeCard): void {
    this.waiting = card;
    if (this.timer === undefined) this.showNext();
  }

  dismiss(): void {
    clearTimeout(this.timer);
    this.waiting = undefined;
    this.element.classList.remove('show');
    this.showNext();
  }

  private showNext(): void {
    const card = this.waiting;
    // When no card is waiting, the timer stays undefined, so the next offer is shown at once.
    this.waiting = this.timer = undefined;
    setImage(this.photo, card?.avatar, TRANSPARENT_PIXEL);
    if (!card) return;
    byId('milestone-name').textContent = card.name;
    byId('milestone-mult').textContent = `x${Math.max(1, card.multiplier)}`;
    byId('milestone-desc').textContent = `Tap liên tục ${formatNumber(card.burst || card.threshold)} tim`;
    this.element.classList.add('show');
    this.timer = setTimeout(() => {
      this.element.classList.remove('show');
      this.timer = setTimeout(() => this.showNext(), PAUSE_MS);
    }, SHOWN_MS);
  }
}
