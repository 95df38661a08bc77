import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/**
 * In npm's scripts "node" is the project's own Node.js, once it is installed. Windows cannot delete a program that
 * runs, and `npm ci` would stop half way with an empty node_modules; but a running program can be moved.
 */
export function makeWayForInstall(root) {
  if (process.platform !== 'win32') return;
  const places = process.env.PATH.split(delimiter);
  process.env.PATH = places.filter(place => !place.includes('node_modules')).join(delimiter);
  const own = join(root, 'node_modules/node');
  const former = join(root, 'build/former-node');
  try {
    rmSync(former, { recursive: true, force: true });
  } catch {
    // One of them still runs.
  }
  mkdirSync(former, { recursive: true });
  const programs = existsSync(own) ? readdirSync(own, { recursive: true }) : [];
  for (const path of programs.filter(path => path.endsWith('node.exe')))
    renameSync(join(own, path), join(former, `${randomUUID()}.exe`));
  // If the installation fails, the next start must find the user's own Node.js.
  rmSync(join(root, 'node_modules/.bin'), { recursive: true, force: true });
}
