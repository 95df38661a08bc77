// The Top of those who strike the wooden fish with their likes. It is built once and updated in place.
import { every } from '../../../common/timers.ts';
import type { TapBoardRow, TempleTapBoard } from '../../../types/temple.ts';
import { CountUp } from '../../shared/lib/count-up.ts';
import { arrange } from '../../shared/lib/keyed-list.ts';
import { type LikeCount, reachedGoal } from '../../shared/lib/reached-goal.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { MEDALS, soVN } from '../page/figures.ts';
import { art, Bar, div, fill, khungChua, styled, vongAnh } from '../page/parts.ts';
import type { PageState } from '../page/state.ts';
import { boardTitle, invitation } from './rows.ts';

/**
 * Titles for ranks 1 to 7, looked up with rank − 1. Rank 8 and lower ranks get the fallback in
 * Tapper.show.
 */
const DANH_HIEU_TIM = [
  'Thánh Gõ Mõ',
  'Cao Thủ Tụng Kinh',
  'Chuyên Cần Bậc Thầy',
  'Siêng Quét Chùa',
  'Chăm Tưới Sen',
  'Chăm Thắp Nhang',
  'Tập Sự Chăm Chỉ',
];
const LAST_RANK = 20;
const BT_DONG = 5;
const BT_CUON_MS = 3000;
const FLASH_MS = 900;
const SLIDE_MS = 500;
const CHEER_MS = 1700;
const AFTER_CHEER_MS = 1750;

const chayTim = (element: HTMLElement) => new CountUp(element, { durationMs: 600, format: soVN });

/** One person's parts, on the podium or in the list. */
class Tapper {
  readonly face = div('');
  readonly number = div('');
  readonly name = div('who-name one-line');
  readonly title = div('who-title one-line');
  readonly figure = div('figure hearts');
  readonly element: HTMLElement;
  /**
   * Needs the figure element, so it has to stay below that field.
   */
  private readonly count = chayTim(this.figure);
  private id: string | undefined;

  /**
   * The fields are already initialised when layOut runs, so it can arrange the finished parts.
   * Podium and list differ just in this function and share the updating in show.
   */
  constructor(layOut: (parts: Tapper) => HTMLElement) {
    this.element = layOut(this);
  }

  /**
   * Without a row the place stays visible with a dash for the name and a count of 0, as on a
   * podium that is not full.
   */
  show(rank: number, row: TapBoardRow | undefined): void {
    fill(this.face, [row?.ten, row?.avatar], () => [row ? vongAnh(row.ten, row.avatar) : div('avatar')]);
    this.number.textContent = `${rank}`;
    this.name.textContent = row?.ten ?? '—';
    this.title.textContent = DANH_HIEU_TIM[rank - 1] ?? 'Phật Tử Chăm';
    // Only the same person's number counts up. If someone with 150 takes the slot of someone with
    // 120, the figure jumps to 150, since a run from 120 would mix two people's likes. The id is
    // therefore stored after this comparison.
    if (row && row.id === this.id) this.count.to(row.tim);
    else this.count.set(row?.tim ?? 0);
    this.id = row?.id;
  }
}

const podiumSlot = (medal: string, index: number) =>
  new Tapper(({ face, number, name, title, figure }) => {
    number.className = 'rank-number';
    return div(
      `slot rank-${index + 1}`,
      div('slot-face', index === 0 && div('nimbus'), face, art(medal, 'medal'), number),
      div('slot-step', name, title, figure),
    );
  });

const listRow = () =>
  new Tapper(({ face, number, name, title, figure }) => {
    number.className = 'tap-rank';
    return div('row tap-row', number, face, div('who', name, title), figure);
  });

/**
 * Each update flows from veBangTim to podium, list, goal and total. Two timers work beside it, one
 * for scrolling and one for the redraw after a cheer, so the owner has to call discard before
 * letting go of the board.
 */
export class TapBoard {
  readonly element: HTMLElement;
  private readonly state: PageState;
  private readonly slots = MEDALS.map(podiumSlot);
  private readonly list = div('tap-rows');
  private readonly listWindow = div('tap-window', this.list);
  private readonly emptyLine = invitation('Thả tim để gõ mõ tích công đức');
  private readonly bar = new Bar();
  private readonly goalText = div('goal-text one-line', 'Mục tiêu: — tiếng mõ');
  private readonly total: CountUp;
  private readonly stopScrolling: () => void;
  private cancelNextGoal: (() => void) | undefined;
  private rows = new Map<string, Tapper>();
  /** Of the update before; none at the first. */
  private ranks: Map<string, number> | undefined;
  private scrolled = 0;
  private counted: LikeCount = { totalLikes: 0, goal: 0 };
  private cheersUntil = 0;

