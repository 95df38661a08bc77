import { chotHoatAnhVao } from '../entry-animations.ts';
import { closeFloatLayer, openFloatLayer, placeInWindow } from './float-layer.ts';

/**
 * Shows a menu or settings panel at a point of the window, in place of whatever was open. The keyboard goes
 * into it and, once it closes, back to the tile.
 */
export function openLayerAt(layer: HTMLElement, x: number, y: number, onClose: () => void = () => {}): void {
  closeFloatLayer();
  const before = document.activeElement;
  // a panel that grows while it is used must not leave the window
  const size = new ResizeObserver(() => placeInWindow(layer, x, y));
  layer.tabIndex = -1;
  openFloatLayer(layer, () => {
    size.disconnect();
    if (layer.contains(document.activeElement) && before instanceof HTMLElement)
      before.focus({ preventScroll: true });
    onClose();
  });
  placeInWindow(layer, x, y);
  size.observe(layer);
  chotHoatAnhVao(layer);
  layer.focus({ preventScroll: true });
}
