// The rows that show, hide, size and place a block, in whichever card they stand.
import { isFixedBlock, khoiMacDinh, khoiMacDinhDs } from '../../../common/layers/blocks.ts';
import type { BlockPlacement, OverlayLayoutConfig } from '../../../types/layers.ts';
import type { BlockPosition } from '../../../types/layers-preview.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { setField } from '../../shared/lib/touched.ts';
import { saveTyping, toggle } from './controls.ts';
import type { LayoutStore } from './layout-store.ts';

/**
 * An id that is no fixed block takes its place from its index among the gift lists. An id not
 * found there gives -1, and a missing config gives 0; both end as index 0, the place of the first
 * list.
 */
function defaultPosition(id: string, config: OverlayLayoutConfig | undefined): BlockPosition {
  const index = config?.danhSach.findIndex(list => list.id === id) ?? 0;
  const { ngang, doc, x, y } = isFixedBlock(id) ? khoiMacDinh(id) : khoiMacDinhDs(Math.max(0, index));
  return { ngang, doc, x, y };
}

/**
 * Whatever is not 'tren' reads as the lower edge, and whatever is not 'trai' as the right one.
 */
const positionText = ({ doc, ngang }: BlockPlacement): string =>
  `${doc === 'tren' ? 'Trên' : 'Dưới'} ${ngang === 'trai' ? 'trái' : 'phải'}`;

function veKhoi({ khoi }: OverlayLayoutConfig): void {
  // Only a stored `false` clears the box: a block without a placement, or without `hien`, counts
  // as shown.
  for (const box of document.querySelectorAll<HTMLInputElement>('.khoi-hien'))
    box.checked = khoi[box.dataset['khoi'] ?? '']?.hien !== false;
  for (const card of document.querySelectorAll<HTMLElement>('[data-khoi-dk]')) {
    const placement = khoi[card.dataset['khoiDk']!];
    if (!placement) continue;
    // The size is stored as a factor and shown as a whole percentage: 0.85 gives 85%.
    setText(card.querySelector('.khoi-co-so'), `${Math.round(placement.co * 100)}%`);
    setText(card.querySelector('.khoi-vi-tri'), positionText(placement));
  }
}

export function startBlockRows(store: LayoutStore): void {
  // The patch names one block and just the fields that change. A control without a block id saves
  // nothing.
  const save = (id: string | undefined, change: Partial<BlockPlacement>) =>
    id && store.luu({ khoi: { [id]: change } });
  // Both listeners sit on the document, so rows that are drawn later work without being wired
  // themselves.
  document.addEventListener('change', ({ target }) => {
    if (target instanceof HTMLInputElement && target.matches('.khoi-hien'))
      save(target.dataset['khoi'], { hien: target.checked });
  });
  document.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest('.khoi-co-goc, .khoi-ve-cho') : null;
    const id = button?.closest<HTMLElement>('[data-khoi-dk]')?.dataset['khoiDk'];
    // The size button sends only `co: 1`, which is 100%; the other button sends only the default
    // place, so neither patch carries the other's setting.
    if (id) save(id, button?.matches('.khoi-co-goc') ? { co: 1 } : defaultPosition(id, store.config));
  });
  store.onDraw(({ config }) => veKhoi(config));
}

/** The like board's two settings that belong to the layout. */
export function startBoardTexts(store: LayoutStore): void {
  // Typing is saved after a pause of 450 ms, or at once when the field is left.
  const title = byId<HTMLInputElement>('lb-tieu-de');
  saveTyping(title, tieuDe => store.luu({ likeboard: { tieuDe } }));
  const drawSample = toggle('lb-mau', mau => store.luu({ likeboard: { mau } }));
  store.onDraw(({ config: { likeboard } }) => {
    setField(title, likeboard.tieuDe);
    drawSample(likeboard.mau);
  });
}
