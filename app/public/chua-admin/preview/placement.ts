// The overlay as OBS shows it, with a handle and a row of controls for each of its boxes.
import { BOX_KEYS } from '../../../common/temple/layout.ts';
import type {
  BoardContent,
  TempleAdminState,
  TempleBoxKey,
  TempleFrameLayout,
} from '../../../types/temple.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { templeBlock } from '../../shared/lib/overlay-preview/overlay-blocks.ts';
import { OverlayLayer } from '../../shared/lib/overlay-preview/overlay-layer.ts';
import { StoredPlacement } from '../../shared/lib/overlay-preview/stored-placement.ts';
import { field, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { percentSlider } from '../../shared/lib/setup-page/slider.ts';
import { startStage } from '../../shared/lib/setup-page/stage.ts';
import { isTouched, setField } from '../../shared/lib/touched.ts';
import type { TempleState } from '../frame/temple-state.ts';
import { sliderParts, sliderRow } from './slider-row.ts';

/**
 * Shows the overlay on a stage and gives each of its boxes a row with a scale slider and a hide
 * switch. Moving a slider only tries the new layout out; releasing it, or changing a switch, also
 * keeps it. Both start from the current layout in `khung`, and when that changes the painters
 * bring the controls into line with it. New layouts come in with the temple's answers, and are
 * held back while the user is at a slider or the stage.
 */
const SCALE_PERCENT = [40, 200];

/**
 * Null and 0 differ: null means that the count is still being asked for, 0 that the board is
 * empty. An error comes before both.
 */
function top50Line({ loiTop50, top50 }: TempleAdminState): string {
  if (loiTop50) return `⚠ ${loiTop50}`;
  if (top50 === null) return 'Đang hỏi Top 50 chùa của mùa…';
  return top50 > 0
    ? `Đang có ${top50} chùa trên bảng xếp hạng mùa này.`
    : 'Mùa này chưa có chùa nào trên bảng xếp hạng — khung xem trước hiện dữ liệu mẫu, trên live thanh tự ẩn.';
}

const previewNote = ({ trangThai }: TempleAdminState): string =>
  trangThai
    ? 'Khung xem trước đang dùng số thật của chùa.'
    : 'Chưa có số từ máy chủ — khung xem trước đang hiện dữ liệu mẫu.';

export class Placement {
  private readonly khung = new StoredPlacement<TempleFrameLayout>('/api/chua/controls', 'khung');
  private readonly layer: OverlayLayer;
  /**
   * Filled once by `addRow` and `startExtras`. Each painter is given the whole layout and updates
   * only its own controls.
   */
  private readonly painters: ((layout: TempleFrameLayout) => void)[] = [];

  constructor(temple: TempleState) {
    // Reads `this.layer` only when called, since the layer needs this host and is made after it.
    const host = startStage('vzl-chua-ratio', () => this.layer.fit());
    this.layer = new OverlayLayer(host, {
      page: '/chua-overlay/?preview=1',
      beneath: false,
      blocks: BOX_KEYS.map(key => templeBlock(this.khung, key)),
      read: async () => true,
    });
    for (const key of BOX_KEYS) this.addRow(key);
    this.startExtras();
    this.khung.onChange = () => {
      for (const paint of this.painters) paint(this.khung.value!);
    };
    temple.onAsked(() => {
      // This part runs when the question goes out, and the function it returns runs with the
      // answer.
      const take = this.khung.expectAnswer();
      return state => {
        const isAtSlider = document.activeElement?.matches('#cac-khung [type="range"]');
        // The first layout is taken whatever the user is doing, for without one the controls have
        // nothing to work from. Later ones are skipped during an adjustment, but the two texts
        // below are refreshed in any case.
        if (!this.khung.value || !(isAtSlider || isTouched(host.stage))) take({ ...state });
        setTextOf('top50-chu', top50Line(state));
        setTextOf('xem-truoc-chu', previewNote(state));
      };
    });
  }

  private tryOut<Key extends TempleBoxKey>(key: Key, change: Partial<TempleFrameLayout[Key]>): void {
    const block = templeBlock(this.khung, key);
    // The change is laid over the box's present values, so a new scale leaves its other settings
    // as they are. Before the first layout nothing happens.
    if (this.khung.value) this.layer.tryOut(block, { ...block.get(), ...change });
  }

  private keep<Key extends TempleBoxKey>(key: Key, change: Partial<TempleFrameLayout[Key]>): void {
    this.tryOut(key, change);
    if (this.khung.value) void this.layer.keep(templeBlock(this.khung, key));
  }

  private addRow(key: TempleBoxKey): void {
    const group = byId(`khung-${key}`);
    const label = group.dataset['label']!;
    const hide = el('input', { id: `an-${key}`, type: 'checkbox' });
    hide.onchange = () => this.keep(key, { an: hide.checked });
    const slider = sliderParts(`co-${key}`, label, SCALE_PERCENT);
    group.prepend(sliderRow(label, ...slider, el('label', { className: 'check' }, hide, 'Ẩn')));
    const showScale = percentSlider(`co-${key}`, {
      // The slider counts in per cent and the layout in fractions: 85 becomes 0.85 here and 85
      // again in the painter.
      onMove: percent => this.tryOut(key, { scale: percent / 100 }),
      onRelease: percent => this.keep(key, { scale: percent / 100 }),
    });
    this.painters.push(layout => {
      showScale(layout[key].scale * 100);
      hide.checked = layout[key].an;
    });
  }

  private startExtras(): void {
    const [content, sound] = [field('noi-dung-bang'), field('tieng-moGo')];
    content.onchange = () => this.keep('bang', { noiDung: content.value as BoardContent });
    sound.onchange = () => this.keep('moGo', { tieng: sound.checked });
    const showWidth = percentSlider('rong-top50', {
      // The width is kept in the slider's own unit, without the division that the scale needs.
      onMove: rong => this.tryOut('top50', { rong }),
      onRelease: rong => this.keep('top50', { rong }),
    });
    this.painters.push(({ bang, moGo, top50 }) => {
      setField(content, bang.noiDung);
      sound.checked = moGo.tieng;
      sound.disabled = moGo.an;
      showWidth(top50.rong);
      field('rong-top50').disabled = top50.an;
      byId('top50-chu').hidden = top50.an;
    });
  }
}
