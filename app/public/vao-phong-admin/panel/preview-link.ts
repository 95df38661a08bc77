/*
 * Connects the preview iframe to the panel in both directions. Opening a rule, changing the group,
 * a new state or a new bench level makes the panel post what the preview needs to show. In return,
 * an edit made in the preview arrives as a patch and is saved through the store.
 */
import type { FromEntryPreview, ToEntryPreview } from '../../../types/room-entry-preview.ts';
import { byId } from '../../shared/lib/dom.ts';
import { linkToFrame } from '../../shared/lib/frame-link.ts';
import type { LevelUpBench } from '../level-up/bench.ts';
import type { Groups } from './groups.ts';
import type { EntryStore } from './store.ts';

/** Tells the preview what is being edited, and saves what is dragged on it. */
export function linkPreview(store: EntryStore, groups: Groups, bench: LevelUpBench): void {
  const frame = byId<HTMLIFrameElement>('lp-khung-vp');
  const preview = linkToFrame<FromEntryPreview, ToEntryPreview>(frame);
  const isPlacingBanner = () => groups.nhomHienTai === 'tim-doi';
  // With no rule open moRong is null, which matches no rule id, so this is false.
  const isTierOpen = () => store.dsLuat.some(({ id, loai }) => id === store.moRong && loai === 'len-cap');
  const baoMau = () =>
    preview.post('vzl-vp-mau', { id: store.moRong, mau: isTierOpen() ? bench.sample() : null });
  const tellPlacing = () => preview.post('vzl-tc-sua', { bat: isPlacingBanner(), mau: bench.sample() });

  store.onOpen(baoMau);
  addEventListener('vp-nhom-doi', tellPlacing);
  addEventListener('vao-phong-ve', () => isPlacingBanner() && tellPlacing());
  // The sample goes to one place only, and placing the banner comes before an open tier rule.
  bench.onLevel = () => {
    if (isPlacingBanner()) tellPlacing();
    else if (isTierOpen()) baoMau();
  };
  // a preview that has just loaded knows nothing
  frame.addEventListener('load', () => {
    baoMau();
    tellPlacing();
  });
  byId('tc-thu-dung').onclick = () => preview.post('vzl-tc-tim-doi', { hanhDong: 'dung' });
  preview.on('vzl-vp-sua', ({ thay }) => {
    // The first test is needed because typeof null is 'object' too.
    if (thay && typeof thay === 'object') void store.luu(thay);
  });
}
