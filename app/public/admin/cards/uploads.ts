// Bringing clips into the library: chosen or dropped, one after the other, each with its progress.
import { parseJson } from '../../../common/parse-json.ts';
import type { UploadedClip } from '../../../types/rows.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { acceptFileDrops, ignoreStrayFileDrops } from '../../shared/lib/file-drop.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { tenVideo } from '../../shared/lib/media/library-files.ts';
import { openFileField } from '../../shared/lib/pick-file.ts';
import { inTurn } from '../../shared/lib/take-turns.ts';
import { refresh } from '../lib/caches.ts';
import { doKho } from './library-tabs.ts';

interface UploadTile {
  element: HTMLElement;
  show(fraction: number): void;
}

/** Where the clips stand, and before them the one that is on its way. */
export const CLIP_GRID = 'luoi-video';

let dangTaiLen = false;
let tile: UploadTile | null = null;

/** The grid that is drawn anew during an upload keeps this in its first place. */
export const uploadTileNow = (): HTMLElement | null => tile?.element ?? null;

export function startUploads(card: HTMLElement): void {
  openFileField(byId('chon-video'), byId('file-video'), (_first, all) => void uploadFiles(all));
  acceptFileDrops(card, (_first, all) => {
    doKho('may');
    void uploadFiles(all);
  });
  ignoreStrayFileDrops();
}

/** One at a time: clips weigh 50 MB and more, and side by side none of them would be done early. */
export async function uploadFiles(fileList: readonly File[]): Promise<void> {
  const videos = fileList.filter(({ type }) => type.startsWith('video/'));
  const skipped = fileList.length - videos.length;
  if (videos.length === 0) return skipped > 0 ? thongBao('Chỉ nhận file video.') : undefined;
  if (dangTaiLen) return thongBao('Đang tải lượt trước, chờ xong rồi thả tiếp.');

  dangTaiLen = true;
  const present: string[] = [];
  const failed: string[] = [];
  for (const file of videos) {
    try {
      const clip = await uploadInTile(file);
      if (clip?.trung) present.push(`${file.name} → đã có “${tenVideo(clip)}”`);
    } catch (error) {
      failed.push(`${file.name} — ${(error as Error).message}`);
    }
  }
  dangTaiLen = false;
  await refresh('videos');
  const report = reportOf(skipped, present, failed);
  if (report) thongBao(report, failed.length > 0 ? 'loi' : 'thuong');
}

function reportOf(skipped: number, present: readonly string[], failed: readonly string[]): string {
  const parts: string[] = [];
  if (skipped > 0) parts.push(`${skipped} file bị bỏ qua vì không phải video.`);
  if (present.length > 0)
    parts.push(['Video đã có sẵn trong thư viện, không lưu thêm bản sao:', ...present].join('\n'));
  if (failed.length > 0) parts.push(['Không tải được:', ...failed].join('\n'));
  return parts.join('\n\n');
}

async function uploadInTile(file: File): Promise<UploadedClip | null> {
  tile = makeUploadTile(file.name);
  byId(CLIP_GRID).prepend(tile.element);
  try {
    return await uploadOne(file, tile.show);
  } finally {
    tile.element.remove();
    tile = null;
  }
}

export function makeUploadTile(name: string): UploadTile {
  const percent = el('output', {}, '0%');
  const bar = el('div', { className: 'thanh-tai' });
  const element = el(
    'div',
    { className: 'o-video' },
    el('div', { className: 'khung-video dang-tai' }, percent, bar),
    el('p', { className: 'ten-video', title: name }, name),
  );
  const show = (fraction: number) => {
    const text = `${Math.round(fraction * 100)}%`;
    percent.value = text;
    bar.style.width = text;
  };
  return { element, show };
}

/** Only this kind of request tells how much has been sent. */
export const uploadOne = (file: File, onProgress: (fraction: number) => void): Promise<UploadedClip | null> =>
  inTurn('upload', () => send(file, onProgress));

function send(file: File, onProgress: (fraction: number) => void): Promise<UploadedClip | null> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('POST', '/api/videos');
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress(loaded / total);
    };
    request.onload = () => {
      const body = parseJson(request.responseText) as (UploadedClip & { error?: string }) | null;
      if (request.status >= 200 && request.status < 300) resolve(body);
      else reject(new Error(body?.error || 'Tải lên thất bại'));
    };
    request.onerror = () => reject(new Error('Mất kết nối khi tải lên'));
    request.onabort = () => reject(new Error('Đã huỷ'));
    const form = new FormData();
    form.append('video', file);
    request.send(form);
  });
}
