// The card that carries the set-up to another machine in a file, and takes such a file in.
import { exportFileName } from '../../../common/settings-file.ts';
import type { ExportPart, ImportPreview, ImportResult } from '../../../types/settings-file.ts';
import { callApi } from '../../shared/lib/api.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { openFileField } from '../../shared/lib/pick-file.ts';
import { refresh } from '../lib/caches.ts';
import { importQuestion, importReport } from '../lib/import-report.ts';
import { exportCounts, openExportDialog } from './export-dialog.ts';

/**
 * How long a finished export stays reachable under its temporary address after the click.
 */
const RELEASE_MS = 2000;

const markup = () => `
  <header class="card-head"><h2 class="flex items-center gap-2">${vzlIcon('export')} Sao lưu thiết lập</h2></header>
  <p class="hint mb-4" title="Xuất luật kích hoạt, ô Tapdesk, overlay và cấu hình lớp phủ ra một file JSON, rồi nhập lại trên máy khác. File video không nằm trong đó — chép riêng thư mục video sang trước.">Xuất thiết lập ra file JSON. <b>Không kèm video.</b></p>
  <div class="flex flex-wrap items-center gap-3">
    <button type="button" id="nhap-file" class="btn">${vzlIcon('import', 'vzl-icon--sm')} Nhập từ file…</button>
    <input type="file" id="file-thiet-lap" accept="application/json,.json" hidden>
    <button type="button" id="xuat-file" class="btn">${vzlIcon('export', 'vzl-icon--sm')} Xuất file JSON…</button>
    <span class="hint">Bấm để chọn phần muốn mang theo.</span>
  </div>
  <p class="hint mt-4" title="Làm đúng thứ tự này thì mọi luật và ô Deck tự nối lại vào đúng video."><b>Sang máy mới:</b> chép thư mục <code>uploads</code> (chuột phải biểu tượng Velmora dưới khay → Mở thư mục dữ liệu) sang trước, rồi mới nhập file JSON.</p>`;

export function startBackup(section: HTMLElement): void {
  section.innerHTML = markup();
  byId('xuat-file').onclick = () => void exportSettings();
  openFileField(byId('nhap-file'), byId('file-thiet-lap'), file => void importSettings(file));
}

/**
 * Asks for the parts first and fetches the file after that. Closing the dialog without an answer
 * gives null and ends here without a message, while a null file means a failed export and is
 * reported.
 */
async function exportSettings(): Promise<void> {
  const parts = await openExportDialog(await exportCounts());
  if (!parts) return;
  const file = await whileBusy(byId('xuat-file'), () => readExport(parts), 'Đang xuất...');
  if (file) saveAs(exportFileName(parts, new Date()), file);
  else thongBao('Không xuất được', 'loi');
}

/** Gives null when the server cannot be reached or refuses. */
async function readExport(parts: readonly ExportPart[]): Promise<Blob | null> {
  try {
    const reply = await fetch(`/api/settings/export?parts=${parts.join(',')}`, { cache: 'no-store' });
    // fetch does not throw on a refusal, so ok is checked here. The await keeps a body that breaks
    // off halfway inside this try; without it the rejection would pass the catch by.
    return reply.ok ? await reply.blob() : null;
  } catch {
    return null;
  }
}

/** Going to the download's address instead would leave the page in an app window. */
function saveAs(name: string, content: Blob): void {
  const href = URL.createObjectURL(content);
  el('a', { href, download: name }).click();
  // Revoking at once could take the content away before the browser has begun the download. Never
  // revoking would hold the blob in memory for as long as the page lives.
  setTimeout(() => URL.revokeObjectURL(href), RELEASE_MS);
}

/**
 * Resolves to true only if the user agrees, and sends nothing itself; the caller makes the import.
 */
export const hoiTruocKhiNhap = (preview: ImportPreview, title: string): Promise<boolean> =>
  hoiDialog(importQuestion(preview, title), 'Nhập vào', true);

export const baoKetQuaNhap = (result: ImportResult): void => thongBao(importReport(result), 'xong');

/**
 * The steps are parse, preview, question, import, refresh. Each failure or a "no" ends the chain,
 * so the import request goes out only after the server has accepted the preview and the user has
 * agreed.
 */
async function importSettings(file: File): Promise<void> {
  let body: unknown;
  try {
    // Parsing here stops a file that is not JSON before any request. Valid JSON of any shape
    // passes, so judging the content is left to the preview.
    body = JSON.parse(await file.text());
  } catch {
    return thongBao('File không phải JSON hợp lệ.', 'loi');
  }
  const preview = await callApi<ImportPreview>('/api/settings/import/preview', {
    body,
    fallback: 'File không dùng được',
    unreachable: 'Không đọc được file',
  });
  if (!preview.ok) return thongBao(preview.error, 'loi');
  if (!(await hoiTruocKhiNhap(preview.data, 'Nhập thiết lập từ file này?'))) return;
  // Sends the same parsed body as the preview did. The file is not read again, so what is imported
  // is what the user was asked about, even if the file on disk has changed since.
  const result = await callApi<ImportResult>('/api/settings/import', { body, fallback: 'Nhập thất bại' });
  if (!result.ok) return thongBao(result.error, 'loi');
  baoKetQuaNhap(result.data);
  // The import may have changed these lists on the server, and the other cards draw from the
  // caches. This runs only after a successful import, so a refused one leaves the caches as they
  // were.
  await refresh('channels', 'videos', 'rules');
}
