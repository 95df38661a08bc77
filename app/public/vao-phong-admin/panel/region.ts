import { rebuild } from '../../shared/lib/dom.ts';
import { whenUntouched } from '../../shared/lib/touched.ts';

/**
 * Gives the way to draw a box that is rebuilt whole: only when what it shows has changed, never under the user's
 * hand, and with the keyboard's place kept.
 */
export function region(box: HTMLElement) {
  let drawn = '';
  // an edit that the server refuses or corrects changes nothing in what is shown, yet must be taken back
  box.addEventListener('change', () => {
    drawn = '';
  });
  return (shown: unknown, build: () => (Node | string)[]): void =>
    whenUntouched(box, () => {
      const wanted = JSON.stringify(shown);
      if (wanted === drawn) return;
      drawn = wanted;
      rebuild(box, build());
    });
}
