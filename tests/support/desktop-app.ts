// The desktop app as it ships, in a process of its own on the stand-in for its platform.
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { symlinkSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { holderOf } from '../../app/server/core/port.ts';
import { stageApp } from '../../scripts/desktop/stage.ts';
import type { Inside } from '../stand-ins/electron/register.ts';
import { endProcess } from './end-process.ts';
import { freePort } from './ports.ts';
import { temporaryFolder } from './temporary-folder.ts';
import { until } from './until.ts';

const ROOT = resolve(import.meta.dirname, '../..');
const STAND_IN = new URL('../stand-ins/electron/register.ts', import.meta.url).href;

/** An application folder of the test's own. */
export function stageForTest(): Promise<string> {
  const folder = temporaryFolder('desktop');
  symlinkSync(join(ROOT, 'node_modules'), join(folder, 'node_modules'), 'junction');
  return stageApp(join(folder, 'app'));
}

/** One machine with the app installed: its data and its port last from one run to the next. */
export class Installation {
  readonly appData = temporaryFolder('desktop');
  readonly userRoot = join(this.appData, 'Morvantine Live');
  readonly appDir: string;
  readonly port: number;
  readonly url: string;
  private readonly runs: DesktopRun[] = [];

  static on = async (appDir: string) => new Installation(appDir, await freePort());

  private constructor(appDir: string, port: number) {
    this.appDir = appDir;
    this.port = port;
    this.url = `http://127.0.0.1:${port}`;
  }

  launch(environment: NodeJS.ProcessEnv = {}, ...args: string[]): DesktopRun {
    const { HOST: _, VZL_USER_DATA: __, ...inherited } = process.env;
    const own = {
      STAND_IN_PACKAGED: '1',
      STAND_IN_APP_DATA: this.appData,
      PORT: String(this.port),
      CDP_PORT: '1',
    };
    const child = spawn(
      process.execPath,
      ['--import', STAND_IN, join(this.appDir, 'desktop/main.js'), ...args],
      {
        env: { ...inherited, ...own, ...environment },
        stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
      },
    );
    this.runs.push(new DesktopRun(child));
    return this.runs.at(-1)!;
  }

  /** Who answers on the port: "velmora", "giu-cho", or nobody. */
  holder = () => holderOf(this.port);

  /** Ends every run, and the placeholder that one of them has left. */
  async clear(): Promise<void> {
    await Promise.all(this.runs.map(run => run.kill()));
    if ((await this.holder()) === 'giu-cho') await fetch(`${this.url}/__vzl/nhuong`, { method: 'POST' });
  }
}

export class DesktopRun {
  output = '';
  readonly ended: Promise<unknown>;
  private readonly child: ChildProcess;

  constructor(child: ChildProcess) {
    this.child = child;
    this.ended = once(child, 'close');
    for (const stream of [child.stdout, child.stderr]) stream?.on('data', chunk => (this.output += chunk));
  }

  /** Resolves when the tray stands and every window has its page. */
  async started(): Promise<this> {
    await until(
      () =>
        this.inside(
          ({ Tray, BrowserWindow }) =>
            Tray.shown && BrowserWindow.getAllWindows().every(({ webContents }) => webContents.status),
        ),
      60_000,
    );
    return this;
  }

  /** Runs a function in the app's process. It sees nothing of the test but what it is given. */
  async inside<Result, Given = undefined>(
    look: (inside: Inside, given: Given) => Result,
    given?: Given,
  ): Promise<Awaited<Result>> {
    this.child.send({ source: String(look), given }, () => {});
    const gone = this.ended.then(() => [{ error: `the app has ended:\n${this.output}` }]);
    const [{ result, error }] = await Promise.race([once(this.child, 'message'), gone]);
    if (error) throw new Error(error);
    return result;
  }

  async quit(): Promise<void> {
    await this.inside(({ Tray }) => void setTimeout(() => Tray.shown!.menu.click('Thoát hẳn'), 20));
    await this.ended;
  }

  /** What `npm start` does on Windows when the user presses Ctrl+C. */
  async closeChannel(): Promise<void> {
    const exit = once(this.child, 'exit'); // after a disconnect no "close" comes
    this.child.disconnect();
    await exit;
  }

  kill = (): Promise<void> => endProcess(this.child, 'SIGKILL');
}
