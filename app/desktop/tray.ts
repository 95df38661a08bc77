// The tray: during a show the main window is hidden, and these are the app's standing controls.
import { execFile } from 'node:child_process';
import { join } from 'node:path';
import {
  app,
  BrowserWindow,
  clipboard,
  dialog,
  Menu,
  type MenuItem,
  type MenuItemConstructorOptions,
  type NativeImage,
  nativeImage,
  shell,
  Tray,
} from 'electron';
import { guarded } from '../common/guarded.ts';
import { dangTuChay, datTuChay } from './autostart.ts';
import { type Commands, SEPARATOR, viewItems } from './menu.ts';

export const RUNNING_TIP = 'Velmora — đang chạy';

export interface TrayCommands extends Commands {
  moAppTuNgoai(): void;
  checkNow(): void;
  pinDeck(isPinned: boolean): void;
  pinPanel(isPinned: boolean): void;
  mainWindow(): BrowserWindow | null;
}

interface TraySetting {
  platform: NodeJS.Platform;
  logo: string;
  userRoot: string;
  publicUrl: string;
}

const ADDRESSES = [
  ['Chép URL overlay', 'URL overlay', '/overlay.live'],
  ['Chép URL lớp phủ (Tính năng nâng cao)', 'URL lớp phủ (Tính năng nâng cao)', '/morvantine/lopphu.live'],
  ['Chép URL Bảng điều khiển (OBS dock)', 'URL Bảng điều khiển', '/deck/pad.html'],
] as const;

async function copyAndTell(label: string, url: string): Promise<void> {
  await clipboard.writeText(url);
  const detail = 'Dán vào một OBS Browser Source.';
  await dialog.showMessageBox({ type: 'info', title: `Đã chép ${label}`, message: url, detail });
}

const item = (label: string, run: () => unknown): MenuItemConstructorOptions => ({
  label,
  click: () => guarded('app', run),
});

const tick = (
  label: string,
  checked: boolean,
  set: (isTicked: boolean) => void,
): MenuItemConstructorOptions => ({
  label,
  type: 'checkbox',
  checked,
  click: ({ checked: isTicked }) => set(isTicked),
});

/** macOS knows no program for a file whose only dot comes first, but it has one for texts. */
const editConfiguration = ({ platform, userRoot }: TraySetting): unknown => {
  const file = join(userRoot, '.env');
  return platform === 'darwin' ? execFile('open', ['-t', file]) : shell.openPath(file);
};

/** A run from the project folder has no program of its own that the system could start. */
function switchAutostart(item: MenuItem): void {
  if (app.isPackaged || !item.checked) return void datTuChay(item.checked);
  item.checked = false;
  const message = 'Chỉ bản đã cài đặt mới tự chạy khi mở máy được.';
  guarded('app', () => dialog.showMessageBox({ type: 'info', title: 'Bản chạy từ mã nguồn', message }));
}

function trayItems(setting: TraySetting, commands: TrayCommands): MenuItemConstructorOptions[] {
  const { userRoot, publicUrl } = setting;
  const cuaSoDangDung = () => BrowserWindow.getFocusedWindow() ?? commands.mainWindow();
  const openDataFolder = () => shell.openPath(userRoot);
  const pins = [tick('Tapdesk', true, commands.pinDeck), tick('Bảng điều khiển', true, commands.pinPanel)];
  const advanced = [
    item('Sửa file cấu hình (.env)', () => editConfiguration(setting)),
    item('Tải lại cửa sổ', () => cuaSoDangDung()?.webContents.reload()),
    item('Công cụ nhà phát triển', () => cuaSoDangDung()?.webContents.toggleDevTools()),
  ];
  return [
    ...viewItems(commands),
    SEPARATOR,
    ...ADDRESSES.map(([text, label, path]) => item(text, () => copyAndTell(label, publicUrl + path))),
    SEPARATOR,
    item('Mở thư mục dữ liệu', openDataFolder),
    item('Kiểm tra bản cập nhật', commands.checkNow),
    { label: 'Ghim cửa sổ lên trên cùng', submenu: pins },
    { label: 'Nâng cao', submenu: advanced },
    {
      label: 'Tự chạy khi mở máy (ẩn dưới khay)',
      type: 'checkbox',
      checked: dangTuChay(),
      click: switchAutostart,
    },
    SEPARATOR,
    item('Thoát hẳn', commands.quitForReal),
  ];
}

function trayIcon({ logo, platform }: TraySetting): NativeImage {
  const image = nativeImage.createFromPath(logo);
  return image.isEmpty() ? image : image.resize({ height: platform === 'darwin' ? 18 : 32 });
}

export class AppTray {
  private readonly setting: TraySetting;
  private tray: Tray | undefined;
  private toldAboutTray = false;

  constructor(setting: TraySetting) {
    this.setting = setting;
  }

  createTray(commands: TrayCommands): void {
    this.tray = new Tray(trayIcon(this.setting));
    this.tray.setToolTip(RUNNING_TIP);
    this.tray.setContextMenu(Menu.buildFromTemplate(trayItems(this.setting, commands)));
    this.tray.on('double-click', commands.moAppTuNgoai);
  }

  setTrayTip(text: string): void {
    if (this.tray && !this.tray.isDestroyed()) this.tray.setToolTip(text);
  }

  tellOnceThatItRuns(): void {
    if (this.toldAboutTray) return;
    this.toldAboutTray = true;
    this.showBalloon(
      'Velmora vẫn đang chạy',
      'App thu xuống khay hệ thống để OBS không mất overlay. Bấm chuột phải vào biểu tượng khay rồi chọn Thoát hẳn khi kết thúc buổi live.',
    );
  }

  baoCoBanMoi(version: string): void {
    this.showBalloon(
      `Velmora ${version} đã sẵn sàng`,
      'Có bản cập nhật mới. Mở app lên để cài — chỉ mất một lần khởi động lại.',
    );
  }

  private showBalloon(title: string, content: string): void {
    if (this.setting.platform === 'win32')
      guarded('app', () => this.tray?.displayBalloon({ title, content }));
  }
}
