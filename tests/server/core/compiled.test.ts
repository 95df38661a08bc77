/*
 * Starts the staged build in a separate Node process and reads the gift count from its output.
 * Extra text on stdout would make Number() give NaN, and a failing exit makes execFileSync throw.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { execFileSync } from 'node:child_process';
import { test } from 'node:test';
import { stageForTest } from '../../support/desktop-app.ts';

// require() refuses a module that awaits at its top.
const LOAD = `
  require('./server/index.js');
  console.log(require('./server/store/index.js').gifts.count());
  process.exit();
`;

test('compiled to one file for each module, the server loads in one go and has its first gifts', async () => {
  assert.equal(Number(execFileSync(process.execPath, ['-e', LOAD], { cwd: await stageForTest() })), 39);
});
