// The overlays' addresses for OBS, one row each, and how many windows have each of them open.
import type { OverlayListeners } from '../../../types/playback.ts';
import type { OverlayChannel } from '../../../types/rows.ts';
import type { Channel } from './channel.ts';
import { copyButton } from './copy-button.ts';
import { el } from './dom.ts';
import { iconNode } from './icon-markup.ts';
import { type ListView, patchList } from './keyed-list.ts';

/** The address for OBS. Its ending gets it past TikTok's link filter; the server takes it off. */
export const channelUrl = ({ slug }: Pick<OverlayChannel, 'slug'>): string =>
  `${location.origin}/morvantine/${slug}.live`;

export interface OverlayRowsOptions {
  remove: (channel: OverlayChannel) => void;
  /** The warning when several windows play the same overlay; it is given the list of them. */
  openTwiceText: (danhSach: string) => string;
}

export class OverlayRows {
  private readonly options: OverlayRowsOptions;
  private readonly badges = new Map<number, HTMLElement>();
  /** Rows stay as long as their overlays: what is being typed under one survives a change of the list. */
  private readonly view: ListView<OverlayChannel & { isLast: boolean }> = {
    cells: new Map(),
    create: channel => this.rowOf(channel),
    update: (row, { isLast }) => {
      row.querySelector<HTMLButtonElement>('.btn-ghost')!.disabled = isLast;
    },
  };
  /** Counts may come before the rows are drawn, and they survive a new drawing. */
  private readonly openPages = new Map<number, Omit<OverlayListeners, 'channelId'>>();

  constructor(channel: Channel, options: OverlayRowsOptions) {
    this.options = options;
    channel.on('overlay-listeners', ({ channelId, count, danhSach }) => {
      this.openPages.set(channelId, {
        count: Number(count) || 0,
        danhSach: Array.isArray(danhSach) ? danhSach : [],
      });
      this.drawBadge(channelId);
    });
  }

  draw(list: HTMLElement, channels: readonly OverlayChannel[]): void {
    if (this.view.cells.size === 0) list.replaceChildren(); // what stood there while the list was loading
    const isLast = channels.length === 1;
    patchList(
      list,
      channels.map(channel => ({ ...channel, isLast })),
      this.view,
    );
    for (const { id } of channels) this.drawBadge(id);
  }

  private rowOf(channel: OverlayChannel): HTMLElement {
    const badge = el('span', { className: 'badge' });
    this.badges.set(channel.id, badge);
    const address = el('input', {
      className: 'input mono row-main min-w-[200px] text-xs',
      readOnly: true,
      value: channelUrl(channel),
      attrs: { 'aria-label': `Địa chỉ OBS của ${channel.slug}` },
    });
    const remove = el(
      'button',
      {
        type: 'button',
        className: 'btn btn-ghost',
        onclick: () => this.options.remove(channel),
      },
      iconNode('delete', 'vzl-icon--xs'),
      'Xoá',
    );
    const slug = el('span', { className: 'badge mono min-w-[72px] justify-center' }, channel.slug);
    const row = el(
      'div',
      { className: 'row overlay-row' },
      slug,
      address,
      copyButton(address),
      remove,
      badge,
    );
    // the result of "Chèn vào OBS" comes under the row and belongs to it
    return el('div', {}, row);
  }

  /** More than one open page of the same overlay plays every clip more than once: the badge warns. */
  drawBadge(channelId: number): void {
    const badge = this.badges.get(channelId);
    if (!badge) return;
    const { count, danhSach } = this.openPages.get(channelId) ?? { count: 0, danhSach: [] };
    badge.className = `badge ${count > 1 ? 'badge-warn' : 'badge-ok'}`;
    badge.classList.toggle('khong-mo', count === 0);
    badge.textContent = `${count} cửa sổ đang mở`;
    badge.title = this.whoHasItOpen(count, danhSach);
  }

  private whoHasItOpen(count: number, pages: OverlayListeners['danhSach']): string {
    if (count === 0) return 'Chưa có cửa sổ nào mở overlay này.';
    const list = pages.map(({ ten, ip }, at) => `  ${at + 1}. ${ten}${ip ? ` · ${ip}` : ''}`).join('\n');
    return count === 1 ? `Overlay này đang mở ở một nơi:\n${list}` : this.options.openTwiceText(list);
  }
}
