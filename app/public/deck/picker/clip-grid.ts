// The clips of the library by their pictures, with a search by name.
import { holdsText } from '../../../common/fold-text.ts';
import type { LibraryVideo } from '../../../types/rows.ts';
import { el, scrollToMiddle } from '../../shared/lib/dom.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { THUMB_PERCENT, tenVideo } from '../../shared/lib/media/library-files.ts';
import { Deck } from '../page/shared-deck.ts';

/**
 * A picture is asked for once its cell comes within this distance of the visible part of the grid,
 * so a slow scroll finds it already there.
 */
const REACH = '120px';
const HAS_PICTURE = 'co-anh';

export type ClipChoice = (clip: LibraryVideo, cell: HTMLElement) => void;

export interface ClipGrid {
  element: HTMLElement;
  draw(search: string): void;
  scrollTo(clipId: number | null): void;
  stop(): void;
}

export function clipGrid(inUse: number | null, choose: ClipChoice): ClipGrid {
  const element = el('div', { className: 'cv-luoi' });
  const noMatch = el('p', { className: 'cv-khong-thay hint' }, 'Không có video nào khớp tên này.');
  // Sixty frames asked for at once would make the first ones wait, and those are the ones looked at.
  const nearby = new IntersectionObserver(
    entries => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue;
        // Each cell asks for its picture once; left observed, it would ask again on every return
        // into view.
        nearby.unobserve(target);
        void showPicture(target as HTMLElement);
      }
    },
    { root: element, rootMargin: REACH },
  );
  const view: ListView<LibraryVideo> = {
    cells: new Map(),
    create(clip) {
      const cell = cellOf(clip, clip.id === inUse);
      cell.onclick = () => choose(clip, cell);
      nearby.observe(cell);
      return cell;
    },
    update(cell, clip) {
      cell.title = tenVideo(clip);
      // The name is the last child that cellOf gives the button; anything appended after it there
      // would be overwritten here.
      cell.lastElementChild!.textContent = cell.title;
    },
    removed: cell => nearby.unobserve(cell),
    tail: noMatch,
  };
  return {
    element,
    draw(search) {
      const { videos } = Deck.state;
      const shown = videos.filter(clip => holdsText(tenVideo(clip), search));
      patchList(element, shown, view);
      // An empty library does not count as a failed search: with 12 clips and none matching the
      // note shows, with 0 clips it stays hidden.
      noMatch.hidden = shown.length > 0 || videos.length === 0;
    },
    scrollTo(clipId) {
      // Gives false for null and undefined for a clip the grid has no cell for; either way nothing
      // scrolls.
      const cell = clipId !== null && view.cells.get(clipId);
      if (cell) scrollToMiddle(element, cell);
    },
    stop: () => nearby.disconnect(),
  };
}

function cellOf({ filename }: LibraryVideo, isInUse: boolean): HTMLButtonElement {
  const picture = el(
    'span',
    { className: 'cv-anh' },
    el('img', { className: 'tile-img object-contain', alt: '', draggable: false }),
  );
  if (isInUse) picture.append(el('span', { className: 'cv-dang-dung' }, 'Đang dùng'));
  const className = `cv-o${isInUse ? ' is-active' : ''}`;
  return el(
    'button',
    { type: 'button', className, data: { filename } },
    picture,
    el('span', { className: 'truncate' }),
  );
}

async function showPicture(cell: HTMLElement): Promise<void> {
  const url = await globalThis.Thumbs?.get(cell.dataset['filename'], THUMB_PERCENT);
  const img = cell.querySelector<HTMLImageElement>('.tile-img')!;
  // The grid may have dropped the cell while the address was awaited.
  if (!img.isConnected) return;
  if (url) {
    // Set before src, so that the load cannot pass unheard.
    img.onload = () => Deck.khungTuDong(img);
    img.src = url;
  }
  // Also reached when no address came, so the class marks the end of the wait rather than a
  // picture.
  cell.classList.add(HAS_PICTURE);
}
