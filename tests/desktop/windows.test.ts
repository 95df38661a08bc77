import '../stand-ins/electron/register.ts';
import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { getPriority } from 'node:os';
import { join } from 'node:path';
import { after, beforeEach, mock, test } from 'node:test';
import type { ReaderStatusName } from '../../app/types/live.ts';
import { app, asked, BrowserWindow, screen, session } from '../stand-ins/electron/index.ts';
import { launchBrowser } from '../support/browser.ts';
import { dataRoot } from '../support/data-folder.ts';
import { FakeClock } from '../support/fake-clock.ts';
import { listen } from '../support/ports.ts';
import { until } from '../support/until.ts';

const { MainWindow } = await import('../../app/desktop/windows/main-window.ts');
const { SideWindows } = await import('../../app/desktop/windows/side-windows.ts');
const { StudioWindow } = await import('../../app/desktop/windows/studio-window.ts');

let isHanging: boolean;
const pages = createServer((_req, res) => isHanging || res.end());
const port = await listen(pages);
const localUrl = `http://127.0.0.1:${port}`;
after(() => pages.close().closeAllConnections());
app.on('window-all-closed', () => {});

const FIRST_SCREEN = { x: 0, y: 0, width: 1920, height: 800 };
const SECOND_SCREEN = { x: 1920, y: 0, width: 1920, height: 1080 };
const boundsFile = join(dataRoot, 'data/cua-so.json');
const clock = new FakeClock();
const setting = { localUrl, clock, isQuitting: () => false };

beforeEach(() => {
  for (const window of BrowserWindow.getAllWindows()) window.destroy();
  rmSync(boundsFile, { force: true });
  screen.workAreas = [FIRST_SCREEN, SECOND_SCREEN];
  [isHanging, asked.opened] = [false, []];
});

const newest = () => BrowserWindow.getAllWindows().at(-1)!;
const loads = (window: BrowserWindow) => window.webContents.loads.map(url => url.replace(localUrl, ''));
const loaded = (window: BrowserWindow) => until(() => !window.webContents.isWaitingForResponse());

async function openMain() {
  const main = new MainWindow({ ...setting, boundsFile, onHidden() {} });
  main.createAdminWindow();
  await loaded(newest());
  return { main, window: newest() };
}

test('the control panel is a pinned column, and the way back finds page and place as they were', async () => {
  const { main, window } = await openMain();
  const place = { x: 50, y: 30, width: 1200, height: 700 };
  window.setBounds(place);
  window.maximize();
  await window.webContents.follow(`${localUrl}/likeboard-admin/`);
  clock.tick(600);
  assert.equal(existsSync(boundsFile), false);

  main.chuyenSangDieuKhien();
  await loaded(window);
  main.chuyenSangDieuKhien();
  assert.deepEqual(window.getBounds(), { x: 1436, y: 20, width: 460, height: 760 });
  assert.equal(window.state.alwaysOnTop, true);
  window.setBounds({ x: 2000, y: 10, width: 320, height: 500 });
  clock.tick(600);
  window.setFullScreen(true);
  main.chuyenSangThietLap();
  await loaded(window);
  main.chuyenSangThietLap();
  assert.equal(readFileSync(boundsFile, 'utf8'), '{"dieuKhien":{"x":2000,"y":10,"width":320,"height":500}}');
  assert.deepEqual(
    [window.getNormalBounds(), window.isMaximized(), window.state.alwaysOnTop],
    [place, true, false],
  );
  assert.deepEqual(loads(window), [
    '/admin/',
    '/likeboard-admin/',
    '/deck/pad.html?cheDo=app',
    '/likeboard-admin/',
  ]);

  main.pinPanel(false);
  main.chuyenSangDieuKhien();
  assert.deepEqual([window.getBounds().x, window.state.alwaysOnTop], [2000, false]);
});

test('a window that fills the screen becomes the column once it has left full screen', async () => {
  const { main, window } = await openMain();
  window.setFullScreen(true);
  main.chuyenSangDieuKhien();
  await once(window, 'leave-full-screen');
  clock.tick(600);
  assert.equal(readFileSync(boundsFile, 'utf8'), '{"dieuKhien":{"x":1436,"y":20,"width":460,"height":760}}');
});

test('no window is put on a screen that was unplugged', async () => {
  const { main, window } = await openMain();
  window.setBounds({ x: 2000, y: 50, width: 1200, height: 700 });
  main.chuyenSangDieuKhien();
  screen.workAreas = [FIRST_SCREEN];
  main.chuyenSangThietLap();
  assert.deepEqual([window.getBounds().x, window.getBounds().width], [260, 1400]);
  main.chuyenSangDieuKhien();
  assert.equal(window.getBounds().x, 1436);
});

test('a page that has turned itself is brought in line with the mode', async () => {
  const { main, window } = await openMain();
  await window.webContents.follow(`${localUrl}/deck/pad.html?cheDo=app`);
  main.chuyenSangThietLap();
  assert.equal(loads(window).at(-1), '/admin/');
  main.chuyenSangDieuKhien();
  await window.webContents.follow(`${localUrl}/admin/`);
  main.chuyenSangDieuKhien();
  assert.equal(loads(window).at(-1), '/deck/pad.html?cheDo=app');
});

