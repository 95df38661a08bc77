/*
 * Draws the temple that grows with the coins of the session and plays the effects of gains, losses
 * and karma. The draw method refreshes picture, sign, title and promises, then hands the coins to
 * drawCoins, which compares them with the state drawn last and either sets the figures at once or
 * animates the difference. Karma hits arrive separately through phaKhung and change neither the
 * coins nor the drawn state. Passing marks and fly-ups have layers of their own beside the site.
 */
import { randomBetween } from '../../../common/numbers.ts';
import { congTrinhView } from '../../../common/temple/construction.ts';
import type { TempleConstructionView, TempleEffect, TemplePromiseView } from '../../../types/temple.ts';
import { CountUp } from '../../shared/lib/count-up.ts';
import { restartAnimation, stopAnimation } from '../../shared/lib/restart-animation.ts';
import { NAMELESS, NGHIEP, ptCt, soVN, stageOf } from '../page/figures.ts';
import {
  addPassing,
  art,
  Bar,
  bold,
  type Child,
  div,
  fill,
  huyHieu,
  khungChua,
  promiseBox,
  span,
  styled,
} from '../page/parts.ts';
import { placeInside } from '../page/placement.ts';
import type { PageState } from '../page/state.ts';

const GLOW_MS = 1100;
const SHAKE_MS = 700;
const FLY_UP_MS = 1700;
const MOST_FLY_UPS = 3;
const MARK_MS = 2600;
const MOST_MARKS = 4;

/**
 * The first waiting promise gets the box and the rest are just counted: with three waiting, one is
 * shown and the label says +2. Falsy entries stand for parts with nothing to show.
 */
function promises({ tiep, cho: [due, ...others] }: TemplePromiseView): Child[] {
  return [
    due &&
      promiseBox(
        '🔔 SƯ PHỤ ĐANG NỢ LỜI HỨA',
        due.loi,
        div('', `Nhờ thí chủ ${due.nguoi || NAMELESS} xây xong ${due.ten}`),
        others.length > 0 && div('promise-label', `+${others.length} lời hứa nữa đang chờ`),
      ),
    tiep && div('next-promise', span('pill', `Còn ${soVN(tiep.con)} xu`), ' → sư phụ sẽ ', bold(tiep.loi)),
  ];
}

function figureLine(coins: number, next: TempleConstructionView['tiep'] | undefined): string {
  return next
    ? `${soVN(coins)} / ${soVN(next.xu)} xu → ${next.ten}`
    : `✨ ${soVN(coins)} xu — chùa đã hoàn thiện!`;
}

/** The temple that the coins of this live session build. */
export class ConstructionBox {
  private readonly box: HTMLElement;
  private readonly state: PageState;
  private readonly picture = div('site-picture');
  private readonly sign = div('site-sign');
  private readonly title = div('site-title');
  private readonly bar = new Bar();
  private readonly figures = div('site-figures');
  private readonly promises = div('');
  private readonly frame = khungChua(
    '',
    div('site-header', '🏗️ CÔNG TRÌNH BUỔI LIVE'),
    div('site-view', this.picture, this.sign),
    this.title,
    this.bar.element,
    this.figures,
    this.promises,
  );
  private readonly site = div('site', this.frame);
  private readonly marks = div('site-layer');
  private readonly flyUps = div('site-layer');
  private readonly coins = new CountUp(this.figures, {
    durationMs: 900,
    // Reads drawn when the text is formatted, not when the field is made. The goal in the line is
    // therefore already the new one while the number is still running.
    format: coins => figureLine(coins, this.drawn?.tiep),
  });
  private drawn: TempleConstructionView | undefined;

  constructor(box: HTMLElement, state: PageState) {
    this.box = box;
    this.state = state;
    box.append(this.site, this.marks, this.flyUps);
  }

