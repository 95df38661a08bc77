import { datTrongCuaSo, dongLopNoi, moLopNoi } from '../../shared/lib/float-layer.ts';

/**
 * Shows a menu or settings panel at a point of the window, in place of whatever was open. The keyboard goes
 * into it and, once it closes, back to the tile.
 */
export function moLopTai(layer: HTMLElement, x: number, y: number, khiDong: () => void = () => {}): void {
  dongLopNoi();
  const before = document.activeElement;
  layer.tabIndex = -1;
  moLopNoi(layer, () => {
    if (layer.contains(document.activeElement) && before instanceof HTMLElement)
      before.focus({ preventScroll: true });
    khiDong();
  });
  datTrongCuaSo(layer, x, y);
  globalThis.chotHoatAnhVao?.(layer);
  layer.focus({ preventScroll: true });
}
