/*
 * Checks the command that shows a file in each system's file manager, and the rule by which a
 * request counts as coming from this very machine.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Request } from 'express';
import { laMayNay } from '../../../app/server/core/http.ts';
import { revealCommand } from '../../../app/server/core/mo-thu-muc.ts';

test('the file manager gets blanks, "&" and brackets unchanged', () => {
  const path = '/clips/Pháo hoa & (2).webm';
  // Explorer parses its command line in its own way, so the quotes are written here and Node must
  // be kept from adding its own.
  assert.deepEqual(revealCommand(path, 'win32'), [
    'explorer.exe',
    [`/select,"${path}"`],
    { windowsVerbatimArguments: true },
  ]);
  assert.deepEqual(revealCommand(path, 'darwin'), ['open', ['-R', path]]);
  // xdg-open opens a folder but cannot mark a file in it, so the folder is passed.
  assert.deepEqual(revealCommand(path, 'linux'), ['xdg-open', ['/clips']]);
});

test('only who has a loopback connection, and asks by a name of this machine, sits at it', () => {
  // The three values vary separately, and one bad one is enough for a refusal.
  const asks = (ip: string, remoteAddress = '127.0.0.1', host = 'localhost:4000') =>
    laMayNay({ ip, socket: { remoteAddress }, headers: { host } } as Request);
  const addresses = ['127.0.0.1', '::ffff:127.0.0.1', '::1', '127.0.0.2', '192.168.1.5'];
  assert.deepEqual(
    addresses.map(address => asks(address)),
    [true, true, true, false, false],
  );
  assert.equal(asks('127.0.0.1', '192.168.1.5'), false, 'a header that anybody can write');
  assert.equal(asks('127.0.0.1', '127.0.0.1', 'evil.example'), false, 'a web site whose name leads here');
});
