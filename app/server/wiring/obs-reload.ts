// OBS browser sources that were open while the app was away may sit on a dead page: some time after each
// handshake with OBS, those that no page connected back from are loaded anew.
import { config } from '../core/config.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { overlayAt } from '../engine/overlay-addresses.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import * as obs from '../obs/index.ts';
import { lamMoiTrangChet } from '../obs/obs-pages.ts';
import { watchEffects } from './effect-pages.ts';

/** Pages that were alive need this long to reconnect after the app was away. */
const CHO_TRANG_NOI_LAI_MS = 10_000;

export function reloadDeadPages(io: EventChannel, triggerEngine: TriggerEngine): void {
  const showsEffect = watchEffects(io);
  const kenhDangBan = (path: string) => {
    const channel = overlayAt(path);
    return channel ? triggerEngine.kenhDangBan(channel.id) : showsEffect(path);
  };
  const reload = async () => {
    const names = await lamMoiTrangChet({ io, obs, port: config.PORT, kenhDangBan });
    if (names.length === 0) return;
    console.log(`Đã bảo OBS nạp lại Browser Source không nối về: ${names.join(', ')}`);
  };
  // OBS may be gone again by then; the next handshake tries anew.
  obs.khiNoiDuoc(() => void setTimeout(() => reload().catch(() => {}), CHO_TRANG_NOI_LAI_MS));
}
