// Types, lint and format. With --write it repairs what can be repaired.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { join } from 'node:path';

const CHECKS = [
  ['tsc', '-p', 'tsconfig.json'],
  ['tsc', '-p', 'app/public/tsconfig.json'],
  ['tsc', '-p', 'tests/tsconfig.json'],
  // The drawing tools, and with them their types, come with the first `npm run artwork`.
  ...(existsSync('artwork/node_modules') ? [['tsc', '-p', 'artwork/tsconfig.json']] : []),
  ['biome', process.argv.includes('--write') ? 'check' : 'ci', ...process.argv.slice(2), '--colors=off', '.'],
];

let failed = false;
for (const [tool = '', ...args] of CHECKS) {
  const { status } = spawnSync(join('node_modules', '.bin', tool), args, {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  });
  if (status !== 0) failed = true;
}
process.exit(failed ? 1 : 0);
