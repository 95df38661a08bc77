// VZL Studio, a site of the maker, in a window of its own. Its exports take the processor that OBS needs too.
import { constants, setPriority } from 'node:os';
import { join } from 'node:path';
import { app, BrowserWindow, type Event, type Session, session } from 'electron';
import type { Clock } from '../../common/clock.ts';
import { guarded } from '../../common/guarded.ts';
import { messageOf } from '../../common/message-of.ts';
import { every } from '../../common/timers.ts';
import type { ReaderStatusName } from '../../types/live.ts';
import { bringUp, ISOLATED, KHUNG_TOI, MAU_KY_HIEU, showWhenReady } from './look.ts';
import { load, moNgoai } from './navigation.ts';

/**
 * The "persist:" prefix makes Electron keep this partition's cookies and storage on disk, apart
 * from the default session. WINDOW and phienStudio must both use this name, or the download
 * handler would sit on a session that the window never uses.
 */
const PHAN_VUNG_STUDIO = 'persist:vzl-studio';
const LOOK_EVERY_MS = 3000;

/** "waiting" counts: the probe is paused, so nobody knows better. */
const LIVE: ReaderStatusName[] = ['connected', 'reconnecting', 'waiting'];

/**
 * With backgroundThrottling off, timers in the page keep their pace while the window is covered or
 * minimised, so a running export does not slow down there.
 */
const WINDOW = {
  ...KHUNG_TOI,
  titleBarOverlay: { color: '#0b0a0e', symbolColor: MAU_KY_HIEU, height: 52 },
  width: 1280,
  height: 860,
  minWidth: 800,
  minHeight: 560,
  title: 'VZL Studio',
  show: false,
  webPreferences: { ...ISOLATED, partition: PHAN_VUNG_STUDIO, sandbox: true, backgroundThrottling: false },
};

/** On the root element: the site's own rendering would clear it from the body. */
const bannerScript = (isLive: boolean) => `(() => {
  const id = 'vzl-app-canh-bao-live';
  const shown = document.getElementById(id);
  if (!${isLive}) return void shown?.remove();
  if (shown) return;
  const banner = document.createElement('div');
  banner.id = id;
  banner.textContent = '● Đang live — nên xuất video sau khi tắt live';
  banner.style.cssText =
    'position:fixed;top:72px;left:50%;transform:translateX(-50%);z-index:2147483647;pointer-events:none;' +
    'padding:8px 18px;border-radius:999px;background:#d9264b;color:#fff;font:600 14px system-ui;white-space:nowrap';
  document.documentElement.append(banner);
})()`;

interface StudioSetting {
  icon: string;
  clock: Clock;
  reader: {
    getStatus(): { status: ReaderStatusName };
    tamDungDo(lyDo: string): void;
    tiepTucDo(lyDo: string): void;
  };
}

/**
 * Holds the main frame at one origin and hands other addresses to moNgoai, which opens http and
 * https only; a link of another scheme is just blocked. An address that cannot be parsed gives
 * undefined here and so never counts as own.
 */
function stayAt(origin: string, window: BrowserWindow): void {
  const isOwn = (url: string) => URL.parse(url)?.origin === origin;
  const keepInside = (event: Event<{ url: string; isMainFrame: boolean }>) => {
    // A frame inside the page may go to another origin; only the main frame is held.
    if (!event.isMainFrame || isOwn(event.url)) return;
    event.preventDefault();
    moNgoai(event.url);
  };
  window.webContents.on('will-navigate', keepInside);
  // A load started from this process raises no will-navigate, and a server can redirect a request
  // that was already let through, so redirects need the same check.
  window.webContents.on('will-redirect', keepInside);
  // The answer is "deny" in both cases, so no second window opens: an own address replaces the
  // page in this one.
  window.webContents.setWindowOpenHandler(({ url }) => {
    if (isOwn(url)) load(window, url);
    else moNgoai(url);
    return { action: 'deny' };
  });
}

