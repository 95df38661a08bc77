// The card "Kết nối OBS": port, password and switch of the link, and how it stands.
import type { ObsState } from '../../../types/obs.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { callApi } from '../../shared/lib/api.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { type Channel, onReconnect } from '../../shared/lib/channel.ts';
import { readCount } from '../../shared/lib/counts.ts';
import { byId } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { type ObsLink, obsTrangThai, tachDiaChiObs } from '../lib/obs-link.ts';
import { dungOCanhObs, veDanhSachCanh, veTinhTrangCanhTrongForm } from './obs-scene.ts';

const markup = () => `
  <header class="card-head"><h2 class="flex items-center gap-2">${vzlIcon('obs-connect')} Kết nối OBS</h2>
    <div class="card-tools"><span id="obs-huy-hieu" class="badge" role="status">Đang xem…</span></div></header>
  <p class="hint mb-4">Trong OBS: <b>Tools → WebSocket Server Settings</b> → tick <i>Enable</i>, rồi chép cổng và mật khẩu sang đây.</p>
  <form id="obs-form" class="grid gap-4">
    <div class="form-grid">
      <div class="field"><label class="label" for="obs-cong">Cổng WebSocket</label>
        <div class="flex items-center gap-2"><span id="obs-dau" class="mono hint max-w-[60%] flex-none truncate">ws://127.0.0.1:</span>
          <input type="number" id="obs-cong" class="input" min="1" max="65535" step="1" value="4455"></div></div>
      <label class="field"><span>Mật khẩu WebSocket</span>
        <input type="password" id="obs-mat-khau" class="input" autocomplete="new-password"></label>
    </div>
    <div class="flex flex-wrap items-center gap-4">
      <label class="check"><input type="checkbox" id="obs-bat"> Bật điều khiển OBS</label>
      <button id="obs-luu" class="btn btn-primary">${vzlIcon('save', 'vzl-icon--sm')} Lưu &amp; kết nối</button>
    </div>
  </form>
  <p id="obs-canh" class="hint mt-3 min-h-[20px]" role="status"></p>`;

const link = new Announced<ObsState>(state => {
  // Another page may have switched the link; a stale box would cut it at the next save.
  if (state.bat !== obsTrangThai.bat) byId<HTMLInputElement>('obs-bat').checked = state.bat;
  Object.assign(obsTrangThai, state);
  veTrangThaiObs();
});

/** Builds the card into its section and the scene fields into the rule form, and follows the link's state. */
export function startObs(section: HTMLElement, sceneFields: HTMLElement, channel: Channel): void {
  section.innerHTML = markup();
  dungOCanhObs(sceneFields, readScenes);
  showPasswordHint();
  const form = byId<HTMLFormElement>('obs-form');
  form.noValidate = true; // a senseless port is corrected, not refused
  form.onsubmit = event => {
    event.preventDefault();
    void save();
  };
  channel.on('obs-state', link.hear);
  onReconnect(channel, readState);
  window.addEventListener('focus', () => void readState());
  void napObs();
}

/** Reads the link's settings into the card. */
export async function napObs(): Promise<void> {
  if (!(await readLink())) return;
  showAddress();
  byId<HTMLInputElement>('obs-bat').checked = obsTrangThai.bat;
  byId<HTMLInputElement>('obs-mat-khau').value = '';
  showPasswordHint();
}

/** Gives whether there was an answer. Only it tells address and password; the rest may have been announced since. */
async function readLink(): Promise<boolean> {
  const take = link.ask();
  const { ok, data } = await callApi<ObsLink>('/api/obs');
  if (!ok || !Array.isArray(data.danhSach)) return false;
  const { url, coMatKhau, ...state } = data;
  Object.assign(obsTrangThai, { url, coMatKhau });
  take(state);
  return true;
}

function showAddress(): void {
  const { host, cong } = tachDiaChiObs(obsTrangThai.url);
  byId('obs-dau').textContent = `ws://${host}:`;
  byId<HTMLInputElement>('obs-cong').value = String(cong);
}

function showPasswordHint(): void {
  byId<HTMLInputElement>('obs-mat-khau').placeholder = obsTrangThai.coMatKhau
    ? '••••••• (đã lưu — gõ để đổi)'
    : 'Để trống nếu OBS không đặt mật khẩu';
}

/** Keeps what is being typed into the card, unless another window has stored a new address since. */
async function readState(): Promise<void> {
  const { url } = obsTrangThai;
  if (!url) return napObs();
  if (!(await readLink())) return;
  if (obsTrangThai.url !== url) showAddress();
  showPasswordHint();
}

function badgeOf({ bat, noi }: ObsState): [text: string, look: string] {
  if (!bat) return ['Đang tắt', ''];
  return noi ? ['Đã kết nối', 'badge-ok'] : ['Chưa nối được', 'badge-warn'];
}

export function veTrangThaiObs(): void {
  const { noi, loi, canhHienTai, danhSach } = obsTrangThai;
  const badge = byId('obs-huy-hieu');
  const [text, look] = badgeOf(obsTrangThai);
  badge.textContent = text;
  badge.className = `badge ${look}`;
  const scene = `Cảnh đang chiếu: ${canhHienTai || '(chưa đọc được)'} · ${danhSach.length} cảnh`;
  byId('obs-canh').textContent = noi ? scene : (loi ?? '');
  veDanhSachCanh();
  veTinhTrangCanhTrongForm();
}

async function save(): Promise<void> {
  const matKhau = byId<HTMLInputElement>('obs-mat-khau').value;
  const portField = byId<HTMLInputElement>('obs-cong');
  const port = Math.min(65535, Math.max(1, readCount(portField.value) || 4455));
  portField.value = String(port);
  const { host } = tachDiaChiObs(obsTrangThai.url);
  const bat = byId<HTMLInputElement>('obs-bat').checked;
  const wasOn = obsTrangThai.bat;
  // An empty password would delete the stored one, so it stays out.
  const body = { url: `ws://${host}:${port}`, bat, ...(matKhau && { matKhau }) };
  const request = { method: 'PUT', body, fallback: 'Không lưu được' } as const;
  const reply = await whileBusy(byId('obs-luu'), () => callApi('/api/obs', request), 'Đang nối…');
  if (!reply.ok) return thongBao(reply.error, 'loi');
  if (!bat && !wasOn) thongBao('Đã lưu. Tick “Bật điều khiển OBS” rồi bấm lại để nối.');
  await napObs();
}

async function readScenes(): Promise<void> {
  const take = link.ask();
  const { ok, data } = await callApi<ObsState>('/api/obs/doc-canh', { method: 'POST' });
  if (ok) take(data);
}
