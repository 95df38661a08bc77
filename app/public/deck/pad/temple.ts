// The promises that the streamer owes the temple's builders, and how far the next one is.
import type { DuePromise, TempleMasterPackage, TemplePromiseView } from '../../../types/temple.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { whenChanged } from '../../shared/lib/when-changed.ts';

const READ_EVERY_MS = 15_000;
const MESSAGE_MS = 5000;

function outlookOf({ tiep, cho }: TemplePromiseView): string {
  if (tiep) return `Còn ${formatNumber(tiep.con)} xu → ${tiep.loi}`;
  return cho.length > 0 ? '' : 'Chưa có lời hứa nào sắp tới';
}

class TempleBlock {
  private outlook = '';
  private messageTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly drawRows = whenChanged((promises: DuePromise[]) =>
    byId('su-phu-cho').replaceChildren(...promises.map(promise => this.rowOf(promise))),
  );

  draw({ dangChay, hua }: TempleMasterPackage): void {
    byId('chua-section').hidden = !dangChay;
    this.drawRows(hua.cho);
    this.outlook = outlookOf(hua);
    if (this.messageTimer === undefined) byId('su-phu-bao').textContent = this.outlook;
  }

  private rowOf({ id, ten, loi, nguoi }: DuePromise): HTMLElement {
    const done = el('button', { type: 'button', className: 'btn btn-sm' }, '✓ Đã làm');
    done.onclick = async () => {
      done.disabled = true;
      if ((await callApi('/api/chua/xong-hua', { body: { id } })).ok) return;
      done.disabled = false;
      this.spNoi('Chưa đánh dấu được — thử lại.');
    };
    return el(
      'li',
      {},
      el('span', { title: `${loi} — ${ten}, nhờ ${nguoi || 'ẩn danh'}` }, `🔔 ${loi}`),
      done,
    );
  }

  private spNoi(message: string): void {
    byId('su-phu-bao').textContent = message;
    clearTimeout(this.messageTimer);
    this.messageTimer = setTimeout(() => {
      this.messageTimer = undefined;
      byId('su-phu-bao').textContent = this.outlook;
    }, MESSAGE_MS);
  }
}

/** The missing coins and a sign-out are not announced; they come with the periodic read. */
export function startTempleBlock(channel: Channel): void {
  const block = new TempleBlock();
  const master = new Announced<TempleMasterPackage>(news => block.draw(news));
  const read = async () => {
    const take = master.ask();
    const { ok, data } = await callApi<TempleMasterPackage>('/api/chua/su-phu');
    if (ok && data.hua) take(data);
  };
  channel.on('chua-su-phu', master.hear);
  channel.on('connect', read);
  setInterval(() => document.hidden || read(), READ_EVERY_MS);
  void read();
}
