// The updater with the real update client, against a feed on this machine.
import '../stand-ins/electron/register.ts';
import assert from 'node:assert/strict';
import { createHash, randomBytes } from 'node:crypto';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { after, beforeEach, mock, test } from 'node:test';
import { docGhiChu, isNewer } from '../../app/desktop/updates/release-texts.ts';
import type { UpdaterSetting } from '../../app/desktop/updates/updater.ts';
import * as capNhat from '../../app/server/cap-nhat.ts';
import type { UpdateStage } from '../../app/types/desktop.ts';
import type { ReaderStatusName } from '../../app/types/live.ts';
import { app, asked } from '../stand-ins/electron/index.ts';
import { dataRoot } from '../support/data-folder.ts';
import { FakeClock } from '../support/fake-clock.ts';
import { listen } from '../support/ports.ts';
import { until } from '../support/until.ts';

const { Updater } = await import('../../app/desktop/updates/updater.ts');
const { NsisUpdater } = (await import('electron-updater')).default;

Object.assign(process, { resourcesPath: dataRoot });
Object.assign(app, { isPackaged: true, exit() {} });
app.setPath('userData', dataRoot);
writeFileSync(join(dataRoot, 'app-update.yml'), 'updaterCacheDirName: downloads');
const warnings = mock.method(console, 'warn', () => {});

const INSTALLER = randomBytes(200_000);
const HOURS = 60 * 60_000;
const FRESH_FEED = { version: '9.0.0', ticket: 'secret-1', fault: '', gate: Promise.resolve() };
const feed = { ...FRESH_FEED, checks: 0 };

const publisher = createServer(async (req, res) => {
  const { pathname, searchParams } = new URL(req.url!, 'http://feed');
  if (pathname.endsWith('.yml')) feed.checks++;
  const isLetIn = !pathname.startsWith('/early/') || searchParams.get('ve') === feed.ticket;
  if (!isLetIn || feed.fault === 'gone' || pathname.endsWith('.blockmap'))
    return void res.writeHead(404).end();
  if (pathname.endsWith('.yml')) {
    await feed.gate;
    const files = [{ url: 'setup.exe', sha512: createHash('sha512').update(INSTALLER).digest('base64') }];
    return void res.end(
      JSON.stringify({ version: feed.version, files, releaseNotes: 'one<br/>two<b>three</b>' }),
    );
  }
  res.setHeader('content-length', INSTALLER.length);
  if (feed.fault === 'cut') res.write(INSTALLER.subarray(0, 1000), () => res.destroy());
  else res.end(feed.fault === 'altered' ? Buffer.from(INSTALLER).reverse() : INSTALLER);
});
const url = `http://127.0.0.1:${await listen(publisher)}`;
after(() => publisher.close().closeAllConnections());

beforeEach(() => {
  Object.assign(feed, FRESH_FEED, { checks: 0 });
  capNhat.dat({ giaiDoan: 'im', loi: null });
});

function startUpdater(changes: Partial<UpdaterSetting> = {}) {
  const spawnLog = mock.fn(async (_program: string, _args: string[]) => true);
  const shell = {
    prepareQuit: mock.fn(),
    setTrayTip: mock.fn((_text: string) => {}),
    moCuaSo: mock.fn(() => ({})),
    dongCuaSo: mock.fn(),
    baoKhay: mock.fn(),
    startMacInstall: mock.fn(async () => {}),
  };
  const client = Object.assign(new NsisUpdater(), { spawnLog });
  // Or what it downloads would lie where this system keeps the caches of the user's programs.
  Object.defineProperty(client['app'], 'baseCachePath', { value: mkdtempSync(join(dataRoot, 'cache-')) });
  const clock = new FakeClock();
  const room = { status: 'idle' as ReaderStatusName };
  const updater = new Updater({
    client,
    platform: 'win32',
    officialFeed: `${url}/official/`,
    clock,
    cloud: { isLoggedIn: () => true, veKenhSom: () => Promise.reject(new Error('404')) },
    reader: { getStatus: () => room },
    ...shell,
    ...changes,
  });
  updater.initUpdater();
  return { updater, clock, room, spawnLog, ...shell };
}

const stage = (wanted: UpdateStage) =>
  until(() => capNhat.doc().giaiDoan === wanted && capNhat.doc()) as Promise<ReturnType<typeof capNhat.doc>>;
const accept = () => capNhat.hanhDong().tai();
const partner = {
  isLoggedIn: () => true,
  veKenhSom: async () => ({ feed: `${url}/early/?ve=${feed.ticket}` }),
};

test('versions and notes are read as the feed writes them', () => {
  const pairs = [
    ['1.10.0', '1.9.24'],
    ['1.9', '1.9.0'],
    ['1.9.1-beta', '1.9'],
    ['x.2', '1'],
  ] as const;
  assert.deepEqual(
    pairs.map(([offered, running]) => isNewer(offered, running)),
    [true, false, true, false],
  );
  assert.equal(
    docGhiChu([
      { version: '2', note: ' a<BR >b &amp;' },
      { version: '1', note: null },
    ]),
    'a\nb &amp;',
  );
});

