// The sound branch of the rule editor: which file of the library, and which part of it.
import { msFadeAm } from '../../../common/numbers.ts';
import type { SoundBoardInfo } from '../../../types/playback.ts';
import type { SoundFile } from '../../../types/rows.ts';
import { callApi } from '../../shared/lib/api.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { withoutMarks } from '../../shared/lib/counts.ts';
import { byId } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { fileAddress } from '../../shared/lib/media/library-files.ts';
import { soundLengthMs } from '../../shared/lib/media/sound-segment.ts';
import { openFileField } from '../../shared/lib/pick-file.ts';
import { docGiayAm } from '../../shared/lib/seconds.ts';
import { fillSelect } from '../lib/fill-select.ts';
import { chosenAction, fieldValue, watchOpening } from './fields.ts';
import { dangNgheAm, dungNgheAm, type ListenRequest, ngheAm } from './listening.ts';

/** The sound library, the newest first. */
let amThanhCache: SoundFile[] = [];

export function startSoundAction(): void {
  openFileField(byId('rule-am-tai-len'), byId('rule-am-tep'), file => void upload(file));
  byId('rule-sound-id').onchange = doDaiAm;
  byId('rule-am-nghe').onclick = listen;
}

/** Reads the library anew; a failure keeps the list as it was. */
export async function napDanhSachAm(): Promise<SoundFile[]> {
  const { ok, data } = await callApi<SoundBoardInfo>('/api/sounds');
  if (ok) amThanhCache = data.files;
  return amThanhCache;
}

/**
 * Forgets a library that is older than a rule's file. The next file in the list would take its place, and the
 * cutter would fit the rule's segment to that file's length.
 */
export function quenThuVienCu(soundId: number | null): void {
  if (soundId !== null && !amThanhCache.some(({ id }) => id === soundId)) amThanhCache = [];
}

export const tenAm = (file: Pick<SoundFile, 'display_name' | 'original_name' | 'filename'>): string =>
  file.display_name || file.original_name || file.filename || '';

/** Fills the file list. The given file, else the present choice, stays chosen; null stands for the first. */
export function veDanhSachAm(id?: number | null): void {
  const files = amThanhCache.map(file => ({ value: file.id, text: tenAm(file) }));
  const chosen = id === null ? '' : id;
  fillSelect('rule-sound-id', files, chosen, '(Thư viện âm thanh trống — bấm Tải lên)');
  doDaiAm();
}

const chosenFile = (): SoundFile | undefined =>
  amThanhCache.find(file => String(file.id) === fieldValue('rule-sound-id'));

/** Shows the chosen file's length, and its wave in the cutter. What was heard until now ends. */
export function doDaiAm(): void {
  dungNgheAm();
  const file = chosenFile();
  // other actions leave a hidden list with some file chosen; decoding that would be for nothing
  const url = file && chosenAction() === 'am_thanh' ? fileAddress(file.filename) : '';
  const label = byId('rule-am-do-dai');
  label.textContent = '';
  CatAmLuat.chon(url);
  if (!url) return;
  const show = (length: number) => {
    const seconds = Math.round(length / 100) / 10;
    if (length > 0 && file === chosenFile()) label.textContent = `— file dài ${seconds} giây`;
  };
  // the cutter says when a file cannot be read
  soundLengthMs(url).then(show, () => {});
}

async function upload(file: File): Promise<void> {
  const isSameRule = watchOpening();
  const body = new FormData();
  body.append('sound', file);
  const reply = await whileBusy(byId('rule-am-tai-len'), () =>
    callApi<SoundFile>('/api/sounds/tep', { body, fallback: 'Tải file âm thanh thất bại' }),
  );
  if (!reply.ok) return thongBao(reply.error, 'loi');
  await napDanhSachAm();
  veDanhSachAm(isSameRule() ? reply.data.id : undefined);
}

/** The fade of a field in milliseconds; an empty one is the usual 100. */
export const docFadeAm = (field: HTMLInputElement): number => msFadeAm(withoutMarks(field.value));

export interface SoundFields {
  sound_id: number | null;
  am_tu_ms: number;
  am_den_ms: number | null;
}

/** The segment as a rule stores it. */
export function docDoanAm(): SoundFields {
  const end = docGiayAm(fieldValue('rule-am-den'));
  return {
    sound_id: Number(fieldValue('rule-sound-id')) || null,
    am_tu_ms: Math.round((docGiayAm(fieldValue('rule-am-tu')) ?? 0) * 1000),
    am_den_ms: end === null ? null : Math.round(end * 1000),
  };
}

export const docCacFade = () => ({
  am_fade_vao_ms: docFadeAm(byId('rule-am-fade-vao')),
  am_fade_ra_ms: docFadeAm(byId('rule-am-fade-ra')),
});

/** What keeps the chosen segment from being heard, or what to play. */
function listenRequest(): ListenRequest | string {
  const file = chosenFile();
  if (!file) return 'Chưa chọn file âm thanh';
  const start = docGiayAm(fieldValue('rule-am-tu')) ?? 0;
  const end = docGiayAm(fieldValue('rule-am-den'));
  if (end !== null && end <= start) return 'Giây kết thúc phải sau giây bắt đầu';
  const { am_fade_vao_ms: fadeInMs, am_fade_ra_ms: fadeOutMs } = docCacFade();
  const volume = Number(fieldValue('rule-volume')) / 100;
  return { url: fileAddress(file.filename), start, end, volume, fadeInMs, fadeOutMs };
}

function listen(): void {
  const request = dangNgheAm() ? null : listenRequest();
  if (!request) dungNgheAm();
  else if (typeof request === 'string') thongBao(request, 'loi');
  else ngheAm(request);
}
