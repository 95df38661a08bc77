// What went on air while the page was open, the automatic clips too.
import { el } from '../../shared/lib/dom.ts';
import { type GridView, vaLuoi } from '../../shared/lib/grid-patch.ts';
import { gioViet } from '../../shared/lib/vietnamese.ts';
import type { ActivityEntry } from '../model/state.ts';

interface Row {
  id: string;
  entry: ActivityEntry;
}

export function startPlaybackLog(list: HTMLElement, empty: HTMLElement): void {
  const view: GridView<Row> = { cells: new Map(), tao: ({ entry }) => rowOf(entry), va: mark };
  Deck.on('activity', () => {
    // serials begin anew when the app restarts
    const rows = Deck.state.activity.map(entry => ({ id: `${entry.at}/${entry.playId}`, entry }));
    vaLuoi(list, rows, view);
    list.hidden = rows.length === 0;
    empty.hidden = rows.length > 0;
  });
}

function rowOf({ videoName, channelName, source, at }: ActivityEntry): HTMLElement {
  const details = [channelName, Deck.sourceLabelFor(source), gioViet(at)].join(' · ');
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
    el('span', { className: 'badge badge-brand' }, 'Đang phát'),
  );
}

function mark(row: HTMLElement, { entry: { playing } }: Row): void {
  row.classList.toggle('is-playing', playing);
  row.querySelector('.log-icon')!.textContent = playing ? '▶️' : '🎬';
  row.querySelector<HTMLElement>('.badge')!.hidden = !playing;
}
