import { BrowserWindow, type BrowserWindowConstructorOptions } from 'electron';
import type { Clock } from '../../common/clock.ts';
import { KHUNG_TOI, showWhenReady, TRANG_WEB } from './look.ts';
import { keepNavigationInside } from './navigation.ts';

export interface WindowSetting {
  localUrl: string;
  clock: Clock;
  /** Until a real quit has begun, closing the main window only hides it. */
  isQuitting(): boolean;
}

/** A window for the app's own pages, which shows itself. */
export function createOwnWindow(localUrl: string, options: BrowserWindowConstructorOptions): BrowserWindow {
  const window = new BrowserWindow({ ...KHUNG_TOI, webPreferences: TRANG_WEB, show: false, ...options });
  keepNavigationInside(window, localUrl);
  showWhenReady(window);
  return window;
}
