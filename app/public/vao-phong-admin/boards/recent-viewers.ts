/*
 * Shows the viewers who came in lately as a list of clickable rows. The list arrives over the
 * channel in two ways, inside the whole `vao-phong` state and alone as `vao-phong-gan-day`, and
 * both end in the same draw. Each viewer becomes one button with the time, the name, a line of
 * levels and the rule that matched.
 */
import type { RecentViewerRow } from '../../../types/room-entry.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { copyText } from '../../shared/lib/copy-text.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { formatNumber, formatTime } from '../../shared/lib/vietnamese.ts';
import { button } from '../panel/parts.ts';
import { region } from '../panel/region.ts';

function levelLine({
  lenCap,
  capTang,
  capTimDoi,
  diemTimDoi,
  hoVe,
  superFan,
  hangTop,
  xu,
}: RecentViewerRow): string {
  const parts = [
    lenCap && `🎉 Lên cấp tim đội ${lenCap}`,
    `Cấp ${capTang || '?'}`,
    `Tim đội ${capTimDoi || '—'}`,
    diemTimDoi && `${formatNumber(diemTimDoi)} điểm`,
    hoVe && 'Hộ vệ',
    superFan && 'Super Fan',
    hangTop && `Top ${hangTop}`,
    xu && `${formatNumber(xu)} xu`,
  ];
  return parts.filter(Boolean).join(' · ');
}

function viewerRow(viewer: RecentViewerRow): HTMLElement {
  const { luc, ten, id, luat } = viewer;
  const copy = async () => {
    // The toast waits for the copy to succeed; a viewer without an id makes the click do nothing.
    if (id && (await copyText(id))) thongBao(`Đã chép @${id}`, 'xong');
  };
  const row = button(
    'vp-nguoi',
    copy,
    el('time', {}, formatTime(luc)),
    el(
      'span',
      { className: 'truncate' },
      el('b', { className: 'text-ink' }, ten),
      ' ',
      el('small', {}, `@${id}`),
    ),
    el('span', {}, levelLine(viewer)),
    luat
      ? el('b', { className: 'text-ok' }, luat)
      : el('span', { className: 'text-ink-faint' }, 'không luật nào'),
  );
  row.title = `Bấm để chép @${id}`;
  return row;
}

export function startRecentViewers(channel: Channel): void {
  const drawList = region(byId('vp-gan-day'));
  const draw = (viewers: RecentViewerRow[]) => {
    // An empty list is passed over, so whatever the board already holds stays in place.
    if (viewers.length > 0) drawList(viewers, () => viewers.map(viewerRow));
  };
  channel.on('vao-phong', state => draw(state.ganDay));
  channel.on('vao-phong-gan-day', draw);
}
