/*
 * Shows one gift cell: its picture, label, count, glow and time bar. A draw compares the new look
 * with the last one and turns a higher count into a bounce and a floating gain. Reports of effect
 * times arrive separately and run the bar. Glow and bar share one timer, so whichever step sets it
 * last decides when both go out.
 */
import { cellText } from '../../../common/layers/cells.ts';
import type { GiftCell, GiftList, GiftListOptions } from '../../../types/layers.ts';
import type { GiftTime } from '../../../types/playback.ts';
import { CountUp } from '../../shared/lib/count-up.ts';
import { el } from '../../shared/lib/dom.ts';
import { showPicture } from '../../shared/lib/picture.ts';
import { restartAnimation, rewindAnimations, stopAnimation } from '../../shared/lib/restart-animation.ts';
import { dinhDang } from '../../shared/lib/vietnamese.ts';
import { CellLabel } from './label.ts';
import { barAfter, reportFor, type TimeBar } from './time-bar.ts';

const COUNT_MS = 700;
const BOUNCE_MS = 800;
const FLOAT_MS = 1400;
const AFTERGLOW_MS = 600;
/** How long after its due end a bar goes by itself, should the last report never come. */
const LOST_REPORT_MS = 15_000;

const part = (className: string, ...children: Node[]) => el('div', { className }, ...children);

export interface CellLook {
  cell: GiftCell;
  list: GiftList;
  options: GiftListOptions;
  isGold: boolean;
  number: number;
}

/** One gift of a board. It lives as long as its id is in some list, so no redraw cuts an animation. */
export class CellView {
  readonly label = new CellLabel();
  private readonly picture = part('qo-anh');
  private readonly pill = part('qo-so');
  private readonly plus = part('qo-cong');
  private readonly barFill = part('qo-dem-day');
  private readonly barTrack = part('qo-dem', this.barFill);
  /**
   * Built from the parts above, which therefore have to be declared first.
   */
  readonly element = part(
    'qo',
    part('qo-than', part('qo-nen'), part('qo-vang'), part('qo-vien')),
    this.picture,
    this.pill,
    this.label.element,
    this.plus,
    this.barTrack,
  );
  private readonly count = new CountUp(this.pill, { durationMs: COUNT_MS, format: dinhDang });
  private look: CellLook | undefined;
  private bar: TimeBar | null = null;
  /** Ends the glow, and a bar with it. */
  private timer: ReturnType<typeof setTimeout> | undefined;

  get listId(): string | undefined {
    return this.look?.list.id;
  }

  draw(look: CellLook): void {
    const { cell, list, options, isGold, number } = look;
    const before = this.look;
    this.look = look;
    // Written once, as a view serves a single id for its whole life.
    if (!before) this.element.dataset['id'] = cell.id;
    showPicture(this.picture, cell.anh);
    // The label is left alone unless its text or the kind of list has changed.
    if (cellText(cell) !== this.label.text || list.kieu !== before?.list.kieu)
      this.label.veChu(cellText(cell));
    this.element.classList.toggle('vang', isGold);
    if (!options.hieuUng) this.tatChay();
    // Also true on the first draw, when there is no earlier look. The number is then set without
    // counting, and a gain measured between two different ways of counting is not celebrated.
    if (options.so !== before?.options.so) {
      this.count.set(number);
      return;
    }
    this.count.to(number);
    // Going from 12 to 15 floats +3; a number that falls just counts to its new value.
    if (number > before.number && options.hieuUng) this.nhanQua(number - before.number);
  }

  /** Without a gain the number and "+N" stay as they are. */
  nhanQua(gain?: number): void {
    restartAnimation(this.element, 'nhan-qua', BOUNCE_MS);
    if (gain) {
      this.plus.textContent = `+${dinhDang(gain)}`;
      restartAnimation(this.plus, 'bay', FLOAT_MS);
    }
    // A bar already governs how long the glow lasts, and this shorter or longer time must not
    // replace it.
    if (!this.bar) this.glowFor((this.look?.options.sangGiay ?? 8) * 1000);
  }

  takeEffectTimes(reports: readonly GiftTime[]): void {
    // With effects off there is no report to follow, whatever has arrived.
    const report = this.look?.options.hieuUng ? reportFor(this.look.cell, reports) : undefined;
    const bar = barAfter(this.bar, report, performance.now());
    if (!bar && !this.bar) return;
    this.chayDem(bar);
    // With 20 seconds remaining the timer is set to 35, and each further report sets it anew. When
    // the bar has just ended, a short afterglow remains.
    this.glowFor(bar ? bar.remainingMs + LOST_REPORT_MS : AFTERGLOW_MS);
    // Comes after the bar is stored, so the bounce leaves the glow time alone. No gain is passed,
    // as a refill says nothing about the count.
    if (bar?.refilled && bar.runningMs === 0) this.nhanQua();
  }

  remove(): void {
    // Otherwise the timer would still fire for a cell that has left the board.
    clearTimeout(this.timer);
    stopAnimation(this.element, 'nhan-qua');
    stopAnimation(this.plus, 'bay');
    this.count.stop();
    this.label.stop();
    this.element.remove();
  }

  private chayDem(bar: TimeBar | null): void {
    this.bar = bar;
    this.barTrack.classList.toggle('hien', bar !== null);
    // Without a bar the comparison is with undefined, so the mark goes too.
    this.element.classList.toggle('cho-luot', bar?.runningMs === 0);
    if (!bar) return;
    const { fullMs, remainingMs, runningMs } = bar;
    // Shares of the full time: with 30 seconds full, 20 remaining and 5 running, the fill goes
    // from about 0.67 to 0.5 in 5 seconds. With nothing running both ends are equal and the bar
    // stands still.
    const [from, to] = [remainingMs / fullMs, (remainingMs - runningMs) / fullMs];
    this.barFill.style.cssText = `--from: ${from}; --to: ${to}; animation-duration: ${runningMs}ms`;
    // A new duration does not start a running CSS animation over, so the fill is rewound for its
    // new span.
    rewindAnimations(this.barFill);
  }

  private glowFor(durationMs: number): void {
    this.element.classList.add('chay');
    // One timer at a time: an earlier end must not cut a newer glow short.
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.tatChay(), durationMs);
  }

  private tatChay(): void {
    clearTimeout(this.timer);
    this.chayDem(null);
    this.element.classList.toggle('chay', false);
  }
}
