// The whole test run: builds the pages, makes sure of the outside programs that tests drive, and hands
// over to Node's own runner. Arguments name test files; without any, all run.
import { spawnSync } from 'node:child_process';
import { globSync } from 'node:fs';
import { buildPages } from './build.ts';
import { ensurePrograms } from './programs.ts';

const files = process.argv.length > 2 ? process.argv.slice(2) : globSync('tests/**/*.test.ts');
ensurePrograms();
await buildPages();
const { status } = spawnSync(process.execPath, ['--test', '--test-concurrency=6', ...files], {
  stdio: 'inherit',
  env: { ...process.env, NODE_NO_WARNINGS: '1' },
});
process.exit(status ?? 1);
