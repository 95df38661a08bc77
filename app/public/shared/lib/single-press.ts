/** Marks what is clicked fast on purpose: "+" and "−", a sound that is hit in rhythm, a test shot. */
const EVERY_CLICK = 'data-every-click';

export const everyClick = (element: HTMLElement, counts = true): void => {
  element.toggleAttribute(EVERY_CLICK, counts);
};

/**
 * A double click means one press. Whatever its first click opened, moved or started lies under the second,
 * which therefore does nothing, except where every click counts.
 */
export function pressOncePerDoubleClick(): void {
  const isFirstHere = firstClickOfWindow();
  window.addEventListener(
    'click',
    event => {
      const isFirst = isFirstHere() || event.detail < 2;
      if (isFirst || (event.target as Element).closest(`[${EVERY_CLICK}]`)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    { capture: true },
  );
}

/** On a Mac the click that brings a window to the front is counted too, though the page never hears it. */
function firstClickOfWindow(): () => boolean {
  let isBehind = false;
  let hasComeForward = false;
  // a frame inside the page that takes the focus leaves the window where it is
  window.addEventListener('blur', () => setTimeout(() => (isBehind = !document.hasFocus())));
  window.addEventListener('focus', () => {
    hasComeForward = isBehind;
    isBehind = false;
  });
  return () => {
    const isFirst = hasComeForward;
    hasComeForward = false;
    return isFirst;
  };
}
