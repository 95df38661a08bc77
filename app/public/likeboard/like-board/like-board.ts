// The like leaderboard on the overlay. It follows the server, and decides nothing about ranks, goals or cards.
import type { LikeBoardState } from '../../../types/likeboard.ts';
import { byId } from '../../shared/lib/dom.ts';
import { reachedGoal } from '../../shared/lib/reached-goal.ts';
import { isLiveAfter } from '../../shared/lib/reader-status.ts';
import { type BoardData, DRAGON_TITLE } from '../dragon/board-data.ts';
import type { LikeBoardBlock, OverlayPage } from '../host/blocks.ts';
import { GoalMeter } from './goal-meter.ts';
import { Look } from './look.ts';
import { Podium } from './podium.ts';
import { RankList } from './rank-list.ts';
import { NO_STANDINGS, SAMPLE, type Standings } from './sample.ts';
import { StreakCard } from './streak-card.ts';
import type { PreviousRanks } from './viewer-fields.ts';

/**
 * Server states, the switch of the sample and the loss of the connection all lead to draw, which
 * hands the same standings to podium, list and meter. What was drawn last is kept, since the
 * dragon canvas is painted from it as well.
 */
export class LikeBoard implements LikeBoardBlock {
  private readonly board = byId('board');
  private readonly title = this.board.querySelector('.title-text')!;
  private readonly podium = new Podium(byId('podium'));
  /**
   * The look is built further down; the arrow reads it only when the list scrolls.
   */
  private readonly list = new RankList(byId('list'), () => this.look.redraw());
  private readonly meter = new GoalMeter();
  private readonly card = new StreakCard();
  private readonly look: Look = new Look(this.board, () => this.dragonData());
  /** Lets a second OBS source wear another look. */
  private readonly ownTheme = new URLSearchParams(location.search).get('theme') || undefined;
  private readonly editing: boolean;
  private state: LikeBoardState | undefined;
  private drawn = NO_STANDINGS;
  /**
   * Ranks of the last painting, by viewer id. Null means there is nothing to compare with: no
   * climbs are animated and the total is set without counting.
   */
  private previousRanks: PreviousRanks = null;
  private isLive = false;
  private isSampleOn: boolean;
  private isSeen = false;

  constructor({ socket, editing }: OverlayPage) {
    // While editing, the sample is on from the start and datMau cannot switch it.
    this.editing = this.isSampleOn = editing;
    socket.on('likeboard', state => this.take(state));
    socket.on('likeboard-card', card => this.isLive && this.card.offer(card));
    socket.on('connection-status', ({ status }) => this.setLive(isLiveAfter(status, this.isLive)));

    // The dragon theme paints the title into its canvas, so an edit of the text has to trigger a
    // redraw.
    new MutationObserver(() => this.look.redraw()).observe(this.title, {
      childList: true,
      characterData: true,
      subtree: true,
    });
    // The host may hide the whole block as well; either way the board then has no size.
    new ResizeObserver(() => this.setSeen(this.board.offsetWidth > 0)).observe(this.board);

    this.look.choose(this.ownTheme);
    if (editing) this.showOffAir();
  }

  datMau(on: boolean): void {
    if (this.editing || on === this.isSampleOn) return;
    this.isSampleOn = on;
    if (!this.isLive) this.showOffAir();
    this.paint();
  }

  private take(state: LikeBoardState): void {
    // Worked out before the old state is overwritten, since the comparison needs both. The first
    // state, or one that comes while not live, celebrates nothing.
    const reached = this.isLive && this.previousRanks && this.state && reachedGoal(this.state, state);
    this.state = state;
    // A theme in the page's address wins over the one from the server.
    this.look.choose(this.ownTheme ?? state.config.theme);
    this.paint();
    if (reached) this.meter.celebrate(reached);
  }

  private setLive(isLive: boolean): void {
    if (isLive === this.isLive) return;
    this.isLive = isLive;
    // Only uncovers the board; the room's figures are painted when the next state arrives.
    if (isLive) this.board.hidden = false;
    else this.showOffAir();
  }

  private setSeen(isSeen: boolean): void {
    if (isSeen === this.isSeen) return;
    this.isSeen = isSeen;
    this.list.setScrolling(isSeen);
    this.look.setSeen(isSeen);
  }

  /** Nothing of the room stays: the sample stands in, or the board goes. */
  private showOffAir(): void {
    this.board.hidden = !this.isSampleOn;
    this.card.dismiss();
    // Keeps the goal but empties ranks and total, at once and without animation.
    this.draw({ ...NO_STANDINGS, goal: this.state?.goal ?? NO_STANDINGS.goal }, null);
    // Must be cleared before the sample is painted, or its viewers would be compared with those of
    // the room.
    this.previousRanks = null;
    if (this.isSampleOn) this.paint();
  }

  private paint(): void {
    // Being live is not enough to replace the sample: it stays until the state reports a ranking.
    const hasRanking = this.isLive && this.state?.hadRanking;
    const standings = this.isSampleOn && !hasRanking ? SAMPLE : (this.state ?? NO_STANDINGS);
    this.draw(standings, this.previousRanks);
    // Replaced only after drawing, which still needs the ranks from before.
    this.previousRanks = new Map(standings.top.map(({ id, rank }) => [id, rank]));
  }

  private draw(standings: Standings, previous: PreviousRanks): void {
    // The room's total does not count down from the sample's.
    const isOtherBoard = (standings === SAMPLE) !== (this.drawn === SAMPLE);
    // Set before the redraw below, which reads it through dragonData.
    this.drawn = standings;
    this.podium.draw(standings.top, previous);
    this.list.draw(standings.top, previous);
    // The number of rows may have changed: a sixth row needs the scroll timer, and a fall back to
    // five ends it.
    this.list.setScrolling(this.isSeen);
    this.meter.draw(standings, !previous || isOtherBoard);
    this.look.redraw();
  }

  private dragonData(): BoardData {
    const { top, totalLikes, goal } = this.drawn;
    const title = this.title.textContent?.trim() || DRAGON_TITLE;
    // The canvas shows the same window of rows as the list, so the two scroll in step.
    return { title, top, totalLikes, goal, rowOffset: this.list.offset };
  }
}
