// The whole test run: builds the pages, makes sure of the outside programs that tests drive, and hands
// over to Node's own runner. Arguments name test files or folders; without any, all run.
import { spawn } from 'node:child_process';
import { globSync, statSync } from 'node:fs';
import { buildPages } from './build.ts';
import { ensureObsBrowser } from './obs-browser.ts';
import { passSignals } from './pass-signals.mjs';
import { ensurePrograms } from './programs.ts';

/** Some minutes even on a busy machine. Then the runner is ended, and names the test file that hangs. */
const LONGEST_RUN_MS = 20 * 60_000;
/** Most files open a browser. With more of them at once, pictures come late and tests fail by chance. */
const FILES_AT_ONCE = 4;

const named = process.argv.length > 2 ? process.argv.slice(2) : ['tests'];
const files = named.flatMap(path => (statSync(path).isDirectory() ? globSync(`${path}/**/*.test.ts`) : path));
if (files.length === 0) throw new Error(`No tests in ${named.join(', ')}`);
ensurePrograms();
ensureObsBrowser();
await buildPages();
const runner = spawn(
  process.execPath,
  ['--test', '--experimental-import-text', `--test-concurrency=${FILES_AT_ONCE}`, ...files],
  {
    stdio: 'inherit',
    timeout: LONGEST_RUN_MS,
    env: { ...process.env, NODE_NO_WARNINGS: '1' },
  },
);
runner.on('exit', code => process.exit(code ?? 1));
// Left alone, the runner would go on with all its tests.
passSignals(runner);
