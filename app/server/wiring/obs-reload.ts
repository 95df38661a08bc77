// OBS browser sources that were open while the app was away may sit on a dead page: some time after each
// handshake with OBS, those that no page connected back from are loaded anew.
import { config } from '../core/config.ts';
import type { EventChannel } from '../core/event-channel.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import * as obs from '../obs/index.ts';
import { lamMoiTrangChet } from '../obs/obs-pages.ts';
import { overlayChannels } from '../store/index.ts';

/** Pages that were alive need this long to reconnect after the app was away. */
const CHO_TRANG_NOI_LAI_MS = 10_000;

/** The overlay channel that an OBS page's path belongs to, or null. */
function kenhCuaDuong(path: string): number | null {
  const [, page, name] = /^\/(morvantine|overlay)(?:\/([^/]+))?$/.exec(path) ?? [];
  if (page === 'overlay') return name ? Number(name) : (overlayChannels.getDefault()?.id ?? null);
  return name ? (overlayChannels.getBySlug(name)?.id ?? null) : null;
}

export function reloadDeadPages(io: EventChannel, triggerEngine: TriggerEngine): void {
  const kenhDangBan = (path: string) => {
    const channelId = kenhCuaDuong(path);
    return channelId !== null && triggerEngine.kenhDangBan(channelId);
  };
  const reload = async () => {
    const names = await lamMoiTrangChet({ io, obs, port: config.PORT, kenhDangBan });
    if (names.length === 0) return;
    console.log(`Đã bảo OBS nạp lại Browser Source không nối về: ${names.join(', ')}`);
  };
  // OBS may be gone again by then; the next handshake tries anew.
  obs.khiNoiDuoc(() => void setTimeout(() => reload().catch(() => {}), CHO_TRANG_NOI_LAI_MS));
}
