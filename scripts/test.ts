// The whole test run: builds the pages, makes sure of the outside programs that tests drive, and hands
// over to Node's own runner. Arguments name test files or folders; without any, all run.
import { spawn } from 'node:child_process';
import { globSync, statSync } from 'node:fs';
import { relative } from 'node:path';
import { buildPages } from './build.ts';
import { ensureObsBrowser } from './obs-browser.ts';
import { passSignals } from './pass-signals.mjs';
import { missingPrograms } from './programs.ts';
import { reportOf, skippedTests } from './skipped-tests.ts';

/** Some minutes even on a busy machine. Then the runner is ended, and names the test file that hangs. */
const LONGEST_RUN_MS = 20 * 60_000;
/** Most files open a browser. With more of them at once, pictures come late and tests fail by chance. */
const FILES_AT_ONCE = 4;

const named = process.argv.length > 2 ? process.argv.slice(2) : ['tests'];
const files = named
  .flatMap(path => (statSync(path).isDirectory() ? globSync(`${path}/**/*.test.ts`) : path))
  // The runner reads names as patterns, and the project's folder may be called anything.
  .map(path => relative('', path));
if (files.length === 0) throw new Error(`No tests in ${named.join(', ')}`);

const missing = missingPrograms();
if (process.env['CI'] && missing.length > 0)
  throw new Error(`The tests need ${missing.map(({ name }) => name).join(', ')}`);
const skipped = await skippedTests(files, missing);
const runnable = files.filter(file => !skipped.has(file));

function finish(code: number): never {
  if (skipped.size > 0) console.log(reportOf(skipped));
  process.exit(code);
}

// Without a file the runner would look for tests itself.
if (runnable.length === 0) finish(0);
ensureObsBrowser();
await buildPages();
const runner = spawn(
  process.execPath,
  ['--test', '--experimental-import-text', `--test-concurrency=${FILES_AT_ONCE}`, ...runnable],
  {
    stdio: 'inherit',
    timeout: LONGEST_RUN_MS,
    env: { ...process.env, NODE_NO_WARNINGS: '1' },
  },
);
runner.on('exit', code => finish(code ?? 1));
// Left alone, the runner would go on with all its tests.
passSignals(runner);
