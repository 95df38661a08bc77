import { systemClock } from '../../../common/clock.ts';
import { isTheme } from '../../../common/likeboard/themes.ts';
import { coalesce } from '../../../common/timers.ts';
import type { LikeBoardTheme } from '../../../types/likeboard.ts';
import { el } from '../../shared/lib/dom.ts';
import type { BoardData } from '../dragon/board-data.ts';
import { DragonView } from '../dragon/view.ts';

const DRAGON_ARTWORK = '/likeboard/dragon-leaderboard';
/** A block that is being resized changes with every move of the pointer. */
const REFIT_MS = 250;

const wear = (theme: LikeBoardTheme) => document.documentElement.setAttribute('data-theme', theme);

/** The board's theme. Four are a matter of style sheets; the dragon is a canvas with a view of its own. */
export class Look {
  private readonly canvas = el('canvas', { className: 'rong-canvas' });
  private readonly board: HTMLElement;
  private readonly dragonData: () => BoardData;
  private dragon: DragonView | undefined;
  private hasArtworkFailed = false;
  private isSeen = false;

  constructor(board: HTMLElement, dragonData: () => BoardData) {
    this.board = board;
    this.dragonData = dragonData;
    // The host scales the block by its style, of which a size watcher learns nothing.
    const refit = coalesce(systemClock, REFIT_MS, 'like board', () => this.fitDragon());
    new MutationObserver(() => refit.request()).observe(board.closest('.khoi')!, {
      attributeFilter: ['style'],
    });
    new ResizeObserver(() => this.fitDragon()).observe(this.canvas);
  }

  choose(name: string | undefined): void {
    const theme = isTheme(name) ? name : 'tim';
    // A dragon board without its artwork is empty: each new try would make the board blink.
    wear(theme === 'rongvang' && this.hasArtworkFailed ? 'tim' : theme);
    if (theme !== 'rongvang') this.endDragon();
    else if (!this.dragon) void this.startDragon();
  }

  redraw(): void {
    this.dragon?.setData(this.dragonData());
  }

  setSeen(isSeen: boolean): void {
    this.isSeen = isSeen;
    if (isSeen) this.dragon?.play();
    else this.dragon?.pause();
  }

  private fitDragon(): void {
    const { width } = this.canvas.getBoundingClientRect();
    if (width > 0) this.dragon?.setWidth(width * devicePixelRatio);
  }

  private async startDragon(): Promise<void> {
    if (!this.canvas.isConnected) this.board.prepend(this.canvas);
    const view = new DragonView(this.canvas, { base: DRAGON_ARTWORK, data: this.dragonData() });
    this.dragon = view;
    this.fitDragon();
    this.setSeen(this.isSeen);
    const hasFailed = await view.ready.then(
      () => false,
      () => true,
    );
    if (this.dragon !== view) return;
    this.hasArtworkFailed = hasFailed;
    if (hasFailed) this.endDragon();
    wear(hasFailed ? 'tim' : 'rongvang');
  }

  private endDragon(): void {
    this.dragon?.destroy();
    this.dragon = undefined;
  }
}
