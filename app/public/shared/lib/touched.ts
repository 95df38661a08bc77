// What the user has a hand on: a field with the focus, anything pressed, anything dragged. States arrive several
// times a second, and a redraw must cost no keystroke, click or drag.

const FIELDS =
  'textarea, select, [contenteditable]:not([contenteditable="false"]), ' +
  'input:not([readonly], [type="checkbox"], [type="radio"], [type="button"], [type="range"], [type="file"])';

let pressed: Node | null = null;
let dragged: Node | null = null;
/** On its way from a field to whatever comes next, the focus is nowhere: every area may hold the place it goes to. */
let isFocusMoving = false;
let watching = false;
/** What is to be done once an area is let go, one wish for each owner. */
const waiting = new Map<object, { area: Element; run: () => void }>();

function runFreed(): void {
  for (const [owner, { area, run }] of [...waiting]) {
    if (isTouched(area)) continue;
    waiting.delete(owner);
    run();
  }
}

/** Begins to watch the page; a press from before is not known. */
export function watchTouches(): void {
  if (watching) return;
  watching = true;
  const on = <Type extends keyof WindowEventMap>(type: Type, hear: (event: WindowEventMap[Type]) => void) =>
    window.addEventListener(type, hear, true);
  const release = () => {
    const before = pressed;
    // the click comes after the release and needs its element
    setTimeout(() => {
      if (pressed === before) pressed = null;
      runFreed();
    });
  };
  const drop = () => {
    dragged = null;
    release();
  };
  on('pointerdown', event => {
    pressed = event.target as Node;
  });
  on('dragstart', event => {
    dragged = event.target as Node;
  });
  for (const type of ['pointerup', 'pointercancel', 'contextmenu'] as const) on(type, release);
  // a button let go over a frame or a native menu sends no release
  on('pointermove', event => event.buttons === 0 && (pressed ?? dragged) && drop());
  on('dragend', drop);
  // what was typed is told first, and often saved and shown at once
  for (const type of ['change', 'focusout'] as const)
    on(type, () => {
      isFocusMoving = true;
      setTimeout(() => {
        isFocusMoving = false;
        runFreed();
      });
    });
  on('focusin', () => {
    isFocusMoving = false;
  });
}

function isInHand(area: Element): boolean {
  watchTouches();
  const focused = document.activeElement;
  return [pressed, dragged, focused?.matches(FIELDS) ? focused : null].some(node => area.contains(node));
}

/** Whether the user types in, presses or drags this element or something inside it, or may be about to. */
export const isTouched = (area: Element): boolean => isInHand(area) || isFocusMoving;

/** Runs now, or once the area is let go; a later wish of the same owner takes the place of a waiting one. */
export function whenUntouched(area: Element, run: () => void, owner: object = area): void {
  waiting.delete(owner);
  if (isTouched(area)) waiting.set(owner, { area, run });
  else run();
}

/** Shows the stored value in a field, unless the user is at it. */
export function setField(
  field: HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement,
  value: string | number,
): void {
  if (!isInHand(field) && field.value !== String(value)) field.value = String(value);
}
