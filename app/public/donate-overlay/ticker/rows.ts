// One pass of the Top ticker. Gaps belong to the items, so that two halves of the track are equally wide.
import type { TickerRow } from '../../../types/donations.ts';
import { el } from '../../shared/lib/dom.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

/**
 * Ranks count from 1: rank 1 takes the first medal, while rank 4 finds none and shows its number.
 */
const MEDALS = ['👑', '🥈', '🥉'];
const RANK_PICTURES = 7;
const PLACEHOLDERS = 3;

const span = (className: string, ...children: (Node | string)[]) => el('span', { className }, ...children);
const image = (path: string, alt = '') => el('img', { src: `/donate-overlay/${path}`, alt });

function plainItem({ name, amount }: TickerRow, rank: number): HTMLElement {
  const item = span(
    `top-item rank-${rank}`,
    span('top-rank', MEDALS[rank - 1] ?? String(rank)),
    span('top-name', name),
  );
  // A zero or missing amount adds nothing here, whereas a temple cell shows 0.
  if (amount) item.append(span('top-amount', formatNumber(amount), image('ca.svg', 'đ')));
  return item;
}

function templeCell({ name, kc, amount, chucVu }: TickerRow, rank: number): HTMLElement {
  const badge = span('cell-badge', span('cell-rank', String(rank)));
  // Ranks 1 to 7 get a picture before their number; from 8 on the number stands alone.
  if (rank <= RANK_PICTURES) badge.prepend(image(`chua/top-${rank}.webp`));
  // `kc` wins whenever it is present, even as 0: with kc 0 and amount 50,000 the cell shows 0.
  // What is not a number also becomes 0.
  const points = span('cell-points', formatNumber(Number(kc ?? amount) || 0), image('chua/kc.svg', 'KC'));
  const line = span('cell-line', points);
  // The title is put before the points, and one of spaces only is left out.
  if (chucVu?.trim()) line.prepend(span('cell-title', chucVu.trim()));
  return span(`cell rank-${rank}`, badge, span('cell-text', span('cell-name', name), line));
}

const placeholder = (laChua: boolean) =>
  laChua
    ? span('cell placeholder', 'Chưa có thí chủ nào — người đầu tiên được phước gấp đôi 🙏')
    : span('top-item placeholder', 'Chưa có ai donate — hãy là người đầu tiên ♥');

/**
 * The result is never empty, which matters because the ticker does not fill its track from an
 * empty pass. Each placeholder is built anew, since one node can stand in only one place in the
 * page.
 */
export const paintPass = (rows: TickerRow[], laChua: boolean): HTMLElement[] =>
  rows.length > 0
    ? rows.map((row, index) => (laChua ? templeCell : plainItem)(row, index + 1))
    : Array.from({ length: PLACEHOLDERS }, () => placeholder(laChua));
