/*
 * Turns loose input into complete board data and picks the viewers for the rows under the podium.
 * `clean` fills gaps and sorts by rank, and `listedViewers` relies on that order.
 */
import { amountOf } from '../../../common/clean.ts';
import { asFields } from '../../../common/fields.ts';
import { DRAGON_ROWS } from '../../../common/likeboard/geometry.ts';
import { PODIUM_ORDER } from '../../../common/likeboard/podium.ts';
import type { RankedViewer } from '../../../types/likeboard.ts';

export interface BoardData {
  title: string;
  top: RankedViewer[];
  totalLikes: number;
  goal: number;
  rowOffset: number;
}

export const DRAGON_TITLE = 'BXH TẬP TẬP';

/**
 * `index` is the place in the input before sorting. It stands in for a missing id, and a rank of 0
 * becomes `index + 1`.
 */
function cleanViewer(entry: unknown, index: number): RankedViewer {
  const { id, rank, name, likes, avatar } = asFields(entry);
  return {
    id: String(id ?? index),
    rank: amountOf(rank) || index + 1,
    name: String(name ?? ''),
    likes: amountOf(likes),
    avatar: typeof avatar === 'string' && avatar ? avatar : null,
  };
}

export function clean(data: unknown): BoardData {
  const { title, top, totalLikes, goal, rowOffset } = asFields(data);
  return {
    title: String(title ?? DRAGON_TITLE),
    top: Array.isArray(top) ? top.map(cleanViewer).sort((a, b) => a.rank - b.rank) : [],
    totalLikes: amountOf(totalLikes),
    goal: amountOf(goal),
    rowOffset: Math.floor(amountOf(rowOffset)),
  };
}

/** The rows go on below the podium; when there are more viewers than rows, they turn like a wheel. */
export function listedViewers({ top, rowOffset }: BoardData): RankedViewer[] {
  const below = top.filter(({ rank }) => rank > PODIUM_ORDER.length);
  if (below.length <= DRAGON_ROWS.count) return below;
  // With 10 viewers below the podium and an offset of 12, the list starts at index 2. The doubled
  // list lets the slice run past the end and go on with the first viewers.
  const first = rowOffset % below.length;
  return [...below, ...below].slice(first, first + DRAGON_ROWS.count);
}
