import { datTrongCuaSo, dongLopNoi, moLopNoi } from './float-layer.ts';

/**
 * Shows a menu or settings panel at a point of the window, in place of whatever was open. The keyboard goes
 * into it and, once it closes, back to the tile.
 */
export function moLopTai(layer: HTMLElement, x: number, y: number, khiDong: () => void = () => {}): void {
  dongLopNoi();
  const before = document.activeElement;
  // a panel that grows while it is used must not leave the window
  const size = new ResizeObserver(() => datTrongCuaSo(layer, x, y));
  layer.tabIndex = -1;
  moLopNoi(layer, () => {
    size.disconnect();
    if (layer.contains(document.activeElement) && before instanceof HTMLElement)
      before.focus({ preventScroll: true });
    khiDong();
  });
  datTrongCuaSo(layer, x, y);
  size.observe(layer);
  globalThis.chotHoatAnhVao?.(layer);
  layer.focus({ preventScroll: true });
}
