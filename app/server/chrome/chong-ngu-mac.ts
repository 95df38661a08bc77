// macOS puts an app without visible windows to sleep: in mid-show, with OBS in front, gift messages would
// come late or never. This keeps the app and the reader's Chrome awake. Other systems need nothing.
import { goiAppCua } from '../../common/mac-bundle.ts';
import { CAN_THUC } from '../../common/reader-states.ts';
import type { ReaderStatusName } from '../../types/live.ts';
import { type CommandRunner, chayLenh } from '../core/chay-lenh.ts';
import { type DesktopShell, taiElectron } from '../core/desktop-shell.ts';

const NO_NAP = 'NSAppSleepDisabled';

interface Dependencies {
  electron?: DesktopShell | null;
  nenTang?: NodeJS.Platform;
  chay?: CommandRunner;
}

/** The shell's calls fail when the system refuses them; the show goes on without. */
function quietly<Result>(call: () => Result): Result | undefined {
  try {
    return call();
  } catch {
    return undefined;
  }
}

/** The system's promise not to suspend the app. */
function suspensionLock(blocker: DesktopShell['powerSaveBlocker']) {
  let id: number | null = null;
  /** The system may have dropped it. */
  const stands = () => id !== null && quietly(() => blocker?.isStarted(id ?? -1)) === true;
  return {
    get isHeld(): boolean {
      return id !== null;
    },
    hold(): void {
      if (!stands()) id = quietly(() => blocker?.start('prevent-app-suspension')) ?? id;
    },
    release(): void {
      if (stands()) quietly(() => blocker?.stop(id ?? -1));
      id = null;
    },
  };
}

export function taoChongNgu({
  electron = taiElectron(),
  nenTang = process.platform,
  chay = chayLenh,
}: Dependencies = {}) {
  const isMac = nenTang === 'darwin';
  const blocker = electron?.powerSaveBlocker;
  const lock = suspensionLock(blocker);
  const daGhiBundle = new Set<string>();
  let daGhiApp = false;

  /** Counts from the app's next start. */
  function keepAppFromNapping(): void {
    if (daGhiApp || !electron?.systemPreferences) return;
    daGhiApp = true;
    quietly(() => electron.systemPreferences?.setUserDefault(NO_NAP, 'boolean', true));
  }

  return {
    /** Follows the reader's status; true while the app is held awake. */
    theoTrangThai(trangThai: ReaderStatusName): boolean {
      if (!isMac) return false;
      keepAppFromNapping();
      if (!blocker) return false;
      if (CAN_THUC.has(trangThai)) lock.hold();
      else lock.release();
      return lock.isHeld;
    },

    /** To be awaited before this Chrome starts; resolves to its bundle identifier, or null. */
    async tatNguChoChrome(duongChay: string): Promise<string | null> {
      const bundle = isMac ? goiAppCua(duongChay) : null;
      if (!bundle) return null;
      const id = await chay('defaults', ['read', `${bundle}/Contents/Info`, 'CFBundleIdentifier']);
      if (!id || !/^[\w.-]+$/.test(id)) return null;
      if (daGhiBundle.has(id)) return id;
      const current = await chay('defaults', ['read', id, NO_NAP]);
      if (current !== '1') await chay('defaults', ['write', id, NO_NAP, '-bool', 'YES']);
      daGhiBundle.add(id);
      return id;
    },

    get dangGiu(): boolean {
      return lock.isHeld;
    },
  };
}

export const chongNgu = taoChongNgu();
