import { atLast } from '../../../common/again.ts';
import { type Clock, systemClock } from '../../../common/clock.ts';
import { isRefusal } from './api.ts';

/** Its pauses end early when the network returns or somebody comes back to the page, and never while nobody looks. */
const whileSeen: Clock = {
  ...systemClock,
  after(delayMs, run) {
    const over = new AbortController();
    const end = () => {
      if (document.hidden || over.signal.aborted) return;
      over.abort();
      run();
    };
    document.addEventListener('visibilitychange', end, { signal: over.signal });
    window.addEventListener('online', end, { signal: over.signal });
    setTimeout(end, delayMs);
    return () => over.abort();
  },
};

/**
 * For what a page reads from beyond the app: just after the PC has woken, the network may not be there yet. Works until
 * it succeeds or is refused, and settles after the first try.
 */
export function keepTrying(work: () => Promise<unknown>, isWanted?: () => boolean): Promise<void> {
  const tryOnce = () =>
    work().catch(error => {
      if (!isRefusal(error)) throw error;
    });
  return new Promise(resolve => {
    void atLast(() => tryOnce().finally(resolve), isWanted, whileSeen).then(() => resolve());
  });
}
