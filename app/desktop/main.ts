// The entry of the desktop app, and every way in which it ends. The server runs in this process, and is loaded
// only when the data folder is pinned and the patch is active: of its files, import here only those in KHONG_VA.
import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { app, BrowserWindow, dialog, session } from 'electron';
import { asFields } from '../common/fields.ts';
import { guarded } from '../common/guarded.ts';
import { messageOf } from '../common/message-of.ts';
import type { ServerInfo } from '../types/desktop.ts';
import { APP_ID } from './app-id.ts';
import { batTuChayMacDinh, chuyenMucTuChayCu, isStartedAtLogin } from './autostart.ts';
import { ensureEnvFile } from './first-env.ts';
import { type PatchChannel, taoKenh } from './patches/channel.ts';
import { runDetached } from './run-script.ts';
import { buildShell } from './shell.ts';
import type { MainWindow } from './windows/main-window.ts';

const PORT_TAKEN = 'Cổng đang bị chiếm';
const LONGEST_CLEARING_MS = 3000;
/** Failures of the machine's set-up, which say nothing about a patch. */
const NOT_THE_PATCH: unknown[] = ['EADDRINUSE', 'PORT_RESERVED', 'OPEN_WITHOUT_PASSWORD'];

const { env, platform } = process;

// Before the lock, which lies in this folder: every build shares one folder and one lock, whatever its name.
if (app.isPackaged) {
  const folder = join(app.getPath('appData'), 'Morvantine Live');
  guarded('app', () => mkdirSync(folder, { recursive: true }));
  app.setPath('userData', folder);
  env['VZL_USER_DATA'] = folder;
  if (platform === 'win32') app.setAppUserModelId(APP_ID);
}

const APP_DIR = resolve(import.meta.dirname, '..');
const USER_ROOT = resolve(env['VZL_USER_DATA'] || APP_DIR);

let core: typeof import('../server/index.ts') | undefined;
let serverInfo: ServerInfo | undefined;
let kenhVa: PatchChannel | undefined;
let mainWindow: MainWindow | undefined;
let isQuitting = false;
let dangCapNhat = false;
let isPatchSuspect = false;

const codeOf = (error: unknown): unknown => asFields(error)['code'];

function quitForReal(): void {
  isQuitting = true;
  app.quit();
}

function failToStart(title: string, error: unknown, message = messageOf(error)): void {
  isPatchSuspect = !NOT_THE_PATCH.includes(codeOf(error));
  dialog.showErrorBox(title, message);
  quitForReal();
}

function failToListen(error: unknown): void {
  if (codeOf(error) === 'PORT_RESERVED') return void failToStart(PORT_TAKEN, error);
  if (codeOf(error) !== 'EADDRINUSE') return void failToStart('Không khởi động được server', error);
  const message = [
    `Cổng ${env['PORT'] || 4000} đã có chương trình khác dùng.`,
    'Thường là do một bản Velmora (hoặc Morvantine Live) cũ vẫn đang chạy (kiểm tra khay hệ thống), hoặc một cửa sổ dòng lệnh còn mở. Đóng nó rồi mở lại app, hoặc đổi PORT trong file .env.',
  ];
  failToStart(PORT_TAKEN, error, message.join('\n\n'));
}

/** Not unasked in a development run: an old patch would silently override the code that is being edited. */
function activatePatch(): void {
  if (!app.isPackaged && env['VZL_VA_NGAM'] !== '1') return;
  try {
    kenhVa = taoKenh({
      projectRoot: APP_DIR,
      thuMuc: join(USER_ROOT, 'va-ngam'),
      phienBan: app.getVersion(),
      gocUrl: env['VZL_VA_NGAM_URL'] || undefined,
    });
    kenhVa.kichHoat();
  } catch (error) {
    console.error('[va-ngam] không dựng được kênh vá:', messageOf(error));
  }
}

async function loadServer(): Promise<typeof core> {
  const patchedPages = kenhVa?.timVa(join(APP_DIR, 'public'));
  if (patchedPages) (await import('../server/core/static.ts')).servePatchedPages(patchedPages);
  return import('../server/index.ts');
}

/** The overlays' service worker is for OBS; in the app's own windows it stands in the way of page loads. */
async function clearServiceWorkers(): Promise<void> {
  const clearing = session.defaultSession.clearStorageData({ storages: ['serviceworkers'] });
  await Promise.race([clearing, sleep(LONGEST_CLEARING_MS)]).catch(() => {}); // the start goes on without
}

async function startApp(): Promise<void> {
  ensureEnvFile(USER_ROOT);
  guarded('tu-chay', () => chuyenMucTuChayCu(platform));
  activatePatch();
  core = await loadServer().catch(error => void failToStart('Không nạp được server', error));
  serverInfo = await core?.start().catch(error => void failToListen(error));
  if (!core || !serverInfo) return;
  await clearServiceWorkers();
  kenhVa?.batDau();
  batTuChayMacDinh(platform, (await import('../server/store/index.ts')).settings);
  mainWindow = buildShell({
    appDir: APP_DIR,
    userRoot: USER_ROOT,
    platform,
    serverInfo,
    modules: core.modules,
    staysInTray: isStartedAtLogin(platform, process.argv),
    isQuitting: () => isQuitting,
    quitForReal,
    prepareQuit() {
      isQuitting = true;
      dangCapNhat = true;
    },
  });
}

/** Not before an update: the installer stops when it finds the app's executable running. */
function deLaiGiuCho(): void {
  if (dangCapNhat || !serverInfo || !(app.isPackaged || env['VZL_GIU_CHO'] === '1')) return;
  const address = { PORT: String(serverInfo.port), HOST: serverInfo.host };
  guarded('app', () => runDetached(join(APP_DIR, 'server/giu-cho.js'), address));
}

if (app.requestSingleInstanceLock()) {
  app.on('second-instance', () => mainWindow?.moAppTuNgoai());
  app
    .whenReady()
    .then(startApp)
    .catch(error => failToStart('Không khởi động được Velmora', error));
} else app.quit();

app.on('before-quit', () => {
  isQuitting = true;
  if (!isPatchSuspect) kenhVa?.danhDauOn();
});
app.on('will-quit', () => {
  guarded('chrome', () => core?.stopChrome());
  deLaiGiuCho();
});
// Windows tells only windows that it shuts down, and then ends the app without a word.
app.on('browser-window-created', (_event, window) => window.once('session-end', () => core?.stop()));
// Ctrl+C in the console of a run from the project folder, on Windows, where no signal can end the app in order.
process.on('disconnect', quitForReal);
// Without a listener the app would quit with its last window, and OBS would lose its overlays.
app.on('window-all-closed', () => {});
// A click on the dock icon. The speaker window is always there, so only visible ones count.
app.on('activate', () => {
  if (!BrowserWindow.getAllWindows().some(window => window.isVisible())) mainWindow?.moAppTuNgoai();
});
