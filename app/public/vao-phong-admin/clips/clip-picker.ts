/*
 * Opens a searchable grid of video tiles for two uses: giving a rule its clip from the pool, and
 * putting videos of the main library into the pool or taking them out. Both hand the same picker
 * their clips, a test for marked tiles and what a click does. The first closes the picker at once,
 * while the second leaves it open so that several videos can be switched in a row.
 */
import { holdsText } from '../../../common/fold-text.ts';
import type { PoolClip, RoomEntryRule } from '../../../types/room-entry.ts';
import type { ListedVideo } from '../../../types/rows.ts';
import { markChosen } from '../../likeboard-admin/frame/controls.ts';
import { callApi } from '../../shared/lib/api.ts';
import { el } from '../../shared/lib/dom.ts';
import { tenVideo } from '../../shared/lib/media/library-files.ts';
import { warnOfLostPicture } from '../../shared/lib/media/unplayable.ts';
import { anhVideo, button, emptyLine } from '../panel/parts.ts';
import { moLop } from '../panel/picker.ts';
import type { EntryStore } from '../panel/store.ts';

type Clip = Omit<PoolClip, 'rieng'>;

interface ClipChoice {
  title: string;
  clips: Clip[];
  emptyText: string;
  /** What a marked tile says. */
  badge?: string;
  isMarked(id: number): boolean;
  pick(id: number, close: () => void): Promise<unknown>;
}

export const clipFace = ({ filename, ten }: Clip): HTMLElement[] => [anhVideo(filename), el('b', {}, ten)];

function openClipPicker({ title, clips, emptyText, badge, isMarked, pick }: ClipChoice): void {
  const search = el('input', {
    id: 'vp-tim-video',
    type: 'search',
    className: 'input input-sm',
    placeholder: 'Tìm theo tên…',
  });
  const nothing = emptyLine(emptyText);
  // The tiles are built once; searching and marking only change their state. The click handlers
  // name `close` and `veChonVideo`, which are set further down, and that works because no click
  // can come before this function has finished.
  const tiles = clips.map(clip => {
    // The marks are drawn again after the pick settles, since by then `isMarked` may answer
    // differently.
    const tile = button('tile', () => pick(clip.id, close).then(veChonVideo), ...clipFace(clip));
    tile.title = clip.ten;
    if (badge) tile.append(el('span', { className: 'badge badge-ok vp-da-chon' }, badge));
    return { clip, tile };
  });
  const veChonVideo = () => {
    for (const { clip, tile } of tiles) {
      tile.hidden = !holdsText(clip.ten, search.value);
      markChosen(tile, isMarked(clip.id));
    }
    // The empty line appears both when there are no clips and when the search hides each of them.
    nothing.hidden = tiles.some(({ tile }) => !tile.hidden);
  };
  search.oninput = veChonVideo;
  veChonVideo();
  const grid = el(
    'div',
    { id: 'vp-luoi-video', className: 'tiles vp-luoi-video' },
    ...tiles.map(({ tile }) => tile),
    nothing,
  );
  const close = moLop('vp-hop-video', title, grid, search);
}

export function moChonVideo(store: EntryStore, rule: RoomEntryRule): void {
  openClipPicker({
    title: 'Chọn video trong kho Vào phòng',
    clips: store.st?.khoVideo ?? [],
    emptyText: 'Kho Vào phòng chưa có video — thêm ở thẻ “Kho video Vào phòng”.',
    isMarked: id => id === rule.videoId,
    pick(videoId, close) {
      close();
      // The start goes back to 0 because the old one was chosen on another clip and may lie beyond
      // the end of this one.
      return store.suaLuat(rule.id, { videoId, videoTu: 0 });
    },
  });
}

export async function moThemTuThuVien(store: EntryStore): Promise<void> {
  const { data } = await callApi<ListedVideo[]>('/api/videos');
  const library = Array.isArray(data) ? data : [];
  // A local copy of the pool's ids that `isMarked` reads; it is replaced after each save so the
  // marks follow what was stored.
  let pool = store.st?.config.kho ?? [];
  openClipPicker({
    title: 'Thêm video từ thư viện chính vào kho Vào phòng',
    clips: library.map(video => ({ ...video, ten: tenVideo(video) })),
    emptyText: 'Thư viện chính chưa có video nào khớp.',
    badge: '✓ Trong kho',
    isMarked: id => pool.includes(id),
    async pick(id) {
      // A click toggles: with a pool of 3 and 5, picking 5 leaves 3, and picking 7 gives 3, 5, 7.
      // The new list is worked out from the `kho` handed to the callback, not from the local copy.
      const saved = await store.luu(({ kho }) => ({
        kho: kho.includes(id) ? kho.filter(other => other !== id) : [...kho, id],
      }));
      // When the save gives nothing back, the former pool stays and so do the marks.
      pool = saved?.kho ?? pool;
      // Found only if the id is in the pool after the save, so taking a clip out brings no
      // warning.
      const added = library.find(clip => clip.id === id && pool.includes(id));
      if (added) warnOfLostPicture(added);
    },
  });
}