function haUuTienStudio(window: BrowserWindow): void {
  try {
    // The pid is false for a destroyed window and may be 0 when there is no process. Both must be
    // skipped, because setPriority takes 0 as the calling process and would slow the app itself.
    const pid = !window.isDestroyed() && window.webContents.getOSProcessId();
    if (pid) setPriority(pid, constants.priority.PRIORITY_BELOW_NORMAL);
  } catch (error) {
    console.warn('[studio] không hạ được ưu tiên tiến trình:', messageOf(error));
  }
}

/**
 * Holds at most one studio window. The reader's probe is paused while it is open and resumed from
 * its "closed" event, so the two calls must stay paired.
 */
export class StudioWindow {
  private readonly setting: StudioSetting;
  private studioWindow: BrowserWindow | null = null;
  private session: Session | undefined;

  constructor(setting: StudioSetting) {
    this.setting = setting;
  }

  /**
   * Tells whether a window was open to bring up; it never creates one.
   */
  duaStudioLen(): boolean {
    if (this.studioWindow) bringUp(this.studioWindow);
    return this.studioWindow !== null;
  }

  /**
   * Gives true when a window is open afterwards, and false when no origin can be read from the
   * address. A window that is already open keeps its page: the new ticketUrl is not loaded into
   * it.
   */
  moStudio(ticketUrl: string): boolean {
    if (this.duaStudioLen()) return true;
    const origin = URL.parse(ticketUrl)?.origin;
    if (!origin) return false;
    const { icon, reader } = this.setting;
    // Puts the download handler on the partition before a page there can start a download.
    this.phienStudio();
    const window = new BrowserWindow({ ...WINDOW, icon });
    this.studioWindow = window;
    window.removeMenu();
    // Keeps the title from WINDOW when a page brings its own.
    window.on('page-title-updated', event => event.preventDefault());
    showWhenReady(window);
    stayAt(origin, window);
    window.webContents.on('did-finish-load', () => haUuTienStudio(window)); // a new page may be a new process
    const stopWarning = this.warnWhileLive(window);
    // The watch is stopped first, since it draws on this window. Clearing the field lets the next
    // moStudio build a new one.
    window.on('closed', () => {
      stopWarning();
      this.studioWindow = null;
      guarded('studio', () => reader.tiepTucDo('Đã đóng VZL Studio'));
    });
    guarded('studio', () => reader.tamDungDo('Đang mở VZL Studio'));
    // Comes after the listeners, so that the first load's redirects are checked and its end draws
    // the banner.
    load(window, ticketUrl);
    return true;
  }

  private phienStudio(): Session {
    // fromPartition gives the same session for the same name, so the listener is added once and
    // kept; adding it for each window would pile up handlers.
    this.session ??= session.fromPartition(PHAN_VUNG_STUDIO).on('will-download', (_event, item) =>
      item.setSaveDialogOptions({
        title: 'Lưu video — VZL Studio',
        defaultPath: join(app.getPath('downloads'), item.getFilename()),
      }),
    );
    return this.session;
  }

  /**
   * Two things draw the banner: a page change, which may have lost it, and a change of the live
   * state between two looks. The returned function ends only the looks.
   */
  private warnWhileLive(window: BrowserWindow): () => void {
    window.webContents.on('did-finish-load', () => this.veCanhBaoStudio(window));
    window.webContents.on('did-navigate-in-page', () => this.veCanhBaoStudio(window));
    let wasLive = this.dangLive();
    return every(this.setting.clock, LOOK_EVERY_MS, 'studio', () => {
      if (this.dangLive() === wasLive) return;
      // Both values are booleans and differ, so the flip gives the new state. From "connected" to
      // "waiting" nothing happens, as both are in LIVE; from "connected" to "disconnected" it
      // turns false and the banner goes at that look.
      wasLive = !wasLive;
      this.veCanhBaoStudio(window);
    });
  }

  private dangLive(): boolean {
    return LIVE.includes(this.setting.reader.getStatus().status);
  }

  /**
   * Can be repeated for the same state: the script adds a banner only if none is there, and
   * removing a missing one does nothing.
   */
  private veCanhBaoStudio(window: BrowserWindow): void {
    if (window.isDestroyed()) return;
    window.webContents.executeJavaScript(bannerScript(this.dangLive())).catch(() => {}); // the next load draws again
  }
}
