import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';

/** The application folder: the server, its pages and, without a desktop shell, the user's data. */
export const APP_DIR = resolve(import.meta.dirname, '../..');

const userRoot = resolve(process.env['VZL_USER_DATA'] || APP_DIR);

export const ENV_PATH = join(userRoot, '.env');
export const DATA_DIR = join(userRoot, 'data');
export const UPLOADS_DIR = join(userRoot, 'uploads');

export function ensureDir(folder: string): string {
  mkdirSync(folder, { recursive: true });
  return folder;
}
