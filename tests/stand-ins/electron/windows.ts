// Windows that nobody sees, on screens that a test can unplug. Their pages are really asked of the server.
import { EventEmitter } from 'node:events';
import type { BrowserWindowConstructorOptions, Rectangle, WindowOpenHandlerResponse } from 'electron';
import { mayHappen } from './events.ts';

/**
 * The shared area in square pixels. A window 800 by 600 at x 1800, y 0 shares 120 × 600 = 72,000
 * with the screen below. Each side is held at zero, or two negative gaps would multiply to a
 * positive area.
 */
const overlap = (a: Rectangle, b: Rectangle): number =>
  Math.max(0, Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)) *
  Math.max(0, Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y));

export const screen = {
  workAreas: [{ x: 0, y: 0, width: 1920, height: 1040 }],
  // The sort is stable, so a window that touches no screen gets the first one. `workAreas` is read
  // at each call, so a test may replace it, but must leave at least one entry.
  getDisplayMatching: (bounds: Rectangle) => ({
    workArea: screen.workAreas.toSorted((a, b) => overlap(b, bounds) - overlap(a, bounds))[0]!,
  }),
};

class WebContents extends EventEmitter {
  /** Every address that was asked for, in order. */
  readonly loads: string[] = [];
  readonly scripts: string[] = [];
  status = 0;
  pid = 0;
  hasDevTools = false;
  private url = '';
  private loading: AbortController | null = null;
  private onOpen: ((details: { url: string }) => WindowOpenHandlerResponse) | undefined;

  async loadURL(url: string): Promise<void> {
    // Aborts the load still under way, whose promise then rejects without a 'did-finish-load'.
    this.stop();
    const loading = new AbortController();
    this.loading = loading;
    this.loads.push(url);
    try {
      const reply = await fetch(url, { signal: loading.signal, headers: { accept: 'text/html' } });
      await reply.arrayBuffer();
      // Set only after the whole body has arrived, with the address that redirects led to. A
      // failed load leaves the former address and status; an error status such as 404 still counts
      // as loaded.
      [this.url, this.status] = [reply.url, reply.status];
    } finally {
      // An aborted load gets here after its successor has set `loading`. Without the comparison it
      // would clear the newer controller, and `stop` could no longer reach that load.
      if (this.loading === loading) this.loading = null;
    }
    this.emit('did-finish-load');
  }

  stop = () => this.loading?.abort();
  reload = () => void this.loadURL(this.url).catch(() => {});
  getURL = () => this.url;
  isWaitingForResponse = () => this.loading !== null;
  getOSProcessId = () => this.pid;
  executeJavaScript = async (script: string) => void this.scripts.push(script);

  toggleDevTools(): void {
    this.hasDevTools = !this.hasDevTools;
  }

  setWindowOpenHandler(handler: typeof this.onOpen): void {
    this.onOpen = handler;
  }

  /** The page calls window.open. */
  askForWindow = (url: string) => this.onOpen?.({ url });

  /** The page follows a link; true when it was let. */
  async follow(url: string, how = 'will-navigate'): Promise<boolean> {
    const isAllowed = mayHappen(this, how, { url, isMainFrame: true });
    if (isAllowed) await this.loadURL(url);
    return isAllowed;
  }
}

/**
 * Membership is what makes a window alive: `isDestroyed` asks nothing else.
 */
const open = new Set<BrowserWindow>();
let focused: BrowserWindow | null = null;

/** Tells of each new window, and when the last one has gone. */
export const allWindows = new EventEmitter();

export class BrowserWindow extends EventEmitter {
  static getAllWindows = () => [...open];
  static getFocusedWindow = () => focused;

  readonly webContents = new WebContents();
  readonly options: BrowserWindowConstructorOptions;
  readonly state;
  private bounds: Rectangle;

