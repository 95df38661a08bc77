// The switch that lets the overlays play one after the other.
import type { ControlsInfo } from '../../../types/playback.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { callApi } from '../../shared/lib/api.ts';
import { type Channel, onReconnect } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

/**
 * Supplies the switch for taking turns and keeps it in step with the server. Its state arrives by
 * announcement or by a read after a reconnect, and both pass through `turns`, which sets the box;
 * a click goes the other way, to the server. The markup must be in the page before
 * `startTakeTurns` runs.
 */
export const takeTurnsMarkup = `
  <label class="check mt-4 items-start">
    <input type="checkbox" role="switch" class="switch" id="lan-luot" aria-describedby="lan-luot-giai-thich">
    <span><b>Chạy lần lượt trên mọi overlay</b>
      <span id="lan-luot-giai-thich" class="hint block">Bật: overlay nào đang chạy hiệu ứng thì các overlay khác chờ — quà tới trước chạy trước, không còn chồng hình. Tắt: mỗi overlay một hàng riêng, chạy cùng lúc. Nút bấm tay (Tapdesk, Bắn thử) luôn chạy ngay.</span></span>
  </label>`;

/**
 * Looked up on each call, because the element does not exist yet when this module loads.
 */
const box = () => byId<HTMLInputElement>('lan-luot');
const turns = new Announced<boolean>(lanLuot => {
  box().checked = lanLuot;
});

export function startTakeTurns(channel: Channel): void {
  box().onchange = () => void change();
  channel.on('lan-luot-state', ({ lanLuot }) => turns.hear(lanLuot));
  onReconnect(channel, readTakeTurns);
}

export async function readTakeTurns(): Promise<void> {
  // Taken before the request, so that an announcement arriving meanwhile can be told from the
  // older answer.
  const take = turns.ask();
  const { ok, data } = await callApi<ControlsInfo>('/api/controls');
  // A missing field counts as off.
  if (ok) take(data.lanLuot === true);
}

async function change(): Promise<void> {
  turns.touch();
  const lanLuot = box().checked;
  const { ok } = await callApi('/api/controls/lan-luot', { body: { lanLuot } });
  if (ok) return thongBao(lanLuot ? TURNS_ON : TURNS_OFF, 'xong');
  // The browser flipped the box on the click, so a failure has to turn it back.
  box().checked = !lanLuot;
  thongBao('Chưa đổi được chế độ chạy lần lượt', 'loi');
}

const TURNS_ON = 'Đã bật: hiệu ứng trên các overlay chạy lần lượt';
const TURNS_OFF = 'Đã tắt: mỗi overlay chạy riêng';
