import { el } from '../../shared/lib/dom.ts';

/**
 * Fills a select of the rules card, which may not be on the page. `selected`, else the present choice, stays
 * chosen while it is still listed; otherwise the first option stands. Without options it says `whenEmpty`.
 */
export function fillSelect(
  id: string,
  options: readonly { value: number | string; text: string }[],
  selected?: string | number | null,
  whenEmpty = '',
): void {
  const select = document.getElementById(id);
  if (!(select instanceof HTMLSelectElement)) return;
  const kept = String(selected ?? select.value);
  const none = whenEmpty ? [{ value: '', text: whenEmpty }] : [];
  const listed = options.length > 0 ? options : none;
  select.replaceChildren(...listed.map(({ value, text }) => el('option', { value: String(value) }, text)));
  if (listed.some(({ value }) => String(value) === kept)) select.value = kept;
}
