// What went on air while the page was open, the automatic clips too.
import { el } from '../../shared/lib/dom.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { UNPLAYABLE } from '../../shared/lib/media/unplayable.ts';
import { formatTime } from '../../shared/lib/vietnamese.ts';
import type { ActivityEntry } from '../model/state.ts';
import { Deck } from './shared-deck.ts';

interface Row {
  id: string;
  entry: ActivityEntry;
}

export function startPlaybackLog(list: HTMLElement, empty: HTMLElement): void {
  const view: ListView<Row> = { cells: new Map(), create: ({ entry }) => rowOf(entry), update: mark };
  Deck.on('activity', () => {
    // serials begin anew when the app restarts
    const rows = Deck.state.activity.map(entry => ({ id: `${entry.at}/${entry.playId}`, entry }));
    patchList(list, rows, view);
    list.hidden = rows.length === 0;
    empty.hidden = rows.length > 0;
  });
}

function rowOf({ videoName, channelName, source, at }: ActivityEntry): HTMLElement {
  const details = [channelName, Deck.sourceLabelFor(source), formatTime(at)].join(' · ');
  return el(
    'li',
    { className: 'row' },
    el('span', { className: 'log-icon', attrs: { 'aria-hidden': 'true' } }),
    el(
      'div',
      { className: 'row-main' },
      el('p', { className: 'truncate font-semibold', title: videoName }, videoName),
      el('p', { className: 'hint truncate' }, details),
    ),
    el('span'),
  );
}

function mark(row: HTMLElement, { entry: { playing, failed = false } }: Row): void {
  const badge = row.lastElementChild as HTMLElement;
  row.classList.toggle('is-playing', playing && !failed);
  row.querySelector('.log-icon')!.textContent = failed ? '⚠️' : playing ? '▶️' : '🎬';
  badge.className = `badge ${failed ? 'badge-danger' : 'badge-brand'}`;
  badge.textContent = failed ? 'Không phát được' : 'Đang phát';
  badge.title = failed ? UNPLAYABLE : '';
  badge.hidden = !playing && !failed;
}
