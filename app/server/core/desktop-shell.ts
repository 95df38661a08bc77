// The desktop shell's own interface, for the few things that only it can do.
import { createRequire } from 'node:module';

/** Seals texts so that only this user of this machine can open them. */
export interface SecureStore {
  isEncryptionAvailable(): boolean;
  encryptString(text: string): Buffer;
  decryptString(sealed: Buffer): string;
}

/** The parts of the shell's interface that the server uses. */
export interface DesktopShell {
  safeStorage?: SecureStore;
  shell?: { showItemInFolder(path: string): void };
  powerSaveBlocker?: {
    start(kind: 'prevent-app-suspension'): number;
    stop(id: number): void;
    isStarted(id: number): boolean;
  };
  systemPreferences?: { setUserDefault(key: string, type: 'boolean', value: boolean): void };
}

/** Null when the server runs by itself; merely loading the shell's package would then start a download. */
export function taiElectron(): DesktopShell | null {
  if (!process.versions['electron']) return null;
  try {
    const found: unknown = createRequire(import.meta.url)('electron');
    return found !== null && typeof found === 'object' ? found : null;
  } catch {
    return null;
  }
}
