/*
 * Runs the test script in a child process that finds no programs, once as on a developer's machine
 * and once as under CI, and checks that the listed test files exist.
 */
import assert from 'node:assert/strict';
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { test } from 'node:test';
import { PROGRAMS } from '../../scripts/programs.ts';

/** One drives its programs itself, the other through what it imports. */
const TESTS = ['tests/server/obs/real-obs.test.ts', 'tests/whole-system/gift-to-screen.test.ts'];

function runTests(CI: string) {
  // Node itself is started by its full path and needs no PATH. The empty CI overrides a value that
  // this run may have inherited.
  const env = { ...process.env, PATH: '', CI };
  return spawnSync(process.execPath, ['scripts/test.ts', ...TESTS], { env, encoding: 'utf8' });
}

test('tests whose programs are missing are skipped and named, but never where CI is set', () => {
  const { status, stdout } = runTests('');
  assert.equal(status, 0);
  assert.match(stdout, /^Skipped 2 test files:\n.*: real-obs\n.*: gift-to-screen\n/);
  assert.match(stdout, /\n {2}ffmpeg: put it on the PATH\n/);
  const strict = runTests('true');
  assert.equal(strict.status, 1);
  assert.match(strict.stderr, /The tests need .*ffmpeg/);
});

test('each file that drives a program is where the list says', () => {
  const drivers = PROGRAMS.flatMap(program => program.drivers);
  // Comparing with an empty list makes a failure name the missing paths.
  assert.deepEqual(
    drivers.filter(path => !existsSync(path)),
    [],
  );
});