  draw(): void {
    const { congTrinh, anh, loiHua, trangThai, khung } = this.state;
    this.box.hidden = !this.state.shows('congTrinh') || !congTrinh;
    // Returning here leaves drawn as it was. Coins that change while the box is hidden show up as
    // one difference at the next visible draw.
    if (this.box.hidden || !congTrinh) return;
    const stage = stageOf(congTrinh.chiSo);
    const name = trangThai?.tenChua;
    fill(this.picture, stage, () => [art(`cong-trinh-${stage}`)]);
    fill(this.sign, [anh, name], () => [huyHieu(anh), name && div('site-name one-line', name)]);
    fill(this.title, stage, () => [stage > 0 ? `Đã xong: ${congTrinh.ten}` : 'Chuẩn bị khởi công']);
    fill(this.promises, loiHua, () => promises(loiHua));
    this.drawCoins(congTrinh);
    placeInside(this.box, khung.congTrinh);
  }

  phaKhung({ bac, xu }: TempleEffect<'tao-nghiep'>): void {
    if (this.box.hidden) return;
    const isScratch = bac === 0;
    // Scratch and battering are two looks of the same element, so the other one is stopped before
    // this one starts.
    stopAnimation(this.site, isScratch ? 'battered' : 'scratched');
    restartAnimation(this.site, isScratch ? 'scratched' : 'battered', SHAKE_MS);
    const falling = Array.from({ length: isScratch ? 3 : 7 }, () =>
      styled(div('falling', isScratch ? '🧱' : '🍃'), {
        left: `${randomBetween(20, 70)}%`,
        drift: `${randomBetween(-80, 80)}px`,
        delay: `${randomBetween(0, 0.3)}s`,
      }),
    );
    const mark = div('karma-mark', art(NGHIEP[bac]!.picture), ...falling, div('karma-loss', `−${soVN(xu)}`));
    addPassing(this.marks, mark, MARK_MS, MOST_MARKS);
  }

  private drawCoins(now: TempleConstructionView): void {
    // On the first draw drawn is undefined, so the comparison below fails and the figures are set
    // without an animation.
    const { drawn } = this;
    if (drawn?.xu === now.xu && drawn.batDau === now.batDau) return;
    this.drawn = now;
    // A new session builds from nothing: the coins of the last one are not a loss.
    const before = drawn && drawn.batDau !== now.batDau ? congTrinhView({ xu: 0 }) : drawn;
    // The preview, the first draw and a new session that still has 0 coins all take the direct way
    // in the else branch, which also clears the red left by an earlier loss.
    if (before && before.xu !== now.xu && !this.state.preview) this.showChange(before, now);
    else {
      this.bar.element.classList.remove('red');
      this.bar.set(ptCt(now));
      this.coins.set(now.xu);
    }
  }

  private showChange(before: TempleConstructionView, now: TempleConstructionView): void {
    const isLoss = now.xu < before.xu;
    // Across stages the old percentage belongs to another scale, so the bar starts from an end. A
    // gain from 80% of one stage to 10% of the next runs from 0 to 10; the loss that undoes it
    // runs from 100 to 80.
    const otherEnd = isLoss ? 100 : 0;
    this.bar.element.classList.toggle('red', isLoss);
    this.bar.chayThanh(before.chiSo === now.chiSo ? ptCt(before) : otherEnd, ptCt(now));
    this.coins.to(now.xu, before.xu);
    stopAnimation(this.frame, isLoss ? 'rose' : 'fell');
    restartAnimation(this.frame, isLoss ? 'fell' : 'rose', GLOW_MS);
    // The sign is written by hand, hence the absolute value: 300 coins falling to 250 read −50 xu.
    const change = `${isLoss ? '−' : '+'}${soVN(Math.abs(now.xu - before.xu))} xu`;
    addPassing(this.flyUps, div(isLoss ? 'fly-up loss' : 'fly-up', change), FLY_UP_MS, MOST_FLY_UPS);
  }
}
