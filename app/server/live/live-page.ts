// One opened LIVE page in a real Chrome, with the frames of its room socket. A connect makes a new one.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, BrowserContext, CDPSession, Page, Response } from 'playwright-core';
import { systemClock } from '../../common/clock.ts';
import { messageOf } from '../../common/message-of.ts';
import type { ReaderStatus } from '../../types/live.ts';
import { type ChromeLauncher, chromeLauncher, DEFAULT_PORT } from '../chrome/chrome-launcher.ts';
import { attach } from '../chrome/in-chrome.ts';
import { inTime } from '../core/in-time.ts';
import { docCongTac } from '../store/index.ts';
import { hideChrome, trimBrowserLoad } from './quiet-chrome.ts';
import type { WebsocketFrame } from './room-messages.ts';
import { isLoginPage, isSomebodyElses, livePage } from './tiktok-addresses.ts';

const CDP_URL = process.env['CDP_URL'] || `http://127.0.0.1:${DEFAULT_PORT}`;

const SOCKET_WAIT_TIMEOUT_MS = 25_000;
const SOCKET_CHECK_MS = 300;
const IM_LANG_TOI_DA_MS = 90_000;
const CANH_IM_MOI_MS = 15_000;
/** Without memory for one more tab, Chrome answers and yet never opens it. */
const TAB_LIMIT_MS = 15_000;
/** A hung page answers no script; the room's messages come all the same. */
const SETTLE_LIMIT_MS = 15_000;
const CLOSE_LIMIT_MS = 3000;
/** Quitting Chrome closes the tab first; the grace lets the better reason win. */
const PAGE_CLOSE_GRACE_MS = 300;

export const SOCKET_LOST = 'Mất socket LIVE';
const CHROME_CLOSED = 'Chrome đã đóng';
const TAB_CLOSED = 'Tab đọc TikTok đã bị đóng';

/** The page opened, but no room socket came. */
export class NoRoomError extends Error {
  /** No retry heals this one: the user has to log in to TikTok. */
  readonly needsLogin: boolean;

  constructor(message: string, needsLogin: boolean) {
    super(message);
    this.needsLogin = needsLogin;
  }

  get notLive(): boolean {
    return !this.needsLogin;
  }
}

/** The LIVE page itself could not be loaded: the line is down, or something on the way answered in its place. */
export class PageNotLoadedError extends Error {}

export interface LivePageListener {
  frame(frame: WebsocketFrame): void;
  /** The body of the page's own gift list. */
  giftList(body: unknown): void;
  lost(reason: string): void;
}

export interface LivePageOptions {
  launcher?: ChromeLauncher;
  socketWaitMs?: number;
}

export class LivePage {
  source: ReaderStatus['browserSource'] = null;
  private readonly listener: LivePageListener;
  private readonly launcher: ChromeLauncher;
  private readonly socketWaitMs: number;
  private browser: Browser | null = null;
  private page: Page | null = null;
  private session: CDPSession | null = null;
  /** A gift that comes before the session has begun would be cleared away with the last one. */
  private heldFrames: WebsocketFrame[] | null = [];
  /** DevTools request ids of the page's open room sockets. */
  private readonly webcastSockets = new Set<string>();
  private roomEntryStatus = 0;
  private lucTinCuoi = 0;
  private canhIm: NodeJS.Timeout | undefined;
  private closed = false;

  constructor(listener: LivePageListener, options: LivePageOptions = {}) {
    this.listener = listener;
    this.launcher = options.launcher ?? chromeLauncher;
    this.socketWaitMs = options.socketWaitMs ?? SOCKET_WAIT_TIMEOUT_MS;
  }

  /** Resolves once the room's socket is open. After a failure the caller closes the page. */
  async open(username: string): Promise<void> {
    const page = await this.openBrowser();
    if (this.closed) throw new Error(TAB_CLOSED);
    page.on('response', response => void this.readResponse(response));
    page.on('framenavigated', frame => {
      if (frame === page.mainFrame() && isSomebodyElses(frame.url(), username)) this.leaveRoom();
    });
    await loadLivePage(page, username);
    if (!(await this.waitForWebcastSocket())) throw this.explainNoSocket(page.url());
    this.watchForLoss(page);
  }

