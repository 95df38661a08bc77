// The private Chrome profile that keeps the TikTok login. The user's everyday profile is never touched.
import { existsSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { DATA_DIR } from '../core/paths.ts';

export const PROFILE_DIR = join(DATA_DIR, 'chrome-profile');

/** A command line comes as one text, in which a path may hold blanks: ours ends at a quote or the next switch. */
export const namesPrivateProfile = (commandLine: string): boolean =>
  /--user-data-dir="?(.*?)("| --|$)/.exec(commandLine)?.[1] === PROFILE_DIR;

/** Chrome keeps its cookies in the first folder on Windows, in the second on Linux. */
const COOKIE_FOLDERS = [join(PROFILE_DIR, 'Default', 'Network'), join(PROFILE_DIR, 'Default')];
const COOKIE_FILES = ['Cookies', 'Cookies-journal', 'Cookies-wal', 'Cookies-shm'];

/** Tells a fresh install from one whose profile may hold a login, without starting Chrome. */
export const profileHasBeenUsed = (): boolean =>
  COOKIE_FOLDERS.some(folder => existsSync(join(folder, 'Cookies')));

function tryToDelete(path: string): boolean {
  try {
    rmSync(path);
    return true;
  } catch {
    return false; // Chrome still holds it; the caller learns that from `stillThere`
  }
}

/** Only for a stopped Chrome: it was killed, so cookies cleared in memory may still lie on the disk. */
export function clearProfileCookies(): { removed: number; stillThere: boolean } {
  const stored = COOKIE_FOLDERS.flatMap(folder => COOKIE_FILES.map(file => join(folder, file))).filter(
    existsSync,
  );
  const removed = stored.filter(tryToDelete).length;
  return { removed, stillThere: profileHasBeenUsed() };
}
