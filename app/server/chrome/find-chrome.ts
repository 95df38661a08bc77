/*
 * Finds an installed Chrome by testing candidate paths on the disk in a fixed order: the
 * CHROME_PATH variable first, then the usual places of the running platform. The first path that
 * exists wins, and null says that none does.
 */
import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';

const MAC_CHROME = 'Applications/Google Chrome.app/Contents/MacOS/Google Chrome';

/** From the environment, so that a Windows on another drive and a per-user install are found too. */
function windowsCandidates(): string[] {
  const { PROGRAMFILES, 'PROGRAMFILES(X86)': programFilesX86, LOCALAPPDATA } = process.env;
  return [PROGRAMFILES, programFilesX86, LOCALAPPDATA, 'C:\\Program Files', 'C:\\Program Files (x86)']
    .filter(folder => folder !== undefined)
    .map(folder => join(folder, 'Google', 'Chrome', 'Application', 'chrome.exe'));
}

const CHROME_PATHS: { [Name in NodeJS.Platform]?: () => string[] } = {
  win32: windowsCandidates,
  darwin: () => [`/${MAC_CHROME}`, join(homedir(), MAC_CHROME)],
  linux: () => ['/usr/bin/google-chrome', '/usr/bin/google-chrome-stable', '/opt/google/chrome/chrome'],
};

export function findChrome(): string | null {
  // An unset CHROME_PATH becomes an empty text, which the search skips; a platform outside the
  // table, such as freebsd, adds no candidates.
  const candidates = [process.env['CHROME_PATH'] ?? '', ...(CHROME_PATHS[process.platform]?.() ?? [])];
  return candidates.find(path => path !== '' && existsSync(path)) ?? null;
}
