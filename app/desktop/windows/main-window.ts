// The main window and its two modes: the setup pages, or the narrow control panel pinned above OBS.
import type { BrowserWindow, Rectangle } from 'electron';
import { docKhungDieuKhien, ghiKhungDieuKhien, khungConThay, khungDieuKhienMacDinh } from './bounds.ts';
import { bringUp } from './look.ts';
import { PageLoader } from './navigation.ts';
import { createOwnWindow, type WindowSetting } from './own-window.ts';

const PANEL_PATH = '/deck/pad.html';
const SETUP = { width: 1400, height: 900, minWidth: 1000, minHeight: 640 };
const PANEL = { minWidth: 300, minHeight: 420 };
const SAVE_AFTER_MS = 600;

interface MainWindowSetting extends WindowSetting {
  boundsFile: string;
  /** The user closed the window, and the app goes on in the tray. */
  onHidden(): void;
}

const showsPanel = (window: BrowserWindow): boolean => window.webContents.getURL().includes(PANEL_PATH);

/** On macOS a window that is hidden in full screen leaves a black screen behind. */
function hide(window: BrowserWindow): void {
  if (window.isFullScreen()) {
    window.once('leave-full-screen', () => window.hide());
    window.setFullScreen(false);
  } else window.hide();
}

export class MainWindow {
  adminWindow: BrowserWindow | null = null;
  private readonly setting: MainWindowSetting;
  /** With the final slash: a window that loads through the server's redirect can hang for good. */
  private readonly adminUrl: string;
  private pages: PageLoader | undefined;
  private cheDo: 'thiet-lap' | 'dieu-khien' = 'thiet-lap';
  private urlThietLap: string | null = null;
  private khungThietLap: { bounds: Rectangle; phongTo: boolean } | null = null;
  private ghimDieuKhien = true;
  private cancelSave = () => {};
  private latestMove = () => {};

  constructor(setting: MainWindowSetting) {
    this.setting = setting;
    this.adminUrl = `${setting.localUrl}/admin/`;
  }

  createAdminWindow(): BrowserWindow {
    if (this.adminWindow) return bringUp(this.adminWindow);
    const window = createOwnWindow(this.setting.localUrl, { ...SETUP, title: 'Velmora' });
    this.adminWindow = window;
    window.on('close', event => {
      if (this.setting.isQuitting()) return;
      event.preventDefault(); // OBS keeps its overlays
      hide(window);
      this.setting.onHidden();
    });
    window.on('closed', () => {
      this.adminWindow = null;
      this.cheDo = 'thiet-lap';
    });
    window.on('move', () => this.savePanelSoon());
    window.on('resize', () => this.savePanelSoon());
    this.pages = new PageLoader(window, this.setting.clock);
    this.pages.loadWatched(this.adminUrl);
    return window;
  }

  /** A second start, or a double click on the tray: a window that was put away comes back on the first page. */
  moAppTuNgoai(): BrowserWindow {
    const wasAway = this.adminWindow && (!this.adminWindow.isVisible() || this.adminWindow.isMinimized());
    const window = this.createAdminWindow();
    if (wasAway && !showsPanel(window) && window.webContents.getURL() !== this.adminUrl) {
      this.pages?.load(this.adminUrl);
    }
    return window;
  }

  /** A page that was refused the switch turns itself, so the mode and the page shown can differ. */
  chuyenSangDieuKhien(): true {
    const window = this.createAdminWindow();
    const changesMode = this.cheDo !== 'dieu-khien';
    if (changesMode) this.becomePanel(window);
    if (changesMode || !showsPanel(window))
      this.pages?.loadWatched(`${this.setting.localUrl}${PANEL_PATH}?cheDo=app`);
    window.moveTop(); // the system may refuse the focus to a request that came through the server
    window.focus();
    return true;
  }

  chuyenSangThietLap(): true {
    const window = this.createAdminWindow();
    const changesMode = this.cheDo !== 'thiet-lap';
    if (changesMode) this.becomeSetup(window);
    if (changesMode || showsPanel(window)) this.pages?.loadWatched(this.urlThietLap ?? this.adminUrl);
    window.focus();
    return true;
  }

  pinPanel(isPinned: boolean): void {
    this.ghimDieuKhien = isPinned;
    if (this.cheDo === 'dieu-khien') this.adminWindow?.setAlwaysOnTop(isPinned);
  }

  private becomePanel(window: BrowserWindow): void {
    if (!showsPanel(window)) this.urlThietLap = window.webContents.getURL() || this.urlThietLap;
    this.khungThietLap = { bounds: window.getNormalBounds(), phongTo: window.isMaximized() };
    this.cheDo = 'dieu-khien';
    window.setMinimumSize(PANEL.minWidth, PANEL.minHeight);
    const bounds = khungConThay(docKhungDieuKhien(this.setting.boundsFile)) ?? khungDieuKhienMacDinh(window);
    this.place(window, () => window.setBounds(bounds));
    window.setAlwaysOnTop(this.ghimDieuKhien);
  }

  private becomeSetup(window: BrowserWindow): void {
    this.savePanel();
    this.cheDo = 'thiet-lap';
    window.setAlwaysOnTop(false);
    window.setMinimumSize(SETUP.minWidth, SETUP.minHeight);
    const bounds = khungConThay(this.khungThietLap?.bounds);
    this.place(window, () => {
      if (bounds) window.setBounds(bounds);
      else {
        window.setSize(SETUP.width, SETUP.height);
        window.center();
      }
      if (this.khungThietLap?.phongTo) window.maximize();
    });
  }

  /** macOS leaves full screen in its own time, and ends with the bounds that the window had before. */
  private place(window: BrowserWindow, move: () => void): void {
    this.latestMove = move;
    if (window.isFullScreen()) {
      window.once('leave-full-screen', () => this.latestMove());
      window.setFullScreen(false);
    }
    if (window.isMaximized()) window.unmaximize();
    move();
  }

  private savePanelSoon(): void {
    if (this.cheDo !== 'dieu-khien') return;
    this.cancelSave();
    this.cancelSave = this.setting.clock.after(SAVE_AFTER_MS, () => this.savePanel());
  }

  private savePanel(): void {
    const window = this.adminWindow;
    if (this.cheDo !== 'dieu-khien' || !window) return;
    if (window.isMaximized() || window.isMinimized() || window.isFullScreen()) return;
    ghiKhungDieuKhien(this.setting.boundsFile, window.getBounds());
  }
}
