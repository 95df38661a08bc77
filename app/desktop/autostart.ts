// Starting at login, into the tray: the server then answers before OBS loads its sources, and a source that once
// failed to load stays dead.
import { execFileSync } from 'node:child_process';
import { app } from 'electron';
import { guarded } from '../common/guarded.ts';

const THAM_SO_TU_CHAY = '--khoi-dong-cung-may';

const DEFAULT_APPLIED = 'tu_chay_mac_dinh';
const RUN_KEY = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Run';
const VALUE_LINE = /^\s{4}(.+?)\s{4}REG_(?:EXPAND_)?SZ\s{4}(.*)$/;
const FORMER_EXECUTABLE = /\\Morvantine Live\.exe"?(\s|$)/i;

/** The registry tool's output; null when it failed or took too long. */
export type RegistryTool = (args: string[]) => string | null;

/** Never through a shell: any program can write a value's name. */
const reg: RegistryTool = args => {
  try {
    return execFileSync('reg', args, { encoding: 'utf8', timeout: 5000, windowsHide: true });
  } catch {
    return null; // also for a key without values
  }
};

interface Settings {
  get(key: string): string | null;
  set(key: string, value: string): unknown;
}

const isOnWith = (args: string[]): boolean => app.getLoginItemSettings({ args }).openAtLogin;
const isInstalledOnWindows = (platform: NodeJS.Platform): boolean => app.isPackaged && platform === 'win32';

/** Older builds registered themselves without the argument. */
export const dangTuChay = (): boolean => isOnWith([THAM_SO_TU_CHAY]) || isOnWith([]);

export const datTuChay = (on: boolean): void =>
  app.setLoginItemSettings({ openAtLogin: on, args: [THAM_SO_TU_CHAY] });

/** A login item of macOS passes no arguments. */
export const isStartedAtLogin = (platform: NodeJS.Platform, argv: string[]): boolean =>
  argv.includes(THAM_SO_TU_CHAY) || (platform === 'darwin' && app.getLoginItemSettings().wasOpenedAtLogin);

/** Switches autostart on, once: a user who then switches it off keeps it off. */
export function batTuChayMacDinh(platform: NodeJS.Platform, settings: Settings): void {
  if (!isInstalledOnWindows(platform)) return;
  guarded('tu-chay', () => {
    if (settings.get(DEFAULT_APPLIED) === null) {
      datTuChay(true);
      settings.set(DEFAULT_APPLIED, '1');
    } else if (isOnWith([])) datTuChay(true);
  });
}

/** Carries over the entries that start the program's former executable. */
export function chuyenMucTuChayCu(platform: NodeJS.Platform, run = reg): void {
  if (!isInstalledOnWindows(platform)) return;
  const names = (run(['query', RUN_KEY]) ?? '').split(/\r?\n/).flatMap(line => {
    const [, name, data = ''] = VALUE_LINE.exec(line) ?? [];
    return name && FORMER_EXECUTABLE.test(data) ? name : [];
  });
  if (names.length === 0) return;
  datTuChay(true);
  for (const name of names) run(['delete', RUN_KEY, '/v', name, '/f']);
  datTuChay(true); // the new entry may bear the name of a deleted one
}