  constructor(options: BrowserWindowConstructorOptions) {
    super();
    this.options = options;
    const {
      width = 800,
      height = 600,
      minWidth = 0,
      minHeight = 0,
      show = true,
      alwaysOnTop = false,
    } = options;
    this.bounds = { x: 0, y: 0, width, height };
    this.state = {
      visible: show,
      alwaysOnTop,
      minWidth,
      minHeight,
      minimized: false,
      maximized: false,
      fullScreen: false,
    };
    // Nobody can listen yet, so the 'move' and 'resize' from here go unheard. A window of 800 by
    // 600 lands at 560, 220 on the default screen.
    this.center();
    // Only the first finished load counts, and not if the window has gone by then.
    this.webContents.once('did-finish-load', () => this.isDestroyed() || this.emit('ready-to-show'));
    open.add(this);
    // Comes after `open.add`, so that listeners find the window in the list and may already change
    // it.
    allWindows.emit('opened', this);
  }

  /**
   * Every state setter passes through here and so throws once the window is destroyed. `moveTop`
   * and `removeMenu` pass an empty change just for that check.
   */
  private change(change: Partial<typeof this.state>): void {
    if (this.isDestroyed()) throw new TypeError('Object has been destroyed');
    Object.assign(this.state, change);
  }

  loadURL = (url: string) => this.webContents.loadURL(url);
  isDestroyed = () => !open.has(this);
  isVisible = () => this.state.visible;
  isMinimized = () => this.state.minimized;
  isMaximized = () => this.state.maximized;
  isFullScreen = () => this.state.fullScreen;
  show = () => this.change({ visible: true });
  hide = () => this.change({ visible: false });
  minimize = () => this.change({ minimized: true });
  restore = () => this.change({ minimized: false });
  maximize = () => this.change({ maximized: true });
  unmaximize = () => this.change({ maximized: false });
  setAlwaysOnTop = (alwaysOnTop: boolean) => this.change({ alwaysOnTop });
  setMinimumSize = (minWidth: number, minHeight: number) => this.change({ minWidth, minHeight });
  moveTop = () => this.change({});
  removeMenu = () => this.change({});
  getNormalBounds = () => this.bounds;
  /**
   * Maximized or in full screen, a window reports the work area of its screen, while `bounds`
   * keeps the size to go back to.
   */
  getBounds = () =>
    this.isMaximized() || this.isFullScreen() ? screen.getDisplayMatching(this.bounds).workArea : this.bounds;
  setSize = (width: number, height: number) => this.setBounds({ ...this.bounds, width, height });

  /** As on macOS: the way out takes time, and ends with the former bounds. */
  setFullScreen(fullScreen: boolean): void {
    const { bounds } = this;
    this.change({ fullScreen });
    if (fullScreen) return;
    // The bounds were taken at the call, so a `setBounds` made before this turn is overridden.
    setImmediate(() => {
      this.setBounds(bounds);
      this.emit('leave-full-screen');
    });
  }

  focus(): void {
    focused = this;
  }

  setBounds({ x, y, width, height }: Rectangle): void {
    const { minWidth, minHeight } = this.state;
    // The minimum wins over a smaller request, and both events follow even when nothing changed.
    this.bounds = { x, y, width: Math.max(width, minWidth), height: Math.max(height, minHeight) };
    this.emit('move');
    this.emit('resize');
  }

  center(): void {
    const area = screen.getDisplayMatching(this.bounds).workArea;
    const { width, height } = this.bounds;
    this.setBounds({
      x: area.x + (area.width - width) / 2,
      y: area.y + (area.height - height) / 2,
      width,
      height,
    });
  }

  close(): void {
    if (mayHappen(this, 'close')) this.destroy();
  }

  destroy(): void {
    // Removed first, so that 'closed' listeners see a destroyed window. The window's own event
    // comes before the one for all windows, which is sent only when none is left.
    open.delete(this);
    if (focused === this) focused = null;
    this.webContents.stop();
    this.emit('closed');
    if (open.size === 0) allWindows.emit('closed');
  }
}
