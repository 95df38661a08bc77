// Page global ChonVideo: the dialog that gives a tile its clip, from the library or from this computer.
import type { DeckTile, LibraryVideo } from '../../types/rows.ts';
import { el } from '../shared/lib/dom.ts';
import { acceptFileDrops } from '../shared/lib/file-drop.ts';
import { iconNode } from '../shared/lib/icon-markup.ts';
import { closeButton } from '../shared/lib/layers/close-button.ts';
import { openDialog } from '../shared/lib/layers/open-dialog.ts';
import { warnOfLostPicture } from '../shared/lib/media/unplayable.ts';
import { Deck } from './page/shared-deck.ts';
import { type ClipChoice, clipGrid } from './picker/clip-grid.ts';
import { uploadButton } from './picker/upload-button.ts';

/**
 * Closes the dialog opened last; before the first one it does nothing.
 */
let dongHienTai = () => {};

function mo(slot: DeckTile): void {
  // Only one picker is open at a time, so the earlier one goes before the new one is built.
  dongHienTai();
  DeckMenu?.close();
  // Each picker closes itself alone: a slow save must not close the next tile's.
  const dong = () => answer(null);
  // `dong` uses `answer`, which exists only once `openDialog` has returned below. The button and
  // the library may keep `dong` until then but must not call it.
  const upload = uploadButton(slot.id, dong);
  const library = libraryOf((clip, cell) => void choose(slot, clip, cell, dong), slot.video_id);
  const dialog = el(
    'div',
    { className: 'cv-hop', tabIndex: -1, attrs: { 'aria-label': 'Đổi video cho ô' } },
    headOf(slot, dong),
    upload.button,
    ...library.elements,
  );
  acceptFileDrops(dialog, file => void upload.send(file));
  const { answer, answered } = openDialog<null>(dialog);
  dongHienTai = dong;
  // However the dialog is answered, the grid is stopped with it.
  void answered.then(library.stop);

  dialog.focus();
  // The grid is drawn from the known list first, so that the tile's present clip has a cell to
  // scroll to. The reloaded list is drawn only if the dialog is still on the page.
  library.draw();
  library.scrollTo(slot.video_id);
  // The library may have changed in another window; the known list will do when it cannot be read.
  void Deck.loadVideos().then(
    () => dialog.isConnected && library.draw(),
    () => {},
  );
}

async function choose(slot: DeckTile, clip: LibraryVideo, cell: HTMLElement, dong: () => void) {
  // Picking the clip that the tile already has saves nothing and just closes the dialog.
  if (clip.id === slot.video_id) return dong();
  cell.classList.add('is-saving');
  // The dialog closes only after the save has succeeded. Otherwise the cell loses its mark and the
  // dialog is left as it was, ready for another choice.
  if (await Deck.patchSlot(slot.id, { video_id: clip.id })) {
    warnOfLostPicture(clip);
    dong();
  } else cell.classList.remove('is-saving');
}

function headOf(slot: DeckTile, dong: () => void): HTMLElement {
  // Only null means an empty tile; heading and hint both follow from it.
  const hasClip = slot.video_id !== null;
  return el(
    'header',
    { className: 'dialog-head' },
    el(
      'div',
      { className: 'min-w-0' },
      el('h2', {}, hasClip ? 'Đổi video cho ô' : 'Chọn video cho ô'),
      el(
        'p',
        { className: 'hint truncate font-normal' },
        hasClip ? `Đang dùng: ${Deck.labelFor(slot)}` : 'Ô đang trống',
      ),
    ),
    closeButton(dong),
  );
}

/** The clips with their search; `draw` follows the list that the deck knows. */
function libraryOf(choose: ClipChoice, inUse: number | null) {
  const { element, draw: drawGrid, scrollTo, stop } = clipGrid(inUse, choose);
  const count = el('span');
  const empty = el(
    'p',
    { className: 'empty-state' },
    'Thư viện chưa có video nào — tải một video lên ở trên.',
  );
  const search = el('input', {
    className: 'input input-sm',
    type: 'search',
    placeholder: 'Tìm theo tên…',
    attrs: { 'aria-label': 'Tìm video theo tên' },
    // Wrapped in a function because `draw` is defined further down and is not yet readable here.
    oninput: () => draw(),
  });
  // The count and the empty notice follow the whole library, not the search: with 12 clips and no
  // match the count still says 12 and the notice stays hidden.
  const draw = () => {
    const { length } = Deck.state.videos;
    count.textContent = length ? ` · ${length}` : '';
    empty.hidden = length > 0;
    drawGrid(search.value);
  };
  const title = el(
    'h3',
    { className: 'cv-tieu-de' },
    iconNode('video-library', 'vzl-icon--xs'),
    'THƯ VIỆN VIDEO',
    count,
  );
  const head = el('div', { className: 'cv-thu-vien' }, title, search);
  return { elements: [head, element, empty], draw, scrollTo, stop };
}

// The wrapper looks up the closer at each call; handing over `dongHienTai` itself would fix the
// first one, which does nothing.
globalThis.ChonVideo = { mo, dong: () => dongHienTai() };
