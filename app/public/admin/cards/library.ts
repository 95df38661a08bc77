// The library's card and its tab of the clips on this machine: the grid, and what can be done with one clip.
import type { LibraryVideo, ListedVideo } from '../../../types/rows.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { closeFloatLayer } from '../../shared/lib/layers/float-layer.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { onMenuRequest, openMenuAt } from '../../shared/lib/layers/tile-menu.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { gaVongChoVideo } from '../../shared/lib/media/hover-preview.ts';
import { fileAddress, THUMB_PERCENT, tenVideo } from '../../shared/lib/media/library-files.ts';
import {
  isPlayable,
  MAY_LOSE_PICTURE,
  mayLosePicture,
  UNPLAYABLE,
} from '../../shared/lib/media/unplayable.ts';
import { chotHoatAnh, showSkeleton } from '../lib/blocks.ts';
import { caches, onRead, readAgain, refresh } from '../lib/caches.ts';
import { fillSelect } from '../lib/fill-select.ts';
import { promptDialog } from '../lib/prompt-dialog.ts';
import { demTab, doKho } from './library-tabs.ts';
import { CLIP_GRID, startUploads, uploadTileNow } from './uploads.ts';

/**
 * Shows the cached clips as tiles and lets the user rename, locate or delete one. A read of
 * `videos` redraws the grid and the clip list of the rule form; renaming and deleting leave the
 * tiles alone and ask for a refresh, which comes back along that same path. A tile appears at
 * once, gets its still later, and receives a video element only when the pointer first enters it.
 * `startLibrary` must have built the card before anything is drawn.
 */
const markup = () => `
  <header class="card-head">
    <div id="tab-kho" class="tabs" role="tablist">
      <button type="button" role="tab" class="tab-nut" data-kho="cua-hang">${vzlIcon('effect-store')} Cửa hàng hiệu ứng <span id="so-cua-hang" class="badge" hidden></span></button>
      <button type="button" role="tab" class="tab-nut" data-kho="may">${vzlIcon('video-library')} Video trên máy <span id="so-video" class="badge" hidden></span></button>
    </div>
    <div id="store-tools" class="card-tools" data-cong-cu="cua-hang"></div>
    <div class="card-tools" data-cong-cu="may">
      <span class="hint">Kéo thả nhiều video vào đây, hoặc</span>
      <button type="button" id="chon-video" class="btn btn-sm btn-primary">${vzlIcon('plus', 'vzl-icon--xs')} Chọn video…</button>
      <input type="file" id="file-video" accept="video/*" multiple hidden>
    </div>
  </header>
  <div id="store-content" data-kho-noi-dung="cua-hang"></div>
  <div id="${CLIP_GRID}" class="luoi-video" data-kho-noi-dung="may"></div>
  <p class="cho-tha">Thả video vào đây để thêm</p>`;

export function startLibrary(section: HTMLElement): void {
  section.innerHTML = markup();
  for (const tab of section.querySelectorAll<HTMLElement>('[data-kho]'))
    tab.onclick = () => doKho(tab.dataset['kho']!);
  // The markup marks neither tab as chosen and hides neither content block; this call settles
  // both.
  doKho('cua-hang');
  // These placeholders stay until the first read of `videos` replaces the children of the grid.
  showSkeleton(CLIP_GRID, 4, 'skel-card');
  startUploads(section);
  // A click in another window never reaches this page, so losing focus has to close the menu.
  window.addEventListener('blur', dongMenuVideo);
  onRead('videos', () => {
    renderVideos();
    renderVideoOptions();
    // `Thumbs` is optional, hence `?.`. It is told which files are still listed after each read,
    // so a deleted clip drops out of that list.
    void globalThis.Thumbs?.keepOnly(caches.videos.map(({ filename }) => filename));
  });
}

/**
 * Draws nothing itself; the callback registered in `startLibrary` does that.
 */
export const loadVideos = (): Promise<void> => readAgain('videos');

/** Fills the clips of the rule form; the chosen one, or `selected`, stays chosen. */
export function renderVideoOptions(selected?: string | number | null): void {
  // The option's value is the id, so renaming a clip changes its text but not which option a rule
  // points to.
  const clips = caches.videos.map(video => ({ value: video.id, text: tenVideo(video) }));
  fillSelect('rule-video-id', clips, selected, 'Chưa có video nào — thêm ở thẻ “Video trên máy” phía trên');
}

export function renderVideos(): void {
  const { videos } = caches;
  demTab('so-video', videos.length);
  // A running upload is not in the cache. Its tile has to be taken along on each redraw, or
  // `replaceChildren` would drop it; the badge above counts stored clips only.
  const uploading = uploadTileNow();
  const tiles = [...(uploading ? [uploading] : []), ...videos.map(tileOf)];
  const none = el('p', { className: 'hint col-span-full py-8 text-center' }, 'Chưa có video nào.');
  // The message for an empty library appears only with neither clip nor upload. With no clips and
  // one upload running, that tile stands alone.
  byId(CLIP_GRID).replaceChildren(...(tiles.length > 0 ? tiles : [none]));
  chotHoatAnh(byId(CLIP_GRID));
}

