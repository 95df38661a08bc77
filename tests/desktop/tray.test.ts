// The tray, the menu and the start at login, on each system.
import '../stand-ins/electron/register.ts';
import assert from 'node:assert/strict';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, mock, test } from 'node:test';
import { app, asked, Menu, Tray } from '../stand-ins/electron/index.ts';
import { dataRoot } from '../support/data-folder.ts';
import { until } from '../support/until.ts';

const { AppTray } = await import('../../app/desktop/tray.ts');
const { buildMenu } = await import('../../app/desktop/menu.ts');
const autostart = await import('../../app/desktop/autostart.ts');

const AT_LOGIN = ['--khoi-dong-cung-may'];
const commands = {
  chuyenSangThietLap: mock.fn(),
  chuyenSangDieuKhien: mock.fn(),
  createDeckWindow: mock.fn(),
  moAppTuNgoai: mock.fn(),
  quitForReal: mock.fn(),
  checkNow: mock.fn(),
  pinDeck: mock.fn(),
  pinPanel: mock.fn(),
  mainWindow: () => null,
};

beforeEach(() => void Object.assign(app, { isPackaged: true, loginItem: null }));

function trayOn(platform: NodeJS.Platform) {
  const tray = new AppTray({
    platform,
    logo: import.meta.filename,
    userRoot: '/data',
    publicUrl: 'http://pc:4000',
  });
  tray.createTray(commands);
  return { tray, shown: Tray.shown! };
}

test('the tray copies public addresses, pins windows and switches autostart', async () => {
  app.loginItem = [];
  const { menu } = trayOn('win32').shown;
  menu.click('Chép URL lớp phủ (Tính năng nâng cao)');
  assert.equal((await until(() => asked.boxes[0])).title, 'Đã chép URL lớp phủ (Tính năng nâng cao)');
  assert.equal(asked.clipboard, 'http://pc:4000/morvantine/lopphu.live');
  menu.click('Ghim cửa sổ lên trên cùng', 'Bảng điều khiển');
  assert.deepEqual(commands.pinPanel.mock.calls[0]?.arguments, [false]);
  const items = [1, 2].map(() => {
    menu.click('Tự chạy khi mở máy (ẩn dưới khay)');
    return app.loginItem;
  });
  assert.deepEqual(items, [null, AT_LOGIN]);
});

test('a run from the project folder does not register itself, and says so', async () => {
  Object.assign(app, { isPackaged: false });
  asked.boxes = [];
  const { menu } = trayOn('win32').shown;
  menu.click('Tự chạy khi mở máy (ẩn dưới khay)');
  assert.equal((await until(() => asked.boxes[0])).title, 'Bản chạy từ mã nguồn');
  assert.deepEqual([app.loginItem, menu.find('Tự chạy khi mở máy (ẩn dưới khay)').checked], [null, false]);
});

test('balloons are for Windows, and the one about the tray comes once', () => {
  for (const [platform, titles] of [
    ['win32', ['Velmora vẫn đang chạy', 'Velmora 2.0 đã sẵn sàng']],
    ['darwin', []],
  ] as const) {
    const { tray, shown } = trayOn(platform);
    tray.tellOnceThatItRuns();
    tray.tellOnceThatItRuns();
    tray.baoCoBanMoi('2.0');
    assert.deepEqual(
      shown.balloons.map(({ title }) => title),
      titles,
    );
  }
});

test("on macOS the quit is in the application's own menu, and editing has its keys", () => {
  buildMenu('darwin', commands);
  const menu = Menu.application!;
  menu.click(app.name, 'Thoát Velmora');
  assert.equal(commands.quitForReal.mock.callCount(), 1);
  assert.equal(menu.find('Sửa', 'Dán').role, 'paste');
  assert.equal(menu.find('Phím tắt', 'Bảng điều khiển').accelerator, 'CmdOrCtrl+3');
  assert.throws(() => menu.find('Phím tắt', 'Thoát hẳn'));
  app.wasOpenedAtLogin = true;
  assert.deepEqual(
    [autostart.isStartedAtLogin('darwin', []), autostart.isStartedAtLogin('win32', [])],
    [true, false],
  );
});

test('the configuration opens in an editor, also on macOS, which knows no program for it', async () => {
  const edit = (platform: NodeJS.Platform) =>
    trayOn(platform).shown.menu.click('Nâng cao', 'Sửa file cấu hình (.env)');
  const opened = join(dataRoot, 'opened');
  writeFileSync(join(dataRoot, 'open'), `#!/bin/sh\necho "$@" > ${opened}`, { mode: 0o755 });
  process.env['PATH'] = `${dataRoot}:${process.env['PATH']}`;
  edit('win32');
  edit('darwin');
  assert.deepEqual(asked.opened, ['/data/.env']);
  assert.equal(await until(() => existsSync(opened) && readFileSync(opened, 'utf8')), '-t /data/.env\n');
});

test('an installed copy on Windows switches autostart on once', () => {
  const stored = new Map<string, string>();
  const settings = { get: (key: string) => stored.get(key) ?? null, set: stored.set.bind(stored) };
  const start = (platform: NodeJS.Platform, loginItem: string[] | null) => {
    app.loginItem = loginItem;
    autostart.batTuChayMacDinh(platform, settings);
    return app.loginItem;
  };
  assert.deepEqual(
    [start('darwin', null), start('win32', null), start('win32', null), start('win32', [])],
    [null, AT_LOGIN, null, AT_LOGIN],
  );
});

test('entries of the former executable are carried over, also one that bears the name of the new entry', () => {
  const listing = [
    'HKEY_CURRENT_USER\\Software\\Microsoft\\Windows\\CurrentVersion\\Run',
    '    old & name    REG_SZ    "C:\\Apps\\morvantine live.EXE" --x',
    '    second    REG_EXPAND_SZ    %APPS%\\Morvantine Live.exe',
    '    Morvantine Live.exe    REG_SZ    C:\\Not Morvantine Live.exe',
    '    longer    REG_SZ    C:\\Morvantine Live.exe.bak',
  ].join('\r\n');
  const deleted: unknown[] = [];
  autostart.chuyenMucTuChayCu('win32', () => null);
  assert.equal(app.loginItem, null);
  autostart.chuyenMucTuChayCu('win32', ([verb, , , name]) => {
    if (verb === 'query') return listing;
    deleted.push(name);
    app.loginItem = null;
    return '';
  });
  assert.deepEqual([deleted, app.loginItem], [['old & name', 'second'], AT_LOGIN]);
});
