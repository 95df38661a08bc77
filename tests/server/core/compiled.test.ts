import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { test } from 'node:test';

// require() refuses a module that awaits at its top.
const LOAD = `
  require('./app/server/index.js');
  console.log(require('./app/server/store/index.js').gifts.count());
  process.exit();
`;

test('compiled to one file for each module, the server loads in one go and has its first gifts', t => {
  mkdirSync('build', { recursive: true });
  const folder = mkdtempSync(join(resolve('build'), 'server-')); // inside the project, where the packages are found
  t.after(() => rmSync(folder, { recursive: true }));
  const emit = ['--noEmit', 'false', '--noCheck', '--rootDir', '.', '--outDir', folder];
  execFileSync(process.execPath, ['node_modules/typescript/bin/tsc', '-p', 'tsconfig.json', ...emit]);
  assert.equal(Number(execFileSync(process.execPath, ['-e', LOAD], { cwd: folder })), 39);
});
