/*
 * Shows the temple's season level with its picture, merit figures and a bar towards the next
 * level. The constructor lays the parts out once, and draw refills them from the temple state and
 * the clock. Without a temple state the card stays hidden.
 */
import { soNguyen } from '../../../common/clean.ts';
import { TOP_LEVEL } from '../../../common/temple/tables.ts';
import { seasonProgress, soVN } from '../page/figures.ts';
import { art, Bar, div, fill, huyHieu, khungChua, merit } from '../page/parts.ts';
import { placeInside } from '../page/placement.ts';
import type { PageState } from '../page/state.ts';

/** The temple's level in the season, and the way to the next. */
export class ProgressCard {
  private readonly box: HTMLElement;
  private readonly state: PageState;
  private readonly picture = div('level-picture');
  private readonly heading = div('');
  private readonly bar = new Bar();
  private readonly figures = div('level-figures');

  constructor(box: HTMLElement, state: PageState) {
    this.box = box;
    this.state = state;
    box.append(khungChua('', this.picture, div('level-facts', this.heading, this.bar.element, this.figures)));
  }

  draw(): void {
    const { trangThai, anh, clock, khung } = this.state;
    this.box.hidden = !this.state.shows('tienDo') || !trangThai;
    if (this.box.hidden || !trangThai) return;
    const { duAn, mua, tenChua } = trangThai;
    const { next, percent, daysLeft } = seasonProgress(trangThai, clock.now());
    // The level becomes part of the picture's name, so it is bounded by 0 and TOP_LEVEL before
    // use.
    const level = soNguyen(duAn.chiSo, 0, TOP_LEVEL, 0);
    // A nameless season or a daysLeft of null drops this whole part. The test is against null so
    // that 0 days left is still written out.
    const season = mua.ten && daysLeft !== null && ` · Mùa ${mua.ten} · còn ${soVN(daysLeft)} ngày tới Tết`;
    fill(this.picture, [level, anh], () => [art(`du-an-${level}`, 'building'), huyHieu(anh)]);
    // The finished season text is among the values handed over, so a new day count alters them
    // even when the names stay the same.
    fill(this.heading, [tenChua, duAn.ten, season], () => [
      div('temple-name gilded one-line', tenChua),
      div('level-line', `🏯 ${duAn.ten}`, season),
    ]);
    fill(this.figures, [duAn.kc, next], () => [
      merit(duAn.kc),
      div('', next ? `→ ${next.ten} ${soVN(next.kc)} KC` : '✨ Đã đạt cấp cao nhất'),
    ]);
    this.bar.glideTo(percent);
    placeInside(this.box, khung.tienDo);
  }
}
