// Every module of the server, built once and in this order. They live as long as the process.
import { systemClock } from '../common/clock.ts';
import { runSteps } from '../common/guarded.ts';
import { Cloud } from './cloud/client.ts';
import { PartnerCai } from './cloud/partner-cai.ts';
import { config } from './core/config.ts';
import type { EventChannel } from './core/event-channel.ts';
import { Donate } from './donations/donate.ts';
import { reloadMovedOverlays } from './engine/overlay-addresses.ts';
import { TriggerEngine } from './engine/trigger-engine.ts';
import { SoXu } from './gifts/coin-ledger.ts';
import { GiftLog } from './gifts/gift-log.ts';
import { chuanTen, tenCuaQua } from './gifts/gift-lookup.ts';
import { VinhDanh } from './honour/vinh-danh.ts';
import { LopPhu } from './layers/lop-phu.ts';
import { applyStoredConfig } from './likeboard/config.ts';
import { LikeLeaderboard } from './likeboard/like-leaderboard.ts';
import { tiktokConnection } from './live/reader.ts';
import { savedUsername } from './live/saved-username.ts';
import * as obs from './obs/index.ts';
import { VaoPhong } from './room-entry/engine.ts';
import { listFrames } from './room-entry/frames.ts';
import { db, settings, videos } from './store/index.ts';
import { datSauKhiNhap } from './store/settings-file-import.ts';
import { Chua } from './temple/chua.ts';
import { TAP_BOARD_ROWS } from './temple/wooden-fish.ts';
import { VongQuay } from './wheel/vong-quay.ts';

export function buildModules(io: EventChannel) {
  // Until this has run, the OBS link has no channel and its `obs-state` reports go nowhere, so it
  // comes ahead of all the building below.
  obs.datIo(io);

  // These three are always on after a start; watching for the next live is the user's own choice.
  for (const key of ['chrome_hidden', 'auto_reconnect', 'effects_enabled']) settings.set(key, '1');
  // Only a missing key gets this default. A stored '1' survives a restart, unlike the three keys
  // above, which are overwritten at each start.
  if (settings.get('auto_watch') === null) settings.set('auto_watch', '0');

  const cloud = new Cloud({ settings, clock: systemClock, url: config.CLOUD_URL });
  const partnerCai = new PartnerCai({ cloud, clock: systemClock });
  const { live } = tiktokConnection;
  const triggerEngine = new TriggerEngine(io, { live });
  const giftLog = new GiftLog(io, triggerEngine);
  const likeLeaderboard = new LikeLeaderboard({ live });
  // The board is built without the settings, so its stored configuration is applied here, and
  // again by the `likeboard` step below.
  applyStoredConfig(likeLeaderboard, settings);
  const lopPhu = new LopPhu({ settings, live, tenCuaQua, chuanTen });
  const vongQuay = new VongQuay({ settings, tenCuaQua, chuanTen });
  // Fetched once: `dsKhung` hands out this same array at each call, without asking `listFrames`
  // again.
  const dsKhungVaoPhong = listFrames();
  const soXu = new SoXu({ db });
  const vaoPhong = new VaoPhong({
    settings,
    soXu,
    dsKhung: () => dsKhungVaoPhong,
    layVideo: id => videos.get(id) ?? null,
    idKetNoi: savedUsername,
  });
  const vinhDanh = new VinhDanh({ settings, live, soXu });
  const donate = new Donate({ settings, cloud, batKhiMo: true });
  const chua = new Chua({
    settings,
    cloud,
    live,
    donorPage: donate.page,
    // Both must hold: a donate page with the look 'chua' counts for nothing while no viewer has it
    // open.
    coLopPhuKhac: () => donate.viewers.size > 0 && donate.page.look.bo === 'chua',
    anhTiktok: () => vaoPhong.chuPhong()?.avatar,
  });
  chua.layTim = () => likeLeaderboard.getState(TAP_BOARD_ROWS);
  // `chua` takes `donate.page` in its constructor, so `donate` has to exist first and gets its way
  // back to `chua` only here. The season is looked up at each call, so a replaced `chua.season` is
  // followed.
  donate.topChua = () => chua.season.topChoDonate();

  // Registers the refresh for modules that were built from the settings above. A new module that
  // keeps a copy of stored settings needs a step here too, or it goes on with the old values.
  datSauKhiNhap(() =>
    runSteps([
      ['likeboard', () => applyStoredConfig(likeLeaderboard, settings)],
      ['lop-phu', () => lopPhu.napLai()],
      ['vong-quay', () => vongQuay.napLai()],
      ['vao-phong', () => vaoPhong.reload()],
      ['overlay', () => reloadMovedOverlays(io)],
    ]),
  );

  return {
    io,
    cloud,
    partnerCai,
    tiktokConnection,
    live,
    triggerEngine,
    giftLog,
    likeLeaderboard,
    lopPhu,
    vongQuay,
    soXu,
    vaoPhong,
    vinhDanh,
    donate,
    chua,
  };
}

/**
 * Derived from the returned object, so a module added there reaches the mount table with its type,
 * and one left out cannot be used by it.
 */
export type Modules = ReturnType<typeof buildModules>;
