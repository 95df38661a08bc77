// Spins of the wheel and turns of the jar wait on a page while its scene is off air. Those that were on air meanwhile
// in another place are not shown again when the scene comes.
import { type EventChannel, hearPage, type PageSocket } from '../core/event-channel.ts';
import { standingOf } from '../core/page-standing.ts';

/** As many as can wait on a page. */
const MOST_KEPT = 50;
const LONGEST_ID = 40;

export function shareSeenEffects(io: EventChannel): void {
  let seen: { id: string; standing: number }[] = [];
  const tell = (page: PageSocket) => {
    if (!page.data.isHidden) return;
    const own = standingOf(page.data);
    page.emit('effects-seen', { ids: seen.filter(({ standing }) => standing > own).map(({ id }) => id) });
  };
  io.on('connection', page => {
    // Both scenes are shown while one fades into the other, and a hidden page may have been cut off for a while.
    hearPage(page, 'page-shown', () => tell(page));
    hearPage(page, 'effect-begun', ({ id }) => {
      // The first frame of a scene comes before the word that it is shown.
      const standing = standingOf({ ...page.data, isHidden: false });
      seen = [...seen, { id: String(id).slice(0, LONGEST_ID), standing }].slice(-MOST_KEPT);
      for (const other of io.sockets.sockets.values()) tell(other);
    });
  });
}
