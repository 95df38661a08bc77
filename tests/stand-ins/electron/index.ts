// As much of the desktop platform as the app uses, in memory. What it is asked to do can be read from `asked`.
import { createCipheriv, createDecipheriv, createHash } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { existsSync } from 'node:fs';
import { type RequestOptions, request } from 'node:http';
import type { MessageBoxOptions } from 'electron';

export { app } from './app.ts';
export { Menu, Tray } from './menus.ts';
export { BrowserWindow, screen } from './windows.ts';

/**
 * One record for the whole process, which nothing here empties: the lists keep growing across
 * steps, while `clipboard` holds just the last text.
 */
export const asked = {
  opened: [] as string[],
  boxes: [] as MessageBoxOptions[],
  cleared: [] as unknown[],
  clipboard: '',
};

/**
 * Addresses, files and folders all land in the one list, in the order of the calls.
 */
export const shell = {
  openExternal: async (url: string) => void asked.opened.push(url),
  openPath: async (path: string) => void asked.opened.push(path),
  showItemInFolder: (path: string) => void asked.opened.push(path),
};

export const clipboard = {
  async writeText(text: string) {
    asked.clipboard = text;
  },
};

export const dialog = {
  /** The user always takes the first button. */
  async showMessageBox(options: MessageBoxOptions) {
    asked.boxes.push(options);
    return { response: 0 };
  },
  showErrorBox: (title: string, content: string) => console.error(`[error box] ${title}\n${content}`),
};

export const nativeImage = {
  createFromPath: (path: string) => ({
    // Looks at the disk at each call, so a file that appears later makes the image non-empty.
    isEmpty: () => !existsSync(path),
    resize: (size: object) => ({ path, ...size }),
  }),
};

const partitions = new Map<string, EventEmitter>();

export const session = {
  defaultSession: { clearStorageData: async (what: unknown) => void asked.cleared.push(what) },
  // The same name gives the same emitter, so a listener added through one call hears what is
  // emitted through another.
  fromPartition: (name: string) =>
    partitions.get(name) ?? partitions.set(name, new EventEmitter()).get(name)!,
};

const KEY = createHash('sha256').update('stand-in').digest();
const START = Buffer.alloc(16);

export const safeStorage = {
  isEncryptionAvailable: () => true,
  // Key and start are fixed, so text sealed in one run can be opened in the next. Counter mode
  // works as a stream: `update` already returns every byte, and no closing `final` is needed.
  encryptString: (text: string) => createCipheriv('aes-256-ctr', KEY, START).update(text),
  decryptString: (sealed: Buffer) => createDecipheriv('aes-256-ctr', KEY, START).update(sealed).toString(),
};

/** The update client asks through these. */
export const net = { request: (options: RequestOptions) => request(options) };
export const autoUpdater = new EventEmitter();
