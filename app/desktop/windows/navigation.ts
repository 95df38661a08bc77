// Which pages a window may show, and loading them.
import { type BrowserWindow, shell } from 'electron';
import type { Clock } from '../../common/clock.ts';
import { guarded } from '../../common/guarded.ts';
import { KHUNG_TOI, TRANG_WEB } from './look.ts';

const LONGEST_WAIT_MS = 12_000;
const LAST_RELOAD = 2;

const POP_UP = { ...KHUNG_TOI, minWidth: 300, minHeight: 420, alwaysOnTop: true, webPreferences: TRANG_WEB };

function laTrangMinh(url: string, localUrl: string): boolean {
  const { protocol, host } = new URL(localUrl);
  const asked = URL.parse(url);
  return asked?.protocol === protocol && asked.host === host;
}

/** Into the user's browser. Any other scheme could start a program. */
export function moNgoai(url: string): void {
  if (/^https?:$/.test(URL.parse(url)?.protocol ?? '')) guarded('app', () => shell.openExternal(url));
}

export function keepNavigationInside({ webContents }: BrowserWindow, localUrl: string): void {
  webContents.setWindowOpenHandler(({ url }) => {
    if (laTrangMinh(url, localUrl)) return { action: 'allow', overrideBrowserWindowOptions: POP_UP };
    moNgoai(url);
    return { action: 'deny' };
  });
  webContents.on('will-navigate', event => {
    if (laTrangMinh(event.url, localUrl)) return;
    event.preventDefault();
    moNgoai(event.url);
  });
}

export function load(window: BrowserWindow, url: string): void {
  window.loadURL(url).catch(() => {}); // a load also fails when a newer one takes its place
}

/** Loads the pages of one window, and again when the server's answer does not come. */
export class PageLoader {
  private readonly window: BrowserWindow;
  private readonly clock: Clock;
  private stopWatching = () => {};

  constructor(window: BrowserWindow, clock: Clock) {
    this.window = window;
    this.clock = clock;
    window.webContents.on('did-finish-load', () => this.stopWatching());
  }

  load(url: string): void {
    this.stopWatching();
    load(this.window, url);
  }

  loadWatched(url: string): void {
    this.load(url);
    this.canhLuotNap(url);
  }

  private canhLuotNap(url: string, lan = 0): void {
    this.stopWatching = this.clock.after(LONGEST_WAIT_MS, () => {
      // A page that has come and still fetches pictures is left alone.
      if (this.window.isDestroyed() || !this.window.webContents.isWaitingForResponse()) return;
      console.warn('[app] cửa sổ chờ trang quá lâu, nạp lại:', url);
      load(this.window, url);
      if (lan < LAST_RELOAD) this.canhLuotNap(url, lan + 1);
    });
  }
}
