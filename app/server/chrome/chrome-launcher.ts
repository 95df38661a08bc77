// Finds Google Chrome, starts it as an ordinary process with a profile of the app's own, and stops it.
// TikTok refuses its LIVE rooms to a browser with automation flags, so no automation tool may start it.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as sleep } from 'node:timers/promises';
import type { ConnectionInfo } from '../../types/live.ts';
import { type CommandRunner, chayLenh } from '../core/chay-lenh.ts';
// Also brings the variables of the .env file into the environment.
import '../core/config.ts';
import { inTime } from '../core/in-time.ts';
import { ensureDir } from '../core/paths.ts';
import { chongNgu } from './chong-ngu-mac.ts';
import { PROFILE_DIR } from './chrome-profile.ts';
import { AppWindows } from './chrome-windows.ts';
import { findChrome } from './find-chrome.ts';

export const DEFAULT_PORT = Number(process.env['CDP_PORT']) || 9222;

const ANSWER_LIMIT_MS = 800;
const START_LIMIT_MS = 20_000;
const START_CHECK_MS = 300;
/** How long our own Chrome may take to answer or to go: the machine may be busy streaming. */
const PATIENCE_MS = 5000;
/** After that a login that nobody has completed counts as given up. */
const LOGIN_TIME_MS = 3 * 60_000;

const NO_CHROME =
  'Không tìm thấy Google Chrome trên máy. Cài Chrome, hoặc đặt biến môi trường CHROME_PATH trỏ tới file chạy của Chrome.';
const NO_ANSWER = 'Chrome đã mở nhưng không phản hồi cổng gỡ lỗi. Thử lại, hoặc đóng hết Chrome rồi thử lại.';
const STOPPED = 'Chrome đã bị dừng trong lúc đang mở.';

/** What a DevTools endpoint says of itself, or null when none answers. */
export async function cdpVersion(port: number, timeoutMs = ANSWER_LIMIT_MS): Promise<unknown> {
  try {
    const signal = AbortSignal.timeout(timeoutMs);
    const answer = await fetch(`http://127.0.0.1:${port}/json/version`, { signal });
    return answer.ok ? await answer.json() : null;
  } catch {
    return null;
  }
}

const isCdpUp = async (port = DEFAULT_PORT): Promise<boolean> => Boolean(await cdpVersion(port));

export interface ChromeStart {
  port?: number;
  hidden?: boolean;
  /** The first page. */
  url?: string | undefined;
}

interface System {
  platform?: NodeJS.Platform;
  run?: CommandRunner;
  patienceMs?: number;
}

const isRunning = (child: ChildProcess): boolean => child.exitCode === null && child.signalCode === null;

/** A Chrome that hangs does not hear the polite signal. */
async function untilGone(child: ChildProcess, patienceMs: number): Promise<void> {
  const exit = once(child, 'exit');
  const waitForExit = () => inTime(patienceMs, exit).catch(() => {});
  await waitForExit();
  if (!isRunning(child)) return;
  child.kill('SIGKILL');
  await waitForExit();
}

export class ChromeLauncher {
  port = DEFAULT_PORT;
  /** Whether the app's Chrome is out of sight, as far as anyone knows. */
  hidden = false;
  readonly profileDir = PROFILE_DIR;
  private child: ChildProcess | null = null;
  private readonly platform: NodeJS.Platform;
  private readonly run: CommandRunner;
  private readonly windows: AppWindows;
  private readonly patienceMs: number;
  /** Settles when the last ensure() has ended: two at a time would start two rivals for one profile. */
  private starting: Promise<unknown> = Promise.resolve();
  /** Settles when the last Chrome that was stopped is gone; until then its port still answers. */
  private leaving: Promise<unknown> = Promise.resolve();
  private stops = 0;
  private withUserUntil = 0;

  constructor({ platform = process.platform, run = chayLenh, patienceMs = PATIENCE_MS }: System = {}) {
    this.platform = platform;
    this.run = run;
    this.windows = new AppWindows(platform, run);
    this.patienceMs = patienceMs;
  }

  /** True for a Chrome that this launcher started and that still runs; only such a one is hidden or stopped. */
  get owns(): boolean {
    return this.child !== null && isRunning(this.child);
  }

  get pid(): number | null {
    return (this.owns && this.child?.pid) || null;
  }

  /** Whether a Chrome that can be attached to answers on the port. */
  async answers(port = DEFAULT_PORT): Promise<boolean> {
    await this.leaving;
    return isCdpUp(port);
  }

  /** Starts Chrome unless something answers on the port already; that one is left as it is. */
  ensure(start: ChromeStart = {}): Promise<{ started: boolean; owned: boolean; port: number }> {
    const { stops } = this;
    const turn = this.starting.then(() => this.startUnlessRunning(start, stops));
    this.starting = turn.catch(() => {}); // the caller hears of the failure, the next start does not
    return turn;
  }

  /** Until this has settled no Chrome is started, and none that answers is taken for one to work with. */
  waitFor(work: Promise<unknown>): void {
    this.starting = Promise.allSettled([this.starting, work]);
  }

