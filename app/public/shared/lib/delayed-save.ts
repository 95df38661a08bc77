export interface DelayedSaves<Patch, Result> {
  /** Saves these fields after a pause; a newer value for the same fields takes the place of a waiting one. */
  schedule(patch: Patch, delayMs: number): void;
  /** Sends everything that still waits at once and gives the results. */
  flush(): Promise<Result[]>;
}

/**
 * Waiting saves of one settings panel. Make one for each opening, so that the next tile's changes cannot
 * push out this one's. Closing the panel or the page cancels nothing. `send` reports its own failures and never
 * throws.
 */
export function delayedSaves<Patch extends object, Result>(
  send: (patch: Patch) => Promise<Result>,
): DelayedSaves<Patch, Result> {
  const waiting = new Map<string, { patch: Patch; timer: ReturnType<typeof setTimeout> }>();
  const flush = () => {
    window.removeEventListener('pagehide', flush);
    const saves = [...waiting.values()];
    waiting.clear();
    for (const { timer } of saves) clearTimeout(timer);
    return Promise.all(saves.map(({ patch }) => send(patch)));
  };
  return {
    schedule(patch, delayMs) {
      window.addEventListener('pagehide', flush);
      const fields = Object.keys(patch).join();
      clearTimeout(waiting.get(fields)?.timer);
      const timer = setTimeout(() => {
        waiting.delete(fields);
        void send(patch);
      }, delayMs);
      waiting.set(fields, { patch, timer });
    },
    flush,
  };
}

export interface AfterPause {
  (): void;
  /** Acts now, if a call is waiting. */
  flush(): void;
}

/** Runs `act` once the calls have paused for so long, or the page is being closed. */
export function afterPause(delayMs: number, act: () => void): AfterPause {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const flush = () => {
    if (timer === undefined) return;
    clearTimeout(timer);
    timer = undefined;
    window.removeEventListener('pagehide', flush);
    act();
  };
  const call = () => {
    clearTimeout(timer);
    timer = setTimeout(flush, delayMs);
    window.addEventListener('pagehide', flush);
  };
  return Object.assign(call, { flush });
}
