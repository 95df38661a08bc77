import { guarded } from '../../../shared/lib/guarded.ts';
import type { Point } from '../shape/frame.ts';
import type { TurnScript } from './beads-of-turn.ts';
import type { Run } from './run.ts';

const MOST_WAITING = 6;
const LOG_TAG = 'hu-tro-choi';

export interface Stage {
  /** Null when there is nowhere to play it. */
  start(turn: TurnScript): Run | null;
  showStolenCoins(coins: number): void;
}

interface Entry {
  turn: TurnScript;
  serial: number;
}

/**
 * Plays the turns one after another, each from the first frame that is drawn: a page off air has none.
 * However a turn ends, none of its beads is left waiting.
 */
export class TurnQueue {
  private readonly stage: Stage;
  private waiting: Entry[] = [];
  private playing: (Entry & { run: Run; startedAt: number }) | undefined;
  /** Counts all news of the stolen bag, so that a turn that ends late cannot bring back an older figure. */
  private serial = 0;
  private shownSerial = 0;

  constructor(stage: Stage) {
    this.stage = stage;
  }

  get isBusy(): boolean {
    return this.playing !== undefined || this.waiting.length > 0;
  }

  get grip(): Point | undefined {
    return this.playing?.run.grip;
  }

  dien(turn: TurnScript): void {
    this.waiting.push({ turn, serial: ++this.serial });
    const mostWaiting = this.playing ? MOST_WAITING : MOST_WAITING + 1;
    if (this.waiting.length > mostWaiting) this.settle(this.waiting.shift()!);
  }

  /** Ends a turn at once, without showing it. */
  skip(turn: TurnScript): void {
    this.settle({ turn, serial: ++this.serial });
  }

  /** Turns that have not begun yet; they end as if they had been shown. */
  drop(isDropped: (turn: TurnScript) => boolean): void {
    const dropped = this.waiting.filter(({ turn }) => isDropped(turn));
    this.waiting = this.waiting.filter(({ turn }) => !isDropped(turn));
    for (const entry of dropped) this.settle(entry);
  }

  capNhatMatXu(coins: number): void {
    this.showCoins(coins, ++this.serial);
  }

  /** Call it for every display frame while it is busy. */
  advance(now: number): void {
    this.startNext(now);
    const { playing } = this;
    if (!playing) return;
    const goesOn = guarded(LOG_TAG, () => playing.run.show(Math.max(0, now - playing.startedAt)));
    if (goesOn) return;
    this.playing = undefined;
    guarded(LOG_TAG, () => playing.run.clear());
    this.settle(playing, goesOn === false);
    this.startNext(now);
  }

  private startNext(now: number): void {
    while (!this.playing && this.waiting.length > 0) {
      const entry = this.waiting.shift()!;
      const run = guarded(LOG_TAG, () => this.stage.start(entry.turn));
      if (run) {
        this.playing = { ...entry, run, startedAt: now };
        entry.turn.onBegin?.();
      } else this.settle(entry);
    }
  }

  private settle({ turn, serial }: Entry, hasPlayed = false): void {
    if (!hasPlayed) guarded(LOG_TAG, () => turn.boQua?.());
    if (turn.xuBiTrom !== undefined) this.showCoins(turn.xuBiTrom, serial);
  }

  private showCoins(coins: number, serial: number): void {
    if (serial < this.shownSerial) return;
    this.shownSerial = serial;
    this.stage.showStolenCoins(coins);
  }
}
