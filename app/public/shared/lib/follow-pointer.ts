export interface PointerFollower {
  move(event: PointerEvent): void;
  /** The pointer was let go, or the system took it away. */
  end(): void;
}

/**
 * Follows a drag from its press to its release. OBS docks refuse to capture the pointer; listening on the
 * window works with and without a capture.
 */
export function followPointer(press: PointerEvent, handle: Element, follower: PointerFollower): void {
  try {
    handle.setPointerCapture(press.pointerId);
  } catch {
    // the window hears the pointer anyway, as long as it stays over the page
  }
  const stop = new AbortController();
  const ofThisPress = (act: (event: PointerEvent) => void) => (event: PointerEvent) => {
    if (event.pointerId === press.pointerId) act(event);
  };
  const end = ofThisPress(() => {
    stop.abort();
    follower.end();
  });
  const { signal } = stop;
  window.addEventListener(
    'pointermove',
    ofThisPress(event => follower.move(event)),
    { signal },
  );
  window.addEventListener('pointerup', end, { signal });
  window.addEventListener('pointercancel', end, { signal });
}

/** Lets the handle be dragged. A press on it reaches nothing behind it, and `begin` may refuse it. */
export function letDrag(handle: HTMLElement, begin: (press: PointerEvent) => PointerFollower | null): void {
  handle.addEventListener('pointerdown', press => {
    press.stopPropagation();
    const follower = press.button === 0 ? begin(press) : null;
    if (!follower) return;
    press.preventDefault();
    followPointer(press, handle, follower);
  });
}
