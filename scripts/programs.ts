// The outside programs that the tests drive for real. On Debian, as root, what is missing is installed.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Without it emoji are boxes in every screenshot. Other systems bring their own. */
const EMOJI_FONT = 'an emoji font';

/** Program → Debian packages that bring it. */
const NEEDED = {
  chromium: ['chromium'],
  ffmpeg: ['ffmpeg'],
  obs: ['obs-studio', 'obs-plugins'],
  Xvfb: ['xvfb'],
  openssl: ['openssl'],
  [EMOJI_FONT]: ['fonts-noto-color-emoji'],
} as const;

export function findProgram(name: string): string | null {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  return folders.map(folder => join(folder, name)).find(path => existsSync(path)) ?? null;
}

function hasEmojiFont(): boolean {
  if (process.platform !== 'linux') return true;
  return Boolean(spawnSync('fc-list', [':charset=1f339'], { encoding: 'utf8' }).stdout?.includes('Emoji'));
}

function isThere(name: string): boolean {
  if (name === EMOJI_FONT) return hasEmojiFont();
  return findProgram(name) !== null || (name === 'chromium' && Boolean(process.env['CHROME_PATH']));
}

function aptGet(...args: string[]): boolean {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  return spawnSync('apt-get', ['-qq', ...args], { stdio: ['ignore', 'ignore', 'inherit'], env }).status === 0;
}

export function ensurePrograms(): void {
  const missing = Object.entries(NEEDED).filter(([name]) => !isThere(name));
  if (missing.length === 0) return;
  const packages = missing.flatMap(([, names]) => names);
  const canInstall = process.getuid?.() === 0 && findProgram('apt-get') !== null;
  if (canInstall) {
    console.log(`Installing for the tests: ${packages.join(' ')}`);
    if (aptGet('update') && aptGet('install', '-y', '--no-install-recommends', ...packages)) return;
  }
  console.error(
    `The tests need ${missing.map(([name]) => name).join(', ')} on the PATH (on Debian: apt-get install ${packages.join(' ')}).`,
  );
  process.exit(1);
}
