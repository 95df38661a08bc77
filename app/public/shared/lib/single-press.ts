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
  window.addEventListener(
    'click',
    event => {
      if (event.detail < 2 || (event.target as Element).closest(`[${EVERY_CLICK}]`)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    { capture: true },
  );
}
