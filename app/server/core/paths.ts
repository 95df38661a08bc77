import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';

/** The application folder: the server, its pages and, without a desktop shell, the user's data. */
export const APP_DIR = resolve(import.meta.dirname, '../..');

/** The project's folder when the server runs from its sources; null in the app as it ships. */
export const PROJECT_DIR = import.meta.filename.endsWith('.ts') ? resolve(APP_DIR, '..') : null;

export const USER_ROOT = resolve(process.env['VZL_USER_DATA'] || APP_DIR);

export const ENV_PATH = join(USER_ROOT, '.env');
export const DATA_DIR = join(USER_ROOT, 'data');
export const UPLOADS_DIR = join(USER_ROOT, 'uploads');

export function ensureDir(folder: string): string {
  mkdirSync(folder, { recursive: true });
  return folder;
}
