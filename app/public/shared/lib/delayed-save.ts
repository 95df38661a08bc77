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

/** One timer whose end a closed page does not lose: it comes early then. */
export class Pause {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly act: () => void;

  constructor(act: () => void) {
    this.act = act;
  }

  /** Starts it, or starts it anew. */
  start(delayMs: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(this.flush, delayMs);
    window.addEventListener('pagehide', this.flush);
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    window.removeEventListener('pagehide', this.flush);
  }

  /** Acts now, if it runs. */
  readonly flush = (): void => {
    if (this.timer === undefined) return;
    this.cancel();
    this.act();
  };
}

export interface AfterPause {
  (): void;
  /** Acts now, if a call is waiting. */
  flush(): void;
}

/** Runs `act` once the calls have paused for so long, or the page is being closed. */
export function afterPause(delayMs: number, act: () => void): AfterPause {
  const pause = new Pause(act);
  return Object.assign(() => pause.start(delayMs), { flush: pause.flush });
}
