/*
 * Turns one strike into a scene: a building under gloom and debris, an attacker, and a plaque with
 * the loss. When the strike carries both a before and an after view, a Damage adds a bar that runs
 * on the page's clock. It shows the state before the strike, waits for the tier's impact time,
 * then moves bar and figures to the target. A merged strike rewrites the loss line at once and
 * passes its newer view to the bar. The scene's stop must be called when the picture goes, or the
 * pending step and the running count would go on without it.
 */
import type { Clock } from '../../../common/clock.ts';
import { randomBetween } from '../../../common/numbers.ts';
import type { TempleConstructionView } from '../../../types/temple.ts';
import { CountUp } from '../../shared/lib/count-up.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { NGHIEP, ptCt, soVN, stageOf } from '../page/figures.ts';
import { art, Bar, div, styled } from '../page/parts.ts';
import {
  firstLine,
  giver,
  inClauses,
  mainPicture,
  many,
  plaque,
  type Scene,
  secondLine,
  thrown,
} from './anatomy.ts';
import type { Strike } from './queue.ts';

const DEBRIS = ['🧱', '🪵', '🍂', '✨'];
const NEXT_STAGE_MS = 900;

/** The construction's bar as it falls under a strike. */
class Damage {
  private readonly label = div('');
  private readonly bar = new Bar();
  private readonly figures = div('figure');
  readonly element = div('damage', this.label, this.bar.element, this.figures);
  private count: CountUp | undefined;
  /**
   * Cancels the step now pending. The impact step puts the next one in its place, so stop reaches
   * whichever is still to come.
   */
  private cancelStep: () => void;
  private target: TempleConstructionView;
  /** The bar shows the target's stage by now; until then a merge only moves the target. */
  private hasLanded = false;

  constructor({ truoc, sau, bac }: Strike, clock: Clock) {
    this.target = sau;
    this.bar.element.classList.add('red');
    this.bar.set(ptCt(truoc));
    this.write(truoc, truoc.xu, truoc.xu, 0);
    this.cancelStep = clock.after(NGHIEP[bac]!.impactMs, () => {
      // Without a loss of stage one movement is enough: from the old percentage and coins straight
      // to the target in 900 ms.
      if (sau.chiSo >= truoc.chiSo) return this.land(ptCt(truoc), truoc.xu, 900);
      // A lost stage takes two movements, because the percentages belong to different stages. From
      // stage 4 to stage 3 the bar first empties and the coins run down to the old stage's own
      // `tu` in 700 ms. At 900 ms, when that count is over, the bar starts again from 100 and the
      // coins from what the lower stage needs for its next one.
      this.bar.chayThanh(ptCt(truoc), 0);
      this.write(truoc, truoc.xu, truoc.tu, 700);
      this.cancelStep = clock.after(NEXT_STAGE_MS, () => this.land(100, sau.tiep?.xu ?? sau.xu, 700));
    });
  }

  merge(after: TempleConstructionView): void {
    // A view of another stage is ignored: gliding to it would mix percentages of two different
    // stages.
    if (after.chiSo !== this.target.chiSo) return;
    const before = this.target;
    this.target = after;
    if (!this.hasLanded) return;
    this.bar.glideTo(ptCt(after));
    this.write(after, before.xu, after.xu, 500);
    restartAnimation(this.bar.element, 'pulsed');
  }

  stop(): void {
    this.cancelStep();
    this.count?.stop();
  }

  private land(fromPercent: number, fromCoins: number, durationMs: number): void {
    this.hasLanded = true;
    // Reads the target and not the view given at the start, so strikes merged before the impact
    // are already counted in this movement.
    this.bar.chayThanh(fromPercent, ptCt(this.target));
    this.write(this.target, fromCoins, this.target.xu, durationMs);
  }

  private write({ ten, tiep }: TempleConstructionView, from: number, to: number, durationMs: number): void {
    this.label.textContent = tiep ? `🏗️ ${ten} → ${tiep.ten}` : `🏯 ${ten}`;
    const format = (coins: number) => (tiep ? `${soVN(coins)} / ${soVN(tiep.xu)} xu` : `${soVN(coins)} xu`);
    // Both counts would write into the same element, so the old one has to stop before the new one
    // starts.
    this.count?.stop();
    this.count = new CountUp(this.figures, { durationMs, format });
    this.count.to(to, from);
  }
}

const lossText = ({ xu, conLai }: Strike): string => `−${soVN(xu)} xu · công trình còn ${soVN(conLai)} xu`;

function collapseLine({ tu, ve, ten }: NonNullable<Strike['sap']>): HTMLElement {
  // With `tu` 5 and `ve` 3 the line speaks of 2 parts lost and names where the fall ended; with 5
  // and 4 it only names the part that fell.
  const what = tu - ve > 1 ? `Sập luôn ${tu - ve} phần, tới ${ten}` : `${ten} sập rồi`;
  return div('collapse-line', ...inClauses(`💥 ${what}! Mau xây lại nha 🙏`));
}

function building(stage: number, className = ''): HTMLElement {
  const name = `cong-trinh-${stageOf(stage)}`;
  return mainPicture(name, `temple ${className}`, className === 'collapsing' && art(name, 'ash'));
}

const debris = (index: number): HTMLElement =>
  thrown(
    div('layer debris', DEBRIS[index % DEBRIS.length]),
    randomBetween(0, 360),
    randomBetween(160, 360),
    randomBetween(1, 1.3),
  );

export function vePhaLon(strike: Strike, clock: Clock): Scene {
  const { bac, sap, ten, chiSo } = strike;
  const { picture, verb, icon, attacker, impactMs } = NGHIEP[bac]!;
  const loss = secondLine(lossText(strike));
  const damage = strike.truoc && strike.sau ? new Damage(strike, clock) : undefined;
  const headline = firstLine(`${icon} Thí chủ `, giver(ten), ` ${verb}!`);
  return {
    className: `karma tier-${bac}`,
    inFront: bac >= 2 && div('full-frame flash'),
    layers: [
      div('layer gloom'),
      styled(div('layer shockwave'), { impact: `${impactMs}ms` }),
      ...(sap ? [building(sap.tu, 'collapsing'), building(sap.ve, 'ruin')] : [building(chiSo)]),
      ...many(14, debris),
      div(`layer attacker ${attacker}`, art(picture), attacker === 'storm' && art(picture, 'lit')),
      plaque(false, '✦ TẠO NGHIỆP ✦', headline, loss, sap && collapseLine(sap), damage?.element),
    ],
    merge(merged) {
      loss.textContent = lossText(merged);
      damage?.merge(merged.sau);
    },
    stop: () => damage?.stop(),
  };
}
