// The card of the effect overlays: their addresses for OBS, and who has them open.
import type { OverlayListeners } from '../../../types/playback.ts';
import type { ChannelKind, OverlayChannel } from '../../../types/rows.ts';
import { goiApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { nutSaoChep } from '../../shared/lib/copy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { caches, onRead, readAgain, refresh } from '../lib/caches.ts';
import { fillSelect } from '../lib/fill-select.ts';
import { showSkeleton } from '../lib/placeholders.ts';
import { promptDialog } from '../lib/prompt-dialog.ts';
import { startTakeTurns, takeTurnsMarkup } from './take-turns.ts';

const LIST = 'ds-overlay';

const markup = () => `
  <header class="card-head">
    <h2 class="flex items-center gap-2">${vzlIcon('overlay')} Overlay hiệu ứng tự động — URL dán vào OBS</h2>
    <div class="card-tools">
      <button type="button" id="them-overlay" class="btn btn-sm">${vzlIcon('plus', 'vzl-icon--xs')} Thêm overlay</button>
    </div>
  </header>
  <div id="${LIST}" class="rows"></div>
  ${takeTurnsMarkup}`;

/** The open pages of each channel, deck channels included. Counts may come before the rows are drawn. */
const openPages = new Map<number, Omit<OverlayListeners, 'channelId'>>();

export function startOverlays(section: HTMLElement, channel: Channel): void {
  section.innerHTML = markup();
  showSkeleton(LIST, 1, 'skel-row');
  byId('them-overlay').onclick = () => void addChannel('effect', 'Hiệu ứng');
  startTakeTurns(channel);
  onRead('channels', () => {
    renderChannels(LIST, caches.channels);
    renderRuleChannelOptions();
  });
  channel.on('overlay-listeners', ({ channelId, count, danhSach }) => {
    openPages.set(channelId, {
      count: Number(count) || 0,
      danhSach: Array.isArray(danhSach) ? danhSach : [],
    });
    veSoCuaSo(channelId);
  });
}

export const loadChannels = (): Promise<void> => readAgain('channels');

/** The address for OBS. Its ending gets it past TikTok's link filter; the server takes it off. */
export const channelUrl = ({ slug }: Pick<OverlayChannel, 'slug'>): string =>
  `${location.origin}/morvantine/${slug}.live`;

export function renderChannels(listId: string, channels: readonly OverlayChannel[]): void {
  byId(listId).replaceChildren(...channels.map(channel => rowOf(channel, channels.length === 1)));
  for (const { id } of channels) veSoCuaSo(id);
}

function rowOf(channel: OverlayChannel, isLast: boolean): HTMLElement {
  const address = el('input', {
    className: 'input mono row-main min-w-[200px] text-xs',
    readOnly: true,
    value: channelUrl(channel),
    attrs: { 'aria-label': `Địa chỉ OBS của ${channel.slug}` },
  });
  const remove = el('button', { type: 'button', className: 'btn btn-ghost', disabled: isLast });
  remove.innerHTML = `${vzlIcon('delete', 'vzl-icon--xs')} Xoá`;
  remove.onclick = () => void deleteChannel(channel.id);
  return el(
    'div',
    { className: 'row' },
    el('span', { className: 'badge mono' }, channel.slug),
    address,
    nutSaoChep(address),
    remove,
    el('span', { className: 'badge', id: `so-cua-so-${channel.id}`, hidden: true }),
  );
}

/** More than one open page of the same overlay plays every effect more than once: the badge warns. */
export function veSoCuaSo(channelId: number): void {
  const badge = document.getElementById(`so-cua-so-${channelId}`);
  if (!badge) return;
  const { count, danhSach } = openPages.get(channelId) ?? { count: 0, danhSach: [] };
  badge.hidden = count === 0;
  badge.className = `badge ${count > 1 ? 'badge-warn' : 'badge-ok'}`;
  badge.textContent = `${count} cửa sổ đang mở`;
  badge.title = whoHasItOpen(count, danhSach);
}

function whoHasItOpen(count: number, pages: OverlayListeners['danhSach']): string {
  if (count === 0) return 'Chưa có cửa sổ nào mở overlay này.';
  const list = pages.map(({ ten, ip }, at) => `  ${at + 1}. ${ten}${ip ? ` · ${ip}` : ''}`).join('\n');
  if (count === 1) return `Overlay này đang mở ở một nơi:\n${list}`;
  return `Cùng một overlay đang mở ở nhiều nơi. Mỗi hiệu ứng phát bấy nhiêu lần, hình và tiếng chồng lên nhau.

${list}

Hai OBS = một Browser Source bị nhân đôi (hoặc nằm ở hai cảnh, OBS giữ nguồn sống cả ở cảnh đang ẩn — bật 'Shutdown source when not visible' để tắt). Một OBS + một trình duyệt = còn một tab bỏ quên.`;
}

export async function addChannel(kind: ChannelKind, label: string): Promise<void> {
  const proposed = `${label} ${caches.channels.length + 1}`;
  const name = await promptDialog(`Tên ${label} mới:`, proposed);
  if (!name) return;
  const body = { name, kind };
  const reply = await goiApi('/api/channels', { body, fallback: 'Không thêm được overlay' });
  if (reply.ok) await refresh('channels');
  else thongBao(reply.error, 'loi');
}

async function deleteChannel(id: number): Promise<void> {
  const question = 'Xoá overlay này? Luật đang dùng nó sẽ chuyển sang overlay đầu tiên còn lại.';
  if (!(await hoiDialog(question, 'Xoá', true))) return;
  const reply = await goiApi(`/api/channels/${id}`, { method: 'DELETE', fallback: 'Không xoá được' });
  if (!reply.ok) return thongBao(reply.error, 'loi');
  await refresh('channels', 'rules');
}

/** The overlays that a rule can play on; the chosen one, or `selected`, stays chosen. */
export const renderRuleChannelOptions = (selected?: string | number | null): void =>
  fillSelect(
    'rule-channel-id',
    caches.channels.map(({ id, slug }) => ({ value: id, text: slug })),
    selected,
  );
