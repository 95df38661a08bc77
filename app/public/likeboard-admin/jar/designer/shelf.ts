/*
 * Shows the design jobs as cards and lets the finished ones be applied, viewed, downloaded or
 * removed. The owner passes the latest list to draw(), which rebuilds the cards when something
 * they show has changed. Applying, viewing and downloading first go through install(), whose
 * answer holds the address of the picture. Removing and restoring change the list at the service
 * and then call the refresh callback, so that the owner reads it again. Failures of these actions
 * end in the card's status line.
 */
import { messageOf } from '../../../../common/message-of.ts';
import type { JarDesignJob } from '../../../../types/jar.ts';
import { byId, el } from '../../../shared/lib/dom.ts';
import { openDialog } from '../../../shared/lib/layers/open-dialog.ts';
import { type MenuItem, onMenuRequest, openMenuAt } from '../../../shared/lib/layers/tile-menu.ts';
import { showInTurn } from '../../../shared/lib/take-turns.ts';
import type { AdminPage } from '../../frame/page.ts';
import { askDesigner, DESIGNS_PATH, isPending, say } from './service.ts';

/**
 * The empty body matters: it is what turns the request into a POST.
 */
const install = (id: string) => askDesigner<{ url: string; ten: string }>(`/${id}/cai`, {});

/**
 * Wraps async work as an event handler. Nobody awaits a handler, so without the catch a failure
 * would be an unhandled rejection and the user would see nothing.
 */
const tellingFailure = (work: () => Promise<void>) => () => work().catch(error => say(messageOf(error)));

async function view(id: string): Promise<void> {
  const { url } = await install(id);
  const close = el('button', { type: 'button', className: 'btn' }, 'Đóng');
  const { answer } = openDialog(
    el(
      'div',
      { id: 'hu-ai-xem' },
      el('h2', { className: 'dialog-head' }, 'Hũ thiết kế riêng'),
      el('img', { id: 'hu-ai-ket-qua', src: url, alt: 'Hũ thiết kế trên nền kiểm tra trong suốt' }),
      el(
        'p',
        { className: 'dialog-text' },
        'Tên đã vẽ liền trong ảnh. Đổi tên hoặc phong cách cần tạo thiết kế mới.',
      ),
      el('div', { className: 'dialog-actions' }, close),
    ),
  );
  close.onclick = () => answer(null);
}

async function download(id: string): Promise<void> {
  // The link need not be on the page for its click to start the download.
  el('a', { href: (await install(id)).url, download: `hu-${id}.png` }).click();
}

/**
 * Pending is tested first, since it covers every state but XONG and LOI. Past the second line only
 * a finished job is left, and only that one has its picture requested.
 */
function thumbnailOf(job: JarDesignJob): Node | string {
  if (isPending(job)) return el('span', { className: 'vzl-brand-loader vzl-brand-loader--tile' });
  if (job.trangThai === 'LOI') return '!';
  const image = el('img', { alt: job.yeuCau.ten });
  showInTurn(image, `${DESIGNS_PATH}/${job.id}/anh`);
  return image;
}

function badgeOf(job: JarDesignJob, isInUse: boolean): string {
  if (isPending(job)) return 'Đang tạo';
  if (job.trangThai === 'LOI') return 'Lỗi';
  return isInUse ? 'Đang dùng' : 'Hũ riêng';
}

/** The streamer's own designs, in front of the painted jars. */
export class Shelf {
  /**
   * Collected once, at construction. They are counted with the user's own jars and locked along
   * with them while one is being applied.
   */
  private readonly stockTiles = [...byId('hu-skin').querySelectorAll('button')];
  private readonly page: AdminPage;
  private readonly refresh: () => unknown;
  private signature = '';
  private isApplying = false;

  constructor(page: AdminPage, refresh: () => unknown) {
    this.page = page;
    this.refresh = refresh;
    for (const tile of this.stockTiles) onMenuRequest(tile, () => say('Hũ mặc định không thể xóa.'));
  }

  /** Only what has changed is built again: each new thumbnail is a request to the cloud. */
  draw(jobs: readonly JarDesignJob[]): void {
    // Holds whether each design is in use as well as its state, so switching jars redraws the
    // badges although the jobs are the same. One difference rebuilds all the cards.
    const signature = JSON.stringify(jobs.map(job => [job.id, job.trangThai, job.loi, this.isInUse(job.id)]));
    if (signature === this.signature) return;
    this.signature = signature;
    byId('hu-ai-kho').replaceChildren(...jobs.map(job => this.cardOf(job)));
    const finished = jobs.filter(job => job.trangThai === 'XONG').length;
    // Pending and failed jobs are left out: 2 finished designs beside 6 stock tiles show 8.
    byId('hu-ai-so-luong').textContent = String(finished + this.stockTiles.length);
    // Fresh buttons start out enabled, so a lock that is still held has to be put on them again.
    this.setApplying(this.isApplying);
  }

