// The grid of sound tiles and the buttons around it, in the elements of the page that shows them.
import type { SoundTile } from '../../../types/rows.ts';
import { callApi } from '../../shared/lib/api.ts';
import { el } from '../../shared/lib/dom.ts';
import { acceptFileDrops } from '../../shared/lib/file-drop.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { onMenuRequest, openMenuAt } from '../../shared/lib/layers/tile-menu.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { notePress } from '../../shared/lib/media/unreadable-sound.ts';
import { pickFile } from '../../shared/lib/pick-file.ts';
import { addTile } from '../tiles/add-tile.ts';
import * as model from './model.ts';
import { musicButton } from './music-button.ts';
import { doCuon } from './name-fit.ts';
import { moCaiDat, SOUND_LAYER_ID } from './sound-settings.ts';
import { labelFor, markTile, paintFace, signature } from './tile-face.ts';

export interface SoundBoardOptions {
  grid: HTMLElement;
  /** Shown only while the board has no tile. */
  empty?: HTMLElement;
  /** One more button that adds a tile. */
  addBtn?: HTMLElement;
  stopAllBtn?: HTMLElement;
  nhacBtn?: HTMLButtonElement;
  /** The music button carries a text beside its icon. */
  nhacCoChu?: boolean;
  /** While it answers true, a click opens the tile's menu instead of pressing the tile. */
  isEditing?: () => boolean;
}

const ACCEPT =
  'audio/*,.mp3,.wav,.ogg,.m4a,.aac,.flac,.opus,video/mp4,video/webm,video/quicktime,.mp4,.webm,.mov,.m4v';
/** Below this width a tile has no room for the loop mark. */
const NARROW_PX = 72;

/**
 * Keeps one cell for each tile, by id, and draws everything from model.state. Presses and menu
 * choices call the model, which changes the state and leads back to draw; no handler here changes
 * the look of a tile directly.
 */
export class Board {
  private readonly options: SoundBoardOptions;
  private readonly drawMusic: ReturnType<typeof musicButton> | undefined;
  /**
   * The signature each cell was last painted with. The weak keys let a removed cell be collected
   * together with its entry.
   */
  private readonly painted = new WeakMap<HTMLElement, string>();
  private readonly sizes = new ResizeObserver(entries => {
    for (const { target } of entries) this.fit(target as HTMLElement);
  });
  private readonly view: ListView<SoundTile> = {
    cells: new Map(),
    // A cell is built from the id alone. Its handlers look the tile up when they run, because
    // every load puts new tile objects into the state.
    create: tile => this.build(tile.id),
    update: (cell, tile) => this.update(cell, tile),
    removed: cell => this.sizes.unobserve(cell),
    tail: addTile('Thêm ô âm thanh', () => this.themO()),
  };

  constructor(options: SoundBoardOptions) {
    const { addBtn, stopAllBtn, nhacBtn, nhacCoChu = false } = options;
    this.options = options;
    this.drawMusic = nhacBtn && musicButton(nhacBtn, nhacCoChu);
    addBtn?.addEventListener('click', () => this.themO());
    // What comes of it, the server announces.
    stopAllBtn?.addEventListener('click', () => void callApi('/api/sounds/tat-het', { method: 'POST' }));
    nhacBtn?.addEventListener('click', () => void model.pressMusic());
  }

  draw(): void {
    const { slots, playing, paused, nhac } = model.state;
    const { grid, empty, stopAllBtn } = this.options;
    patchList(grid, slots, this.view);
    if (empty) empty.hidden = slots.length > 0;
    // Counts sounds of rules too, so the button can show while no tile is playing.
    if (stopAllBtn) stopAllBtn.hidden = playing.size + paused.size === 0;
    this.drawMusic?.(nhac);
  }

  private build(id: number): HTMLElement {
    const cell = el('button', {
      type: 'button',
      className: 'deck-tile sound-tile',
      onclick: () => this.press(id),
    });
    onMenuRequest(cell, (x, y) => this.moMenu(id, x, y));
    acceptFileDrops(cell, file => void this.taiLenVaGan(id, file));
    globalThis.VZLTileSwap?.(cell, 'sounds', id, model.load);
    // Observing also reports once at the start, so a cell is fitted when it first gets a size, not
    // only on later changes.
    this.sizes.observe(cell);
    return cell;
  }

  private update(cell: HTMLElement, tile: SoundTile): void {
    const face = signature(tile);
    // Painting and fitting are skipped while the signature stays the same; the marks below are set
    // on each update.
    if (this.painted.get(cell) !== face) {
      this.painted.set(cell, face);
      paintFace(cell, tile);
      this.fit(cell);
    }
    markTile(cell, tile);
  }

  private fit(cell: HTMLElement): void {
    // Goes before doCuon, which measures the label and needs the final width class. A tile of 71
    // px is narrow, one of 72 px is not.
    cell.classList.toggle('is-narrow', cell.offsetWidth < NARROW_PX);
    doCuon(cell.querySelector<HTMLElement>('.sound-label')!);
  }

  /**
   * A press has three outcomes: the menu while editing, the file picker for a tile without a
   * sound, and otherwise a request to the server. An id that has left the board does nothing.
   */
  private press(id: number): void {
    const tile = model.tileById(id);
    if (!tile) return;
    if (this.options.isEditing?.()) this.atCorner(id, (x, y) => this.moMenu(id, x, y));
    else if (tile.sound_id === null) this.chonChoO(id);
    else {
      notePress(id, labelFor(tile));
      void model.press(id);
    }
  }

  private moMenu(id: number, x: number, y: number): void {
    const tile = model.tileById(id);
    if (!tile) return;
    // The entries look the tile up again when chosen, as the board may have been reloaded while
    // the menu was open; the settings fall back to the tile known at opening.
    const items = [
      {
        text: tile.sound_id === null ? '🎵 Chọn file âm thanh' : '🎵 Thay file khác',
        act: () => this.chonChoO(id),
      },
      { text: '⚙️ Cài đặt', act: () => moCaiDat(model.tileById(id) ?? tile, x, y) },
      { text: '🗑️ Xoá ô', danger: true, act: () => void model.deleteTile(id) },
    ];
    openMenuAt(SOUND_LAYER_ID, items, x, y);
  }

  private chonChoO(id: number): void {
    pickFile(ACCEPT, file => void this.taiLenVaGan(id, file));
  }

  private themO(): void {
    // The tile is asked for while the user is still choosing a file, so the upload seldom has to
    // wait for it.
    const added = model.addTile();
    pickFile(ACCEPT, async file => {
      // When the first request gave null, a second one is made now that there is a file to put in;
      // the toast appears only if that fails as well.
      const id = (await added) ?? (await model.addTile());
      if (id === null) thongBao('Không thêm được ô', 'loi');
      else await this.taiLenVaGan(id, file);
    });
  }

  /** A new file nearly always needs trimming. */
  private async taiLenVaGan(id: number, file: File): Promise<void> {
    // The model has already told the user why it failed.
    if (!(await model.uploadInto(id, file))) return;
    // Looked up only after the upload, which has reloaded the board: an earlier object would lack
    // the new file.
    const tile = model.tileById(id);
    if (tile?.sound_filename) this.atCorner(id, (x, y) => moCaiDat(tile, x, y));
  }

  private atCorner(id: number, open: (x: number, y: number) => void): void {
    const cell = this.view.cells.get(id);
    // The tile may have been deleted or taken off the page during the upload; then nothing opens.
    if (!cell?.isConnected) return;
    const { right, top } = cell.getBoundingClientRect();
    open(right, top);
  }
}
