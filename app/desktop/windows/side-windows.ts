// The windows beside the main one: the deck, the hidden speaker and the update window.
import { BrowserWindow } from 'electron';
import { bringUp, ISOLATED } from './look.ts';
import { keepNavigationInside, load, PageLoader } from './navigation.ts';
import { createOwnWindow, type WindowSetting } from './own-window.ts';

const DECK = {
  width: 980,
  height: 720,
  minWidth: 480,
  minHeight: 400,
  alwaysOnTop: true,
  title: 'Tapdesk — Velmora',
};

const SPEAKER = {
  width: 420,
  height: 220,
  show: false,
  skipTaskbar: true,
  title: 'Loa Velmora',
  // Fades and cut points run on short timers, and nobody ever clicks on this page.
  webPreferences: { ...ISOLATED, backgroundThrottling: false, autoplayPolicy: 'no-user-gesture-required' },
} as const;

const UPDATE = {
  width: 460,
  height: 480,
  resizable: false,
  minimizable: false,
  maximizable: false,
  fullscreenable: false,
  alwaysOnTop: true,
  title: 'Cập nhật Velmora',
};

export class SideWindows {
  private readonly setting: WindowSetting;
  private deckWindow: BrowserWindow | null = null;
  private loaWindow: BrowserWindow | null = null;
  private capNhatWindow: BrowserWindow | null = null;

  constructor(setting: WindowSetting) {
    this.setting = setting;
  }

  createDeckWindow(): BrowserWindow {
    if (this.deckWindow) return bringUp(this.deckWindow);
    const { localUrl, clock } = this.setting;
    const window = createOwnWindow(localUrl, DECK);
    this.deckWindow = window;
    window.on('closed', () => {
      this.deckWindow = null;
    });
    new PageLoader(window, clock).loadWatched(`${localUrl}/deck/`);
    return window;
  }

  /** Only the window that is open now: the next one is on top again. */
  pinDeck(isPinned: boolean): void {
    this.deckWindow?.setAlwaysOnTop(isPinned);
  }

  taoCuaSoLoa(): BrowserWindow {
    if (this.loaWindow) return this.loaWindow;
    const { localUrl, isQuitting } = this.setting;
    const window = new BrowserWindow(SPEAKER);
    this.loaWindow = window;
    keepNavigationInside(window, localUrl);
    window.on('closed', () => {
      this.loaWindow = null;
    });
    window.webContents.on('render-process-gone', () => {
      if (!isQuitting() && !window.isDestroyed()) window.webContents.reload();
    });
    load(window, `${localUrl}/loa-may/`);
    return window;
  }

  moCuaSoCapNhat(): BrowserWindow {
    if (this.capNhatWindow) return bringUp(this.capNhatWindow);
    const window = createOwnWindow(this.setting.localUrl, UPDATE);
    this.capNhatWindow = window;
    window.once('ready-to-show', () => window.focus());
    // A window reports its end late, when a new one may have taken its place.
    window.on('closed', () => {
      if (this.capNhatWindow === window) this.capNhatWindow = null;
    });
    load(window, `${this.setting.localUrl}/cap-nhat/`);
    return window;
  }

  dongCuaSoCapNhat(): void {
    this.capNhatWindow?.close();
    this.capNhatWindow = null;
  }
}
