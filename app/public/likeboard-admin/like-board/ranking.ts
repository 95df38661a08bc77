/*
 * Draws the ranked viewers as rows inside a panel it is given. The function that `rankingIn`
 * returns keeps one `view` between draws and hands it to `patchList` with the new array.
 * `createRow` gives the bare elements of a row and `updateRow` fills them in.
 */
import { rankMark } from '../../../common/likeboard/podium.ts';
import type { RankedViewer } from '../../../types/likeboard.ts';
import { el, setText } from '../../shared/lib/dom.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { setImage, TRANSPARENT_PIXEL } from '../../shared/lib/picture.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

/**
 * Holds no viewer's data. `updateRow` finds the parts by these class names, so a name changed here
 * must change there too.
 */
const createRow = () =>
  el(
    'div',
    { className: 'tt-rank' },
    el('span', { className: 'tt-rank-pos' }),
    el('span', { className: 'tt-rank-photo' }, el('img', { className: 'tt-avatar', alt: '' })),
    el('span', { className: 'tt-rank-name' }),
    el('span', { className: 'tt-rank-score' }),
  );

function updateRow(row: HTMLElement, { rank, name, avatar, likes }: RankedViewer): void {
  const isTop = rank === 1;
  // The flag is passed to `toggle` so that a row falling from rank 1 to rank 2 loses the class
  // again.
  row.classList.toggle('is-top', isTop);
  row.querySelector('.tt-rank-photo')!.classList.toggle('rank-frame', isTop);
  setImage(row.querySelector('img')!, avatar, TRANSPARENT_PIXEL);
  setText(row.querySelector('.tt-rank-pos'), isTop ? '👑' : rankMark(rank));
  setText(row.querySelector('.tt-rank-name'), name);
  setText(row.querySelector('.tt-rank-score'), formatNumber(likes));
}

/** Gives the way to draw the ranking into a panel. */
export function rankingIn(panel: HTMLElement): (top: RankedViewer[]) => void {
  const tail = el('p', { className: 'hint' }, 'Chưa có ai thả tim trong phiên này.');
  const view: ListView<RankedViewer> = { cells: new Map(), create: createRow, update: updateRow, tail };
  panel.append(tail);
  return top => {
    // With an empty array the hint shows; one viewer is enough to hide it.
    tail.hidden = top.length > 0;
    patchList(panel, top, view);
  };
}
