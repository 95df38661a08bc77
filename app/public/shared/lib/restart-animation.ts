const removals = new WeakMap<Element, Map<string, ReturnType<typeof setTimeout>>>();

/** Plays the animation of a class from its start, also while it runs; with a time the class then goes again. */
export function restartAnimation(element: Element, className: string, removeAfterMs?: number): void {
  stopAnimation(element, className);
  element.getBoundingClientRect(); // without a layout in between the browser sees no change
  element.classList.add(className);
  if (removeAfterMs === undefined) return;
  const timers = removals.get(element) ?? new Map();
  timers.set(
    className,
    setTimeout(() => stopAnimation(element, className), removeAfterMs),
  );
  removals.set(element, timers);
}

/** Takes the class off, and its timer with it. */
export function stopAnimation(element: Element, className: string): void {
  const timers = removals.get(element);
  clearTimeout(timers?.get(className));
  timers?.delete(className);
  element.classList.remove(className);
}

/** Plays what an element's styles animate from the start, for values that were set inline. */
export function rewindAnimations(element: Element): void {
  for (const animation of element.getAnimations()) animation.currentTime = 0;
}
