// Blocks that come onto the page: what stands there while a list loads, and what was just inserted.
import { el } from '../../shared/lib/dom.ts';
import { chotHoatAnhVao } from '../../shared/lib/entry-animations.ts';

/** Fills an element with loading placeholders; `cls` is "skel-row" or "skel-card". */
export function showSkeleton(id: string, count: number, cls: string): void {
  const blocks = Array.from({ length: count }, () => el('div', { className: `skel ${cls}` }));
  document.getElementById(id)?.replaceChildren(...blocks);
}

/** A block that was just inserted must not stay at the transparent start of its animation. */
export const chotHoatAnh = (block: Element): void => chotHoatAnhVao(block);
