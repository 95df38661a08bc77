// What the overlay in the preview does now, and the operator's quick controls under it.
import type { ChannelView } from '../../../types/playback.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { callApi } from '../../shared/lib/api.ts';
import { type Channel, onReconnect } from '../../shared/lib/channel.ts';
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { byId } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

/** A burst of announcements is answered by one read. */
const READ_AFTER_MS = 120;

/**
 * The pause button and the line under the switch are empty here, because drawPause and drawSwitch
 * write their words. This markup must therefore be in the page before startOverlayStatus runs.
 */
export const statusMarkup = () => `
  <p class="flex items-center gap-2 text-sm" role="status"><i id="dk-cham" class="badge-dot text-ink-faint"></i>
    <span id="dk-chu" class="min-w-0 flex-1 truncate">Đang rảnh</span><span id="dk-cho" class="hint flex-none"></span></p>
  <div class="grid grid-cols-2 gap-2">
    <button type="button" id="dk-bo-qua" class="btn btn-sm" title="Cắt clip đang chạy trên overlay đang xem, món kế tiếp lên ngay">⏭ Bỏ qua clip</button>
    <button type="button" id="dk-dung" class="btn btn-sm" title="Đóng băng mọi hiệu ứng tự động ngay khoảnh khắc này (bấm lại để chạy tiếp)"></button>
    <button type="button" id="dk-dung-het" class="btn btn-sm dk-do" title="Cắt sạch mọi overlay và bỏ hết clip đang chờ">⏹ Dừng hết</button>
    <button type="button" id="dk-tat-tieng" class="btn btn-sm" title="Tắt mọi âm thanh đang kêu (bàn âm thanh + luật phát âm thanh)">🔇 Tắt tiếng</button>
  </div>
  <label class="check items-start text-sm"><input type="checkbox" role="switch" id="dk-tu-dong" class="switch" checked>
    <span><b>Hiệu ứng tự động</b><span id="dk-tu-dong-chu" class="hint block"></span></span></label>`;

/** The effect overlay in the preview; null until one is chosen. */
let luatXemKenh: number | null = null;
/**
 * The clip named by the last status drawn, so that a skip can say which clip the operator saw.
 */
let shownClip: string | null = null;
/**
 * Changes only when a status is drawn, not on the click, so a refused pause leaves it as it was.
 */
let isPaused = false;

export const kenhDangXem = (): number | null => luatXemKenh;

/**
 * With null the read that follows ends without a request, and the last status stays on the page.
 */
export function theoKenh(id: number | null): void {
  luatXemKenh = id;
  hoiDkSau();
}

/**
 * Draws "not paused" and "on" first, so that the controls have words before any answer arrives.
 * The announcements serve only as a signal: each leads to a fresh read, and so does a reconnect,
 * which makes up for those missed meanwhile.
 */
export function startOverlayStatus(channel: Channel): void {
  drawPause();
  drawSwitch(true);
  byId('dk-bo-qua').onclick = () => void skip();
  byId('dk-dung').onclick = () => void command('/api/controls/pause', { paused: !isPaused });
  byId('dk-dung-het').onclick = () => void command('/api/controls/stop-all');
  byId('dk-tat-tieng').onclick = () => void command('/api/sounds/tat-het');
  byId<HTMLInputElement>('dk-tu-dong').onchange = event => {
    const { checked: enabled } = event.target as HTMLInputElement;
    // The browser has already flipped the box; with an overlay chosen, the read after the command
    // sets it to what the server has.
    void command('/api/controls/effects', { enabled });
  };
  channel.on('playback-activity', hoiDkSau);
  channel.on('playback-stopped', hoiDkSau);
  channel.on('pause-state', hoiDkSau);
  channel.on('effects-state', hoiDkSau);
  onReconnect(channel, hoiDkSau);
}

/** A refused command shows in the status line as well, which is read again either way. */
async function command(path: string, body: object = {}): Promise<{ boQua?: boolean }> {
  const reply = await callApi<{ boQua?: boolean }>(path, { body, fallback: 'Không thực hiện được' });
  if (!reply.ok) thongBao(reply.error, 'loi');
  hoiDkSau();
  return reply.ok ? reply.data : {};
}

async function skip(): Promise<void> {
  if (luatXemKenh === null) return;
  // Taken before the wait, since a status drawn meanwhile may replace `shownClip` and the message
  // must speak of the clip that was sent.
  const dangChay = shownClip;
  const { boQua } = await command('/api/controls/bo-qua', { channelId: luatXemKenh, dangChay });
  // Compared with false itself: a refused command gives an empty object, whose undefined must not
  // add a second message.
  if (boQua === false) thongBao(dangChay ? 'Clip đó vừa chạy xong' : 'Overlay này đang không chạy clip nào');
}

export const hoiDkSau = afterPause(READ_AFTER_MS, () => void hoiDk());

const view = new Announced<ChannelView>(veDk);

export async function hoiDk(): Promise<void> {
  const id = luatXemKenh;
  if (id === null) return;
  const take = view.ask();
  const { ok, data } = await callApi<ChannelView>(`/api/controls/kenh/${id}`);
  // The operator may have moved from overlay 1 to overlay 2 during the request; the answer for 1
  // is then dropped. A failed read leaves the old status standing.
  if (ok && id === luatXemKenh) take(data);
}

/**
 * Stores the clip and the pause state along with drawing them, so the next click acts on what is
 * visible. `isPaused` must be set before drawPause, which reads it.
 */
export function veDk(view: ChannelView): void {
  const { dangChay, cho, paused, effectsEnabled } = view;
  shownClip = dangChay;
  const isHeld = paused || !effectsEnabled;
  // Being held outranks a running clip: paused in the middle of a clip gives the warning colour.
  const colour = isHeld ? 'text-warn' : dangChay ? 'text-ok' : 'text-ink-faint';
  byId('dk-cham').className = `badge-dot ${colour}`;
  byId('dk-chu').textContent = statusOf(view);
  byId('dk-chu').title = dangChay ?? '';
  byId('dk-cho').textContent = cho > 0 ? `chờ ${cho}` : '';
  isPaused = paused;
  drawPause();
  drawSwitch(effectsEnabled);
}

/**
 * Switched-off effects come first, so an overlay that is also paused says only "TẮT". Paused
 * during "a.mp4" it reads "Đang tạm dừng · a.mp4".
 */
function statusOf({ dangChay, paused, effectsEnabled }: ChannelView): string {
  if (!effectsEnabled) return 'Hiệu ứng tự động đang TẮT';
  if (paused) return `Đang tạm dừng${dangChay ? ` · ${dangChay}` : ''}`;
  return dangChay ? `Đang chạy: ${dangChay}` : 'Đang rảnh';
}

/**
 * The button names what the next press does, not the present state.
 */
function drawPause(): void {
  const button = byId('dk-dung');
  button.textContent = isPaused ? '▶ Chạy tiếp' : '⏸ Tạm dừng';
  button.classList.toggle('btn-primary', isPaused);
}

/**
 * Setting `checked` from code fires no change event, so drawing the switch sends no command.
 */
function drawSwitch(isOn: boolean): void {
  byId<HTMLInputElement>('dk-tu-dong').checked = isOn;
  byId('dk-tu-dong-chu').textContent = isOn ? 'Quà khớp luật là chạy' : 'Đang tắt — quà không bắn hiệu ứng';
}
