// The card of the effect overlays: their addresses for OBS, and who has them open.
import type { ChannelKind, OverlayChannel } from '../../../types/rows.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { OverlayRows } from '../../shared/lib/overlay-rows.ts';
import { showSkeleton } from '../lib/blocks.ts';
import { caches, onRead, readAgain, refresh } from '../lib/caches.ts';
import { fillSelect } from '../lib/fill-select.ts';
import { promptDialog } from '../lib/prompt-dialog.ts';
import { startTakeTurns, takeTurnsMarkup } from './take-turns.ts';

/**
 * Lists the effect overlays from the `channels` cache and lets the user add or delete one. Both
 * changes go to the server and then refresh the cache, whose read callback redraws the list and
 * the overlay choice of the rule form. `startOverlays` has to run first: it inserts the markup and
 * creates the one `OverlayRows` object through which rows and badges are drawn.
 */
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

const openTwice = (
  windows: string,
) => `Cùng một overlay đang mở ở nhiều nơi. Mỗi hiệu ứng phát bấy nhiêu lần, hình và tiếng chồng lên nhau.

${windows}

Hai OBS = một Browser Source bị nhân đôi (hoặc nằm ở hai cảnh, OBS giữ nguồn sống cả ở cảnh đang ẩn — bật 'Shutdown source when not visible' để tắt). Một OBS + một trình duyệt = còn một tab bỏ quên.`;

/**
 * Unset until `startOverlays` runs; `renderChannels` or `veSoCuaSo` called earlier would throw.
 */
let rows: OverlayRows;

export function startOverlays(section: HTMLElement, channel: Channel): void {
  section.innerHTML = markup();
  rows = new OverlayRows(channel, { remove: ({ id }) => void deleteChannel(id), openTwiceText: openTwice });
  showSkeleton(LIST, 1, 'skel-row');
  byId('them-overlay').onclick = () => void addChannel('effect', 'Hiệu ứng');
  // Comes after the markup is inserted, since it looks up its switch inside this card.
  startTakeTurns(channel);
  onRead('channels', () => {
    renderChannels(LIST, caches.channels);
    renderRuleChannelOptions();
  });
}

export const loadChannels = (): Promise<void> => readAgain('channels');

/**
 * The list's id is a parameter, so a list elsewhere on the page can be drawn with the same `rows`
 * object.
 */
export const renderChannels = (listId: string, channels: readonly OverlayChannel[]): void =>
  rows.draw(byId(listId), channels);

export const veSoCuaSo = (channelId: number): void => rows.drawBadge(channelId);

export async function addChannel(kind: ChannelKind, label: string): Promise<void> {
  // Counts the cached channels of whatever kind: with two of them the proposal is "Hiệu ứng 3".
  // After a deletion that number may already be in use, and the user can type over it.
  const proposed = `${label} ${caches.channels.length + 1}`;
  const name = await promptDialog(`Tên ${label} mới:`, proposed);
  // Stops on an empty name as well as on a cancelled dialog.
  if (!name) return;
  const body = { name, kind };
  const reply = await callApi('/api/channels', { body, fallback: 'Không thêm được overlay' });
  // No rule can point to a new overlay yet, so `rules` need not be read again.
  if (reply.ok) await refresh('channels');
  else thongBao(reply.error, 'loi');
}

async function deleteChannel(id: number): Promise<void> {
  const question = 'Xoá overlay này? Luật đang dùng nó sẽ chuyển sang overlay đầu tiên còn lại.';
  if (!(await hoiDialog(question, 'Xoá', true))) return;
  const reply = await callApi(`/api/channels/${id}`, { method: 'DELETE', fallback: 'Không xoá được' });
  if (!reply.ok) return thongBao(reply.error, 'loi');
  // Deleting moves the affected rules to another overlay, so the rules are stale too.
  await refresh('channels', 'rules');
}

/** The overlays that a rule can play on; the chosen one, or `selected`, stays chosen. */
export const renderRuleChannelOptions = (selected?: string | number | null): void =>
  fillSelect(
    'rule-channel-id',
    caches.channels.map(({ id, slug }) => ({ value: id, text: slug })),
    selected,
  );
