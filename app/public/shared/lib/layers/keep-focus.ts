/**
 * Keeps Tab within a dialog by stepping in only at its two ends; between them the browser moves
 * the focus.
 */
const STOPS = 'button, input, select, textarea, a[href], [tabindex="0"]';

/** Tab goes round inside a dialog instead of into the page behind it. */
export function keepFocusIn(dialog: HTMLElement): void {
  dialog.addEventListener('keydown', event => {
    if (event.key !== 'Tab') return;
    const stops = [...dialog.querySelectorAll<HTMLElement>(STOPS)].filter(
      stop => !stop.matches(':disabled') && stop.getClientRects().length > 0,
    );
    const [edge, other] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]];
    // Focus on the dialog itself lies before the first stop, so Shift+Tab from there goes to the
    // last.
    const isBeforeFirst = document.activeElement === dialog && event.shiftKey;
    if (document.activeElement !== edge && !isBeforeFirst) return;
    event.preventDefault();
    other?.focus();
  });
}
