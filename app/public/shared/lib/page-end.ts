let isLeaving = false;

/** The page is being closed or left: whatever is not sent at once is lost. */
export const isPageEnding = (): boolean => isLeaving;

// First in the capture phase, so that those who send something at the end know; tests run without a page.
globalThis.addEventListener?.('pagehide', () => (isLeaving = true), true);
globalThis.addEventListener?.('pageshow', () => (isLeaving = false), true);
