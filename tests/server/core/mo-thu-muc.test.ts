import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Request } from 'express';
import { laMayNay } from '../../../app/server/core/http.ts';
import { revealCommand } from '../../../app/server/core/mo-thu-muc.ts';

test('the file manager gets blanks, "&" and brackets unchanged', () => {
  const path = '/clips/Pháo hoa & (2).webm';
  assert.deepEqual(revealCommand(path, 'win32'), [
    'explorer.exe',
    [`/select,"${path}"`],
    { windowsVerbatimArguments: true },
  ]);
  assert.deepEqual(revealCommand(path, 'darwin'), ['open', ['-R', path]]);
  assert.deepEqual(revealCommand(path, 'linux'), ['xdg-open', ['/clips']]);
});

test('only the loopback address is this machine, and what a trusted proxy reports counts first', () => {
  const asks = (ip: string) => laMayNay({ ip, socket: { remoteAddress: '127.0.0.1' } } as Request);
  const addresses = ['127.0.0.1', '::ffff:127.0.0.1', '::1', '127.0.0.2', '192.168.1.5'];
  assert.deepEqual(addresses.map(asks), [true, true, true, false, false]);
});
