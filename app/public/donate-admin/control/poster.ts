// The poster that leads to the temple game, with the state of the streamer's temple.
import { asFields, type Fields, isFields } from '../../../common/fields.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { pollWhileVisible } from '../../shared/lib/setup-page/page.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

const POLL_MS = 15_000;

const chip = (icon: string, value: string, badge = 'badge-neutral') =>
  el('span', { className: `badge ${badge}` }, `${icon} `, el('b', {}, value));

function statusChip({ boDonate, batTro }: Fields): HTMLElement {
  // The theme is checked first: whether the game is on matters only once donations use the "chua"
  // theme.
  if (boDonate !== 'chua') return chip('⚠', 'Donate chưa dùng bộ Chùa', 'badge-warn');
  return batTro ? chip('●', 'Đang ghi công đức', 'badge-ok') : chip('⏸', 'Trò đang tắt', 'badge-warn');
}

function projectChips({ trangThai }: Fields): HTMLElement[] {
  const { duAn } = asFields(trangThai);
  // Without project fields there are no project chips, and the status chip stands alone.
  if (!isFields(duAn)) return [];
  // A missing name becomes a dash, and a kc that is not a number becomes 0.
  return [
    chip('🏯', String(duAn['ten'] || '—')),
    chip('💎', `${formatNumber(Number(duAn['kc']) || 0)} KC mùa này`),
  ];
}

export function startPoster(): void {
  const refresh = async () => {
    const { ok, data } = await callApi<Fields>('/api/chua');
    // A failed answer leaves the chips of the last good one in place. A good one replaces the
    // whole row, so old chips do not pile up.
    if (ok) byId('poster-chips').replaceChildren(...projectChips(data), statusChip(data));
  };
  void refresh();
  pollWhileVisible(POLL_MS, refresh);
}