  /**
   * There is no separate record of the chosen design. It is recognised by its id inside the saved
   * picture address, so the address that install() returns must contain the id. Before the page
   * has a state, nothing counts as in use.
   */
  private isInUse(id: string): boolean {
    const jar = this.page.layState()?.config.hu;
    return jar?.skin === 'custom' && (jar.anhRieng ?? '').includes(id);
  }

  private cardOf(job: JarDesignJob): HTMLElement {
    const { id, yeuCau, loi } = job;
    const isFinished = job.trangThai === 'XONG';
    const onclick = tellingFailure(() => this.applyJar(id));
    const title = isFinished ? `${yeuCau.ten} · Chuột phải để xóa` : yeuCau.ten;
    const card = el(
      'article',
      { className: 'tile hu-o', title, data: { jarId: id } },
      el(
        'button',
        { type: 'button', ...(isFinished ? { data: { ap: id }, onclick } : { disabled: true }) },
        thumbnailOf(job),
      ),
      el('span', { className: 'hu-o-nhan' }, badgeOf(job, this.isInUse(id))),
      el('b', {}, yeuCau.ten),
      isFinished ? '' : el('small', {}, loi || 'Đang thiết kế…'),
    );
    card.classList.toggle('is-pending', isPending(job));
    card.classList.toggle('is-active', this.isInUse(id));
    // A pending job gets no menu, and a failed one can only be removed.
    onMenuRequest(
      card,
      (x, y) => isPending(job) || openMenuAt('hu-ai-context', this.menuOf(id, isFinished), x, y),
    );
    return card;
  }

  private menuOf(id: string, isFinished: boolean): MenuItem[] {
    const remove = { text: 'Xóa khỏi kho', danger: true, act: tellingFailure(() => this.trash(id)) };
    if (!isFinished) return [remove];
    return [
      { text: 'Xem ảnh', act: tellingFailure(() => view(id)) },
      { text: 'Tải PNG', act: tellingFailure(() => download(id)) },
      remove,
    ];
  }

  private setApplying(isApplying: boolean): void {
    this.isApplying = isApplying;
    // Only finished cards carry data-ap, so lifting the lock cannot enable the button of a pending
    // or failed design.
    const own = byId('hu-ai-kho').querySelectorAll<HTMLButtonElement>('[data-ap]');
    for (const button of [...own, ...this.stockTiles]) button.disabled = isApplying;
  }

  /**
   * Fetches the address, then saves skin, picture and title in one change. Any failure goes on to
   * tellingFailure after the lock is lifted.
   */
  private async applyJar(id: string): Promise<void> {
    say('Đang áp dụng hũ…');
    this.setApplying(true);
    try {
      const { url, ten } = await install(id);
      if (!(await this.page.luu({ hu: { skin: 'custom', anhRieng: url, tieuDe: ten } })))
        throw new Error('Không lưu được hũ.');
      say('Đã áp dụng hũ.');
      askDesigner(`/${id}/yeu-thich`, {}).catch(() => {}); // the jar is on air whether or not the service notes it
    } finally {
      this.setApplying(false);
    }
  }

  private async trash(id: string): Promise<void> {
    // A design in use is first swapped for a stock jar, so the saved settings do not point at a
    // removed picture. If that save fails, nothing is removed.
    if (this.isInUse(id) && !(await this.page.luu({ hu: { skin: 'cute' } })))
      throw new Error('Không đổi được hũ đang dùng, chưa xóa.');
    await askDesigner(`/${id}/kho`, {});
    byId('hu-ai-undo').hidden = false;
    // There is one undo button, so a second removal replaces the first and only the latest can be
    // restored this way.
    byId('hu-ai-hoan-tac').onclick = tellingFailure(() => this.restore(id));
    this.refresh();
  }

  /**
   * Brings the design back to the list only. If it was in use when removed, the stock jar stays
   * until the design is applied again.
   */
  private async restore(id: string): Promise<void> {
    await askDesigner(`/${id}/kho`, { khoiPhuc: true });
    byId('hu-ai-undo').hidden = true;
    this.refresh();
  }
}
