/*
 * Plays gift notices through a view, one after another. A new notice either joins the waiting list
 * or, when viewer and gift match the visible one, goes straight to show with a larger count. The
 * timer handle doubles as the busy mark: it stays set through the display and the gap, and tbTiep
 * clears it before taking the next.
 */
import type { Clock } from '../../../../common/clock.ts';
import type { JarDrop } from '../../../../types/jar.ts';

export type Notice = Pick<JarDrop, 'nguoi' | 'avatar' | 'ten' | 'anh' | 'soLuong' | 'hang' | 'session'>;

export interface NoticeView {
  show(notice: Notice, durationMs: number, isRepeat: boolean): void;
  hide(): void;
}

const MOST_WAITING = 8;
const GAP_MS = 320;
/** With more than two waiting, notices hurry. */
const HURRIED_MS = 1500;

/** One notice at a time. The same gift of the same viewer adds up while its notice shows. */
export class NoticeQueue {
  private readonly clock: Clock;
  private readonly view: NoticeView;
  private waiting: Notice[] = [];
  private visible: Notice | undefined;
  /** Set while a notice shows, and in the gap after it. */
  private cancelTimer: (() => void) | undefined;
  private durationMs = 0;
  private isOn = false;

  constructor(clock: Clock, view: NoticeView) {
    this.clock = clock;
    this.view = view;
  }

  configure(isOn: boolean, seconds: number): void {
    this.isOn = isOn;
    // Zero or NaN falls back to four seconds, so 0 does not mean "no time at all".
    this.durationMs = (seconds || 4) * 1000;
  }

  thongBao(notice: Notice): void {
    if (!this.isOn) return;
    const { visible } = this;
    if (visible?.nguoi === notice.nguoi && visible.ten === notice.ten) {
      this.show({ ...visible, soLuong: visible.soLuong + (notice.soLuong || 1) }, this.durationMs, true);
      return;
    }
    this.waiting.push(notice);
    // The ninth waiting notice pushes out the oldest.
    if (this.waiting.length > MOST_WAITING) this.waiting.shift();
    if (!this.cancelTimer) this.tbTiep();
  }

  drop(isDropped: (notice: Notice) => boolean): void {
    this.waiting = this.waiting.filter(notice => !isDropped(notice));
  }

  private tbTiep(): void {
    this.cancelTimer = undefined;
    const next = this.waiting.shift();
    // The length is taken after the shift: of four waiting, three remain and the notice is
    // hurried; of three, two remain and it gets its full time.
    if (next) this.show(next, this.waiting.length > 2 ? HURRIED_MS : this.durationMs, false);
  }

  private show(notice: Notice, durationMs: number, isRepeat: boolean): void {
    // A repeat replaces a notice that still shows; its old timer would otherwise hide the new one
    // too early.
    this.cancelTimer?.();
    this.visible = notice;
    this.cancelTimer = this.clock.after(durationMs, () => {
      this.visible = undefined;
      this.cancelTimer = this.clock.after(GAP_MS, () => this.tbTiep());
      this.view.hide();
    });
    this.view.show(notice, durationMs, isRepeat);
  }
}
