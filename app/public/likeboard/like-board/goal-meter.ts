/*
 * Draws the total of likes, the progress bar and the goal line. A reached goal takes over the bar
 * and the line for 1.7 seconds, while the total goes on counting. Standings that come meanwhile
 * are kept, and the latest of them are drawn when the celebration ends.
 */
import { CountUp } from '../../shared/lib/count-up.ts';
import { byId } from '../../shared/lib/dom.ts';
import { goalLine, percentOf } from '../../shared/lib/like-texts.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { NO_STANDINGS, type Standings } from './sample.ts';
import { COUNTING } from './viewer-fields.ts';

const CELEBRATION_MS = 1700;

/** The bar, the room's total and the goal line. */
export class GoalMeter {
  private readonly fill = byId('progress-fill');
  private readonly line = byId('goal-text');
  private readonly total = new CountUp(byId('total'), COUNTING);
  private standings = NO_STANDINGS;
  private celebration: ReturnType<typeof setTimeout> | undefined;

  draw(standings: Standings, atOnce: boolean): void {
    this.standings = standings;
    if (atOnce) this.total.set(standings.totalLikes);
    else this.total.to(standings.totalLikes);
    if (this.celebration === undefined) this.drawGoal();
  }

  celebrate(goal: number): void {
    this.fill.style.width = '100%';
    this.line.textContent = `🎉 Đạt mục tiêu ${formatNumber(goal)} tim!`;
    restartAnimation(byId('board'), 'goal-hit', CELEBRATION_MS);
    // A second goal during a celebration gets its full time, instead of being cut off by the first
    // timer.
    clearTimeout(this.celebration);
    this.celebration = setTimeout(() => {
      // An undefined handle means that no celebration runs; left set, it would keep draw from
      // touching the goal line again.
      this.celebration = undefined;
      this.drawGoal();
    }, CELEBRATION_MS);
  }

  private drawGoal(): void {
    this.fill.style.width = percentOf(this.standings.progress);
    this.line.textContent = goalLine(this.standings.goal);
  }
}
