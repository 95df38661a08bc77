// While its scene is off air, OBS draws no frame of a page. Frames alone decide: a program may call a page hidden
// although it shows it.
import { systemClock } from '../../../common/clock.ts';
import { every } from '../../../common/timers.ts';
import type { Channel } from './channel.ts';

const LOOK_MS = 1000;
/** On a busy machine a frame may be that late. */
const LATEST_FRAME_MS = 2000;

class Frames {
  isShown = false;
  private readonly listeners: (() => void)[] = [];
  private askedAt: number | undefined;

  constructor() {
    document.addEventListener('visibilitychange', () => {
      if (document.hidden) this.note(false);
      this.look();
    });
    every(systemClock, LOOK_MS, 'page-shown', () => this.look());
    this.look();
  }

  onChange(listener: () => void): void {
    this.listeners.push(listener);
  }

  private look(): void {
    const now = systemClock.steady();
    if (this.askedAt !== undefined) {
      if (now - this.askedAt > LATEST_FRAME_MS) this.note(false);
      return;
    }
    this.askedAt = now;
    // one more frame may be on its way as a page is hidden
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        this.askedAt = undefined;
        this.note(true);
      }),
    );
  }

  private note(isShown: boolean): void {
    if (isShown === this.isShown) return;
    this.isShown = isShown;
    for (const listener of this.listeners) listener();
  }
}

let frames: Frames | undefined;

/** A page that tells nobody, such as a preview, counts as shown. */
export const isPageShown = (): boolean => frames?.isShown ?? true;

export function tellWhetherShown(channel: Channel): void {
  frames ??= new Frames();
  const tell = () => void channel.emit('page-shown', { isShown: isPageShown() });
  frames.onChange(() => channel.connected && tell());
  channel.on('connect', () => isPageShown() || tell());
}
