// Starts the app once as a stranger does, with a new data folder and a free port, and asks it for a page.
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { freePort } from '../tests/support/ports.ts';
import { until } from '../tests/support/until.ts';

const root = mkdtempSync(join(tmpdir(), 'velmora-start-'));
const port = await freePort();
const environment = { ...process.env, VZL_USER_DATA: root, PORT: String(port) };
const isOnWindows = process.platform === 'win32';
const app = spawn('npm', ['start'], {
  env: environment,
  stdio: 'inherit',
  detached: !isOnWindows,
  shell: isOnWindows,
});

try {
  const page = await until(async () => {
    if (app.exitCode !== null) throw new Error(`npm start ended with ${app.exitCode}`);
    return fetch(`http://127.0.0.1:${port}/admin/`).catch(() => null);
  }, 120_000);
  if (!page.ok || !existsSync(join(root, '.env')))
    throw new Error(`No page, or no first .env: ${page.status}`);
  console.log('npm start serves its page');
} finally {
  if (app.exitCode === null) {
    const exit = once(app, 'exit');
    // npm with all that it has started
    if (isOnWindows) spawnSync('taskkill', ['/pid', String(app.pid), '/T', '/F']);
    else process.kill(-app.pid!);
    await exit;
  }
  rmSync(root, { recursive: true, force: true, maxRetries: 5 });
}
