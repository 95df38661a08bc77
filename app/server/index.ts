// The server core. Loading it builds every module once, wires them and mounts every route; nothing
// listens until start() opens the port.
import { createServer } from 'node:http';
import express from 'express';
import { endStrandedChrome } from './chrome/in-chrome.ts';
import { createAuthRouter, requireAuth } from './core/auth.ts';
import { config } from './core/config.ts';
import { createEventChannel } from './core/event-channel.ts';
import { replyWithError } from './core/http.ts';
import { refuseForeignWrites } from './core/own-pages.ts';
import { UPLOADS_DIR } from './core/paths.ts';
import { handshakeRoute, PortOpener } from './core/port.ts';
import { pageFolder } from './core/static.ts';
import { TriggerEngine } from './engine/trigger-engine.ts';
import { SoXu } from './gifts/coin-ledger.ts';
import { GiftLog } from './gifts/gift-log.ts';
import { tiktokConnection } from './live/reader.ts'; // opens the database
import * as obs from './obs/index.ts';
import { createChannelsRouter } from './routes/channels.ts';
import { createConnectionRouter } from './routes/connection.ts';
import { createControlsRouter } from './routes/controls.ts';
import { createDeckRouter } from './routes/deck.ts';
import { createGiftsRouter } from './routes/gifts.ts';
import { createObsRouter } from './routes/obs.ts';
import { createOverlayRouter, createSlugRouter } from './routes/overlay-pages.ts';
import { missingPage, previewBackground, serviceWorker, simulatorRoute, stripSuffix } from './routes/root.ts';
import { createSettingsIoRouter } from './routes/settings-io.ts';
import { createSoundsRouter } from './routes/sounds.ts';
import { createTriggersRouter } from './routes/triggers.ts';
import { createVideosRouter } from './routes/videos.ts';
import { db, settings } from './store/index.ts';
import { reportFailure, wireLiveEvents } from './wiring/live-events.ts';
import { startLiveWatch } from './wiring/live-watch.ts';
import { reloadDeadPages } from './wiring/obs-reload.ts';
import { PageConnections } from './wiring/page-connections.ts';

/** A phone on weak Wi-Fi may need long for a large clip; the usual limit would cut it off after five minutes. */
const LONGEST_UPLOAD_MS = 60 * 60_000;

export const app = express();
export const server = createServer({ requestTimeout: LONGEST_UPLOAD_MS }, app);
export const io = createEventChannel(server);

obs.datIo(io);

// These three are always on after a start; watching for the next live is the user's own choice.
for (const key of ['chrome_hidden', 'auto_reconnect', 'effects_enabled']) settings.set(key, '1');
if (settings.get('auto_watch') === null) settings.set('auto_watch', '0');

const triggerEngine = new TriggerEngine(io);
app.locals['triggerEngine'] = triggerEngine;
const giftLog = new GiftLog(io, triggerEngine);
const soXu = new SoXu({ db });

if (config.TRUST_PROXY) app.set('trust proxy', 1);

app.use(refuseForeignWrites);

// Open to everyone: all that OBS and the app's own early windows load, since they cannot log in.
app.use(express.json({ limit: '1mb' }));
app.use(stripSuffix);
app.get('/sw-overlay.js', serviceWorker);
app.use(handshakeRoute());
app.use('/uploads', express.static(UPLOADS_DIR));
app.use('/overlay-assets', pageFolder('overlay'));
app.use('/shared', pageFolder('shared'));
app.use('/login-assets', pageFolder('login'));
app.use('/loa-may', pageFolder('loa-may'));
app.use('/overlay', createOverlayRouter());
app.use('/morvantine', createSlugRouter());
app.use(createAuthRouter());

// From here on the operator must be logged in, when a password is set.
app.use(requireAuth);
app.get('/preview-bg', previewBackground);
for (const name of ['admin', 'deck', 'likeboard-admin', 'vzl-studio']) app.use(`/${name}`, pageFolder(name));
app.use('/api/videos', createVideosRouter());
app.use('/api/triggers', createTriggersRouter());
app.use('/api/connection', createConnectionRouter(tiktokConnection, triggerEngine, giftLog));
app.use('/api/deck', createDeckRouter(triggerEngine, io));
app.use('/api/sounds', createSoundsRouter(triggerEngine, io));
app.use('/api/channels', createChannelsRouter(io));
app.use('/api/controls', createControlsRouter(triggerEngine, tiktokConnection, giftLog));
app.use('/api/gifts', createGiftsRouter());
app.use('/api/obs', createObsRouter());
app.use('/api/settings', createSettingsIoRouter(io));
if (process.env['VZL_GIA_LAP'] === '1') {
  console.log('  ⚠ VZL_GIA_LAP=1: bật /api/gia-lap/su-kien (chỉ dùng kiểm thử)');
  app.use(simulatorRoute());
}
app.get('/', (_req, res) => res.redirect('/admin/'));
app.use(missingPage);
app.use(replyWithError);

wireLiveEvents({ io, tiktokConnection, triggerEngine, giftLog, soXu });
new PageConnections({ io, tiktokConnection, triggerEngine });
reloadDeadPages(io, triggerEngine);

export interface ServerInfo {
  host: string;
  port: number;
  /** Every window of the app loads this. */
  localUrl: string;
  /** The base of the addresses that the user copies into OBS. */
  publicUrl: string;
}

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
  console.log(`  Bảo mật        : ${login}`);
}

/** Opens the port and starts the work that needs it. */
export async function start(): Promise<ServerInfo> {
  await new PortOpener(server, PORT, HOST).moCong();
  // From now on a show may run: a failure that nobody caught costs what it broke, and not the process.
  process.on('uncaughtException', error =>
    reportFailure({ loi: 'server', loai: 'server' }, '[server]', error),
  );
  printBanner(serverInfo);
  void endStrandedChrome();
  startLiveWatch(tiktokConnection);
  obs.khoiDong();
  return serverInfo;
}

if (import.meta.main) {
  start().catch((error: Error) => {
    console.error(`Không khởi động được server: ${error.message}`);
    process.exit(1);
  });
}
