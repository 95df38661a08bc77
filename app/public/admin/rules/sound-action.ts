// The sound branch of the rule editor: which file of the library, and which part of it.
import { msFadeAm } from '../../../common/numbers.ts';
import type { SoundBoardInfo } from '../../../types/playback.ts';
import type { SoundFile } from '../../../types/rows.ts';
import { goiApi } from '../../shared/lib/api.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { fileAddress } from '../../shared/lib/media/library-files.ts';
import { doDaiTepAm } from '../../shared/lib/media/sound-segment.ts';
import { openFileField } from '../../shared/lib/pick-file.ts';
import { docGiayAm } from '../../shared/lib/seconds.ts';
import { dangNgheAm, dungNgheAm, type ListenRequest, ngheAm } from './listening.ts';

export { docGiayAm, giayRaChu } from '../../shared/lib/seconds.ts';
export { dungNgheAm } from './listening.ts';

/** The sound library, the newest first. */
let amThanhCache: SoundFile[] = [];

const select = () => byId<HTMLSelectElement>('rule-sound-id');
const valueIn = (id: string): string => byId<HTMLInputElement>(id).value;

export function startSoundAction(): void {
  openFileField(byId('rule-am-tai-len'), byId('rule-am-tep'), file => void upload(file));
  select().onchange = () => {
    dungNgheAm();
    doDaiAm();
  };
  byId('rule-am-nghe').onclick = listen;
}

/** Reads the library anew; a failure keeps the list as it was. */
export async function napDanhSachAm(): Promise<SoundFile[]> {
  const { ok, data } = await goiApi<SoundBoardInfo>('/api/sounds');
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

/** Fills the file list and keeps the given choice, else the present one, while the library has it. */
export function veDanhSachAm(id?: number | null): void {
  const kept = id === undefined ? select().value : String(id ?? '');
  const options = amThanhCache.map(file => el('option', { value: String(file.id) }, tenAm(file)));
  const empty = el('option', { value: '' }, '(Thư viện âm thanh trống — bấm Tải lên)');
  select().replaceChildren(...(options.length > 0 ? options : [empty]));
  if (options.some(({ value }) => value === kept)) select().value = kept;
  doDaiAm();
}

const chosenFile = (): SoundFile | undefined => amThanhCache.find(file => String(file.id) === select().value);

/** Shows the chosen file's length, and its wave in the cutter. */
export function doDaiAm(): void {
  const file = chosenFile();
  // other actions leave a hidden list with some file chosen; decoding that would be for nothing
  const url = file && valueIn('rule-hanh-dong') === 'am_thanh' ? fileAddress(file.filename) : '';
  const label = byId('rule-am-do-dai');
  label.textContent = '';
  CatAmLuat.chon(url);
  if (!url) return;
  const show = (length: number) => {
    const seconds = Math.round(length / 100) / 10;
    if (length > 0 && file === chosenFile()) label.textContent = `— file dài ${seconds} giây`;
  };
  // the cutter says when a file cannot be read
  doDaiTepAm(url).then(show, () => {});
}

async function upload(file: File): Promise<void> {
  const button = byId<HTMLButtonElement>('rule-am-tai-len');
  const body = new FormData();
  body.append('sound', file);
  button.disabled = true;
  const reply = await goiApi<SoundFile>('/api/sounds/tep', { body, fallback: 'Tải file âm thanh thất bại' });
  button.disabled = false;
  if (!reply.ok) return thongBao(reply.error, 'loi');
  await napDanhSachAm();
  veDanhSachAm(reply.data.id);
}

/** The fade of a field in milliseconds; an empty one is the usual 100. */
export const docFadeAm = (field: HTMLInputElement): number => msFadeAm(field.value);

export interface SoundFields {
  sound_id: number | null;
  am_tu_ms: number;
  am_den_ms: number | null;
}

/** The segment as a rule stores it. */
export function docDoanAm(): SoundFields {
  const end = docGiayAm(valueIn('rule-am-den'));
  return {
    sound_id: Number(select().value) || null,
    am_tu_ms: Math.round((docGiayAm(valueIn('rule-am-tu')) ?? 0) * 1000),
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
  const start = docGiayAm(valueIn('rule-am-tu')) ?? 0;
  const end = docGiayAm(valueIn('rule-am-den'));
  if (end !== null && end <= start) return 'Giây kết thúc phải sau giây bắt đầu';
  const { am_fade_vao_ms: fadeInMs, am_fade_ra_ms: fadeOutMs } = docCacFade();
  const volume = Number(valueIn('rule-volume')) / 100;
  return { url: fileAddress(file.filename), start, end, volume, fadeInMs, fadeOutMs };
}

function listen(): void {
  const request = dangNgheAm() ? null : listenRequest();
  if (!request) dungNgheAm();
  else if (typeof request === 'string') thongBao(request, 'loi');
  else ngheAm(request);
}
