// The settings panel of a video tile. Every change saves itself; there is no save button to forget.
import { COLORS } from '../../../common/tiles.ts';
import type { DeckSlot, DeckTile, ThumbnailCrop } from '../../../types/rows.ts';
import { delayedSaves } from '../../shared/lib/delayed-save.ts';
import { el } from '../../shared/lib/dom.ts';
import { closeFloatLayer } from '../../shared/lib/layers/float-layer.ts';
import { openLayerAt } from '../../shared/lib/layers/layer-at.ts';
import { fileAddress } from '../../shared/lib/media/library-files.ts';
import { Deck } from '../page/shared-deck.ts';
import {
  choiceButtons,
  colorSwatches,
  field,
  fieldGroup,
  LABEL_DELAY_MS,
  labelInput,
  slider,
  VOLUME_DELAY_MS,
  volumeSlider,
} from './controls.ts';
import { overlayField } from './overlay-field.ts';

const FRAME_DELAY_MS = 300;

const CROP_NAMES: [ThumbnailCrop, string][] = [
  ['auto', 'Tự động'],
  ['bottom', 'Dưới'],
  ['center', 'Giữa'],
  ['top', 'Trên'],
  ['contain', 'Đủ'],
];

/**
 * As isOptional is false, the "none" entry shows only while the tile's overlay is not in the list,
 * and it is disabled there: it can be seen but not chosen.
 */
const OVERLAY_TEXTS = {
  title: 'Phát ở overlay',
  none: '— chọn overlay —',
  isOptional: false,
  nameOf: (slug: string) => slug,
};

type Save = (patch: Partial<DeckSlot>, delayMs?: number) => void;

/**
 * Builds the panel from the slot as it is at opening and opens it at the given point. The controls
 * never touch the server themselves: each one hands a patch with its own field to save, which
 * either sends it at once or lets it wait.
 */
export function moThietLap(slot: DeckTile, id: string, x: number, y: number): void {
  const saves = delayedSaves((patch: Partial<DeckSlot>) => Deck.patchSlot(slot.id, patch));
  const save: Save = (patch, delayMs) => {
    // Clicks on buttons and lists give no delay and go out at once. Typing and dragging fire many
    // events in a row, so they name a delay and are scheduled.
    if (delayMs) saves.schedule(patch, delayMs);
    else void Deck.patchSlot(slot.id, patch);
  };
  const panel = el(
    'div',
    {
      id,
      className: 'menu tile-settings fade-in',
      attrs: { role: 'dialog', 'aria-label': 'Thiết lập ô' },
    },
    el('h3', {}, 'Thiết lập ô'),
    overlayField(slot.channel_id, OVERLAY_TEXTS, channel_id => save({ channel_id })),
    nameField(slot, save),
    ...lookFields(slot, save),
    volumeField(slot, save),
    el('button', { type: 'button', className: 'btn btn-sm', onclick: closeFloatLayer }, 'Xong'),
  );
  // What still waits goes out with the panel: it may be opened again at once.
  openLayerAt(panel, x, y, () => void saves.flush());
}

function nameField(slot: DeckTile, save: Save): HTMLElement {
  // An emptied box saves an empty string, not null; the placeholder then shows the name from
  // clipNameFor.
  const name = labelInput(slot.label, Deck.clipNameFor(slot), label => save({ label }, LABEL_DELAY_MS));
  return field('Tên nút', name, el('small', { className: 'hint' }, 'Để trống = dùng tên video'));
}

/** The kind of button, and what belongs to the chosen kind alone. */
function lookFields(slot: DeckTile, save: Save): HTMLElement[] {
  // A colour outside COLORS is shown as slate, but nothing is saved until a swatch is clicked.
  const color = fieldGroup(
    'Màu nút',
    colorSwatches(COLORS.includes(slot.color) ? slot.color : 'slate', color => save({ color })),
  );
  const picture = pictureFields(slot, save);
  // Exactly one of the two groups is visible. They are hidden rather than rebuilt, so switching to
  // text and back keeps the slider and the crop as the user left them.
  const show = (mode: DeckSlot['display_mode']) => {
    color.hidden = mode !== 'text';
    picture.hidden = mode === 'text';
  };
  const mode = Deck.displayModeFor(slot);
  show(mode);
  const modes = choiceButtons<DeckSlot['display_mode']>(
    [
      ['thumbnail', '🖼️ Thumbnail'],
      ['text', '🔤 Chữ'],
    ],
    mode,
    display_mode => {
      show(display_mode);
      save({ display_mode });
    },
  );
  return [fieldGroup('Kiểu nút', modes), color, picture];
}

function pictureFields(slot: DeckTile, save: Save): HTMLElement {
  // Without a video there is no preview, yet the slider and the crop still work and save.
  const preview = slot.video_filename ? previewOf(slot) : null;
  const percent = Deck.percentFor(slot);
  const seek = (wanted: number) => {
    // The duration is NaN until the metadata has loaded, and such a seek is skipped. In a video of
    // 200 seconds, 25 percent leads to second 50.
    if (preview && Number.isFinite(preview.duration)) preview.currentTime = (preview.duration * wanted) / 100;
  };
  // Reads the slider and not percent, since it may have been moved while the metadata was loading.
  // The frame constant is declared below, which works because the listener runs only after this
  // function has finished.
  preview?.addEventListener('loadedmetadata', () => seek(frame.range.valueAsNumber), { once: true });
  const frame = slider(
    percent,
    value => `Khung hình đại diện: ${value}% video`,
    thumbnail_percent => {
      // The preview follows the slider at once; only the save waits for a pause.
      seek(thumbnail_percent);
      save({ thumbnail_percent }, FRAME_DELAY_MS);
    },
  );
  const crops = choiceButtons(CROP_NAMES, slot.thumbnail_crop ?? 'auto', thumbnail_crop => {
    // Replaces the whole class list, so a class added to the preview elsewhere would be lost here.
    if (preview) preview.className = Deck.CROP_CLASSES[thumbnail_crop];
    save({ thumbnail_crop });
  });
  crops.classList.add('three-columns');
  return el(
    'div',
    { className: 'picture-fields' },
    frame.line,
    preview
      ? el('div', { className: 'frame-preview' }, preview)
      : el('p', { className: 'hint' }, 'Ô chưa có video'),
    frame.range,
    fieldGroup('Khung vuông', crops),
  );
}

const previewOf = (slot: DeckTile): HTMLVideoElement =>
  el('video', {
    className: Deck.cropClassFor(slot),
    muted: true,
    playsInline: true,
    preload: 'metadata',
    src: fileAddress(slot.video_filename!),
  });

function volumeField(slot: DeckTile, save: Save): HTMLElement {
  const { line, range } = volumeSlider(slot.volume, volume => save({ volume }, VOLUME_DELAY_MS));
  const note = 'Riêng ô này. Âm lượng tổng trong Bảng điều khiển nhân thêm lên trên mức này.';
  return el(
    'div',
    { className: 'field volume-field' },
    line,
    range,
    el('small', { className: 'hint' }, note),
  );
}
