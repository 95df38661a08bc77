import { el } from './dom.ts';

/**
 * Copies a text and tells whether it was really copied. Over plain http from another machine the browser has
 * no clipboard API; then the page's own copy command takes the text out of `field`, which stays selected
 * when that fails too, so that the user can copy by hand.
 */
export async function copyText(
  text: string,
  field?: HTMLInputElement | HTMLTextAreaElement,
): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return field ? copyFrom(field) : copyFromHelper(text);
  }
}

function copyFrom(field: HTMLInputElement | HTMLTextAreaElement): boolean {
  field.focus({ preventScroll: true });
  field.select();
  try {
    return document.execCommand('copy');
  } catch {
    return false;
  }
}

function copyFromHelper(text: string): boolean {
  const css = { position: 'fixed', top: '0', left: '0', opacity: '0' };
  const helper = el('textarea', { value: text, readOnly: true, css });
  const focused = document.activeElement;
  document.body.append(helper);
  const copied = copyFrom(helper);
  helper.remove();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  return copied;
}
