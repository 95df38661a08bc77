// The settings panel of a sound tile. Every change saves itself; "Lưu" only hurries it and closes the panel.
import { COLORS } from '../../../common/tiles.ts';
import type { SoundSlot, SoundTile } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { closeFloatLayer } from '../../shared/lib/layers/float-layer.ts';
import { openLayerAt } from '../../shared/lib/layers/layer-at.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import {
  choiceButtons,
  colorSwatches,
  field,
  fieldGroup,
  LABEL_DELAY_MS,
  labelInput,
  VOLUME_DELAY_MS,
  volumeSlider,
} from '../settings/controls.ts';
import { overlayField } from '../settings/overlay-field.ts';
import { fadeFields } from './fade-fields.ts';
import type { SoundPatch } from './model.ts';
import { PanelSaves } from './panel-saves.ts';
import { isMusic } from './tile-face.ts';
import { TrimEditor } from './trim-editor.ts';

/** The id of the one open menu or panel of the board. */
export const SOUND_LAYER_ID = 'sound-context-menu';

const OUTPUT_TEXTS = {
  title: 'Phát ra ở',
  none: '🔊 Loa máy tính (khuyên dùng)',
  isOptional: true,
  nameOf: (slug: string) => `Overlay ${slug}`,
};

type Save = (patch: SoundPatch) => void;

/**
 * Small choices such as kind, loop, colour and output go out at once through save, while volume
 * and label wait through later, because a drag or typing produces a run of values.
 */
export function moCaiDat(tile: SoundTile, x: number, y: number): void {
  const saves = new PanelSaves(tile.id);
  // Both functions are called bare from here on, so they must work without PanelSaves as their
  // receiver.
  const { save, later } = saves;
  const loudness = volumeSlider(tile.volume, volume => later({ volume }, VOLUME_DELAY_MS));
  // TrimEditor asserts that the tile has a file name, so it is built only for a tile with one. It
  // reads the volume from the slider at each call, so a preview follows the slider even before the
  // new volume is saved.
  const trim = tile.sound_filename
    ? new TrimEditor(tile, { saves, volume: () => loudness.range.valueAsNumber })
    : null;
  const done = el('button', { type: 'button', className: 'btn btn-sm btn-save' }, 'Lưu');
  const panel = el(
    'div',
    {
      id: SOUND_LAYER_ID,
      className: 'menu tile-settings sound-settings fade-in',
      attrs: { role: 'dialog', 'aria-label': 'Cài đặt ô âm thanh' },
    },
    el('header', {}, el('h3', {}, 'Cài đặt ô âm thanh'), done),
    ...kindFields(tile, save),
    field(
      'Chữ trên nút',
      labelInput(tile.label, tile.sound_original_name || 'Tên nút', label =>
        later({ label }, LABEL_DELAY_MS),
      ),
    ),
    fieldGroup('Màu nút', colorsOf(tile, save)),
    el('div', { className: 'field' }, loudness.line, loudness.range),
    ...(trim ? [trim.element, fadeFields(tile, saves)] : []),
    overlayField(tile.channel_id, OUTPUT_TEXTS, channel_id => save({ channel_id })),
  );
  // When saveAll gives false the panel stays open and no success toast appears, so what was
  // entered remains in view.
  done.onclick = async () => {
    if (!(await saves.saveAll())) return;
    // the user may have gone on to the next tile meanwhile
    if (panel.isConnected) closeFloatLayer();
    thongBao('Đã lưu', 'xong');
  };
  // Runs when the layer closes. The preview has to be stopped here, since its sound does not
  // depend on the panel's elements, and changes still in their delay are sent now.
  openLayerAt(panel, x, y, () => {
    trim?.stop();
    // the click that closed the panel may lead to another page
    saves.sendWaiting();
  });
}

function kindFields(tile: SoundTile, save: Save): HTMLElement[] {
  const loop = el('input', { type: 'checkbox', checked: Boolean(tile.lap) });
  loop.onchange = () => save({ lap: loop.checked });
  const ofMusic = el('label', { className: 'check', hidden: !isMusic(tile) }, loop, '🔁 Vòng lặp');
  const kinds = choiceButtons<SoundSlot['loai']>(
    [
      ['sfx', 'SFX'],
      ['music', 'Music'],
    ],
    isMusic(tile) ? 'music' : 'sfx',
    loai => {
      // The loop box is hidden rather than removed, so its tick survives a switch to SFX and back.
      // The switch itself sends loai alone and leaves lap as it was.
      ofMusic.hidden = loai !== 'music';
      save({ loai });
    },
  );
  return [kinds, ofMusic];
}

/**
 * A colour that COLORS lacks shows as violet, but nothing is saved until a swatch is chosen.
 */
const colorsOf = ({ color }: SoundTile, save: Save): HTMLElement =>
  colorSwatches(COLORS.includes(color) ? color : 'violet', chosen => save({ color: chosen }));
