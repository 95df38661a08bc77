// Import this first: it gives the test process a data folder of its own, before any server module asks
// where the data lies. The folder goes when the process ends.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

export const dataRoot = mkdtempSync(join(tmpdir(), 'velmora-test-'));

process.env['VZL_USER_DATA'] = dataRoot;
process.env['HOST'] = '127.0.0.1';
process.env['ADMIN_PASSWORD'] ??= '';
// No debug port at all, so that no test attaches to the developer's own Chrome.
process.env['CDP_PORT'] = '1';
process.on('exit', () => {
  try {
    rmSync(dataRoot, { recursive: true, force: true, maxRetries: 3 });
  } catch {
    // Windows deletes no database that is open.
  }
});
