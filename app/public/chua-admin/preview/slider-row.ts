import { el } from '../../shared/lib/dom.ts';

/** A slider in per cent with its read-out, as `percentSlider` expects the two. */
export function sliderParts(
  id: string,
  label: string,
  [min, max]: readonly number[],
  step = 5,
): HTMLElement[] {
  const attrs = { 'aria-label': label, min: String(min), max: String(max), step: String(step), value: '100' };
  return [el('input', { id, type: 'range', className: 'vol-range', attrs }), el('output')];
}

export const sliderRow = (...parts: (Node | string)[]): HTMLElement =>
  el('div', { className: 'slider' }, ...parts);
