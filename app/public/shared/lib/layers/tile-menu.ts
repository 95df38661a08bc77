// The small menu of a tile, for video and sound tiles alike, and the ways to ask for it.
import { el } from '../dom.ts';
import { closeFloatLayer } from './float-layer.ts';
import { openLayerAt } from './layer-at.ts';

export interface MenuItem {
  text: string;
  /** The menu is closed by then. */
  act: () => void;
  danger?: boolean;
}

export function openMenuAt(id: string, items: readonly MenuItem[], x: number, y: number): void {
  const buttons = items.map(({ text, act, danger }) =>
    el(
      'button',
      {
        type: 'button',
        className: danger ? 'text-danger' : '',
        attrs: { role: 'menuitem' },
        onclick: () => {
          closeFloatLayer();
          act();
        },
      },
      text,
    ),
  );
  const menu = el('div', { id, className: 'menu fade-in', attrs: { role: 'menu' } }, ...buttons);
  menu.addEventListener('keydown', event => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    const at = buttons.indexOf(document.activeElement as HTMLButtonElement);
    buttons.at(at < 0 && step < 0 ? -1 : (at + step) % buttons.length)?.focus();
  });
  openLayerAt(menu, x, y);
}

const LONG_TOUCH_MS = 500;
const TOUCH_SLIP_PX = 10;

/**
 * Calls `open` for a right click, the menu key, and a long touch: phones either send no "contextmenu" or start
 * to drag the tile instead.
 */
export function onMenuRequest(tile: HTMLElement, open: (x: number, y: number) => void): void {
  let endTouch = () => {};
  let openedByTouch = false;
  tile.addEventListener('contextmenu', event => {
    event.preventDefault();
    endTouch();
    if (!openedByTouch) open(event.clientX, event.clientY);
  });
  tile.addEventListener('pointerdown', press => {
    endTouch();
    openedByTouch = false;
    if (press.pointerType !== 'touch') return;
    const { draggable } = tile;
    tile.draggable = false;
    const stop = new AbortController();
    const timer = setTimeout(() => {
      openedByTouch = true;
      swallowNextClick(tile);
      open(press.clientX, press.clientY);
    }, LONG_TOUCH_MS);
    endTouch = () => {
      clearTimeout(timer);
      stop.abort();
      tile.draggable = draggable;
      endTouch = () => {};
    };
    const options = { signal: stop.signal };
    const slipped = ({ clientX, clientY }: PointerEvent) =>
      Math.hypot(clientX - press.clientX, clientY - press.clientY) > TOUCH_SLIP_PX;
    window.addEventListener('pointermove', event => slipped(event) && endTouch(), options);
    window.addEventListener('pointerup', () => endTouch(), options);
    window.addEventListener('pointercancel', () => endTouch(), options);
  });
}

/** Lifting the finger that opened the menu must not press the tile. */
function swallowNextClick(tile: HTMLElement): void {
  const swallow = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  tile.addEventListener('click', swallow, { capture: true, once: true });
  window.addEventListener(
    'pointerup',
    () => setTimeout(() => tile.removeEventListener('click', swallow, { capture: true }), 100),
    { once: true },
  );
}