test('opened from outside, only a setup page that was put away gives way to the first page', async () => {
  const { main, window } = await openMain();
  const cases = [
    ['/partner/', () => {}, '/partner/'],
    ['/admin/?x', () => window.close(), '/admin/'],
    ['/partner/', () => window.minimize(), '/admin/'],
    ['/deck/pad.html', () => window.close(), '/deck/pad.html'],
  ] as const;
  for (const [shown, putAway, wanted] of cases) {
    await window.webContents.follow(localUrl + shown);
    putAway();
    main.moAppTuNgoai();
    assert.deepEqual([loads(window).at(-1), window.isVisible(), window.isMinimized()], [wanted, true, false]);
  }
});

test('a window that is closed in full screen leaves it first', async () => {
  const { window } = await openMain();
  window.setFullScreen(true);
  window.close();
  assert.deepEqual([window.isVisible(), window.isFullScreen()], [true, false]);
  await until(() => !window.isVisible());
});

test('a window whose first frame is never reported is shown with its page, once', async () => {
  new SideWindows(setting).createDeckWindow();
  const window = newest();
  window.removeAllListeners('ready-to-show');
  await loaded(window);
  assert.equal(window.isVisible(), true);
  window.hide();
  await window.webContents.follow(`${localUrl}/deck/`);
  assert.equal(window.isVisible(), false);
});

test('a load that hangs is repeated three times, and never over a newer one', async t => {
  t.mock.method(console, 'warn', () => {});
  isHanging = true;
  const main = new MainWindow({ ...setting, boundsFile, onHidden() {} });
  main.createAdminWindow();
  await clock.pass(11_000);
  main.chuyenSangDieuKhien();
  await clock.pass(120_000);
  assert.deepEqual(loads(newest()), ['/admin/', ...Array(4).fill('/deck/pad.html?cheDo=app')]);
});

test("only the app's own pages stay inside, and only web addresses go to the system", async () => {
  const { webContents } = (await openMain()).window;
  const popUp = webContents.askForWindow(`${localUrl}/deck/pad.html`);
  assert.deepEqual([popUp?.action, popUp?.overrideBrowserWindowOptions?.alwaysOnTop], ['allow', true]);
  const web = [`http://localhost:${port}/`, 'http://127.0.0.1:1/', 'https://tiktok.com/'];
  const others = ['file:///C:/x.exe', 'ms-settings:', `search-ms://127.0.0.1:${port}/x`, 'no address'];
  for (const url of [...web, ...others]) {
    assert.deepEqual([webContents.askForWindow(url)?.action, await webContents.follow(url)], ['deny', false]);
  }
  assert.deepEqual(
    asked.opened,
    web.flatMap(url => [url, url]),
  );
});

test('each side window exists once; a new deck is on top, and a dead speaker page is loaded again', async () => {
  const side = new SideWindows(setting);
  assert.equal(side.createDeckWindow(), side.createDeckWindow());
  side.pinDeck(false);
  assert.equal(newest().state.alwaysOnTop, false);
  newest().close();
  assert.equal(side.createDeckWindow().isDestroyed(), false);
  assert.equal(newest().state.alwaysOnTop, true);

  const update = side.moCuaSoCapNhat();
  side.dongCuaSoCapNhat();
  assert.deepEqual([update.isDestroyed(), side.moCuaSoCapNhat() === update], [true, false]);

  side.taoCuaSoLoa();
  await loaded(newest());
  newest().webContents.emit('render-process-gone');
  assert.deepEqual([loads(newest()), newest().isVisible()], [['/loa-may/', '/loa-may/'], false]);
});

test('the Studio window keeps to its site, makes room for the show and warns of it', async t => {
  let status: ReaderStatusName = 'idle';
  const reader = { getStatus: () => ({ status }), tamDungDo: mock.fn(), tiepTucDo: mock.fn() };
  const studio = new StudioWindow({ icon: '', clock, reader });
  assert.deepEqual([studio.moStudio('no address'), studio.duaStudioLen()], [false, false]);
  studio.moStudio(`${localUrl}/studio?ve=1`);
  studio.moStudio(`${localUrl}/studio?ve=2`);
  const window = newest();
  const { webContents } = window;
  const renderer = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 60_000)']);
  webContents.pid = renderer.pid!;
  const browser = await launchBrowser();
  t.after(() => Promise.all([renderer.kill(), browser.close()]));
  await loaded(window);
  assert.equal(getPriority(renderer.pid), 10);

  webContents.askForWindow(`${localUrl}/studio/b`);
  webContents.askForWindow('https://other.example/a');
  assert.equal(await webContents.follow('https://other.example/b', 'will-redirect'), false);
  assert.deepEqual(loads(window), ['/studio?ve=1', '/studio/b']);
  assert.deepEqual(asked.opened, ['https://other.example/a', 'https://other.example/b']);

  const page = await browser.newPage();
  const banners = [];
  for (status of ['waiting', 'connected', 'error'] as const) {
    clock.tick(3000);
    await page.evaluate(webContents.scripts.at(-1)!);
    banners.push(await page.locator('html > #vzl-app-canh-bao-live').count());
  }
  assert.deepEqual(banners, [1, 1, 0]);

  window.close();
  studio.moStudio(`${localUrl}/studio?ve=3`);
  const item = { getFilename: () => 'a.webm', setSaveDialogOptions: mock.fn() };
  session.fromPartition('persist:vzl-studio').emit('will-download', {}, item);
  const counts = [reader.tamDungDo, reader.tiepTucDo, item.setSaveDialogOptions].map(call =>
    call.mock.callCount(),
  );
  assert.deepEqual(counts, [2, 1, 1]);
});
