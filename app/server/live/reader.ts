// The one link to a TikTok LIVE room: connects, notices every loss, retries on a fixed ladder, and waits
// for a streamer who is not live yet. Nobody watches its hidden Chrome, so it brings itself back.
import { EventEmitter } from 'node:events';
import { systemClock } from '../../common/clock.ts';
import { messageOf } from '../../common/message-of.ts';
import type { ReaderEvents, ReaderStatus, ReaderStatusName } from '../../types/live.ts';
import { type ChromeLauncher, chromeLauncher } from '../chrome/chrome-launcher.ts';
import { docCongTac, settings } from '../store/index.ts';
import { ghiSoQua } from './diagnostic-logs.ts';
import {
  LivePage,
  type LivePageListener,
  NoRoomError,
  PageNotLoadedError,
  SOCKET_LOST,
} from './live-page.ts';
import { LiveSession } from './live-session.ts';
import { carefulEmit } from './reader-emit.ts';
import { RoomMessages } from './room-messages.ts';
import { countingSleep } from './sleep-clock.ts';

const RETRY_DELAYS_MS = [3000, 5000, 10_000, 20_000, 30_000];
/** Every probe opens the real LIVE page; more often, and TikTok asks for a CAPTCHA. */
const LIVE_WATCH_INTERVAL_MS = 60_000;
const LONGEST_LINE_IN_LOG = 200;

const OVERTAKEN = 'Lần kết nối này đã dừng vì có thao tác mới hơn.';

type Page = Pick<LivePage, 'open' | 'startFrames' | 'settle' | 'close' | 'dataBlocks' | 'source'>;

export interface ReaderOptions {
  launcher?: ChromeLauncher;
  retryDelaysMs?: number[];
  createPage?: (listener: LivePageListener) => Page;
}

const inSeconds = (ms: number): number => Math.round(ms / 1000);

export class BrowserConnectionManager extends EventEmitter<ReaderEvents> {
  /** While true nothing is retried, watched or reported as lost. */
  stoppedByUser = true;
  /** Which LIVE it reads. */
  readonly live = new LiveSession({
    settings,
    clock: process.platform === 'linux' ? countingSleep(systemClock) : systemClock,
    onOver: over => this.announce('live-over', over),
  });
  private readonly launcher: ChromeLauncher;
  private readonly retryDelaysMs: number[];
  private readonly createPage: (listener: LivePageListener) => Page;
  private readonly announce = carefulEmit(this);
  private readonly messages: RoomMessages;
  private page: Page | null = null;
  private status: ReaderStatusName = 'idle';
  private error: string | null = null;
  /** The status is the decoder's error, while the connection itself stands. */
  private isUnreadable = false;
  private username: string | null = null;
  private retryTimer: NodeJS.Timeout | null = null;
  private retryIndex = 0;
  /** The last attempt could not even load the LIVE page. */
  private isLineDown = false;
  private watchTimer: NodeJS.Timeout | null = null;
  private watchSince = 0;
  private watchTries = 0;
  /** Set while the watch is paused; `canDoLai`: it must resume afterwards. */
  private doTamDung: { canDoLai: boolean } | null = null;

  constructor(options: ReaderOptions = {}) {
    super();
    this.launcher = options.launcher ?? chromeLauncher;
    this.retryDelaysMs = options.retryDelaysMs ?? RETRY_DELAYS_MS;
    this.createPage = options.createPage ?? (listener => new LivePage(listener, { launcher: this.launcher }));
    this.messages = new RoomMessages(this, {
      username: () => this.username,
      onError: error => {
        if (this.status !== 'connected') return;
        this.setStatus('error', messageOf(error));
        this.isUnreadable = true;
      },
      onRecovery: () => this.isUnreadable && this.setStatus('connected'),
    });
  }

  /**
   * Resolves once the room is connected. When it rejects, what follows (an error, a retry, the watch) has
   * been chosen already; the message is the user's. A later connect or disconnect overtakes this one.
   */
  async connect(username: string): Promise<void> {
    this.clearRetry();
    this.clearWatch();
    this.stoppedByUser = false;
    const previous = this.page;
    const page: Page = this.createPage(this.listenerFor(() => this.page === page));
    this.page = page;
    if (username !== this.username) this.messages.resetSession();
    else if (this.live.isOver) this.messages.endStreaks(); // nobody goes on with them in the next LIVE
    this.username = username;
    this.setStatus('connecting');
    await previous?.close();
    const failure = await this.open(page, username);
    // An overtaken page is closed once more, for what it opened after its first end.
    if (failure || this.page !== page) await page.close();
    if (this.page !== page) throw new Error(OVERTAKEN);
    if (failure) {
      this.page = null;
      this.afterFailure(failure);
      throw failure;
    }
    this.afterConnect(page, username);
    const { chromeHidden } = this.getStatus();
    await page.settle();
    if (this.getStatus().chromeHidden !== chromeHidden) this.announce('status', this.getStatus());
  }

