import assert from 'node:assert/strict';
import { test } from 'node:test';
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
