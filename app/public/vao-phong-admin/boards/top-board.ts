/*
 * Draws the top givers and the choice of the period they are counted over. Choosing a period only
 * saves `kyTop` in the store; the list itself changes when the channel brings a board, either
 * within the whole state or alone.
 */
import type { TopCoinBoard } from '../../../types/room-entry.ts';
import { choice } from '../../likeboard-admin/frame/controls.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import type { EntryStore } from '../panel/store.ts';

const row = ({ ten, id, xu }: TopCoinBoard['ds'][number], index: number): HTMLElement =>
  el(
    'li',
    {},
    el('span', { className: 'badge badge-warn' }, `TOP ${index + 1}`),
    el('b', {}, ten || (id ? `@${id}` : 'Ai đó')),
    `${formatNumber(xu)} xu`,
  );

/** The four who have given most in the current period. */
export function startTopBoard(store: EntryStore, channel: Channel): void {
  const drawPeriod = choice<TopCoinBoard['ky']>('vp-top-ky', kyTop => store.luu({ kyTop }));
  const draw = ({ ky, nhan, ds }: TopCoinBoard) => {
    // The choice is set from the board that arrived, so the marked period and the listed names
    // belong together.
    drawPeriod(ky);
    byId('vp-top-nhan').textContent = nhan && `Đang tính: ${nhan}`;
    // Replacing all children keeps an old ranking from mixing with the new one; an empty period
    // gets one line of text instead.
    byId('vp-top-ds').replaceChildren(
      ...(ds.length > 0 ? ds.map(row) : [el('li', {}, 'Chưa ai thả quà trong kỳ này.')]),
    );
  };
  channel.on('vao-phong', state => draw(state.topXu));
  channel.on('vao-phong-top-xu', draw);
}