  /** Hands over the frames that came since the socket opened, and from now on each as it comes. */
  startFrames(): void {
    const held = this.heldFrames ?? [];
    this.heldFrames = null;
    for (const frame of held) this.listener.frame(frame);
  }

  /** Puts the app's Chrome out of sight and lightens its load. Only now, so that it can fail no connect. */
  async settle(): Promise<void> {
    if (this.source !== 'app-chrome' || !this.page || !this.session) return;
    await inTime(SETTLE_LIMIT_MS, this.quieten(this.page, this.session)).catch(() => {});
  }

  /** Leaves Chrome itself running, the app's own too. May be called again for what opened meanwhile. */
  async close(): Promise<void> {
    this.closed = true;
    clearInterval(this.canhIm);
    this.webcastSockets.clear();
    this.source = null;
    await this.detach();
  }

  /** The texts of the page's elements with these ids, "" for a missing one. */
  async dataBlocks(ids: string[]): Promise<string[]> {
    if (!this.page) return [];
    return readDataBlocks(this.page, ids);
  }

  private async openBrowser(): Promise<Page> {
    const hidden = docCongTac('chrome_hidden');
    const running = (await this.launcher.answers()) ? await this.attachOverCdp() : null;
    const page = running ?? (await this.startAndAttach(hidden));
    this.source = this.launcher.owns ? 'app-chrome' : 'user-chrome';
    // Before the stream shows: a Chrome that already ran may be visible since the TikTok login.
    if (this.source === 'app-chrome' && hidden) await this.launcher.applyVisibility(true);
    return page;
  }

  private async startAndAttach(hidden: boolean): Promise<Page> {
    if (this.closed) throw new Error(TAB_CLOSED); // a disconnect may just have stopped the Chrome that answered
    await this.launcher.ensure({ hidden });
    // It has just answered. Asked again at once, a busy machine's Chrome may be too slow and would be stopped.
    const page = await this.attachOverCdp();
    if (page) return page;
    if (!this.closed) this.launcher.stop(); // if it is ours, the next attempt starts a healthy one
    throw new Error('Chrome đã mở nhưng không gắn được phiên gỡ lỗi. Đóng hết Chrome rồi thử lại.');
  }

  private async attachOverCdp(): Promise<Page | null> {
    try {
      const { browser, context } = await attach(CDP_URL);
      this.browser = browser;
      return await inTime(TAB_LIMIT_MS, this.openTab(context));
    } catch {
      await this.detach();
      return null;
    }
  }

  private async openTab(context: BrowserContext): Promise<Page> {
    const page = await context.newPage();
    this.page = page;
    const session = await context.newCDPSession(page);
    this.session = session;
    this.captureSocket(session);
    await session.send('Network.enable');
    await session.send('Page.enable');
    return page;
  }

  private async detach(): Promise<void> {
    const { page, browser } = this;
    this.page = this.browser = null;
    const detached = async () => {
      await page?.close().catch(() => {});
      await browser?.close().catch(() => {});
    };
    // A Chrome that hangs must not hold up the retry that replaces it.
    await inTime(CLOSE_LIMIT_MS, detached()).catch(() => {});
  }

  private captureSocket(session: CDPSession): void {
    session.on('Network.webSocketCreated', ({ requestId, url }) => {
      if (url.includes('webcast') && !this.closed) this.webcastSockets.add(requestId);
    });
    session.on('Network.webSocketFrameReceived', ({ requestId, response }) => {
      if (!this.webcastSockets.has(requestId)) return;
      this.lucTinCuoi = systemClock.steady();
      if (this.heldFrames) this.heldFrames.push(response);
      else this.listener.frame(response);
    });
    session.on('Network.webSocketClosed', ({ requestId }) => {
      if (this.webcastSockets.delete(requestId) && this.webcastSockets.size === 0) this.lost(SOCKET_LOST);
    });
    session.on('Page.frameNavigated', ({ frame }) => {
      if (!frame.parentId && this.webcastSockets.size > 0) void this.followReload();
    });
  }

