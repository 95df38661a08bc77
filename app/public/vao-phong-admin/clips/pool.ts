// The clips that rules may choose from.
import type { PoolClip } from '../../../types/room-entry.ts';
import type { UploadedClip } from '../../../types/rows.ts';
import { noticeLine } from '../../likeboard-admin/frame/controls.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { warnOfLostPicture } from '../../shared/lib/media/unplayable.ts';
import { openFileField } from '../../shared/lib/pick-file.ts';
import { button, emptyLine } from '../panel/parts.ts';
import { region } from '../panel/region.ts';
import type { EntryStore } from '../panel/store.ts';
import { clipFace, moThemTuThuVien } from './clip-picker.ts';

const NOTICE_MS = 4000;

async function remove(store: EntryStore, id: number): Promise<void> {
  // Counts the rules that would lose their video; the number goes into the question.
  const users = store.dsLuat.filter(rule => rule.videoId === id).length;
  const question = `Video này đang dùng ở ${users} luật. Bỏ khỏi kho thì các luật đó không còn video. Bỏ?`;
  // A clip no rule uses goes without a question. Otherwise a refusal leaves the pool untouched.
  if (users === 0 || (await hoiDialog(question, 'Bỏ', true)))
    await store.luu(({ kho }) => ({ kho: kho.filter(other => other !== id) }));
}

function poolTile(store: EntryStore, clip: PoolClip): HTMLElement {
  const cross = button('btn btn-sm btn-icon vp-bo', () => remove(store, clip.id), '×');
  cross.title = 'Bỏ khỏi kho';
  // Marks clips that came from the main library; those with `rieng` set keep the label hidden.
  const origin = el(
    'span',
    { className: 'badge', title: 'Thêm từ thư viện chính', hidden: clip.rieng },
    'thư viện chính',
  );
  return el('div', { className: 'tile', title: clip.ten }, ...clipFace(clip), origin, cross);
}

/** Gives how many of the files are in the pool afterwards. */
async function upload(store: EntryStore, files: File[], tell: (text: string) => void): Promise<number> {
  const added: UploadedClip[] = [];
  // The files go up one at a time, which lets the progress text name the current one, such as
  // "2/5".
  for (const [index, file] of files.entries()) {
    tell(`Đang tải ${index + 1}/${files.length}: ${file.name}…`);
    const body = new FormData();
    body.append('kho', 'vao-phong');
    body.append('video', file);
    const { ok, data } = await callApi<UploadedClip>('/api/videos', { body });
    // A file that fails, or whose reply has no id, is left out and the loop goes on with the next,
    // so one bad file does not lose the others.
    if (ok && data.id) added.push(data);
  }
  // One call for the whole batch, after the last upload, rather than a warning in the middle of
  // the progress.
  warnOfLostPicture(...added);
  const ids = added.map(({ id }) => id);
  // The pool is saved once for all files. The set drops ids that are already there: a pool of 4
  // and 7 with new ids 7 and 9 becomes 4, 7, 9. With nothing uploaded the callback returns null
  // instead of a change.
  const saved = await store.luu(({ kho }) =>
    ids.length > 0 ? { kho: [...new Set([...kho, ...ids])] } : null,
  );
  // Counted against the saved pool and not the uploads, so a failed save gives 0 even if the files
  // arrived.
  return ids.filter(id => saved?.kho.includes(id)).length;
}

export function startPool(store: EntryStore): void {
  const [count, status] = [byId('vp-so-kho'), byId('vp-kho-bao')];
  const veKho = region(byId('vp-kho'));
  const notice = noticeLine('vp-kho-bao', NOTICE_MS);
  // Writes to the same element as `notice`, which replaces the progress with the final count when
  // the uploads are over. It also unhides the element, as it may be hidden when an upload starts.
  const showProgress = (textContent: string) => Object.assign(status, { textContent, hidden: false });

  byId('vp-kho-them').onclick = () => moThemTuThuVien(store);
  openFileField(byId('vp-kho-tai'), byId('vp-kho-file'), async (_first, files) => {
    // The first number is what ended up in the pool, the second how many files were chosen, so a
    // partial failure shows as "3/5".
    notice(`Đã thêm ${await upload(store, files, showProgress)}/${files.length} video vào kho.`);
  });
  // The counter and the tiles are both drawn from the store's list, so adding and removing need
  // not touch the page themselves.
  store.onDraw(({ khoVideo }) => {
    count.textContent = String(khoVideo.length);
    count.hidden = khoVideo.length === 0;
    veKho(khoVideo, () =>
      khoVideo.length > 0
        ? khoVideo.map(clip => poolTile(store, clip))
        : [emptyLine('Kho trống — thêm từ thư viện chính hoặc tải video từ máy.')],
    );
  });
}
