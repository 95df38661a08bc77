// While its scene is off air, OBS draws no frame of a page. Frames alone decide: a program may call a page hidden
// although it shows it.
import { systemClock } from '../../../common/clock.ts';
import { every } from '../../../common/timers.ts';
import type { Channel } from './channel.ts';

const LOOK_MS = 1000;
/** On a busy machine a frame may be that late. */
const LATEST_FRAME_MS = 2000;

export function tellWhetherShown(channel: Channel): void {
  let isShown = false;
  let askedAt: number | undefined;
  const tell = () => void channel.emit('page-shown', { isShown });
  const note = (now: boolean) => {
    if (now === isShown) return;
    isShown = now;
    if (channel.connected) tell();
  };
  const look = () => {
    if (askedAt !== undefined) {
      if (systemClock.steady() - askedAt > LATEST_FRAME_MS) note(false);
      return;
    }
    askedAt = systemClock.steady();
    // one more frame may be on its way as a page is hidden
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        askedAt = undefined;
        note(true);
      }),
    );
  };
  channel.on('connect', () => isShown || tell());
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) note(false);
    look();
  });
  every(systemClock, LOOK_MS, 'page-shown', look);
  look();
}
