// The staged app from its start to its end, as an installed copy.
import assert from 'node:assert/strict';
import { existsSync, globSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { afterEach, beforeEach, test } from 'node:test';
import { installerConfiguration } from '../../scripts/desktop/installer-configuration.ts';
import { stageUnlessRunning } from '../../scripts/desktop/stage.ts';
import { launchBrowser, launchObsBrowser } from '../support/browser.ts';
import { type DesktopRun, Installation, stageForTest } from '../support/desktop-app.ts';
import { listen } from '../support/ports.ts';
import { callerOf, formOf } from '../support/requests.ts';
import { toneWav } from '../support/tone.ts';
import { until } from '../support/until.ts';

/**
 * One staged folder serves all tests here, while each gets an installation of its own. What a test
 * leaves in the folder, the later ones find there.
 */
const appDir = await stageForTest();
let machine: Installation;
beforeEach(async () => {
  machine = await Installation.on(appDir);
});
afterEach(() => machine.clear());

/** The paths of the windows' pages; a hidden one in brackets. */
const windowsOf = (run: DesktopRun) =>
  run.inside(({ BrowserWindow }) =>
    BrowserWindow.getAllWindows()
      .map(window => [window.webContents.getURL().replace(/^.*:\d+/, ''), window.isVisible()] as const)
      .map(([path, isVisible]) => (isVisible ? path : `(${path})`))
      .join(' '),
  );
/**
 * Windows change some time after the request that asks for it has been answered, so the wanted
 * state is polled for.
 */
const windowsBecome = (run: DesktopRun, wanted: string) =>
  until(async () => (await windowsOf(run)) === wanted);

test('the shipped tree holds no sources and asks for no Node.js of its own', () => {
  assert.deepEqual(globSync('**/*.{ts,map}', { cwd: appDir }), []);
  assert.equal(JSON.parse(readFileSync(join(appDir, 'package.json'), 'utf8')).dependencies.node, undefined);
});

test('the shipped tree carries the licences of what its pages contain', () => {
  assert.match(readFileSync(join(appDir, 'NOTICES.md'), 'utf8'), /SIL Open Font License/);
});

test('a first start makes its data folder and its windows; pages switch the mode; closing only hides', async () => {
  const run = await machine.launch().started();
  // With the s flag the pattern crosses lines, and without m the dollar sign stands for the end of
  // the text. The empty password must therefore be the last line, and end as Windows ends lines.
  assert.match(
    readFileSync(join(machine.userRoot, '.env'), 'utf8'),
    /^# Cấu hình Velmora.*ADMIN_PASSWORD=\r\n$/s,
  );
  // The data belongs to the user's folder. Nothing may be written into the shipped tree.
  assert.ok(existsSync(join(machine.userRoot, 'data/app.db')) && !existsSync(join(appDir, 'data')));
  // The hidden speaker window comes first and the visible one second. The indexes 0 and 1 used
  // further down rest on this order.
  assert.equal(await windowsOf(run), '(/loa-may/) /admin/');
  assert.deepEqual(await run.inside(({ asked }) => asked.cleared), [{ storages: ['serviceworkers'] }]);

  const call = callerOf(machine.url);
  assert.equal((await call('POST /api/cua-so/bang-dieu-khien')).status, 200);
  await windowsBecome(run, '(/loa-may/) /deck/pad.html?cheDo=app');
  assert.equal((await call('POST /api/cua-so/studio')).status, 501);
  await run.inside(({ Menu }) => Menu.application!.click('Phím tắt', 'Bảng thiết lập'));
  await windowsBecome(run, '(/loa-may/) /admin/');

  // The closed window stays in the list, merely hidden, so that activating the app can show the
  // same page again.
  await run.inside(({ BrowserWindow }) => BrowserWindow.getAllWindows()[1]!.close());
  assert.equal(await windowsOf(run), '(/loa-may/) (/admin/)');
  await run.inside(({ app }) => app.emit('activate'));
  assert.equal(await windowsOf(run), '(/loa-may/) /admin/');
  // Even without any window the port is still held by the app: it does not end with its last
  // window.
  await run.inside(({ BrowserWindow }) => BrowserWindow.getAllWindows().map(window => window.destroy()));
  assert.equal(await machine.holder(), 'velmora');
});

test('started at login it stays in the tray, until a second start opens it', async () => {
  const run = await machine.launch({}, '--khoi-dong-cung-may').started();
  assert.equal(await windowsOf(run), '(/loa-may/)');
  // The second start carries the login flag too, yet it makes the running app show its window. It
  // then ends without output, having opened nothing itself.
  const second = machine.launch({}, '--khoi-dong-cung-may');
  await second.ended;
  assert.equal(second.output, '');
  await windowsBecome(run, '(/loa-may/) /admin/');
});

test('on Windows an installed copy bears the name of its shortcuts, and starts at login', async () => {
  // The variable makes the app take the system for Windows, so the test runs anywhere. Windows
  // matches a running window to its shortcut by this id, hence the comparison with the installer's
  // own.
  const run = await machine.launch({ STAND_IN_PLATFORM: 'win32' }).started();
  const { userModelId, loginItem } = await run.inside(({ app }) => ({ ...app }));
  assert.deepEqual([userModelId, loginItem], [installerConfiguration(false).appId, ['--khoi-dong-cung-may']]);
});

test('what waits to be written is written when Windows shuts down, which ends the app without a word', async () => {
  const run = await machine.launch({ VZL_GIA_LAP: '1' }).started();
  const call = callerOf(machine.url);
  const meta = { giftId: '5655', userId: '7', repeatCount: 3 };
  await call('POST /api/gia-lap/su-kien', { type: 'gift', value: 'Rose', user: 'Lan', meta });
  // Opens the database file anew for each look, read-only, and so sees what has been written and
  // not what the app still holds in memory.
  const stored = () => {
    const database = new DatabaseSync(join(machine.userRoot, 'data/app.db'), { readOnly: true });
    const beads = database.prepare("SELECT value FROM settings WHERE key = 'lop_phu_hu'").get();
    database.close();
    return String(beads?.['value']);
  };
  // Shows that the gift is not written yet. Without this line the last check would also pass if
  // the write had come before the shutdown.
  assert.doesNotMatch(stored(), /"k":1/);
  // The process is killed right after this event, so the handler has no later moment for its
  // writing.
  await run.inside(({ BrowserWindow }) => void BrowserWindow.getAllWindows()[0]!.emit('session-end'));
  await run.kill();
  assert.match(stored(), /"k":1/);
});

test('the folder of a running app is not staged anew', async () => {
  // Serves as a marker: staging anew clears the folder. It must outlast the first call, made while
  // the app runs, and be gone after the second, which also tidies up for the tests that follow.
  const leftover = join(appDir, 'leftover');
  writeFileSync(leftover, '');
  const run = await machine.launch().started();
  await stageUnlessRunning(machine.port, appDir);
  assert.equal(existsSync(leftover), true);
  await run.kill();
  await stageUnlessRunning(machine.port, appDir);
  assert.equal(existsSync(leftover), false);
});

test('a source that OBS loads while the app is off waits, and becomes the overlay when it is back', async t => {
  // Once the app has quit, a placeholder takes over its port. It refuses the socket with 503, but
  // answers the overlay's address with a page without text, which stays open in the source.
  await (await machine.launch().started()).quit();
  await until(async () => (await machine.holder()) === 'giu-cho');
  assert.equal((await fetch(`${machine.url}/socket.io/?EIO=4&transport=polling`)).status, 503);
  const browser = await launchObsBrowser();
  t.after(() => browser.close());
  const source = await browser.newPage();
  await source.goto(`${machine.url}/overlay.live`);
  assert.equal(await source.evaluate('document.body.innerText'), '');

  // The test never reloads the source; the waiting page has to do so itself. The global io tells
  // the real overlay from the placeholder.
  await machine.launch().started();
  await until(() => source.evaluate("typeof io === 'function'").catch(() => false)); // fails while it reloads
});

test('a run from the project folder pins nothing, checks for no update and leaves no placeholder', async () => {
  // This folder takes the place of the usual one, which must not even come into being.
  const VZL_USER_DATA = join(machine.appData, 'own');
  const run = await machine.launch({ STAND_IN_PACKAGED: '', VZL_USER_DATA }).started();
  assert.equal((await callerOf(machine.url)('POST /api/cap-nhat/kiem-tra')).status, 200);
  assert.equal(await run.inside(({ asked }) => asked.boxes[0]?.title), 'Bản chạy từ mã nguồn');
  await run.closeChannel();
  assert.ok(existsSync(join(VZL_USER_DATA, 'data/app.db')));
  assert.ok(!existsSync(machine.userRoot) && !existsSync(join(VZL_USER_DATA, 'va-ngam')));
  // Success here is a timeout: for 1.5 seconds nobody may take the port that the app has left.
  await assert.rejects(until(machine.holder, 1500));
});

test('a start that fails says why in a box, and ends', async t => {
  mkdirSync(machine.userRoot);
  // An address open to the whole network needs a password, and this file sets none.
  writeFileSync(join(machine.userRoot, '.env'), 'HOST=0.0.0.0\n');
  const refused = machine.launch();
  await refused.ended;
  assert.match(refused.output, /\[error box\] Không nạp được server\nChưa đặt ADMIN_PASSWORD/);

  const stranger = createServer((_req, res) => res.end());
  await listen(stranger, machine.port);
  t.after(() => stranger.close());
  // The .env of the first case is still there. HOST from the environment outweighs it; otherwise
  // the start would fail over the password again and never get as far as the port.
  const blocked = machine.launch({ HOST: '127.0.0.1' });
  await blocked.ended;
  assert.ok(
    blocked.output.includes(
      `Cổng đang bị chiếm\nCổng ${machine.port} đã có chương trình khác dùng.\n\nThường`,
    ),
  );

  // The other server still listens, as it closes after the test, but a port reserved by the system
  // has a message of its own.
  const reserved = machine.launch({ HOST: '127.0.0.1', STAND_IN_RESERVED_PORT: '1' });
  await reserved.ended;
  assert.match(reserved.output, /Cổng đang bị chiếm\nCổng \d+ đang bị hệ điều hành giữ lại\./);
});

test('the speaker window, as the shell asks for it, plays a sound with nobody clicking', async t => {
  // The proof has two halves: the shell asks for the right autoplay policy, and a real browser
  // with the same policy then plays a sound on the same page.
  const run = await machine.launch().started();
  const { url, policy } = await run.inside(({ BrowserWindow }) => {
    const { webContents, options } = BrowserWindow.getAllWindows()[0]!;
    return { url: webContents.getURL(), policy: options.webPreferences?.autoplayPolicy };
  });
  assert.equal(policy, 'no-user-gesture-required'); // as our browser is started
  const browser = await launchBrowser();
  t.after(() => browser.close());
  const speaker = await browser.newPage();
  // Listening starts before the page is opened, so that no message is missed.
  const sounding = speaker.waitForEvent('console', message => message.text() === 'sounding');
  // Put in place before the page's own scripts. The promise of play() is fulfilled once playback
  // has begun and rejected when the browser blocks it, so the message stands for real sound.
  await speaker.addInitScript(`{
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () { return play.call(this).then(() => console.log('sounding')); };
  }`);
  // Socket.IO may send the join by polling or over a WebSocket, so both ways are watched.
  const joined = new Promise<void>(resolve => {
    const look = (sent: string | Buffer | null) => sent?.includes('join-loa-may') && resolve();
    speaker.on('requestfinished', request => look(request.postData()));
    speaker.on('websocket', socket => socket.on('framesent', ({ payload }) => look(payload)));
  });
  await speaker.goto(url);
  // The sound must not be triggered earlier: a speaker that has not joined yet would miss it.
  await joined;
  const call = callerOf(machine.url);
  // The slot comes first, because the upload has to name its id. The last call then plays what was
  // uploaded.
  const { id } = (await call('POST /api/sounds')).data;
  await call(
    'POST /api/sounds/tep',
    formOf({ sound: new File([toneWav(5)], 'a.wav', { type: 'audio/wav' }), slotId: String(id) }),
  );
  await call(`POST /api/sounds/${id}/bam`);
  await sounding;
});