  constructor(state: PageState) {
    this.state = state;
    // The podium is laid out as second, first, third to put the winner in the middle, while slots
    // itself stays in rank order for drawPodium.
    const [first, second, third] = this.slots.map(slot => slot.element);
    const total = div('figure hearts');
    this.total = chayTim(total);
    this.element = khungChua(
      'tap-board',
      boardTitle('TOP GÕ MÕ'),
      div('podium', second, first, third),
      this.listWindow,
      this.emptyLine,
      div('goal', div('goal-bar', this.bar.element, this.goalText), total),
    );
    this.stopScrolling = every(state.clock, BT_CUON_MS, 'tap list', () => this.scrollTo(this.scrolled + 1));
  }

  veBangTim(): void {
    const board = this.state.bangTim;
    this.drawPodium(board.top);
    this.drawList(board.top.slice(MEDALS.length, LAST_RANK));
    this.emptyLine.hidden = board.top.length > 0;
    this.drawGoal(board);
    this.total.to(board.tong);
    // Replaced last, because the podium and the list compare the new ranks with those of the
    // update before.
    this.ranks = new Map(board.top.map(({ id, hang }) => [id, hang]));
  }

  discard(): void {
    this.stopScrolling();
    this.cancelNextGoal?.();
  }

  private drawPodium(top: TapBoardRow[]): void {
    for (const [index, slot] of this.slots.entries()) {
      const [rank, row] = [index + 1, top[index]];
      slot.show(rank, row);
      slot.element.classList.toggle('empty', !row);
      // Someone absent from the last update counts as infinitely far down, so a newcomer to the
      // podium rises too. Moving from 2 to 1 animates, from 1 to 2 does not, and the first update
      // animates nobody.
      const hasRisen = row && this.ranks && (this.ranks.get(row.id) ?? Number.POSITIVE_INFINITY) > rank;
      if (hasRisen) restartAnimation(slot.element, 'rising', FLASH_MS);
    }
  }

  private drawList(listed: TapBoardRow[]): void {
    const before = this.rows;
    // Rows are reused by id, so a person who changes place keeps the same element and running
    // count. People who left the list are dropped from the map, and a return gives them a new row.
    this.rows = new Map(listed.map(({ id }) => [id, before.get(id) ?? listRow()]));
    arrange(
      this.list,
      [...this.rows.values()].map(row => row.element),
    );
    for (const row of listed) {
      const tapper = this.rows.get(row.id)!;
      tapper.show(row.hang, row);
      if (!this.ranks) continue;
      if (!before.has(row.id)) restartAnimation(tapper.element, 'entering', SLIDE_MS);
      else if ((this.ranks.get(row.id) ?? 0) - row.hang >= 2)
        restartAnimation(tapper.element, 'rising', FLASH_MS);
    }
    this.listWindow.hidden = listed.length === 0;
    // The same offset is checked again, as a shorter list may no longer reach that far.
    this.scrollTo(this.scrolled);
  }

  /** Past the last rows the list returns to its top. */
  private scrollTo(row: number): void {
    // The last start that still fills the window is size − BT_DONG: with 17 rows, 12 is kept and
    // 13 goes back to 0. A list of five or fewer stays at 0.
    this.scrolled = row > this.rows.size - BT_DONG ? 0 : row;
    styled(this.list, { scrolled: this.scrolled });
  }

  private drawGoal({ mucTieu, tienDo, tong }: TempleTapBoard): void {
    // An update without a goal keeps the last known one for the comparison with the next update.
    const counted = { totalLikes: tong, goal: mucTieu || this.counted.goal };
    const reached = reachedGoal(this.counted, counted);
    this.counted = counted;
    if (reached) this.cheer(reached);
    else if (this.state.clock.steady() >= this.cheersUntil) {
      this.bar.glideTo(Math.round(tienDo * 100));
      this.goalText.textContent = mucTieu ? `Mục tiêu: ${soVN(mucTieu)} tiếng mõ` : 'Thả tim để gõ mõ';
    }
  }

  private cheer(goal: number): void {
    const { clock } = this.state;
    this.bar.glideTo(100);
    this.goalText.textContent = `🎉 Đạt mục tiêu ${soVN(goal)} tiếng mõ!`;
    restartAnimation(this.element, 'reached', CHEER_MS);
    this.cheersUntil = clock.steady() + CHEER_MS;
    this.cancelNextGoal?.();
    // This redraw brings in the next goal. It must come after cheersUntil or drawGoal would skip
    // it: a cheer at 10,000 ms blocks until 11,700 and the redraw runs at 11,750. A second cheer
    // replaces the pending redraw.
    this.cancelNextGoal = clock.after(AFTER_CHEER_MS, () => this.veBangTim());
  }
}
