// Dragging one tile onto another of its grid: the two change places.
import { messageOf } from '../../../common/message-of.ts';
import { callApi } from '../../shared/lib/api.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

/**
 * Each name is also a path segment of the swap request, `/api/deck/swap` or `/api/sounds/swap`, so
 * it can't be renamed here alone.
 */
export type TileGroup = 'deck' | 'sounds';

interface Tile {
  group: TileGroup;
  id: number;
}

/**
 * Marks a drag as one of a tile. While a drag is still moving, the browser shows a page the types
 * but not the data, which is why the tile itself is kept in `dragged`.
 */
const DRAG_TYPE = 'application/x-vzl-slot';
/** Letting go of a drag must never count as a press. */
const GUARD_FROM_START_MS = 1000;
const GUARD_AFTER_END_MS = 500;
const DRAGGED = 'is-dragged';
const TARGET = 'is-drop-target';

/**
 * Shared by all tiles of the page, and null outside a drag; a tile dragged in from another window
 * therefore finds null here and is left alone.
 */
let dragged: Tile | null = null;

/** Files are for the tile's own handlers, also when a tile that vanished in mid-drag never reported its end. */
const tileOver = ({ dataTransfer }: DragEvent): Tile | null =>
  dataTransfer?.types.includes(DRAG_TYPE) ? dragged : null;

const clearMarks = () => {
  for (const el of document.querySelectorAll(`.${DRAGGED}, .${TARGET}`)) el.classList.remove(DRAGGED, TARGET);
};

/** Gives the way to swallow all clicks of an element for some time. */
function clickGuard(el: HTMLElement): (ms: number) => void {
  let guardedUntil = 0;
  const swallow = (event: Event) => {
    if (performance.now() >= guardedUntil) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  // Capturing on the tile runs before the handlers of its children, so a guarded click reaches
  // none of them.
  el.addEventListener('click', swallow, { capture: true });
  return ms => {
    // A later call replaces the earlier time: started at 1000 ms the guard lasts until 2000, but a
    // drag ending at 1200 moves that to 1700.
    guardedUntil = performance.now() + ms;
  };
}

export function VZLTileSwap(
  el: HTMLElement,
  group: TileGroup,
  id: number,
  reload: () => Promise<unknown>,
): void {
  const guard = clickGuard(el);
  const listen = (
    name: 'dragstart' | 'dragover' | 'dragleave' | 'drop' | 'dragend',
    fn: (event: DragEvent) => void,
  ) => el.addEventListener(name, fn, { capture: true });

  el.draggable = true;
  el.dataset['doiViTri'] = group;

  listen('dragstart', event => {
    // A drag that begins in a form control is cancelled, so its text or slider can still be used.
    // A dragged text selection may have a text node as target, which has no `closest`.
    if ((event.target as Element).closest?.('input, select, textarea')) return event.preventDefault();
    dragged = { group, id };
    event.dataTransfer!.effectAllowed = 'move';
    event.dataTransfer!.setData(DRAG_TYPE, JSON.stringify(dragged));
    el.classList.add(DRAGGED);
    guard(GUARD_FROM_START_MS);
  });
  listen('dragover', event => {
    const tile = tileOver(event);
    if (!tile) return;
    // Without this the browser treats the tile as no place to drop on and never fires `drop`.
    event.preventDefault();
    event.stopImmediatePropagation();
    const fits = tile.group === group;
    event.dataTransfer!.dropEffect = fits ? 'move' : 'none';
    if (fits && tile.id !== id) el.classList.add(TARGET);
  });
  listen('dragleave', event => {
    // Moving onto a child of the tile fires `dragleave` too; the mark goes only when the pointer
    // has really left the tile.
    if (!(event.relatedTarget instanceof Node && el.contains(event.relatedTarget)))
      el.classList.remove(TARGET);
  });
  listen('drop', event => {
    const from = tileOver(event);
    if (!from) return;
    dragged = null;
    event.preventDefault();
    event.stopImmediatePropagation();
    el.classList.remove(TARGET);
    guard(GUARD_AFTER_END_MS);
    if (from.group === group && from.id !== id) void swap(group, from.id, id, reload);
  });
  listen('dragend', () => {
    dragged = null;
    guard(GUARD_AFTER_END_MS);
    clearMarks();
  });
}

async function swap(
  group: TileGroup,
  from: number,
  to: number,
  reload: () => Promise<unknown>,
): Promise<void> {
  const reply = await callApi(`/api/${group}/swap`, {
    body: { from, to },
    fallback: 'Không đổi được vị trí',
  });
  // A refused swap changed nothing to read again, so the old order stays on view.
  if (!reply.ok) return thongBao(reply.error);
  await reload().catch(error => thongBao(messageOf(error)));
}
