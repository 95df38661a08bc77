// The application: its folders, the lock, login items, and the order in which it quits.
// STAND_IN_APP_DATA names the system's folder for applications' data; STAND_IN_PACKAGED=1 plays an installed copy.
import { EventEmitter } from 'node:events';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { findPackageJSON } from 'node:module';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { mayHappen } from './events.ts';
import { allWindows, BrowserWindow } from './windows.ts';

const manifestFile = findPackageJSON(pathToFileURL(process.argv[1]!))!;
const manifest = JSON.parse(readFileSync(manifestFile, 'utf8'));
const appData = process.env['STAND_IN_APP_DATA'] ?? tmpdir();

/** The copy that holds the lock hears of a second start by this signal. */
const SECOND_START = 'SIGUSR2';

function tellHolder(lock: string): boolean {
  try {
    return existsSync(lock) && process.kill(Number(readFileSync(lock, 'utf8')), SECOND_START);
  } catch {
    return false; // it was killed and left its lock
  }
}

class App extends EventEmitter {
  readonly name: string = manifest.productName ?? manifest.name;
  isPackaged = process.env['STAND_IN_PACKAGED'] === '1';
  /** The arguments of the login item; null without one. */
  loginItem: string[] | null = null;
  wasOpenedAtLogin = false;
  userModelId = '';
  /** A test that runs in this process puts something else here. */
  exit: () => void = () => process.exit(0);
  private isQuitting = false;
  private readonly paths = new Map([
    ['appData', appData],
    ['userData', join(appData, this.name)],
    ['downloads', join(appData, 'Downloads')],
  ]);

  constructor() {
    super();
    allWindows.on('opened', window => this.emit('browser-window-created', {}, window));
    allWindows.on('closed', () => this.isQuitting || this.emit('window-all-closed') || this.quit());
  }

  getVersion = (): string => manifest.version;
  getPath = (name: string) => this.paths.get(name);
  setPath = (name: string, path: string) => this.paths.set(name, path);
  setAppUserModelId = (id: string) => (this.userModelId = id);
  whenReady = () => nextTurn();

  requestSingleInstanceLock(): boolean {
    const lock = join(this.getPath('userData')!, 'SingletonLock');
    if (tellHolder(lock)) return false;
    process.on(SECOND_START, () => this.emit('second-instance'));
    process.on('exit', () => rmSync(lock, { force: true }));
    mkdirSync(dirname(lock), { recursive: true });
    writeFileSync(lock, String(process.pid));
    return true;
  }

  getLoginItemSettings = ({ args = [] }: { args?: string[] } = {}) => ({
    openAtLogin: this.loginItem?.join() === args.join(),
    wasOpenedAtLogin: this.wasOpenedAtLogin,
  });

  setLoginItemSettings({ openAtLogin, args = [] }: { openAtLogin: boolean; args?: string[] }): void {
    this.loginItem = openAtLogin ? args : null;
  }

  /** Any listener, and any window that does not close, calls the quit off. */
  quit(): void {
    if (this.isQuitting || !mayHappen(this, 'before-quit')) return;
    this.isQuitting = true;
    setImmediate(() => {
      for (const window of BrowserWindow.getAllWindows()) window.close();
      this.isQuitting = BrowserWindow.getAllWindows().length === 0 && mayHappen(this, 'will-quit');
      if (!this.isQuitting) return;
      this.emit('quit', {}, 0);
      this.exit();
    });
  }
}

export const app = new App();