  private async startUnlessRunning({ port = DEFAULT_PORT, hidden = true, url }: ChromeStart, stops: number) {
    this.port = port;
    if ((await this.answers(port)) || (await this.ownAnswersLate(port))) {
      return { started: false, owned: this.owns, port };
    }
    const path = findChrome();
    if (!path) throw new Error(NO_CHROME);
    ensureDir(PROFILE_DIR);
    if (this.platform === 'darwin') await chongNgu.tatNguChoChrome(path);
    if (stops !== this.stops) throw new Error(STOPPED);

    const child = await this.spawnChrome(path, this.argsFor({ port, hidden, url }), hidden);
    if (!(await this.waitForCdp(child, port, START_LIMIT_MS))) {
      if (this.child === child) this.stop();
      throw new Error(NO_ANSWER);
    }
    this.hidden = hidden;
    if (hidden) await this.tryHideApp();
    return { started: true, owned: true, port };
  }

  /** A Chrome of ours that hangs is ended, since it holds the profile that the next one needs. */
  private async ownAnswersLate(port: number): Promise<boolean> {
    if (!this.child || !this.owns) return false;
    if (await this.waitForCdp(this.child, port, this.patienceMs)) return true;
    await this.endProcess();
    return false;
  }

  private async spawnChrome(path: string, args: string[], hidden: boolean): Promise<ChildProcess> {
    const child = spawn(path, args, { stdio: 'ignore', windowsHide: hidden });
    this.child = child;
    child.unref(); // it keeps no server alive
    // A Chrome that was stopped reports its end late, when another may already have taken its place.
    const forget = () => {
      if (this.child !== child) return;
      this.child = null;
      this.hidden = false;
    };
    child.on('exit', forget).on('error', forget);
    await once(child, 'spawn').catch(error => {
      throw new Error(`Không mở được Chrome: ${error.message}`);
    });
    return child;
  }

  private async waitForCdp(child: ChildProcess, port: number, timeoutMs: number): Promise<boolean> {
    const end = performance.now() + timeoutMs;
    while (isRunning(child) && performance.now() < end) {
      if (await isCdpUp(port)) return true;
      await sleep(START_CHECK_MS);
    }
    return false;
  }

  argsFor({ port = DEFAULT_PORT, hidden = true, url = 'about:blank' }: ChromeStart): string[] {
    return [
      `--remote-debugging-port=${port}`,
      `--user-data-dir=${PROFILE_DIR}`,
      '--remote-allow-origins=*',
      '--no-first-run',
      '--no-default-browser-check',
      '--hide-crash-restore-bubble',
      // Nobody listens to this browser, and its player rebuilds every video element that a page script mutes.
      '--mute-audio',
      // The timers of a hidden window would be throttled so hard that the room's socket stalls.
      '--disable-background-timer-throttling',
      '--disable-backgrounding-occluded-windows',
      '--disable-renderer-backgrounding',
      ...(hidden && this.platform !== 'darwin' ? ['--window-position=-32000,-32000'] : []),
      url,
    ];
  }

  async tryHideApp(): Promise<boolean> {
    return this.windows.setAppVisible(this.pid, false);
  }

  /** Whether the window was brought back for the user, who is likely to be logging in there. */
  get isWithUser(): boolean {
    return this.owns && performance.now() < this.withUserUntil;
  }

  /** Brings the app's Chrome back on the screen. */
  async reveal(): Promise<boolean> {
    if (!this.owns) return false;
    this.hidden = false;
    this.withUserUntil = performance.now() + LOGIN_TIME_MS;
    return this.windows.reveal(this.pid);
  }

  /** The user has no more use for the window that was brought back. */
  leaveToApp(): void {
    this.withUserUntil = 0;
  }

  async applyVisibility(hidden: boolean): Promise<boolean> {
    if (hidden) this.leaveToApp();
    const done = await this.windows.setAppVisible(this.pid, !hidden);
    if (done) this.hidden = hidden;
    return done;
  }

  /** Stops the Chrome that this launcher started. At process exit `run` must be one that blocks. */
  stop(run = this.run): void {
    this.stops++;
    void this.endProcess(run);
  }

  /** Sends the signal before it returns; resolves when the process is gone. */
  private endProcess(run = this.run): Promise<unknown> {
    const { child, pid } = this;
    this.child = null;
    this.hidden = false;
    if (!child || !isRunning(child)) return this.leaving;
    this.leaving = untilGone(child, this.patienceMs);
    // Without its whole tree killed, Chrome's helpers keep the profile locked and the next start fails.
    if (this.platform === 'win32' && pid) void run('taskkill', ['/pid', String(pid), '/T', '/F']);
    else child.kill('SIGTERM');
    return this.leaving;
  }

  status(): Pick<ConnectionInfo['chrome'], 'chromePath' | 'owned' | 'hidden' | 'port' | 'profileDir'> {
    return {
      chromePath: findChrome(),
      owned: this.owns,
      hidden: this.owns && this.hidden,
      port: this.port,
      profileDir: this.profileDir,
    };
  }
}

export const chromeLauncher = new ChromeLauncher();
