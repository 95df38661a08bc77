import { el } from '../../shared/lib/dom.ts';

/**
 * Fills a select of the rule form, which may not be on the page. `selected`, else the present choice, stays
 * chosen while it is still listed; otherwise the first option stands.
 */
export function fillSelect(
  id: string,
  options: readonly { value: number | string; text: string }[],
  selected?: string | number | null,
): void {
  const select = document.getElementById(id);
  if (!(select instanceof HTMLSelectElement)) return;
  const kept = String(selected ?? select.value);
  select.replaceChildren(...options.map(({ value, text }) => el('option', { value: String(value) }, text)));
  if (options.some(({ value }) => String(value) === kept)) select.value = kept;
}
