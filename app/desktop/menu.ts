// The application menu. The dark frame shows no menu strip, so outside macOS it only carries the shortcuts.
import { app, Menu, type MenuItemConstructorOptions } from 'electron';

/** What both the menu and the tray offer. */
export interface Commands {
  chuyenSangThietLap(): void;
  createDeckWindow(): void;
  chuyenSangDieuKhien(): void;
  quitForReal(): void;
}

export const SEPARATOR = { type: 'separator' } as const;

export const viewItems = (commands: Commands): MenuItemConstructorOptions[] => [
  { label: 'Bảng thiết lập', click: commands.chuyenSangThietLap },
  { label: 'Tapdesk', click: commands.createDeckWindow },
  { label: 'Bảng điều khiển', click: commands.chuyenSangDieuKhien },
];

const PAGE_ITEMS: MenuItemConstructorOptions[] = [
  { label: 'Tải lại', role: 'reload' },
  { label: 'Phóng to', role: 'zoomIn' },
  { label: 'Thu nhỏ', role: 'zoomOut' },
  { label: 'Cỡ gốc', role: 'resetZoom' },
  { label: 'Toàn màn hình', role: 'togglefullscreen' },
  { label: 'Công cụ nhà phát triển', role: 'toggleDevTools' },
];

/** Without these the keys for copy and paste do nothing on macOS. */
const EDIT_ITEMS: MenuItemConstructorOptions[] = [
  { label: 'Hoàn tác', role: 'undo' },
  { label: 'Làm lại', role: 'redo' },
  SEPARATOR,
  { label: 'Cắt', role: 'cut' },
  { label: 'Chép', role: 'copy' },
  { label: 'Dán', role: 'paste' },
  { label: 'Chọn tất cả', role: 'selectAll' },
];

const macAppItems = ({ quitForReal }: Commands): MenuItemConstructorOptions[] => [
  { label: 'Giới thiệu Velmora', role: 'about' },
  SEPARATOR,
  { label: 'Ẩn Velmora', role: 'hide' },
  { label: 'Ẩn các ứng dụng khác', role: 'hideOthers' },
  { label: 'Hiện tất cả', role: 'unhide' },
  SEPARATOR,
  { label: 'Thoát Velmora', accelerator: 'Cmd+Q', click: quitForReal },
];

export function buildMenu(platform: NodeJS.Platform, commands: Commands): void {
  const isMac = platform === 'darwin';
  const views = viewItems(commands).map((item, index) => ({
    ...item,
    accelerator: `CmdOrCtrl+${index + 1}`,
  }));
  const quit = isMac ? [] : [{ label: 'Thoát hẳn', accelerator: 'CmdOrCtrl+Q', click: commands.quitForReal }];
  const shortcuts = { label: 'Phím tắt', submenu: [...views, ...quit, SEPARATOR, ...PAGE_ITEMS] };
  const menus: MenuItemConstructorOptions[] = isMac
    ? [
        { label: app.name, submenu: macAppItems(commands) },
        { label: 'Sửa', submenu: EDIT_ITEMS },
        shortcuts,
        { label: 'Cửa sổ', role: 'windowMenu' },
      ]
    : [shortcuts];
  Menu.setApplicationMenu(Menu.buildFromTemplate(menus));
}
