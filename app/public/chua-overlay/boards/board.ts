/*
 * Shows one of two boards in a single box: merit from gifts, or likes from tapping. Each draw asks
 * the page state whether the box is shown and which board is chosen. The merit rows are built here
 * from the temple state, while the tap board is an object that lives from draw to draw and has to
 * be discarded when the merit board takes its place. Placement comes last, once the box has its
 * content.
 */
import { PLAIN_TITLE } from '../../../common/donations/merit.ts';
import { DANH_HIEU } from '../../../common/temple/tables.ts';
import type { MeritBoardRow, TempleWebState } from '../../../types/temple.ts';
import { art, div, fill, khungChua, merit } from '../page/parts.ts';
import { placeInside } from '../page/placement.ts';
import type { PageState } from '../page/state.ts';
import { boardTitle, invitation } from './rows.ts';
import { TapBoard } from './tap-board.ts';

const MERIT_ROWS = 10;

function meritRow({ ten, kc, chucVu }: MeritBoardRow, rank: number, titles: readonly string[]): HTMLElement {
  // Titled ranks follow the length of DANH_HIEU, not of the titles passed in. A shorter custom
  // list therefore still gives the medal look, and the name line falls back to PLAIN_TITLE.
  const isTitled = rank <= DANH_HIEU.length;
  const mark = isTitled
    ? [rank === 1 && div('nimbus'), art(`top-${rank}`), div('rank-number', `${rank}`)]
    : [art('sen.svg'), `${rank}`];
  return div(
    `row merit-row ${isTitled ? `rank-${rank}` : 'plain'}`,
    div('merit-rank', ...mark),
    div(
      'who',
      div('who-name one-line', ten),
      div('who-title one-line', chucVu || titles[rank - 1] || PLAIN_TITLE),
    ),
    merit(kc),
  );
}

function veBang(box: HTMLElement, { bxh, mua, cauHinh }: TempleWebState): void {
  const rows = bxh.slice(0, MERIT_ROWS);
  const titles = cauHinh?.danhHieu ?? DANH_HIEU;
  fill(box, [rows, titles, mua.ten], () => [
    khungChua(
      'merit-board',
      boardTitle('BẢNG CÔNG ĐỨC'),
      div('board-note', 'Tặng quà · 1 xu = 1 công đức', mua.ten && ` · Mùa ${mua.ten}`),
      ...rows.map((row, index) => meritRow(row, row.hang || index + 1, titles)),
      rows.length === 0 && invitation('Tặng quà để ghi danh công đức'),
    ),
  ]);
}

/** The box that holds the merit board or the tap board. */
export class Board {
  private readonly box: HTMLElement;
  private readonly state: PageState;
  private taps: TapBoard | undefined;

  constructor(box: HTMLElement, state: PageState) {
    this.box = box;
    this.state = state;
  }

  draw(): void {
    const { box, state } = this;
    const { loaiBang, trangThai } = state;
    box.hidden = !state.shows('bang') || (loaiBang === 'cong-duc' && !trangThai);
    if (box.hidden) return;
    if (loaiBang === 'tim') {
      this.taps ??= new TapBoard(state);
      fill(box, loaiBang, () => [this.taps?.element]);
      this.taps.veBangTim();
    } else if (trangThai) {
      // The old tap board has a running scroll timer, so it is stopped before the reference is
      // dropped. Going back to likes builds a new one.
      this.taps?.discard();
      this.taps = undefined;
      veBang(box, trangThai);
    }
    placeInside(box, state.khung.bang);
  }
}
