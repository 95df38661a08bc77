// What several cards of the partner centre are made of.
import { byId, el } from '../../shared/lib/dom.ts';

/**
 * The cell function runs once per row at every drawing. isAmount gives the heading the same class
 * as the cells below it, so both follow one style.
 */
export interface Column<Row> {
  head: string;
  cell(row: Row): Node | string;
  isAmount?: boolean;
}

/**
 * Builds the table anew and swaps it for whatever the element held, so a second call replaces the
 * first and handlers on old rows go with them. Without rows, one cell across the full width
 * carries whenEmpty.
 */
export function drawTable<Row>(id: string, columns: Column<Row>[], rows: Row[], whenEmpty: string): void {
  const look = ({ isAmount }: Column<Row>) => ({ className: isAmount ? 'amount' : '' });
  const heads = columns.map(column => el('th', look(column), column.head));
  const lines = rows.map(row =>
    el('tr', {}, ...columns.map(column => el('td', look(column), column.cell(row)))),
  );
  if (lines.length === 0) lines.push(el('tr', {}, el('td', { colSpan: columns.length }, whenEmpty)));
  byId(id).replaceChildren(
    el('table', { className: 'table' }, el('thead', {}, el('tr', {}, ...heads)), el('tbody', {}, ...lines)),
  );
}

export function drawFigures(id: string, figures: [label: string, value: string, isGold?: boolean][]): void {
  const boxes = figures.map(([label, value, isGold]) =>
    el(
      'div',
      { className: isGold ? 'figure is-gold' : 'figure' },
      el('dt', { className: 'hint' }, label),
      el('dd', {}, value),
    ),
  );
  byId(id).replaceChildren(...boxes);
  byId(id).hidden = false;
}

export const pill = (text: string, isDone: boolean): HTMLElement =>
  el('span', { className: `badge ${isDone ? 'badge-ok' : 'is-gold'}` }, text);

/**
 * Leaving out isFailure also takes the failure look off an earlier message, and an empty text
 * clears the line.
 */
export function showStatus(id: string, text: string, isFailure = false): void {
  byId(id).textContent = text;
  byId(id).classList.toggle('is-failure', isFailure);
}