test('an offer waits for the end of the show and comes once; the yes installs it', async () => {
  const { clock, room, spawnLog, prepareQuit, baoKhay, setTrayTip, updater, moCuaSo } = startUpdater();
  room.status = 'connected';
  await clock.pass(HOURS);
  assert.equal(capNhat.doc().kenh, undefined);
  room.status = 'waiting';
  await clock.pass(10 * 60_000);
  const { phienBan, ghiChu, kenh } = await stage('co-ban-moi');
  assert.deepEqual([phienBan, ghiChu, kenh], ['9.0.0', 'one\ntwothree', 'chinh-thuc']);
  await clock.pass(13 * HOURS);

  await Promise.all([accept(), accept()]);
  assert.equal((await stage('xong')).tong, INSTALLER.length);
  assert.equal(setTrayTip.mock.calls.at(-1)?.arguments[0], 'Velmora — đang tải bản mới 100%');
  updater.checkNow();
  await clock.pass(1399);
  const counts = [prepareQuit, spawnLog, baoKhay, moCuaSo].map(call => call.mock.callCount());
  assert.deepEqual([counts, feed.checks, capNhat.doc().giaiDoan], [[1, 0, 1, 2], 1, 'xong']);
  await clock.pass(1);
  assert.deepEqual(spawnLog.mock.calls[0]?.arguments[1], ['--updated', '/S', '--force-run']);
});

test('only the check that the user asked for tells of nothing new, or of a failure', async () => {
  const { clock, updater, moCuaSo } = startUpdater();
  feed.fault = 'gone';
  const warned = warnings.mock.callCount();
  await clock.pass(10_000);
  await until(() => warnings.mock.callCount() > warned);
  await clock.pass(0);
  assert.deepEqual([capNhat.doc().giaiDoan, moCuaSo.mock.callCount()], ['im', 0]);
  updater.checkNow();
  assert.equal((await stage('loi')).phienBan, null);
  Object.assign(feed, { fault: '', version: app.getVersion() });
  updater.checkNow();
  assert.deepEqual([(await stage('moi-nhat')).loi, moCuaSo.mock.callCount()], [null, 2]);
});

test('an installer that is altered or cut short is not installed, and can be fetched again', async () => {
  const { updater, prepareQuit, setTrayTip } = startUpdater();
  updater.checkNow();
  await stage('co-ban-moi');
  for (feed.fault of ['altered', 'cut']) {
    await accept();
    assert.deepEqual([capNhat.doc().giaiDoan, capNhat.doc().phienBan], ['loi', '9.0.0']);
    assert.equal(setTrayTip.mock.calls.at(-1)?.arguments[0], 'Velmora — đang chạy');
  }
  assert.equal(prepareQuit.mock.callCount(), 0);
  feed.fault = '';
  await accept();
  await stage('xong');
});

test('a check whose answer comes after the download has begun writes nothing', async () => {
  const { updater, moCuaSo } = startUpdater();
  updater.checkNow();
  await stage('co-ban-moi');
  const gate = Promise.withResolvers<void>();
  feed.gate = gate.promise;
  updater.checkNow();
  await until(() => feed.checks === 2);
  await accept();
  gate.resolve();
  await until(() => moCuaSo.mock.callCount() === 2);
  assert.equal(capNhat.doc().giaiDoan, 'xong');
});

test("a partner's ticket is never shown, and a new one is fetched for the download", async () => {
  const { updater } = startUpdater({ cloud: partner });
  feed.fault = 'gone';
  updater.checkNow();
  const told = JSON.stringify([await stage('loi'), warnings.mock.calls.map(call => call.arguments)]);
  assert.ok(told.includes('/early/') && !told.includes('secret'), told);
  feed.fault = '';
  updater.checkNow();
  assert.equal((await stage('co-ban-moi')).kenh, 'ban-som');
  feed.ticket = 'secret-2';
  await accept();
  await stage('xong');
});

test('without a window a box asks; macOS takes the official feed and hands over to its installer step', async () => {
  const { updater, startMacInstall } = startUpdater({
    platform: 'darwin',
    cloud: partner,
    moCuaSo: () => null,
  });
  updater.checkNow();
  const { kenh, tong } = await stage('dang-tai');
  assert.deepEqual([kenh, tong, asked.boxes[0]?.message], ['chinh-thuc', 0, 'Velmora 9.0.0 đã sẵn sàng.']);
  startMacInstall.mock.mockImplementation(() => Promise.reject(new Error('không chạy được')));
  await accept();
  assert.equal((await stage('loi')).loi, 'không chạy được');
});