  /** A page that loads anew takes its sockets along, and nothing reports them as closed. */
  private async followReload(): Promise<void> {
    this.webcastSockets.clear();
    if (await this.waitForWebcastSocket()) await this.settle();
    else this.lost(SOCKET_LOST);
  }

  /** After the end of a LIVE, TikTok leads its viewers on to another streamer's, whose gifts are not ours. */
  private leaveRoom(): void {
    this.lost(SOCKET_LOST);
    this.closed = true;
    this.webcastSockets.clear();
  }

  private async readResponse(response: Response): Promise<void> {
    const url = response.url();
    if (url.includes('/webcast/room/enter')) this.roomEntryStatus = response.status();
    if (!url.includes('/webcast/gift/list') || response.status() !== 200) return;
    const body: unknown = await response.json().catch(() => null);
    if (body && !this.closed) this.listener.giftList(body);
  }

  private async waitForWebcastSocket(): Promise<boolean> {
    const end = systemClock.steady() + this.socketWaitMs;
    while (this.webcastSockets.size === 0) {
      if (this.closed || systemClock.steady() > end) return false;
      await sleep(SOCKET_CHECK_MS);
    }
    return true;
  }

  private explainNoSocket(address: string): NoRoomError {
    if (this.roomEntryStatus === 403) {
      return new NoRoomError(
        'TikTok từ chối vào phòng LIVE (403). Bấm "Đăng nhập TikTok" để đăng nhập lại cho Chrome của app.',
        true,
      );
    }
    if (isLoginPage(address)) {
      return new NoRoomError(
        'Phiên đăng nhập TikTok đã hết hạn. Bấm "Đăng nhập TikTok" để đăng nhập lại.',
        true,
      );
    }
    return new NoRoomError(
      'Không phát hiện WebSocket LIVE. Kiểm tra username, hoặc streamer hiện không live.',
      false,
    );
  }

  private async quieten(page: Page, session: CDPSession): Promise<void> {
    if (docCongTac('chrome_hidden')) await hideChrome(this.launcher, session);
    await trimBrowserLoad(page);
  }

  private lost(reason: string): void {
    if (!this.closed) this.listener.lost(reason);
  }

  private watchForLoss(page: Page): void {
    this.browser?.on('disconnected', () => this.lost(CHROME_CLOSED));
    page.on('close', () => setTimeout(() => this.lost(TAB_CLOSED), PAGE_CLOSE_GRACE_MS));
    page.on('crash', () => this.lost('Tab đọc TikTok bị sập'));
    this.lucTinCuoi = systemClock.steady();
    this.canhIm = setInterval(() => this.checkSilence(), CANH_IM_MOI_MS).unref();
  }

  /** A hung page or a moved room keeps its socket open and says nothing: no close event ever comes. */
  private checkSilence(): void {
    const silenceMs = systemClock.steady() - this.lucTinCuoi;
    if (silenceMs > IM_LANG_TOI_DA_MS) {
      this.lost(`Không nhận được tin TikTok ${Math.round(silenceMs / 1000)} giây`);
    }
  }
}

async function loadLivePage(page: Page, username: string): Promise<void> {
  const response = await page.goto(livePage(username), { waitUntil: 'domcontentloaded' }).catch(error => {
    throw new PageNotLoadedError(messageOf(error));
  });
  const status = response?.status() ?? 200;
  if (status >= 500) throw new PageNotLoadedError(`Trang LIVE không tải được (${status})`);
}

const READ_TEXT = '(ids) => ids.map(id => document.getElementById(id)?.textContent ?? "")';

/** The texts of a page's elements with these ids, "" for a missing one. */
export const readDataBlocks = (page: Page, ids: string[]): Promise<string[]> =>
  page.evaluate(`(${READ_TEXT})(${JSON.stringify(ids)})`);
