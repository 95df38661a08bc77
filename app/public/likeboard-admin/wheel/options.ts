// How the wheel looks and sounds: its style, the pointer's side, when it shows and for how long.
import type { PointerSide, WheelConfig } from '../../../types/wheel.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { setField } from '../../shared/lib/touched.ts';
import { TURN } from '../../vong-quay/renderer/angles.ts';
import { BanhXe } from '../../vong-quay/renderer/banh-xe.ts';
import { choice, toggle } from '../frame/controls.ts';
import type { WheelStore } from './store.ts';

/**
 * Both the canvas size and the size handed to the renderer, so each drawing fills its thumbnail.
 */
const THUMBNAIL = 240;

/** One button for each style; gives the way to draw them with a pointer side. */
function startThumbnails(): (kim: PointerSide) => void {
  const renderer = new BanhXe();
  // Undefined until the first config arrives, which makes the first call below draw whatever the
  // side is.
  let drawnSide: PointerSide | undefined;
  // The buttons are created once and their contexts kept, so a change of side repaints the
  // canvases without touching the buttons.
  const pens = renderer.KIEU.map(({ id, ten }) => {
    const canvas = el('canvas', { width: THUMBNAIL, height: THUMBNAIL });
    byId('vq-kieu').append(el('button', { type: 'button', className: 'tile', value: id }, canvas, ten));
    return { kieu: id, pen: canvas.getContext('2d')! };
  });
  // Clears each canvas first, as a repaint would otherwise leave the old pointer visible under the
  // new one.
  const draw = () => {
    for (const { kieu, pen } of pens) {
      pen.clearRect(0, 0, THUMBNAIL, THUMBNAIL);
      // The wheel shown is a sample with six slots, A to F. The renderer may ask for a drawing
      // before any config is known, hence the fallback side.
      renderer.ve(pen, THUMBNAIL, { kieu, kim: drawnSide ?? 'tren', goc: -TURN / 4, o: [...'ABCDEF'] });
    }
  };
  renderer.khiKhungSan(draw);
  return kim => {
    // The panel calls this with each state of the store, while the thumbnails depend only on the
    // side. Leaving early spares repainting them all for an unrelated change.
    if (kim === drawnSide) return;
    drawnSide = kim;
    draw();
  };
}

/**
 * Must run once, before the first config is drawn, as it creates the style buttons. Each control
 * sends only its own field to the store, and the returned function brings the resulting config
 * back into the controls.
 */
export function startOptions(store: WheelStore): (config: WheelConfig) => void {
  const drawThumbnails = startThumbnails();
  const drawStyle = choice<WheelConfig['kieu']>('vq-kieu', kieu => store.luu({ kieu }));
  const drawSide = choice<PointerSide>('vq-kim', kim => store.luu({ kim }));
  const drawWhen = choice<WheelConfig['hienKhi']>('vq-hien-khi', hienKhi => store.luu({ hienKhi }));
  const drawSound = toggle('vq-am', amThanh => store.luu({ amThanh }));
  const seconds = byId<HTMLInputElement>('vq-giay');
  // Saved on `change`, so once the entry is finished and not at each keystroke.
  seconds.onchange = () => store.luu({ giayKetQua: Number(seconds.value) });
  return config => {
    drawThumbnails(config.kim);
    drawStyle(config.kieu);
    drawSide(config.kim);
    drawWhen(config.hienKhi);
    drawSound(config.amThanh);
    // Goes through setField instead of a plain assignment, so that a state arriving while the user
    // types does not overwrite the entry.
    setField(seconds, config.giayKetQua);
  };
}
