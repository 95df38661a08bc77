// What the app's visible windows share.
import type { BrowserWindow, BrowserWindowConstructorOptions, WebPreferences } from 'electron';

const MAU_NEN = '#0d0c11';
const CO_GIAO_DIEN = 0.93;

export const MAU_KY_HIEU = '#ded5e2';

/** The system draws only its caption buttons; the rest of the strip is the page's. */
export const KHUNG_TOI: BrowserWindowConstructorOptions = {
  titleBarStyle: 'hidden',
  titleBarOverlay: { color: MAU_NEN, symbolColor: MAU_KY_HIEU, height: 36 },
  trafficLightPosition: { x: 14, y: 11 },
  backgroundColor: MAU_NEN,
};

export const ISOLATED: WebPreferences = { nodeIntegration: false, contextIsolation: true };

export const TRANG_WEB: WebPreferences = { ...ISOLATED, zoomFactor: CO_GIAO_DIEN };

export function bringUp(window: BrowserWindow): BrowserWindow {
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
  return window;
}

/** With the first frame, so that no blank window flashes. Windows has been seen not to report it: then with the page. */
export function showWhenReady(window: BrowserWindow): void {
  let hasShown = false;
  const show = () => {
    if (!hasShown && !window.isDestroyed()) window.show();
    hasShown = true;
  };
  window.once('ready-to-show', show);
  window.webContents.once('did-finish-load', show);
}
