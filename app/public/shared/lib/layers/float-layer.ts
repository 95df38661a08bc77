// Menus and small panels that float over the page.
import { clamp } from '../../../../common/numbers.ts';
import { releaseMedia } from '../media/release-media.ts';

const MARGIN = 4;
const CLOSE_ALL = 'vzl-dong-lop-noi';

/** Puts a layer at a point of the window, moved as far as needed to stay wholly inside. */
export function placeInWindow(layer: HTMLElement, x: number, y: number): void {
  Object.assign(layer.style, { position: 'fixed', left: '0', top: '0', visibility: 'hidden' });
  const { width, height } = layer.getBoundingClientRect();
  const inside = (wanted: number, room: number) => clamp(wanted, MARGIN, room - MARGIN);
  layer.style.left = `${inside(x, window.innerWidth - width)}px`;
  layer.style.top = `${inside(y, window.innerHeight - height)}px`;
  layer.style.visibility = '';
}

/**
 * Shows a menu or panel, the only one of the page: whatever was open closes. It closes on Escape and on a
 * click outside, which still does what it hits; a click whose press began inside (a text selection drawn too
 * far) does not count. Returns the way to close it; `onClose` runs once, however it closes.
 */
export function openFloatLayer(layer: HTMLElement, onClose: () => void = () => {}): () => void {
  closeFloatLayer();
  const stop = new AbortController();
  const close = () => {
    if (stop.signal.aborted) return;
    stop.abort();
    onClose();
    for (const media of layer.querySelectorAll<HTMLMediaElement>('video, audio')) releaseMedia(media);
    layer.remove();
  };
  closeOnOutsideClick(layer, close, stop.signal);
  // Each page script carries its own copy of this module; the document is what they share.
  document.addEventListener(CLOSE_ALL, close, { signal: stop.signal });
  if (!layer.isConnected) document.body.append(layer);
  return close;
}

/** Closes the page's open menu or panel, whichever script opened it. */
export function closeFloatLayer(): void {
  document.dispatchEvent(new Event(CLOSE_ALL));
}

function closeOnOutsideClick(layer: HTMLElement, close: () => void, signal: AbortSignal): void {
  const isOutside = (event: Event) => !event.composedPath().includes(layer);
  let pressedOutside = false;
  document.addEventListener(
    'pointerdown',
    event => {
      pressedOutside = isOutside(event);
    },
    { signal, capture: true },
  );
  document.addEventListener(
    'click',
    event => {
      const isByKeyboard = event.detail === 0;
      if ((pressedOutside || isByKeyboard) && isOutside(event)) close();
    },
    { signal, capture: true },
  );
  document.addEventListener('keydown', event => event.key === 'Escape' && close(), { signal });
}
