/*
 * Shows which cloud account this machine uses, with a role badge and a link to the partner pages.
 * The elements are built once, and veTaiKhoanMay repaints them from each status it is given. The
 * same call sets off the partner notices, so painting a status can also lead to requests and a
 * dialog.
 */
import type { CloudStatus } from '../../../../types/cloud.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';
import { isUnderPath } from './nav-items.ts';
import { baoGanPartner, nhacNhanTien } from './partner-notices.ts';

const SIGNED_OUT =
  'Máy này chưa gắn với tài khoản Morvantine nào. Vào Phát Video Tự Động → Tài khoản đám mây.';

/** The words of the role badge; null for an account without one. */
export function roleText({ loggedIn, role, maPartner }: CloudStatus): string | null {
  // The login is tested before the role, so a role left in a signed-out status shows no badge. A
  // partner with maPartner 'A7' reads "PARTNER · A7".
  if (!loggedIn) return null;
  if (role === 'owner') return 'CHỦ';
  if (role !== 'partner') return null;
  return maPartner ? `PARTNER · ${maPartner}` : 'PARTNER';
}

export interface CloudBlocks {
  box: HTMLElement;
  partnerEntry: HTMLElement;
  veTaiKhoanMay(status: CloudStatus): void;
}

/** The cloud account of this machine. It only shows: signing in and out happens on the main page. */
export function cloudBlocks(): CloudBlocks {
  const name = el('span', { id: 'nav-tk-so', className: 'nav-chu' });
  const badge = el('span', { id: 'nav-vai', hidden: true });
  // It keeps its row while nothing is known, so that the menu below stays where it is.
  const unknown = { visibility: 'hidden' };
  const box = el('div', { id: 'nav-tk', css: unknown }, iconNode('account', 'vzl-icon--xs'), name, badge);
  const entryLabel = el('span', { className: 'nav-chu' }, 'Trung tâm Partner');
  const partnerEntry = el(
    'a',
    { id: 'nav-partner', className: 'nav-item', href: '/partner/', hidden: true },
    el('span', { className: 'nav-hinh' }, iconNode('account', 'vzl-icon--sm')),
    entryLabel,
  );
  partnerEntry.classList.toggle('is-active', isUnderPath(location.pathname, '/partner'));

  function paintRole(status: CloudStatus): void {
    const words = roleText(status);
    // Badge and link share one condition: an owner or a partner sees both, anyone else neither.
    badge.hidden = partnerEntry.hidden = words === null;
    badge.textContent = words;
    badge.dataset['vai'] = status.role ?? '';
    entryLabel.textContent = status.role === 'owner' ? 'Quản lý Partner' : 'Trung tâm Partner';
  }

  function veTaiKhoanMay(status: CloudStatus): void {
    const { loggedIn, username, role } = status;
    // This runs for every status that is signed in. The notices limit themselves, one by a count
    // of checks and the other by a flag, so repeated painting does not repeat them without end.
    if (loggedIn) void baoGanPartner();
    paintRole(status);
    if (loggedIn && role === 'partner') void nhacNhanTien();
    // A login that comes without a username gets the signed-out wording as well, since there is no
    // name to show.
    const known = loggedIn && username ? username : null;
    name.textContent = known ?? 'Chưa đăng nhập đám mây';
    box.title = known ? `Tài khoản đám mây của máy này: ${known}` : SIGNED_OUT;
    box.classList.toggle('chua-vao', known === null);
    // Clearing the inline style reveals the row that was held invisible until the first status.
    box.style.visibility = '';
  }
  return { box, partnerEntry, veTaiKhoanMay };
}
