/*
 * Loads the configuration in a fresh process for each case, because a module is evaluated once per
 * process. load() writes .env, runs the script and returns the parsed configuration, or the text
 * of stderr when the process failed. The runs share one data folder, so the session secret written
 * by one is there for the next.
 */
import assert from 'node:assert/strict';
import { spawnSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { dataRoot } from '../../support/data-folder.ts';

const SCRIPT = `
  const { config } = await import('./app/server/core/config.ts');
  console.log(JSON.stringify(config));
`;

/** Loads the configuration as a fresh process does, with this .env and this environment. */
function load(envFile: string, environment: Record<string, string> = {}) {
  writeFileSync(join(dataRoot, '.env'), envFile);
  const run = spawnSync(process.execPath, ['--input-type=module', '-e', SCRIPT], {
    env: { VZL_USER_DATA: dataRoot, ...environment },
    encoding: 'utf8',
  });
  return run.status === 0 ? JSON.parse(run.stdout) : run.stderr;
}

test('the environment wins over .env, also where it is empty', () => {
  // As an editor on Windows may leave it: a mark at the start, and a blank behind an empty value.
  const envFile =
    '\uFEFFHOST=127.0.0.1\r\nPUBLIC_URL= \r\nPORT=4001\r\nADMIN_PASSWORD="a#b" # note\r\nTRUST_PROXY=yes\r\n';
  const { PORT, ADMIN_PASSWORD, TRUST_PROXY } = load(envFile);
  assert.deepEqual(
    { PORT, ADMIN_PASSWORD, TRUST_PROXY },
    { PORT: 4001, ADMIN_PASSWORD: 'a#b', TRUST_PROXY: false },
  );
  const overruled = load(envFile, { PORT: '5000', ADMIN_PASSWORD: '' });
  // An empty password in the environment still beats the one in .env. Without a password the
  // process starts because HOST, right behind the mark, was read as loopback.
  assert.deepEqual([overruled.PORT, overruled.authEnabled], [5000, false]);
});

test('a server that the network could reach without a password refuses to start', () => {
  for (const host of ['', '0.0.0.0', '127.0.0.2', 'LOCALHOST']) {
    const refusal = load(`HOST=${host}`);
    assert.match(refusal, new RegExp(`server đang mở ra ngoài \\(HOST=${host || '0.0.0.0'}\\)`));
  }
  assert.equal(load('HOST=::1').isLoopbackOnly, true);
  assert.equal(load('ADMIN_PASSWORD=x').authEnabled, true);
});

test('the session secret survives restarts, and a blank file counts as missing', () => {
  const file = join(dataRoot, 'data', 'session-secret');
  const { SESSION_SECRET: first } = load('HOST=127.0.0.1');
  assert.match(first, /^[0-9a-f]{64}$/);
  assert.equal(load('HOST=127.0.0.1').SESSION_SECRET, first);
  // Blank content must not become the secret; a new one is made and written back to the same file.
  writeFileSync(file, ' \n');
  const { SESSION_SECRET: second } = load('HOST=127.0.0.1');
  assert.notEqual(second, first);
  assert.equal(readFileSync(file, 'utf8'), second);
  assert.equal(load('HOST=127.0.0.1', { SESSION_SECRET: 'given' }).SESSION_SECRET, 'given');
});
