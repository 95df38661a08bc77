// The real OBS Studio on a screen of its own, with three scenes and its websocket server on a free port.
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Readable } from 'node:stream';
import { text } from 'node:stream/consumers';
import { endProcess } from './end-process.ts';
import { freePort } from './ports.ts';

const SCENES = ['Chính', 'Game', 'Nghỉ'];

const globalSettings = (port: number, password: string) => `[General]
FirstRun=true

[OBSWebSocket]
FirstLoad=false
ServerEnabled=true
ServerPort=${port}
AuthRequired=true
ServerPassword=${password}
`;

const sceneCollection = {
  name: 'Untitled',
  current_scene: SCENES[0],
  current_program_scene: SCENES[0],
  scene_order: SCENES.map(name => ({ name })),
  sources: SCENES.map(name => ({ id: 'scene', name, settings: { items: [] } })),
};

/** Starts a virtual screen, which picks a free number itself and tells it. */
async function startScreen(): Promise<{ screen: ChildProcess; display: string }> {
  const options = ['-displayfd', '3', '-screen', '0', '1280x720x24', '-nolisten', 'tcp'];
  const screen = spawn('Xvfb', options, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
  // To its end: the number comes in two pieces, and the screen dies when nobody takes the second.
  const number = await text(screen.stdio[3] as Readable);
  return { screen, display: `:${number.trim()}` };
}

export class RealObs {
  readonly password = 'mật khẩu thật';
  readonly port: number;
  private readonly home = mkdtempSync(join(tmpdir(), 'velmora-obs-'));
  private readonly screen: ChildProcess;
  private readonly env: NodeJS.ProcessEnv;
  private obs: ChildProcess | undefined;

  private constructor(port: number, screen: ChildProcess, display: string) {
    this.port = port;
    this.screen = screen;
    const config = join(this.home, '.config');
    this.env = {
      ...process.env,
      HOME: this.home,
      XDG_CONFIG_HOME: config,
      XDG_RUNTIME_DIR: this.home,
      DISPLAY: display,
      LIBGL_ALWAYS_SOFTWARE: '1',
    };
    const folder = join(config, 'obs-studio');
    mkdirSync(join(folder, 'basic/scenes'), { recursive: true });
    writeFileSync(join(folder, 'global.ini'), globalSettings(port, this.password));
    writeFileSync(join(folder, 'basic/scenes/Untitled.json'), JSON.stringify(sceneCollection));
  }

  static async prepare(): Promise<RealObs> {
    const { screen, display } = await startScreen();
    return new RealObs(await freePort(), screen, display);
  }

  /** OBS answers some seconds later. */
  start(): void {
    const options = ['--multi', '--disable-updater', '--disable-missing-files-check'];
    this.obs = spawn('obs', options, { env: this.env, stdio: 'ignore' });
  }

  async quit(): Promise<void> {
    await endProcess(this.obs);
  }

  async remove(): Promise<void> {
    await this.quit();
    await endProcess(this.screen);
    rmSync(this.home, { recursive: true, force: true, maxRetries: 3 });
  }
}
