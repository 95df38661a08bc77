/*
 * Fills in the overlay address and ties the section's general settings to the store. Each setting
 * is wired both ways: a change by the user goes out as a patch of one field through store.luu, and
 * each draw of the store writes the stored config back into the control.
 */
import { choice, toggle } from '../../likeboard-admin/frame/controls.ts';
import { copyText } from '../../shared/lib/copy-text.ts';
import { byId } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';
import { whenUntouched } from '../../shared/lib/touched.ts';
import type { EntryStore } from './store.ts';

const SWITCHES = [
  ['vp-bat', 'bat'],
  ['vp-tim-doi', 'hienTimDoi'],
  ['vp-ho-ve', 'hienHoVe'],
  ['vp-super-fan', 'hienSuperFan'],
] as const;

export function startAddressCard(): void {
  const address = byId<HTMLInputElement>('vp-url');
  address.value = `${location.origin}/morvantine/vaophong.live`;
  byId('vp-copy').onclick = async () => {
    if (await copyText(address.value, address)) thongBao('Đã chép URL lớp phủ vào phòng', 'xong');
  };
}

/** A field that saves when it is changed; what is stored shows in it as soon as the user lets go of it. */
export function savedField(id: string, save: (text: string) => unknown) {
  const field = byId<HTMLInputElement>(id);
  field.onchange = () => save(field.value);
  // This is the way back from the store. The caller keeps it and passes it the stored value on
  // each draw, and whenUntouched decides when the field may be overwritten.
  return (stored: string | number) =>
    whenUntouched(field, () => {
      field.value = String(stored);
      // Setting a value from code fires no input event, so the fill of a range has to be brought
      // up to date here.
      if (field.type === 'range') vzlVol(field);
    });
}

export function startOptions(store: EntryStore): void {
  for (const [id, field] of SWITCHES) {
    const draw = toggle(id, on => store.luu({ [field]: on }));
    store.onDraw(({ config }) => draw(config[field]));
  }
  const drawPause = savedField('vp-cho-lai', text => store.luu({ choLaiPhut: Number(text) }));
  const drawFade = savedField('vp-mo', text => store.luu({ vienMo: Number(text) }));
  const drawMode = choice<'phu' | 'gon'>('vp-che-do', cheDoVideo => store.luu({ cheDoVideo }));
  const [fade, readout] = [byId<HTMLInputElement>('vp-mo'), byId('vp-mo-so')];
  // Dragging moves only the readout. The save hangs on the change event, which savedField has
  // taken.
  fade.oninput = () => readout.replaceChildren(`${fade.value}%`);
  store.onDraw(({ config }) => {
    drawPause(config.choLaiPhut);
    drawFade(config.vienMo);
    drawMode(config.cheDoVideo);
    readout.textContent = `${config.vienMo}%`;
  });
}
