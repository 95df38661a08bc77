// OBS browser sources that were open while the app was away may sit on a dead page: some time after each
// handshake with OBS, those that no page connected back from are loaded anew.
import { systemClock } from '../../common/clock.ts';
import { config } from '../core/config.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { overlayAt } from '../engine/overlay-addresses.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import * as obs from '../obs/index.ts';
import { lamMoiTrangChet } from '../obs/obs-pages.ts';
import { watchEffects } from './effect-pages.ts';

/** Pages that were alive need this long to reconnect after the app was away. */
const CHO_TRANG_NOI_LAI_MS = 10_000;

export function reloadDeadPages(
  io: EventChannel,
  triggerEngine: Pick<TriggerEngine, 'kenhDangBan'>,
  clock = systemClock,
): void {
  const showsEffect = watchEffects(io, clock);
  const isOnAir = (path: string) => {
    const channel = overlayAt(path);
    return channel ? triggerEngine.kenhDangBan(channel.id) : showsEffect(path);
  };
  let cancel = () => {};
  const reloadSoon = () => {
    cancel();
    // An OBS that still loads refuses, and is asked again; once one that is gone is back, its handshake tries anew.
    cancel = clock.after(
      CHO_TRANG_NOI_LAI_MS,
      () => void reload().catch(() => obs.doc().noi && reloadSoon()),
    );
  };
  const reload = async () => {
    let isOneSpared = false;
    const kenhDangBan = (path: string) => {
      const isSpared = isOnAir(path);
      isOneSpared ||= isSpared;
      return isSpared;
    };
    const names = await lamMoiTrangChet({ io, obs, port: config.PORT, kenhDangBan });
    if (names.length > 0) console.log(`Đã bảo OBS nạp lại Browser Source không nối về: ${names.join(', ')}`);
    if (isOneSpared) reloadSoon();
  };
  obs.khiNoiDuoc(reloadSoon);
}
