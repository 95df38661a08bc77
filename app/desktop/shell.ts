// What stands round the running server: menu, tray, windows and the updater, built once and tied together.
import { join } from 'node:path';
import updateClients from 'electron-updater';
import { systemClock as clock } from '../common/clock.ts';
import { cuaSo } from '../server/cua-so.ts';
import type { Modules } from '../server/modules.ts';
import type { ServerInfo } from '../types/desktop.ts';
import { buildMenu } from './menu.ts';
import { AppTray, type TrayCommands } from './tray.ts';
import { orderMacInstall } from './updates/mac-order.ts';
import { Updater } from './updates/updater.ts';
import { MainWindow } from './windows/main-window.ts';
import { SideWindows } from './windows/side-windows.ts';
import { StudioWindow } from './windows/studio-window.ts';

interface ShellSetting {
  appDir: string;
  userRoot: string;
  platform: NodeJS.Platform;
  serverInfo: ServerInfo;
  modules: Pick<Modules, 'cloud' | 'tiktokConnection'>;
  /** Started at login, the app sits in the tray until the user opens it. */
  staysInTray: boolean;
  isQuitting(): boolean;
  quitForReal(): void;
  prepareQuit(): void;
}

export function buildShell(setting: ShellSetting): MainWindow {
  const { appDir, userRoot, platform, isQuitting } = setting;
  const { localUrl, publicUrl } = setting.serverInfo;
  const { cloud, tiktokConnection: reader } = setting.modules;
  const logo = join(appDir, 'public/shared/logo.png');

  const tray = new AppTray({ platform, logo, userRoot, publicUrl });
  const main = new MainWindow({
    localUrl,
    clock,
    isQuitting,
    boundsFile: join(userRoot, 'data/cua-so.json'),
    onHidden: () => tray.tellOnceThatItRuns(),
  });
  const side = new SideWindows({ localUrl, clock, isQuitting });
  const studio = new StudioWindow({ icon: logo, clock, reader });
  const updater = new Updater({
    client: updateClients.autoUpdater,
    platform,
    clock,
    cloud,
    reader,
    startMacInstall: (update, feed) =>
      orderMacInstall(join(appDir, 'desktop/mac-install.js'), localUrl, update, feed),
    prepareQuit: setting.prepareQuit,
    setTrayTip: text => tray.setTrayTip(text),
    moCuaSo: () => side.moCuaSoCapNhat(),
    dongCuaSo: () => side.dongCuaSoCapNhat(),
    baoKhay: version => tray.baoCoBanMoi(version),
  });
  const commands: TrayCommands = {
    chuyenSangThietLap: () => main.chuyenSangThietLap(),
    chuyenSangDieuKhien: () => main.chuyenSangDieuKhien(),
    moAppTuNgoai: () => main.moAppTuNgoai(),
    pinPanel: isPinned => main.pinPanel(isPinned),
    mainWindow: () => main.adminWindow,
    createDeckWindow: () => side.createDeckWindow(),
    pinDeck: isPinned => side.pinDeck(isPinned),
    checkNow: () => updater.checkNow(),
    quitForReal: setting.quitForReal,
  };

  buildMenu(platform, commands);
  tray.createTray(commands);
  side.taoCuaSoLoa();
  if (!setting.staysInTray) main.createAdminWindow();
  cuaSo.dangKy({
    bangDieuKhien: () => main.chuyenSangDieuKhien(),
    thietLap: () => main.chuyenSangThietLap(),
    duaStudioLen: () => studio.duaStudioLen(),
    moStudio: url => studio.moStudio(url),
  });
  updater.initUpdater();
  return main;
}
