import type { GiftList } from '../../../types/layers.ts';
import { el } from '../../shared/lib/dom.ts';
import { LoopCopy } from './loop-copy.ts';
import { planScroll } from './scroll-plan.ts';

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
      this.frame.addEventListener(type, () => requestAnimationFrame(() => this.holdUnderHand()));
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
    const { list, board, loop } = this;
    const first = board.firstElementChild as HTMLElement | null;
    if (!list || !first?.offsetWidth) return;
    const { columnGap, rowGap } = getComputedStyle(board);
    const sideways = list.cuon === 'ngang';
    const [side, gap] = sideways
      ? (['offsetWidth', columnGap] as const)
      : (['offsetHeight', rowGap] as const);
    const plan = planScroll(list, first[side], Number.parseFloat(gap));
    const builtFrom = JSON.stringify([list.cuon, list.cuonKieu, plan]);
    if (builtFrom === this.builtFrom) return;
    this.builtFrom = builtFrom;
    this.frame.style.cssText = `${sideways ? 'width' : 'height'}: ${plan.window}px`;
    if (loop) {
      const seam = `${plan.cycle - board[side]}px`;
      loop.copy.style.margin = sideways ? `0 0 0 ${seam}` : `${seam} 0 0`;
      loop.copy.hidden = !plan.motion;
    }
    this.animation?.cancel();
    const timing = { duration: plan.motion?.durationMs ?? 0, iterations: Number.POSITIVE_INFINITY };
    this.animation = plan.motion && (loop?.strip ?? board).animate(plan.motion.keyframes, timing);
    this.holdUnderHand();
  }

  private holdUnderHand(): void {
    if (!this.editing || !this.frame.isConnected) return;
    if (this.frame.matches(':hover, :focus-within')) this.animation?.pause();
    else this.animation?.play();
  }
}
