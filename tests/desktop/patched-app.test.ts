// Patches in the staged app: what they replace, and that none keeps it from starting.
import assert from 'node:assert/strict';
import { globSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, test } from 'node:test';
import { KHONG_VA } from '../../app/desktop/patches/goi-va.ts';
import { KHOA_CONG_KHAI } from '../../app/desktop/patches/public-key.ts';
import manifest from '../../package.json' with { type: 'json' };
import { Installation, stageForTest } from '../support/desktop-app.ts';
import { PUBLIC_KEY, patchFile, signed } from '../support/patches.ts';

const appDir = await stageForTest();
const base = (path: string) => readFileSync(join(appDir, path), 'utf8');
// Puts the tests' public key in the place of the real one, so that the app accepts patches signed
// here. This has to happen before the first launch.
writeFileSync(join(appDir, 'desktop/main.js'), base('desktop/main.js').replace(KHOA_CONG_KHAI, PUBLIC_KEY));

let machine: Installation;
beforeEach(async () => {
  machine = await Installation.on(appDir);
});
afterEach(() => machine.clear());

const inChannel = (path: string) => join(machine.userRoot, 'va-ngam', path);
const page = async (path: string) => (await fetch(machine.url + path)).text();

/**
 * Lays a signed patch where the app looks for it when it starts, so it must be called before the
 * launch. It is made out to the version in package.json.
 */
function leavePending(files: Record<string, string>): void {
  const tep = Object.entries(files).map(([path, content]) => patchFile(appDir, path, content));
  mkdirSync(inChannel(''), { recursive: true });
  writeFileSync(inChannel('cho.json'), signed({ phienBan: manifest.version, tep }));
}

test('modules, data and pages are replaced and added, and only by what was signed', async () => {
  // The original code follows the added lines, so the module still does its work. The log shows
  // that new modules and data load despite a byte order mark, that 21 is doubled to 42, and that
  // the patched module still sees its path in the staged folder.
  leavePending({
    'server/core/port.js': `\uFEFFimport added from './added.json' with { type: 'json' };
      import { twice } from '../common/added.js';
      console.log('patched', twice(added.number), import.meta.filename);
      ${base('server/core/port.js')}`,
    'server/core/added.json': '\uFEFF{ "number": 21 }',
    'server/common/added.js': 'export const twice = number => 2 * number;',
    'public/admin/index.html': 'patched page',
    'public/overlay/sw-overlay.js': '// patched worker',
  });
  const first = await machine.launch().started();
  assert.ok(first.output.includes(`patched 42 ${join(appDir, 'server/core/port.js')}`), first.output);
  await first.kill();

  // Alters a file of the patch in use and adds one, both behind the signature's back. After the
  // restart the signed page must be back and the extra file not found.
  writeFileSync(inChannel('dang-dung/public/admin/index.html'), 'forged');
  writeFileSync(inChannel('dang-dung/public/admin/extra.txt'), 'forged');
  await machine.launch().started();
  assert.deepEqual(
    [await page('/admin/'), await page('/sw-overlay.js')],
    ['patched page', '// patched worker'],
  );
  assert.equal((await fetch(`${machine.url}/admin/extra.txt`)).status, 404);
  // What the patch does not contain still comes from the staged app.
  assert.equal(await page('/shared/icons.svg'), base('public/shared/icons.svg'));
});

test('every server module can be patched but those that are refused', async () => {
  // Windows lists paths with backslashes, which would never equal the entries of the refused list.
  const patchable = globSync('server/**/*.{js,json}', { cwd: appDir })
    .map(path => path.replaceAll('\\', '/'))
    .filter(path => !KHONG_VA.includes(path));
  // Each module is replaced by its own text. The app behaves as before, and what differs is where
  // the modules are loaded from.
  leavePending(Object.fromEntries(patchable.map(path => [path, base(path)])));
  const run = await machine.launch().started();
  // Addresses inside the staged folder belong to modules that no patch supplied. Others yield an
  // empty list and drop out.
  const fromDisk = (await run.inside(({ loadedUrls }) => loadedUrls)).flatMap(
    url => /\/app\/(server\/.*)/.exec(url)?.[1] ?? [],
  );
  assert.deepEqual(fromDisk.sort(), ['server/cap-nhat.js', 'server/cua-so.js', 'server/phat-hanh.js']);
});

test('a patch that does not load fails two starts, and the third runs without it', async () => {
  // A syntax error, so the server cannot load at all. After two failed starts in a row the patch
  // is blocked and the original runs.
  leavePending({ 'server/mounts.js': 'export function (' });
  for (const _ of [1, 2]) {
    const run = machine.launch();
    await run.ended;
    assert.match(run.output, /\[error box\] Không nạp được server/);
  }
  const third = await machine.launch().started();
  assert.match(third.output, /gói vá số 1 làm app chết 2 lần liền — CHẶN, chạy bản gốc/);
});

test('a wrong set-up of the machine is not held against a patch', async () => {
  leavePending({ 'public/admin/index.html': 'patched page' });
  // Four failed starts, two for each cause, would be more than enough to block a patch if they
  // counted. The patched page at the end shows that they do not.
  for (const setUp of [{ HOST: '0.0.0.0' }, { STAND_IN_RESERVED_PORT: '1' }])
    for (const _ of [1, 2]) await machine.launch(setUp).ended;
  await machine.launch().started();
  assert.equal(await page('/admin/'), 'patched page');
});
