import { spawn } from 'node:child_process';
import { once } from 'node:events';

/**
 * Lets the app's own executable run a script as plain Node.js, in a process that outlives the app. The process
 * is there when this returns; the promise tells whether it could be started.
 */
export async function runDetached(
  script: string,
  environment: Record<string, string>,
  output: number | 'ignore' = 'ignore',
): Promise<void> {
  const child = spawn(process.execPath, [script], {
    env: { ...process.env, ELECTRON_RUN_AS_NODE: '1', ...environment },
    detached: true,
    windowsHide: true,
    stdio: ['ignore', output, output],
  });
  child.unref();
  await once(child, 'spawn');
}
