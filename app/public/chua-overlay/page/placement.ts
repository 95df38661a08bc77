/*
 * Writes a spot, meaning a top centre and a scale, into an element's inline styles, after fitting
 * it into the frame when the element is a box.
 */
import type { TempleBox } from '../../../types/temple.ts';
import { frameSize } from '../../shared/lib/dom.ts';
import { giuTrongKhung, type Spot } from './fit.ts';

export function putAt(element: HTMLElement, { x, y, scale }: Spot): void {
  Object.assign(element.style, {
    left: `${x}px`,
    top: `${y}px`,
    transform: `translateX(-50%) scale(${scale})`,
  });
}

/** Places a box that is shown and has its content. */
export function placeInside(element: HTMLElement, box: TempleBox): void {
  // Layout sizes ignore transforms, so a scale set by an earlier call does not distort them.
  const size = { width: element.offsetWidth, height: element.offsetHeight };
  const roofHeight = element.querySelector<HTMLElement>('.roof')?.offsetHeight ?? 0;
  putAt(element, giuTrongKhung(box, size, roofHeight, frameSize()));
}
