// What the notice bar, the donor row and the ticker have in common.
import { el } from '../../../shared/lib/dom.ts';
import { initialOf, showPicture } from '../../../shared/lib/picture.ts';
import { formatNumber } from '../../../shared/lib/vietnamese.ts';

/** Fills a `.hu-ava` with the viewer's photo, or the first letter of the name. */
export function datAnh(frame: Element, url: string | null, name: string): void {
  showPicture(frame.querySelector('.hu-ava-anh')!, url, { fallback: initialOf(name) });
}

/** The number, and a coin in place of the word. */
export const coinsOf = (coins: number): (Node | string)[] => [
  formatNumber(coins),
  el('i', { className: 'hu-xu' }),
];
