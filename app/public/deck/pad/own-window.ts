// The panel in a window of its own that a page has opened: its bar moves the window, its grip resizes it.
import { followPointer } from '../../shared/lib/follow-pointer.ts';

/** Calls `drag` with the pointer's way over the screen since the last call. */
function onDrag(handle: HTMLElement, drag: (x: number, y: number) => void): void {
  handle.addEventListener('pointerdown', press => {
    if (press.button !== 0 || (press.target as Element).closest('button, input')) return;
    let { screenX, screenY } = press;
    document.body.classList.add('dang-keo');
    followPointer(press, handle, {
      move(event) {
        drag(event.screenX - screenX, event.screenY - screenY);
        ({ screenX, screenY } = event);
      },
      end: () => document.body.classList.remove('dang-keo'),
    });
  });
}

export function dragOwnWindow(bar: HTMLElement, grip: HTMLElement): void {
  const ownsWindow = Boolean(window.opener) && window.top === window;
  grip.hidden = !ownsWindow;
  if (!ownsWindow) return;
  bar.classList.add('keo-duoc');
  onDrag(bar, (x, y) => window.moveBy(x, y));
  onDrag(grip, (x, y) => window.resizeBy(x, y));
}