  /** The user's own wish: stops everything, the app's Chrome included. */
  async disconnect(): Promise<void> {
    this.stoppedByUser = true;
    this.clearRetry();
    this.endWatch();
    this.retryIndex = 0;
    await this.teardownBrowser();
    if (!this.stoppedByUser) return; // a new connect came in meanwhile
    this.launcher.stop();
    this.setStatus('idle');
  }

  getStatus(): ReaderStatus {
    const source = this.page?.source ?? null;
    return {
      status: this.status,
      username: this.username,
      error: this.error,
      browserSource: source,
      chromeHidden: source === 'app-chrome' && this.launcher.hidden,
      retryInSeconds: this.retryTimer ? inSeconds(this.currentDelay() ?? 0) : null,
      watching: this.watchTimer !== null,
      watchTries: this.watchTries,
      watchSince: this.watchSince || null,
    };
  }

  /** Probes the room once a minute until it goes live. */
  startWatch(username: string | null, reason: string): void {
    if (!username) return;
    this.username = username;
    this.stoppedByUser = false;
    if (this.doTamDung) {
      this.doTamDung.canDoLai = true;
      if (this.status !== 'waiting') this.setStatus('waiting', this.pausedLine(reason));
      return;
    }
    this.clearRetry();
    this.clearWatch();
    if (!this.watchSince) {
      this.watchSince = Date.now();
      this.watchTries = 0;
    }
    this.armProbe();
    const minutes = Math.max(1, Math.round(LIVE_WATCH_INTERVAL_MS / 60_000));
    this.setStatus('waiting', `${reason} — đang chờ @${username} lên sóng, tự dò lại mỗi ${minutes} phút.`);
  }

  /** For the user who no longer wants to wait: the status must not go on promising probes. */
  stopWatch(): void {
    this.endWatch();
    if (this.status === 'waiting') this.setStatus('disconnected');
  }

  /** Holds the probes back; a connection that stands or is being made is left alone. */
  tamDungDo(lyDo: string): void {
    if (this.doTamDung) return;
    const canDoLai = this.status === 'waiting' && this.watchTimer !== null;
    this.doTamDung = { canDoLai };
    if (!canDoLai) return;
    this.clearWatch();
    this.setStatus('waiting', this.pausedLine(lyDo));
  }

  tiepTucDo(lyDo: string): void {
    const paused = this.doTamDung;
    if (!paused) return;
    this.doTamDung = null;
    const isResting = this.status === 'idle' || this.status === 'waiting';
    if (this.stoppedByUser || !docCongTac('auto_watch')) return;
    if (paused.canDoLai || isResting) this.startWatch(this.username, lyDo);
  }

  private pausedLine(reason: string): string {
    return `${reason} — tạm dừng dò @${this.username} lên sóng, đóng Studio sẽ dò lại.`;
  }

  private listenerFor(isCurrent: () => boolean): LivePageListener {
    return {
      frame: frame => {
        if (!isCurrent()) return;
        // The PC has slept: only a new connect tells whose LIVE it is by now.
        if (this.live.isOver) this.lost(SOCKET_LOST);
        this.live.conSong(); // also when nobody gives or likes
        this.messages.handleFrame(frame);
      },
      giftList: body => void (isCurrent() && this.messages.learnGiftList(body)),
      lost: reason => void (isCurrent() && this.lost(reason)),
    };
  }

  private async open(page: Page, username: string): Promise<Error | null> {
    if (this.page !== page) return null;
    try {
      await page.open(username);
      return null;
    } catch (error) {
      if (error instanceof NoRoomError) return error;
      const [line] = messageOf(error).split('\n'); // the browser client adds a log for developers
      return error instanceof PageNotLoadedError ? new PageNotLoadedError(line) : new Error(line);
    }
  }

  private afterConnect(page: Page, username: string): void {
    this.retryIndex = 0;
    this.endWatch();
    this.setStatus('connected');
    this.announce('session-start', this.live.start(username));
    page.startFrames();
    page
      .dataBlocks(['SIGI_STATE', '__UNIVERSAL_DATA_FOR_REHYDRATION__'])
      .then(texts => this.messages.docChuPhongTuTrang(username, texts))
      .catch(() => {}); // the room's owner also comes with the gifts
  }

