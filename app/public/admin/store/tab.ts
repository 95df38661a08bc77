// The effects store in the library's card: the maker's catalogue, and downloads into the library.
import { MAKER_SITE_URL } from '../../../common/cloud/addresses.ts';
import { messageOf } from '../../../common/message-of.ts';
import { Generations, type IsCurrent } from '../../../common/waiting.ts';
import type { CloudMessages, StoreDownload, StoreListing, StoreProduct } from '../../../types/cloud.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { keepTrying } from '../../shared/lib/keep-trying.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { releaseMedia } from '../../shared/lib/media/release-media.ts';
import { demTab } from '../cards/library-tabs.ts';
import { apiCloud, asksFor } from '../cloud/api.ts';
import { loadCloudStatus, readCloudStatus } from '../cloud/status.ts';
import { chotHoatAnh } from '../lib/blocks.ts';
import { refresh } from '../lib/caches.ts';
import { startPreview } from './preview.ts';
import { veTheHieuUng } from './tile.ts';
import { downloadReport, progressText } from './words.ts';

const SOURCE = 'Hiệu ứng do Morvantine phát hành';
const SIGN_IN_FIRST = 'Đăng nhập tài khoản đám mây ở mục dưới trang để xem cửa hàng hiệu ứng.';

const toolsMarkup = () => `
  <span id="store-nguon" class="hint">${SOURCE}</span>
  <button type="button" id="btn-store-refresh" class="btn btn-sm">${vzlIcon('refresh', 'vzl-icon--xs')} Tải lại</button>`;

const CONTENT_MARKUP = `
  <p class="hint mb-3" title="Video hiệu ứng làm sẵn, tải về là vào thẳng thư viện trên máy và gán được vào luật kích hoạt hoặc ô Tapdesk.">Tải về là vào thẳng thư viện.</p>
  <p id="store-canh-bao" class="mb-3 text-sm text-warn" hidden></p>
  <div id="store-list"></div>`;

// All by product id. A download outlives its button: the grid is drawn anew whenever another one ends.
const nutTaiVe = new Map<string, HTMLButtonElement>();
const startedHere = new Set<string>();
/** The last report of each running download, whichever window started it. */
const progress = new Map<string, string>();

const loads = new Generations();
/** The catalogue that is shown. */
let drawn = '';

export function startStore(tools: HTMLElement, content: HTMLElement, channel: Channel): void {
  tools.innerHTML = toolsMarkup();
  content.innerHTML = CONTENT_MARKUP;
  startPreview();
  byId('btn-store-refresh').onclick = () => void loadStore();
  channel.on('cua-hang-tai', followDownload);
  // The end of a download may fall into the time without a connection.
  channel.on('disconnect', () => progress.clear());
}

/** While the catalogue is read again, the one that is shown may stay. */
export async function loadStore(keepsShown = false): Promise<void> {
  const isNewest = loads.next();
  const { loggedIn } = await readCloudStatus();
  if (!isNewest()) return;
  if (!loggedIn) {
    byId('store-canh-bao').hidden = true;
    return nhanKho(SIGN_IN_FIRST);
  }
  if (!keepsShown || !isShown()) nhanKho('Đang tải…');
  await keepTrying(() => readListing(isNewest), isNewest);
}

const isShown = () => byId('store-list').querySelector('.store-grid') !== null;

/** Throws when something is missing that may come later. */
async function readListing(isNewest: IsCurrent): Promise<void> {
  const listing = await apiCloud<StoreListing>('/cua-hang').catch(async error => {
    if (!isNewest()) return;
    const mustSignIn = asksFor(error, 'needLogin');
    if (mustSignIn || !isShown()) nhanKho(messageOf(error));
    if (!mustSignIn) throw error;
    await loadCloudStatus();
  });
  if (!listing || !isNewest()) return;
  if (!isShown() || JSON.stringify(listing) !== drawn) {
    // Tiles drawn anew under the pointer would lose their preview, or a press.
    if (byId('store-list').querySelector('.store-grid:hover')) throw new Error('Somebody is choosing');
    drawListing(listing);
  }
  if (listing.web?.noi === false) throw new Error(listing.web.loi);
}

/** One line in place of the catalogue. */
export function nhanKho(text: string): void {
  // A tile that is removed under the pointer never hears it leave.
  for (const clip of byId('store-list').querySelectorAll('video')) releaseMedia(clip);
  nutTaiVe.clear();
  byId('store-list').replaceChildren(el('p', { className: 'hint py-8 text-center' }, text));
  demTab('so-cua-hang', 0);
}

function drawListing(listing: StoreListing): void {
  const { products, web } = listing;
  drawn = JSON.stringify(listing);
  byId('store-canh-bao').hidden = !(web?.noi === false && web.loi);
  byId('store-canh-bao').textContent = `Chưa xem được hàng bán trên web: ${web?.loi}`;
  byId('store-nguon').textContent = web?.noi
    ? `${SOURCE} và bán trên ${new URL(MAKER_SITE_URL).host}`
    : SOURCE;
  if (products.length === 0) {
    nhanKho('Cửa hàng chưa có hiệu ứng nào.');
    return;
  }
  const tiles = products.map(product => veTheHieuUng(product, product.daCo ? undefined : buttonOf(product)));
  const grid = el('div', { className: 'luoi-video store-grid' }, ...tiles);
  byId('store-list').replaceChildren(grid);
  demTab('so-cua-hang', products.filter(({ daCo }) => !daCo).length);
  chotHoatAnh(grid);
}

function buttonOf(product: StoreProduct): HTMLElement {
  const button = el('button', { type: 'button', className: 'store-download' });
  button.onclick = event => {
    event.stopPropagation();
    void taiHieuUng(product);
  };
  nutTaiVe.set(product.id, button);
  drawButton(product.id);
  return button;
}

function drawButton(id: string): void {
  const button = nutTaiVe.get(id);
  if (!button) return;
  button.disabled = startedHere.has(id) || progress.has(id);
  button.textContent = progress.get(id) ?? (button.disabled ? 'Đang tải…' : 'Tải về');
}

function followDownload(report: CloudMessages['cua-hang-tai']): void {
  const { id } = report;
  if (report.done) {
    progress.delete(id);
    if (!startedHere.has(id)) void refresh('videos').then(() => loadStore());
  } else {
    progress.set(id, progressText(report.bytes, report.total));
    drawButton(id);
  }
}

export async function taiHieuUng({ id, title }: StoreProduct): Promise<void> {
  const end = () => {
    startedHere.delete(id);
    progress.delete(id);
  };
  startedHere.add(id);
  drawButton(id);
  try {
    const result = await apiCloud<StoreDownload>('/cua-hang/tai-ve', { body: { id } });
    await refresh('videos');
    end();
    await loadStore();
    thongBao(downloadReport(title, result));
  } catch (error) {
    end();
    drawButton(id);
    thongBao(messageOf(error));
    await refresh('videos'); // a pack that failed half-way has left its whole clips
    if (asksFor(error, 'needLogin')) await loadCloudStatus().then(() => loadStore());
  }
}
