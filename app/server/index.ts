// The server core. Loading it builds every module once, wires them and mounts every route; nothing
// listens until start() opens the port.
import { createServer } from 'node:http';
import express from 'express';
import { runSteps, type Steps } from '../common/guarded.ts';
import { messageOf } from '../common/message-of.ts';
import type { ServerInfo } from '../types/desktop.ts';
import * as capNhat from './cap-nhat.ts';
import { chromeLauncher } from './chrome/chrome-launcher.ts';
import { endStrandedChrome } from './chrome/in-chrome.ts';
import { chayLenhNgay } from './core/chay-lenh.ts';
import { config } from './core/config.ts';
import { createEventChannel } from './core/event-channel.ts';
import { flushJsonLines } from './core/json-lines.ts';
import { PortOpener } from './core/port.ts';
import { buildModules } from './modules.ts';
import { mountRoutes } from './mounts.ts';
import * as obs from './obs/index.ts';
import { memoryTables } from './store/index.ts';
import { reportFailure } from './wiring/fan-out.ts';
import { wireLiveEvents } from './wiring/live-events.ts';
import { startLiveWatch } from './wiring/live-watch.ts';
import { reloadDeadPages } from './wiring/obs-reload.ts';
import { PageConnections } from './wiring/page-connections.ts';
import { pageSteps } from './wiring/page-state.ts';
import { relayModuleEvents } from './wiring/relays.ts';
import { shareSeenEffects } from './wiring/seen-effects.ts';
import { startTick } from './wiring/tick.ts';

/** A phone on weak Wi-Fi may need long for a large clip; the usual limit would cut it off after five minutes. */
const LONGEST_UPLOAD_MS = 60 * 60_000;

export const app = express();
export const server = createServer({ requestTimeout: LONGEST_UPLOAD_MS }, app);
export const io = createEventChannel(server);

capNhat.dungIo(io);

export const modules = buildModules(io);
mountRoutes(app, modules);
wireLiveEvents(modules);
relayModuleEvents(modules);
startTick(modules);
new PageConnections(modules, pageSteps(modules));
shareSeenEffects(io);
reloadDeadPages(io, modules.triggerEngine);

/** Chrome outlives its parent process on every system, and a stranded one keeps the profile locked. */
export const stopChrome = (): void => chromeLauncher.stop(chayLenhNgay);

/** Every orderly end of the process runs these. The log is last, so that it holds what the others write. */
const STOPS: Steps = [
  ['donate', () => modules.donate.close()],
  ['chua', () => modules.chua.close()],
  ['live', () => modules.live.flush()],
  ['lop-phu', () => modules.lopPhu.xaHet()],
  ['vinh-danh', () => modules.vinhDanh.flush()],
  ['db', () => memoryTables.store()],
  ['chrome', stopChrome],
  ['log', flushJsonLines],
];
let hasStopped = false;

export function stop(): void {
  if (hasStopped) return;
  hasStopped = true;
  runSteps(STOPS);
}
process.on('exit', stop);
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => process.exit(0));

const { HOST, PORT } = config;
const serverInfo: ServerInfo = {
  host: HOST,
  port: PORT,
  localUrl: `http://127.0.0.1:${PORT}`,
  publicUrl: process.env['PUBLIC_URL'] || `http://localhost:${PORT}`,
};

function printBanner({ publicUrl: base }: ServerInfo): void {
  const login = config.authEnabled
    ? 'đã bật mật khẩu quản trị'
    : 'KHÔNG mật khẩu (chỉ an toàn vì đang nghe trên loopback)';
  console.log(`Velmora đang chạy — nghe trên ${HOST}:${PORT}`);
  console.log(`  Trang quản trị : ${base}/admin`);
  console.log(`  Tapdesk    : ${base}/deck`);
  console.log(`  URL cho OBS    : ${base}/overlay.live`);
  console.log(`  Lớp phủ OBS    : ${base}/morvantine/lopphu.live`);
  console.log(`  Cài lớp phủ    : ${base}/likeboard-admin`);
  console.log(`  Vòng quay OBS  : ${base}/morvantine/vongquay.live`);
  console.log(`  Vào phòng OBS  : ${base}/morvantine/vaophong.live`);
  console.log(`  Vinh danh OBS  : ${base}/morvantine/vinhdanh.live`);
  console.log(`  Chùa OBS       : ${base}/morvantine/chua.live`);
  console.log(`  Bảo mật        : ${login}`);
}

/** Opens the port and starts the work that needs it. */
export async function start(): Promise<ServerInfo> {
  modules.partnerCai.batTuDong();
  await new PortOpener(server, PORT, HOST).moCong();
  // From now on a show may run: a failure that nobody caught costs what it broke, and not the process.
  process.on('uncaughtException', error =>
    reportFailure({ loi: 'server', loai: 'server' }, '[server]', error),
  );
  printBanner(serverInfo);
  void endStrandedChrome();
  startLiveWatch(modules.tiktokConnection);
  obs.khoiDong();
  return serverInfo;
}

/** Without the desktop shell there is no speaker window, and nobody to show an error box. */
export async function startAlone(): Promise<void> {
  try {
    const { localUrl } = await start();
    console.log(`  Âm thanh       : mở ${localUrl}/loa-may/ và để trang đó mở thì máy này mới phát tiếng`);
  } catch (error) {
    console.error(`Không khởi động được server: ${messageOf(error)}`);
    process.exit(1);
  }
}

if (import.meta.main) void startAlone();
