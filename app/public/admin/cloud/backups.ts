import { messageOf } from '../../../common/message-of.ts';
import { Generations } from '../../../common/waiting.ts';
import type { CloudBackupEntry, CloudStatus } from '../../../types/cloud.ts';
import type { ImportPreview, ImportResult } from '../../../types/settings-file.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { keepTrying } from '../../shared/lib/keep-trying.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { baoKetQuaNhap, hoiTruocKhiNhap } from '../cards/backup.ts';
import { refresh } from '../lib/caches.ts';
import { apiCloud, asksFor } from './api.ts';
import { loadCloudStatus, veCloud } from './status.ts';
import { backupLine, gioMay } from './words.ts';

const UNCHANGED = 'Thiết lập trên máy không khác bản đã lưu, nên không tạo thêm bản mới.';

const reads = new Generations();

const list = () => byId('cloud-backups');

const showLine = (text: string) => list().replaceChildren(el('p', { className: 'hint' }, text));

/** A lost sign-in brings the sign-in box back. */
async function tellFailure(error: unknown, show: (text: string) => void = thongBao): Promise<void> {
  show(messageOf(error));
  if (asksFor(error, 'needLogin')) await loadCloudStatus();
}

export async function backUpNow(): Promise<void> {
  const upload = () => apiCloud<{ status: CloudStatus; unchanged?: boolean }>('/backup', { body: {} });
  try {
    const { status, unchanged } = await whileBusy(byId('btn-cloud-backup'), upload, 'Đang gửi…');
    veCloud(status);
    thongBao(unchanged ? UNCHANGED : 'Đã sao lưu lên đám mây.');
    if (!list().hidden) await moDanhSachCloud();
  } catch (error) {
    await tellFailure(error);
  }
}

export function toggleBackups(): void {
  if (list().hidden) void moDanhSachCloud();
  else list().hidden = true;
}

export async function moDanhSachCloud(): Promise<void> {
  list().hidden = false;
  showLine('Đang tải…');
  const isNewest = reads.next();
  const isWanted = () => isNewest() && !list().hidden;
  await keepTrying(async () => {
    try {
      const { snapshots } = await apiCloud<{ snapshots?: CloudBackupEntry[] }>('/backups');
      if (isWanted()) veDanhSachCloud(snapshots ?? []);
    } catch (error) {
      if (isWanted()) await tellFailure(error, showLine);
      throw error;
    }
  }, isWanted);
}

export function veDanhSachCloud(snapshots: CloudBackupEntry[]): void {
  if (snapshots.length > 0) list().replaceChildren(...snapshots.map(rowOf));
  else showLine('Chưa có bản nào trên đám mây. Bấm “Sao lưu ngay” để tạo bản đầu tiên.');
}

function rowOf(backup: CloudBackupEntry): HTMLElement {
  const restore = () => void khoiPhucCloud(backup.id);
  const remove = () => void deleteBackup(backup);
  return el(
    'div',
    { className: 'row' },
    el(
      'div',
      { className: 'row-main' },
      el('p', { className: 'font-semibold' }, gioMay(backup.createdAt)),
      el('p', { className: 'hint' }, backupLine(backup)),
    ),
    el('button', { type: 'button', className: 'btn btn-sm btn-primary', onclick: restore }, 'Khôi phục'),
    el('button', { type: 'button', className: 'btn btn-sm', onclick: remove }, 'Xoá'),
  );
}

async function deleteBackup({ id, createdAt }: CloudBackupEntry): Promise<void> {
  if (!(await hoiDialog(`Xoá bản sao lưu ${gioMay(createdAt)} khỏi đám mây?`, 'Xoá', true))) return;
  await apiCloud(`/backups/${Number(id)}`, { method: 'DELETE' }).then(moDanhSachCloud, tellFailure);
}

export async function khoiPhucCloud(id: number): Promise<void> {
  const path = `/backups/${Number(id)}`;
  try {
    const { preview } = await apiCloud<{ preview: ImportPreview }>(path);
    if (!(await hoiTruocKhiNhap(preview, 'Khôi phục thiết lập từ bản này?'))) return;
    baoKetQuaNhap(await apiCloud<ImportResult>(`${path}/restore`, { method: 'POST' }));
    await refresh('channels', 'videos', 'rules');
  } catch (error) {
    await tellFailure(error);
  }
}
