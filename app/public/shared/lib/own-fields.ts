const FIELDS = ['input', 'select', 'textarea'].map(tag => `${tag}:not([autocomplete])`).join();

/** Just before a browser fills the fields, and before it remembers them. */
const MOMENTS = ['DOMContentLoaded', 'load', 'input'];

/**
 * A browser that brings a page back fills its fields with what stood there when it was left, over what the server has
 * told since. Firefox even reports that as typed, and the page would save it.
 */
export function keepOldEntriesOut(): void {
  const forbid = () => {
    for (const field of document.querySelectorAll<HTMLInputElement>(FIELDS)) field.autocomplete = 'off';
    // Firefox asks only whether a box differs from its default.
    for (const box of document.querySelectorAll<HTMLInputElement>('[type="checkbox"]'))
      box.defaultChecked = box.checked;
  };
  for (const moment of MOMENTS) window.addEventListener(moment, forbid, { capture: true });
}
