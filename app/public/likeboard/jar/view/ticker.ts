/*
 * Shows donors one at a time on a single line and moves on every 3.2 seconds. New data starts the
 * timer when there is someone to show and stops it when the list is empty. In between it only
 * replaces the list, and redraws the current line in place if the same name still holds that
 * position.
 */
import type { JarDonor } from '../../../../types/jar.ts';
import { byId, el } from '../../../shared/lib/dom.ts';
import { coinsOf } from './faces.ts';

const CHAY_GIAY = 3.2;
/**
 * Looked up by hang - 1; a hang of 4 finds nothing and is written as "#4".
 */
const MEDALS = ['🥇', '🥈', '🥉'];

/** The line under the jar, which names the ten best donors in turn. */
export class Ticker {
  private readonly box = byId('hu-chay');
  private readonly line = byId('hu-chay-dong');
  private donors: readonly JarDonor[] = [];
  private position = -1;
  private shownName: string | undefined;
  private timer: ReturnType<typeof setInterval> | undefined;

  /** A new order is read at the next line, so a busy room does not keep jumping back to the first. */
  veChay(donors: readonly JarDonor[], isSample: boolean): void {
    this.donors = donors;
    this.box.hidden = donors.length === 0;
    this.box.classList.toggle('mau', isSample);
    const current = donors[this.position];
    if (donors.length === 0) this.stop();
    else if (this.timer === undefined) this.start();
    else if (current && current.ten === this.shownName) this.veDongChay(current);
  }

  private start(): void {
    this.timer = setInterval(() => this.chayTiep(), CHAY_GIAY * 1000);
    // An interval first fires after a full period, so the first line is drawn by hand.
    this.chayTiep();
  }

  private stop(): void {
    clearInterval(this.timer);
    this.timer = this.shownName = undefined;
    // The next start adds one and so begins at index 0.
    this.position = -1;
  }

  private chayTiep(): void {
    // Starts over at the end, and also when the list has shrunk: from position 7 with three donors
    // left, 8 is out of range and 0 follows.
    this.position = this.position + 1 < this.donors.length ? this.position + 1 : 0;
    this.veDongChay(this.donors[this.position]!);
    this.line.animate(
      { transform: ['translateY(100%)', 'none'], opacity: [0, 1] },
      { duration: 450, easing: 'ease-out' },
    );
  }

  private veDongChay({ hang, ten, giaTri }: JarDonor): void {
    this.shownName = ten;
    this.line.replaceChildren(
      el('span', {}, MEDALS[hang - 1] ?? `#${hang}`),
      el('span', { className: 'hu-chay-ten' }, ten),
      el('span', { className: 'hu-chay-xu' }, ...coinsOf(giaTri)),
    );
  }
}