function tileOf(video: ListedVideo): HTMLElement {
  const name = tenVideo(video);
  // Decides the tooltip: a clip without a name of its own shows its file name once, while one
  // renamed "Intro" shows "Intro  (tệp: a1.mp4)".
  const isFileName = name === video.original_name;
  const remove = el(
    'button',
    {
      type: 'button',
      className: 'xoa-video',
      title: 'Xoá video',
      attrs: { 'aria-label': `Xoá video ${name}` },
    },
    '×',
  );
  remove.onclick = () => void xoaNhanh(video);
  const tile = el(
    'article',
    { className: 'o-video fade-in', tabIndex: 0 },
    frameOf(video),
    el(
      'p',
      { className: 'ten-video', title: isFileName ? name : `${name}  (tệp: ${video.original_name})` },
      name,
    ),
    remove,
  );
  // The menu wants coordinates under the names of a mouse event, so the pair is repacked; no real
  // event is needed.
  onMenuRequest(tile, (x, y) => moMenuVideo({ clientX: x, clientY: y }, video));
  return tile;
}

/** The picture of a clip: its still, and under the pointer the clip itself. */
function frameOf(video: ListedVideo): HTMLElement {
  const still = el('img', { alt: '', draggable: false, hidden: true });
  const waiting = el('div', { className: 'skel' });
  const frame = el('div', { className: 'khung-video' }, still, waiting);
  // null when it is the user's own upload
  if (video.store_gia !== null)
    frame.append(
      el('span', { className: 'nhan-cua-hang', title: 'Tải miễn phí từ cửa hàng hiệu ứng' }, 'Cửa hàng'),
    );
  // The frame is returned before this settles. A redraw may have replaced the tile by then, so the
  // still is set only if it is still in the page.
  void globalThis.Thumbs?.get(video.filename, THUMB_PERCENT).then(async address => {
    if (address && still.isConnected) {
      still.src = address;
      still.hidden = false;
    }
    // Removed with or without an address, so that a clip without a still does not seem to go on
    // loading.
    waiting.remove();
    // the title is the frame's: under the pointer the clip covers the label
    const warn = (label: string, title: string) =>
      Object.assign(frame, { title }).append(el('p', { className: 'khong-phat' }, label));
    // At most one warning is shown. A possible loss of picture is checked first, even where a
    // still exists; `isPlayable` is asked only when there is no still, which spares the check for
    // the other clips.
    if (mayLosePicture(video)) warn('Có thể mất hình', MAY_LOSE_PICTURE);
    else if (!address && !(await isPlayable(video))) warn('Không phát được', UNPLAYABLE);
  });

  let preview: ReturnType<typeof gaVongChoVideo> | undefined;
  frame.onpointerenter = () => {
    // Built on the first entry and then reused, so a large grid does not start with one video
    // element per tile.
    preview ??= previewOf(frame, video.filename);
    preview.vao();
  };
  frame.onpointerleave = () => preview?.ra();
  return frame;
}

function previewOf(frame: HTMLElement, filename: string): ReturnType<typeof gaVongChoVideo> {
  const src = fileAddress(filename);
  // Muted, because browsers commonly refuse to start playback with sound before the user has
  // interacted with the page.
  const clip = el('video', { src, muted: true, loop: true, playsInline: true });
  frame.append(clip);
  return gaVongChoVideo(frame, clip);
}

export function moMenuVideo(e: Pick<MouseEvent, 'clientX' | 'clientY'>, v: LibraryVideo): void {
  const items = [
    { text: 'Đổi tên hiển thị…', act: () => void doiTenVideo(v) },
    { text: 'Mở trong thư mục', act: () => void moThuMucVideo(v) },
    { text: 'Xoá video', danger: true, act: () => void xoaVideo(v) },
  ];
  openMenuAt('menu-video', items, e.clientX, e.clientY);
}

/**
 * A plain alias: nothing here ties it to the layer `menu-video`.
 */
export const dongMenuVideo = closeFloatLayer;

export async function doiTenVideo(v: LibraryVideo): Promise<void> {
  const question = `Tên hiển thị. Để trống là quay về tên tệp (${v.original_name}).`;
  const displayName = await promptDialog(question, tenVideo(v), 'Lưu', true);
  // Only null ends it here. An empty text is a real answer, the way back to the file name, so a
  // test for falsy values would break that.
  if (displayName === null) return;
  const request = { method: 'PATCH', body: { displayName }, fallback: 'Không đổi được tên.' } as const;
  const reply = await callApi(`/api/videos/${v.id}`, request);
  if (reply.ok) await refresh('videos', 'rules');
  else thongBao(reply.error, 'loi');
}

export async function moThuMucVideo(v: LibraryVideo): Promise<void> {
  // Opening a folder changes no list, so success needs neither a refresh nor a message.
  const request = { method: 'POST', fallback: 'Không mở được thư mục.' } as const;
  const reply = await callApi(`/api/videos/${v.id}/mo-thu-muc`, request);
  if (!reply.ok) thongBao(reply.error, 'loi');
}

const deleteClip = (v: LibraryVideo) => callApi(`/api/videos/${v.id}`, { method: 'DELETE' });

/** From the menu. */
export async function xoaVideo(v: LibraryVideo): Promise<void> {
  const question = `Xoá "${tenVideo(v)}"? Các luật đang dùng video này cũng sẽ bị xoá.`;
  if (!(await hoiDialog(question, 'Xoá', true))) return;
  // Rules that use the clip go with it, so both lists are read again, and only after a success.
  // The quick way from the tile reads them in either case.
  if ((await deleteClip(v)).ok) await refresh('videos', 'rules');
  else thongBao('Không xoá được video.', 'loi');
}

/** From the tile's own button; the lists that are read anew show whether it worked. */
async function xoaNhanh(v: LibraryVideo): Promise<void> {
  const question = 'Xoá video này? Các luật đang dùng video này cũng sẽ bị xoá.';
  if (!(await hoiDialog(question, 'Xoá', true))) return;
  // The reply is not looked at; after a failure the refreshed grid simply shows the clip again.
  await deleteClip(v);
  await refresh('videos', 'rules');
}
