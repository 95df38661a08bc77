// The fields of the rule form that belong to a scene switch: which scene, and for how long.

import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { docGiay, secondsText } from '../../shared/lib/seconds.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';
import { fillSelect } from '../lib/fill-select.ts';
import { obsTrangThai } from '../lib/obs-link.ts';

const markup = () => `
  <div class="field"><label class="label" for="rule-obs-canh">Chuyển OBS sang cảnh</label>
    <div class="flex gap-2"><select id="rule-obs-canh" class="input"></select>
      <button type="button" id="rule-obs-doc-lai" class="btn btn-icon flex-none" title="Đọc lại danh sách cảnh từ OBS"
        aria-label="Đọc lại danh sách cảnh từ OBS">${vzlIcon('refresh', 'vzl-icon--sm')}</button></div>
    <p id="rule-obs-tinh-trang" class="hint"></p></div>
  <div class="field"><label class="label" for="rule-obs-giay">Giữ cảnh trong <span id="rule-obs-giay-chu"></span></label>
    <div class="flex items-center gap-3">
      <input type="range" id="rule-obs-giay-keo" class="vol-range" min="0" max="120" step="0.1" aria-label="Giữ cảnh trong">
      <input id="rule-obs-giay" class="input w-[72px] flex-none" inputmode="decimal"></div>
    <p class="hint">Hết giờ thì OBS tự quay về cảnh cũ. Để <b>0</b> = mặc định 10 giây. Gõ được số lẻ: 2.5 · 0.3 (tối đa 600).</p></div>`;

/** Builds the fields into their place in the rule form; `readScenes` asks OBS for its scenes again. */
export function dungOCanhObs(place: HTMLElement, readScenes: () => Promise<void>): void {
  place.innerHTML = markup();
  const slider = byId<HTMLInputElement>('rule-obs-giay-keo');
  const seconds = byId<HTMLInputElement>('rule-obs-giay');
  slider.oninput = () => datGiayObs(slider.value);
  // rewritten only on leaving: a half-typed "2," must stay under the cursor
  seconds.oninput = () => datGiayObs(seconds.value, true);
  seconds.onchange = () => datGiayObs(seconds.value);

  const again = byId<HTMLButtonElement>('rule-obs-doc-lai');
  again.onclick = () => void whileBusy(again, readScenes);
  datGiayObs(10);
  veDanhSachCanh();
  veTinhTrangCanhTrongForm();
}

/** Fills the scene list. A rule's saved scene stays in it while OBS is off or no longer has that scene. */
export function veDanhSachCanh(giuLai?: string | null): void {
  const { danhSach } = obsTrangThai;
  const kept = giuLai === undefined ? byId<HTMLSelectElement>('rule-obs-canh').value : (giuLai ?? '');
  const isGone = kept !== '' && !danhSach.includes(kept);
  const scenes = [...(isGone ? [kept] : []), ...danhSach].map(name => ({ value: name, text: name }));
  fillSelect('rule-obs-canh', scenes, kept, '(chưa đọc được cảnh nào từ OBS)');
}

export function veTinhTrangCanhTrongForm(): void {
  const { bat, noi, loi, danhSach } = obsTrangThai;
  const line = byId('rule-obs-tinh-trang');
  if (!bat) line.textContent = 'Điều khiển OBS đang tắt — bật ở khối “Kết nối OBS” phía trên.';
  else if (!noi) line.textContent = loi || 'Chưa nối được tới OBS.';
  else line.textContent = `Đọc được ${danhSach.length} cảnh từ OBS.`;
  line.classList.toggle('text-warn', !bat || !noi);
}

/** Shows a hold time in slider, text field and label; gives the seconds that it stands for. */
export function datGiayObs(value: unknown, giuNguyenOSo = false): number {
  const seconds = docGiay(value);
  const slider = byId<HTMLInputElement>('rule-obs-giay-keo');
  slider.value = String(seconds);
  vzlVol(slider);
  if (!giuNguyenOSo) byId<HTMLInputElement>('rule-obs-giay').value = secondsText(seconds);
  byId('rule-obs-giay-chu').textContent = seconds ? `${secondsText(seconds)} giây` : '10 giây (mặc định)';
  return seconds;
}
