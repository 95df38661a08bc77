export interface DelayedSaves<Patch, Result> {
  /** Saves these fields after a pause; a newer value for the same fields takes the place of a waiting one. */
  hen(patch: Patch, delayMs: number): void;
  /** Sends everything that still waits at once and gives the results. */
  guiHet(): Promise<Result[]>;
}

/**
 * Waiting saves of one settings panel. Make one for each opening, so that the next tile's changes cannot
 * push out this one's. Closing the panel or the page cancels nothing. `gui` reports its own failures and never
 * throws.
 */
export function luuTre<Patch extends object, Result>(
  gui: (patch: Patch) => Promise<Result>,
): DelayedSaves<Patch, Result> {
  const waiting = new Map<string, { patch: Patch; timer: ReturnType<typeof setTimeout> }>();
  const guiHet = () => {
    window.removeEventListener('pagehide', guiHet);
    const saves = [...waiting.values()];
    waiting.clear();
    for (const { timer } of saves) clearTimeout(timer);
    return Promise.all(saves.map(({ patch }) => gui(patch)));
  };
  return {
    hen(patch, delayMs) {
      window.addEventListener('pagehide', guiHet);
      const fields = Object.keys(patch).join();
      clearTimeout(waiting.get(fields)?.timer);
      const timer = setTimeout(() => {
        waiting.delete(fields);
        void gui(patch);
      }, delayMs);
      waiting.set(fields, { patch, timer });
    },
    guiHet,
  };
}

/** Runs `act` once the calls have paused for so long, or the page is being closed. */
export function khiNgung(delayMs: number, act: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const now = () => {
    clearTimeout(timer);
    window.removeEventListener('pagehide', now);
    act();
  };
  return () => {
    clearTimeout(timer);
    timer = setTimeout(now, delayMs);
    window.addEventListener('pagehide', now);
  };
}
