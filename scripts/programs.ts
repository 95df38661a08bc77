// The outside programs that the tests drive for real. On Debian, as root, what is missing is installed.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { findChrome } from '../app/server/chrome/find-chrome.ts';

export interface Program {
  name: string;
  isThere: () => boolean;
  /** The files that drive it: a test that imports one of them, however far off, cannot run without it. */
  drivers: readonly string[];
  /** Debian's packages that bring it. */
  packages: readonly string[];
  /** How to get it on other systems. */
  advice: string;
}

const LIVE_ROOM = 'tests/stand-ins/live-room.ts';
const MAC_SCRIPT = 'tests/pages/partner/mac-script.test.ts';

export function findProgram(name: string): string | null {
  const file = process.platform === 'win32' ? `${name}.exe` : name;
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  return folders.map(folder => join(folder, file)).find(path => existsSync(path)) ?? null;
}

/** The browser for everything but the pages of OBS. */
export const findBrowser = (): string | null => findChrome() ?? findProgram('chromium');

const onPath = (name: string, drivers: string[], packages = [name], advice = 'put it on the PATH') => ({
  name,
  isThere: () => findProgram(name) !== null,
  drivers,
  packages,
  advice,
});

export const PROGRAMS: readonly Program[] = [
  {
    name: 'Google Chrome',
    isThere: () => findBrowser() !== null,
    drivers: ['tests/support/browser.ts', LIVE_ROOM],
    // Without the font, emoji are boxes in every screenshot.
    packages: ['chromium', 'fonts-noto-color-emoji'],
    advice: 'install it, or name a Chromium in CHROME_PATH',
  },
  {
    name: 'a Unix system',
    isThere: () => process.platform !== 'win32',
    drivers: [
      // These write shell scripts.
      LIVE_ROOM,
      MAC_SCRIPT,
      'tests/desktop/mac-install.test.ts',
      'tests/desktop/tray.test.ts',
      'tests/scripts/on-windows.test.ts',
      // These send signals that a process on Windows cannot hear.
      'tests/desktop/app.test.ts',
      'tests/pages/honour/page.test.ts',
      'tests/server/core/server.test.ts',
      'tests/server/temple/routes.test.ts',
      'tests/whole-system/overlay-session.test.ts',
    ],
    packages: [],
    advice: 'run the tests on Linux or macOS too',
  },
  onPath('ffmpeg', ['tests/support/ffmpeg.ts']),
  onPath('openssl', [LIVE_ROOM, MAC_SCRIPT]),
  onPath('curl', [MAC_SCRIPT]),
  onPath('obs', ['tests/support/real-obs.ts'], ['obs-studio', 'obs-plugins'], 'its tests run on Linux only'),
  onPath('Xvfb', ['tests/support/real-obs.ts'], ['xvfb'], 'its tests run on Linux only'),
];

const findMissing = (): Program[] => PROGRAMS.filter(program => !program.isThere());

export const packagesOf = (programs: Program[]): string[] => programs.flatMap(({ packages }) => packages);

function aptGet(...args: string[]): boolean {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  return spawnSync('apt-get', ['-qq', ...args], { stdio: ['ignore', 'ignore', 'inherit'], env }).status === 0;
}

/** Installs what it can, and tells what is missing still. */
export function missingPrograms(): Program[] {
  const packages = packagesOf(findMissing());
  if (packages.length > 0 && process.getuid?.() === 0 && findProgram('apt-get')) {
    console.log(`Installing for the tests: ${packages.join(' ')}`);
    if (aptGet('update')) aptGet('install', '-y', '--no-install-recommends', ...packages);
  }
  return findMissing();
}
