/*
 * Shows a card for the viewer whose likes come in a streak. Each combo message puts off the
 * closing timer, then either bounces the number of the open card or builds a new card when the key
 * differs. The card is placed inside the board when that is large enough on screen, and above the
 * wooden fish otherwise. Opening a card may also sound a knock, which is held back when the last
 * one was too recent.
 */
import { soNguyen } from '../../../common/clean.ts';
import { PLAIN_TITLE } from '../../../common/donations/merit.ts';
import { clamp, roundTo } from '../../../common/numbers.ts';
import type { TempleEffect } from '../../../types/temple.ts';
import { frameSize } from '../../shared/lib/dom.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { soVN } from '../page/figures.ts';
import { type Spot, spotOf } from '../page/fit.ts';
import { bold, div, vongAnh } from '../page/parts.ts';
import { putAt } from '../page/placement.ts';
import type { PageState } from '../page/state.ts';
import type { Speakers } from '../sound/speakers.ts';

/** Test effects carry `boi`, live ones a key and a break. */
type Combo = TempleEffect<'combo-mo'> & { khoa?: string; ngatMs?: number; boi?: number };

const LEAVE_MS = 400;
const KNOCK_GAP_MS = 3000;
const SMALLEST_BOARD = 40;
const BOARD_MARGINS = 28;
const EDGE = 8;

/** The card of the viewer who is on a streak of likes. */
export class ComboCard {
  private readonly box: HTMLElement;
  private readonly board: HTMLElement;
  private readonly state: PageState;
  private readonly speakers: Speakers;
  private readonly streak = bold('');
  private readonly total = div('combo-total');
  private readonly times = div('gilded');
  private comboKhoa: string | null = null;
  private comboAmLuc = Number.NEGATIVE_INFINITY;
  /**
   * One slot for both the closing timer and the hiding that follows it, so a new combo cancels
   * whichever is pending.
   */
  private cancelTimer: (() => void) | undefined;

  constructor(box: HTMLElement, board: HTMLElement, state: PageState, speakers: Speakers) {
    this.box = box;
    this.board = board;
    this.state = state;
    this.speakers = speakers;
  }

  nhanComboMo(combo: Combo): void {
    if (!this.state.takesLikes) return;
    this.cancelTimer?.();
    this.cancelTimer = this.state.clock.after(soNguyen(combo.ngatMs || 4000, 1500, 8000, 4000), () =>
      this.tatCombo(),
    );
    const key = combo.khoa || combo.ten;
    // While a card is leaving, comboKhoa is already null. The same viewer then gets a new card
    // instead of a bounce on the one that fades.
    if (key === this.comboKhoa) restartAnimation(this.times, 'bounced', 280);
    else this.open(combo);
    this.comboKhoa = key;
    this.streak.textContent = `${soVN(combo.chuoi)} cái`;
    this.times.textContent = `×${soVN(combo.chuoi || combo.boi || 1)}`;
    // A viewer outside the like board's Top comes with a total of 0.
    if (combo.tong > 0) this.total.textContent = `tổng ${soVN(combo.tong)} tim buổi này`;
    // Comes after the texts and after open has unhidden the box, since the placement measures the
    // card's size.
    this.datViTriCombo();
  }

  datViTriCombo(): void {
    if (!this.box.hidden) putAt(this.box, this.insideBoard() ?? this.aboveFish());
  }

  private open(combo: Combo): void {
    // The element is reused from card to card. Without this, a viewer with a total of 0 would show
    // the previous viewer's figure.
    this.total.textContent = '';
    const words = div(
      '',
      div('combo-label', '🪵 COMBO GÕ MÕ'),
      div('combo-name one-line', combo.ten || PLAIN_TITLE),
      div('combo-line', 'đang gõ liên tục ', this.streak),
      this.total,
    );
    const card = div('combo', vongAnh(combo.ten, combo.avatar), words, div('combo-times', this.times));
    card.style.setProperty('zoom', `${this.state.coHu('combo-mo')}`);
    this.box.replaceChildren(card);
    this.box.hidden = false;
    const now = this.state.clock.steady();
    // The gap is counted between knocks of all cards, and exactly 3000 ms is still too soon. The
    // starting value of minus infinity lets the first one through.
    if (!combo.amThanh || now - this.comboAmLuc <= KNOCK_GAP_MS) return;
    this.comboAmLuc = now;
    this.speakers.knock(combo);
  }

  private tatCombo(): void {
    this.comboKhoa = null;
    this.box.firstElementChild?.classList.add('leaving');
    this.cancelTimer = this.state.clock.after(LEAVE_MS, () => {
      this.box.hidden = true;
      this.box.replaceChildren();
    });
  }

  private insideBoard(): Spot | null {
    const { left, top, width, height } = this.board.getBoundingClientRect();
    // A hidden board measures 0 by 0 and ends up here as well.
    if (Math.min(width, height) <= SMALLEST_BOARD) return null;
    // The card shrinks to the board's width but is never enlarged: a board of 328 and a card of
    // 400 give 300 / 400 = 0.75.
    const scale = roundTo(clamp((width - BOARD_MARGINS) / this.box.offsetWidth, 0.3, 1), 3);
    // Centres the card at 62% of the board's height. With top 100, height 500 and a card 200 high
    // at scale 0.75, y is 100 + 310 − 75 = 335.
    return { x: left + width / 2, y: top + height * 0.62 - (this.box.offsetHeight * scale) / 2, scale };
  }

  private aboveFish(): Spot {
    const frame = frameSize();
    const { x, y, scale } = spotOf(this.state.khung.moGo, frame);
    // Half the scaled card plus the edge: a card of 400 at scale 0.5 needs 108, so in a frame of
    // 1080 its middle stays between 108 and 972.
    const reach = (this.box.offsetWidth * scale) / 2 + EDGE;
    return {
      x: clamp(x, reach, frame.width - reach),
      y: Math.max(EDGE, y - this.box.offsetHeight * scale * 1.05),
      scale,
    };
  }
}
