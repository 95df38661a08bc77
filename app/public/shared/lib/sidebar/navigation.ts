/*
 * Turns the navigation table into the rail's links for a given path. An item that the path lights
 * also gets its sub-rows; the others stay single rows. Sub-rows are built unlit, and toMucCon
 * lights them afterwards from the current address, so it has to run after the rows exist and again
 * when the fragment changes.
 */
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';
import { dangMo, isUnderPath, litSubItem, NAV_ITEMS, type NavItem, type SubItem } from './nav-items.ts';

const picture = ({ icon, emoji }: NavItem | SubItem, size: string): HTMLElement =>
  emoji
    ? el('span', { className: 'nav-hinh', attrs: { 'aria-hidden': 'true' } }, emoji)
    : el('span', { className: 'nav-hinh' }, iconNode(icon ?? '', size));

/**
 * A row with its own page links there and carries data-trang, such as /chua-admin/. A section row
 * links into its parent, such as /likeboard-admin/#hu, and carries data-muc. toMucCon later
 * chooses by these attributes.
 */
function subRow(parent: NavItem, item: SubItem): HTMLElement {
  const row = el(
    'a',
    {
      className: 'nav-muc',
      href: item.href ? `${item.href}/` : `${parent.href}/#${item.muc}`,
      data: item.href ? { trang: item.href } : { muc: item.muc ?? '' },
    },
    picture(item, 'vzl-icon--xs'),
    el('span', { className: 'nav-chu' }, item.label),
  );
  if (item.moi) row.append(el('span', { className: 'nav-moi' }, 'NEW'));
  return row;
}

function subRows(item: NavItem): HTMLElement {
  const wrapper = el('div', { className: 'nav-con' });
  const rows = item.con ?? [];
  const { nhomUrl } = item;
  if (!nhomUrl) {
    wrapper.append(...rows.map(row => subRow(item, row)));
    return wrapper;
  }
  // A Set keeps the order of first appearance, so the groups follow the table: 'lopphu' first,
  // then 'vaophong'. Rows without a key share the group ''.
  for (const key of new Set(rows.map(row => row.url ?? ''))) {
    const caption = el('div', { className: 'nav-url-ten' }, nhomUrl[key] ?? '');
    const group = rows.filter(row => (row.url ?? '') === key).map(row => subRow(item, row));
    wrapper.append(el('div', { className: `nav-url nav-url-${key}` }, caption, ...group));
  }
  return wrapper;
}

function mainRow(item: NavItem, path: string): HTMLElement[] {
  const row = el(
    'a',
    { className: 'nav-item', href: `${item.href}/` },
    picture(item, 'vzl-icon--sm'),
    el('span', { className: 'nav-chu' }, item.label),
  );
  if (item.nhan) row.append(el('span', { className: 'nav-nhan' }, item.nhan));
  if (!dangMo(item, path)) return [row];
  row.classList.add('is-active');
  // Lit is wider than current: /chua-admin lights the Donate item through khop, but its link leads
  // to /donate-admin, so it is not marked as the current page.
  if (isUnderPath(path, item.href)) row.setAttribute('aria-current', 'page');
  return item.con ? [row, subRows(item)] : [row];
}

export const navRows = (path: string): HTMLElement =>
  el(
    'nav',
    { className: 'nav-hang', attrs: { 'aria-label': 'Các trang' } },
    ...NAV_ITEMS.flatMap(item => mainRow(item, path)),
  );

/** Lights the sub-rows for the page's address as it is now. */
export function toMucCon(rail: HTMLElement): void {
  const section = location.hash.slice(1);
  // The index counts through the sub-rows in document order. With no fragment, index 0 is lit
  // among section rows; page rows go by their path.
  rail.querySelectorAll<HTMLElement>('.nav-con .nav-muc').forEach((row, index) => {
    const lit = litSubItem(row.dataset, index, location.pathname, section);
    row.classList.toggle('is-active', lit);
    if (lit) row.setAttribute('aria-current', 'true');
    else row.removeAttribute('aria-current');
  });
}
