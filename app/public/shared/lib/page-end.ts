let isLeaving = false;

/** The page is being closed or left: whatever is not sent at once is lost. */
export const isPageEnding = (): boolean => isLeaving;

// First in the capture phase, so that those who send something at the end know; tests run without a page.
globalThis.addEventListener?.('pagehide', () => (isLeaving = true), true);
globalThis.addEventListener?.('pageshow', () => (isLeaving = false), true);

/** Waits for the work, but no longer than the page is there: what comes behind it would be lost. */
export const orPageEnd = (work: Promise<unknown>): Promise<void> =>
  new Promise(resolve => {
    const end = () => {
      globalThis.removeEventListener?.('pagehide', end);
      resolve();
    };
    if (isLeaving) return resolve();
    globalThis.addEventListener?.('pagehide', end);
    void work.then(end, end);
  });
