import type { GiftList } from '../../../types/layers.ts';
import { el } from '../../shared/lib/dom.ts';
import { LoopCopy } from './loop-copy.ts';
import { planScroll, type ScrollPlan } from './scroll-plan.ts';

/** The frame through which a scrolling board is seen. */
export class BoardScroll {
  private readonly frame = el('div');
  private readonly board: HTMLElement;
  private readonly editing: boolean;
  private readonly sizes = new ResizeObserver(() => this.doCuon());
  private list: GiftList | undefined;
  private loop: LoopCopy | undefined;
  private animation: Animation | undefined;
  /** What the animation was built from: totals arrive four times a second and must not restart it. */
  private builtFrom = '';

  constructor(board: HTMLElement, editing: boolean) {
    this.board = board;
    this.editing = editing;
    board.replaceWith(this.frame);
    this.frame.append(board);
    this.sizes.observe(board);
    if (!editing) return;
    // A cell must hold still to be clicked or typed into.
    for (const type of ['pointerenter', 'pointerleave', 'focusout'])
      this.frame.addEventListener(type, () => requestAnimationFrame(() => this.runUnlessHeld()));
  }

  datCuon(list: GiftList): void {
    this.list = list;
    if (list.cuonKieu === 'lap') this.loop ??= new LoopCopy(this.board);
    else this.undoLoop();
    this.frame.className = `qua-khung cuon-${list.cuon}`;
    this.frame.hidden = this.board.hidden;
    this.doCuon();
  }

  /** The board stands in its block again. */
  undo(): void {
    this.sizes.disconnect();
    this.animation?.cancel();
    this.undoLoop();
    this.frame.replaceWith(this.board);
  }

  private undoLoop(): void {
    if (!this.loop) return;
    this.loop.undo();
    this.loop = undefined;
    this.builtFrom = ''; // the animation was on the loop's strip
  }

  private doCuon(): void {
    const { list, board } = this;
    const first = board.firstElementChild as HTMLElement | null;
    if (!list || !first?.offsetWidth) {
      // Running unseen, it would cost the page a turn for every picture of the stream.
      this.animation?.pause();
      return;
    }
    const { columnGap, rowGap } = getComputedStyle(board);
    const [side, gap] = list.cuon === 'ngang' ? [first.offsetWidth, columnGap] : [first.offsetHeight, rowGap];
    const plan = planScroll(list, side, Number.parseFloat(gap));
    const builtFrom = JSON.stringify([list.cuon, list.cuonKieu, plan]);
    if (builtFrom !== this.builtFrom) this.build(plan, list.cuon === 'ngang');
    this.builtFrom = builtFrom;
    this.runUnlessHeld();
  }

  private build({ window, cycle, motion }: ScrollPlan, isSideways: boolean): void {
    const { board, loop } = this;
    this.frame.style.cssText = `${isSideways ? 'width' : 'height'}: ${window}px`;
    if (loop) {
      const seam = `${cycle - (isSideways ? board.offsetWidth : board.offsetHeight)}px`;
      loop.copy.style.margin = isSideways ? `0 0 0 ${seam}` : `${seam} 0 0`;
      loop.copy.hidden = !motion;
    }
    this.animation?.cancel();
    const timing = { duration: motion?.durationMs ?? 0, iterations: Number.POSITIVE_INFINITY };
    this.animation = motion && (loop?.strip ?? board).animate(motion.keyframes, timing);
  }

  private runUnlessHeld(): void {
    if (!this.frame.isConnected) return;
    if (this.editing && this.frame.matches(':hover, :focus-within')) this.animation?.pause();
    else this.animation?.play();
  }
}
