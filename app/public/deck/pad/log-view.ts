// The live gift log: lights what is on air, and cuts it by the row or altogether.
import type { GiftLogEntry } from '../../../types/live.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId, markActive } from '../../shared/lib/dom.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { Deck } from '../page/shared-deck.ts';
import { GiftLog } from './gift-log.ts';
import { LogRow, nameOf } from './log-row.ts';

const FILTER_KEY = 'deckPad.logFilter';
const CONFIRM_OVER_DIAMONDS = 500;

interface ShownRow {
  id: string;
  entry: GiftLogEntry;
  isLit: boolean;
  hasFailed: boolean;
}

export class LogView {
  private readonly list = byId('ctl-log');
  private readonly empty = byId('ctl-log-empty');
  private readonly chips = [...document.querySelectorAll<HTMLButtonElement>('[data-loc]')];
  private readonly rows = new WeakMap<HTMLElement, LogRow>();
  private readonly view: ListView<ShownRow> = {
    cells: new Map(),
    create: ({ entry }) => {
      const row = new LogRow(entry, id => void this.removeEntry(id));
      this.rows.set(row.element, row);
      return row.element;
    },
    update: (cell, { entry, isLit, hasFailed }) => this.rows.get(cell)?.paintRow(entry, isLit, hasFailed),
  };
  private readonly log: GiftLog;
  private logFilter: 'gift' | 'all' = 'gift';
  private nextDrawing: number | undefined;

  constructor() {
    this.log = new GiftLog(Deck.socket, () => this.renderSoon());
    for (const chip of this.chips) chip.onclick = () => this.filter(chip.dataset['loc']);
    byId('ctl-log-xoa').onclick = () => void this.clearAll();
    this.filter(recall(FILTER_KEY));
  }

  read(): Promise<void> {
    return this.log.read();
  }

  private filter(choice: string | null | undefined): void {
    this.logFilter = choice === 'all' ? 'all' : 'gift';
    remember(FILTER_KEY, this.logFilter);
    for (const chip of this.chips) markActive(chip, chip.dataset['loc'] === this.logFilter);
    this.renderLog();
  }

  /** A storm of gifts is drawn once a frame, and not at all in a hidden window. */
  private renderSoon(): void {
    this.nextDrawing ??= requestAnimationFrame(() => this.renderLog());
  }

  private renderLog(): void {
    this.nextDrawing = undefined;
    const onlyGifts = this.logFilter === 'gift';
    const shown = this.litRows().filter(({ entry }) => !onlyGifts || entry.type === 'gift');
    patchList(this.list, shown, this.view);
    this.list.hidden = shown.length === 0;
    this.empty.hidden = shown.length > 0;
    this.empty.textContent = onlyGifts ? 'Chưa có quà.' : 'Chưa có sự kiện.';
  }

  /** Row numbers begin anew when the app restarts, so the time belongs to a row's identity. */
  private litRows(): ShownRow[] {
    const live = this.log.liveEvents();
    const failed = this.log.failedEvents;
    return this.log.logEntries.map(entry => ({
      id: `${entry.id}/${entry.at}`,
      entry,
      isLit: live.size > 0 && entry.eventIds.some(id => live.has(id)),
      hasFailed: failed.size > 0 && entry.eventIds.some(id => failed.has(id)),
    }));
  }

  /** The row leaves when the server announces it. */
  private async removeEntry(id: number): Promise<void> {
    const row = this.litRows().find(({ entry }) => entry.id === id);
    if (!row) return;
    const { value, count, user } = row.entry;
    if (value !== null && value > CONFIRM_OVER_DIAMONDS) {
      const cut = row.isLit ? ' Hiệu ứng đang phát sẽ bị cắt ngay.' : '';
      const question = `Xoá ${nameOf(row.entry)} ×${count} — ${formatNumber(value)} kim cương của ${user}?${cut}`;
      if (!(await Deck.confirmDialog(question, 'Xoá'))) return;
    }
    await callApi(`/api/controls/gift-log/${id}`, { method: 'DELETE' });
  }

  /** Also with an empty log: effects may still play that no row describes any more. */
  private async clearAll(): Promise<void> {
    const rows = this.litRows();
    if (rows.length > 0 && !(await Deck.confirmDialog(clearQuestion(rows), 'Xoá hết'))) return;
    await callApi('/api/controls/gift-log', { method: 'DELETE' });
  }
}

function clearQuestion(rows: readonly ShownRow[]): string {
  const lit = rows.filter(({ isLit }) => isLit).length;
  const cut = lit > 0 ? ` ${lit} hiệu ứng đang chạy sẽ bị cắt ngay.` : '';
  return `Xoá sạch ${rows.length} dòng nhật ký và dừng hẳn hiệu ứng?${cut} Mọi hiệu ứng đang xếp hàng cũng bị bỏ.`;
}