  private afterFailure(failure: Error): void {
    if (failure instanceof NoRoomError && failure.needsLogin) {
      // Every further attempt would make TikTok more suspicious of the account.
      this.endWatch();
      this.retryIndex = 0;
      this.setStatus('error', failure.message);
    } else if (failure instanceof NoRoomError && docCongTac('auto_watch')) {
      this.startWatch(this.username, 'Chưa lên sóng');
    } else {
      this.climbLadder(failure instanceof PageNotLoadedError);
      this.scheduleRetry(failure.message, failure instanceof NoRoomError);
    }
  }

  /** A line that is down ends no ladder, and a room that can be asked again gets the whole of it. */
  private climbLadder(isLineDown: boolean): void {
    if (isLineDown) this.retryIndex = Math.min(this.retryIndex, this.retryDelaysMs.length - 1);
    else if (this.isLineDown) this.retryIndex = 0;
    this.isLineDown = isLineDown;
  }

  private lost(reason: string): void {
    if (this.stoppedByUser || (this.status !== 'connected' && !this.isUnreadable)) return;
    if (reason === SOCKET_LOST && !this.shouldRetry()) this.setStatus('disconnected');
    else this.scheduleRetry(reason);
  }

  private shouldRetry(): boolean {
    return !this.stoppedByUser && this.username !== null && docCongTac('auto_reconnect');
  }

  private currentDelay(): number | undefined {
    return this.retryDelaysMs[this.retryIndex];
  }

  private scheduleRetry(reason: string, isOffAir = false): void {
    this.clearRetry();
    const delay = this.currentDelay();
    if (!this.shouldRetry()) this.setStatus('error', reason);
    else if (delay === undefined) this.endLadder(reason);
    else {
      this.armRetry(delay, isOffAir);
      this.setStatus('reconnecting', `${reason} — tự kết nối lại sau ${inSeconds(delay)}s`);
    }
  }

  /** An ended LIVE is the usual cause, no error to report: the watch joins the next one by itself. */
  private endLadder(reason: string): void {
    this.retryIndex = 0;
    if (docCongTac('auto_watch')) this.startWatch(this.username, 'Buổi live đã kết thúc');
    else this.setStatus('disconnected', `${reason} — đã thử lại ${this.retryDelaysMs.length} lần, tạm dừng.`);
  }

  /** Off the air no gift is missed while the user logs in; the window would vanish in the middle of it. */
  private armRetry(delayMs: number, isOffAir: boolean): void {
    this.retryTimer = setTimeout(() => {
      if (isOffAir && this.launcher.isWithUser) return this.armRetry(delayMs, isOffAir);
      this.retryTimer = null;
      this.retryIndex++;
      this.connectAlone();
    }, delayMs);
  }

  private armProbe(): void {
    this.watchTimer = setTimeout(() => this.probe(), LIVE_WATCH_INTERVAL_MS);
  }

  private probe(): void {
    if (this.launcher.isWithUser) {
      this.armProbe(); // the window would vanish in the middle of the login
      return;
    }
    this.watchTimer = null;
    this.watchTries++;
    this.connectAlone();
  }

  /** Nobody waits for this one, and connect() has already chosen what follows a failure. */
  private connectAlone(): void {
    if (this.username) this.connect(this.username).catch(() => {});
  }

  private clearRetry(): void {
    if (this.retryTimer) clearTimeout(this.retryTimer);
    this.retryTimer = null;
  }

  private clearWatch(): void {
    if (this.watchTimer) clearTimeout(this.watchTimer);
    this.watchTimer = null;
  }

  private endWatch(): void {
    this.clearWatch();
    if (this.doTamDung) this.doTamDung.canDoLai = false;
    this.watchSince = 0;
    this.watchTries = 0;
  }

  private async teardownBrowser(): Promise<void> {
    const { page } = this;
    this.page = null;
    this.messages.resetSession();
    await page?.close();
  }

  private setStatus(status: ReaderStatusName, error: string | null = null): void {
    if (status !== this.status) {
      const loi = error ? { loi: error.slice(0, LONGEST_LINE_IN_LOG) } : {};
      ghiSoQua({ ketNoi: status, kenh: this.username, ...loi });
      if (status === 'connected') this.messages.resume();
    }
    this.status = status;
    this.isUnreadable = false;
    this.error = error;
    this.announce('status', this.getStatus());
  }
}

export const tiktokConnection = new BrowserConnectionManager();
