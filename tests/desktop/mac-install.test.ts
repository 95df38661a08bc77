// The installer step of macOS as a real process. Two small scripts play the system's "ditto" and "open".
import assert from 'node:assert/strict';
import { execFileSync, spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { mkdirSync, readdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join, resolve } from 'node:path';
import { after, test } from 'node:test';
import { Server } from 'socket.io';
import { archiveOf, type MacOrder, ORDER_VARIABLE } from '../../app/desktop/updates/mac-order.ts';
import { dataRoot } from '../support/data-folder.ts';
import { listen } from '../support/ports.ts';
import { until } from '../support/until.ts';

const at = (path: string) => join(dataRoot, path);
/** Without a locale, as here, `ps` does not write such a name as it is. */
const APPS = 'Ứng dụng (1)';
// The two bundles differ in the text of their version file, which later tells which of them is
// installed.
for (const [folder, version] of [
  [APPS, 'old'],
  ['release', 'new'],
] as const) {
  mkdirSync(at(`${folder}/Velmora.app`), { recursive: true });
  writeFileSync(at(`${folder}/Velmora.app/version`), version);
}
mkdirSync(at('bin'));
// The third argument is the archive and the fourth the target. As mkdir fails on an existing
// folder, the target must be new.
writeFileSync(at('bin/ditto'), '#!/bin/sh\nmkdir "$4" && tar -xf "$3" -C "$4"', { mode: 0o755 });
// Records the version it is given, followed by the Node variable. The expected "new" without a 1
// behind it proves that the reopened app does not inherit that variable.
writeFileSync(
  at('bin/open'),
  `#!/bin/sh\necho "$(cat "$1/version")$ELECTRON_RUN_AS_NODE" > ${at('opened')}`,
  { mode: 0o755 },
);
const archive = execFileSync('tar', ['-c', '-C', at('release'), 'Velmora.app']);
const installed = () => readFileSync(at(`${APPS}/Velmora.app/version`), 'utf8');

const room = { status: 'connected', asked: 0 };
const server = createServer((_req, res) => res.end(archive));
const io = new Server(server);
// Each connection is told the present status and counted, so the counter shows how often the step
// has asked.
io.on('connection', socket => {
  room.asked++;
  socket.emit('connection-status', room);
});
const url = `http://127.0.0.1:${await listen(server)}`;
const executable = at(`${APPS}/Velmora.app/Velmora`);
// A link to Node gives the running process a path inside the bundle, as the real app would have,
// and the step can find it by that.
symlinkSync(process.execPath, executable);
const startApp = () => spawn(executable, ['--eval=setTimeout(() => {}, 120_000)']);
const apps = [startApp()];
after(() => Promise.all([io.close(), ...apps.map(app => app.kill())]));

function runStep(sha512 = createHash('sha512').update(archive).digest('base64')) {
  const order: MacOrder = {
    archiveUrl: url,
    sha512,
    bundle: at(`${APPS}/Velmora.app`),
    executable,
    localUrl: url,
  };
  // The environment is not inherited. The folder with the two scripts comes first in PATH, so that
  // they are found before the system's programs.
  const env = {
    PATH: `${at('bin')}:${process.env['PATH']}`,
    ELECTRON_RUN_AS_NODE: '1',
    [ORDER_VARIABLE]: JSON.stringify(order),
  };
  const script = resolve(import.meta.dirname, '../../app/desktop/mac-install.ts');
  return once(spawn(process.execPath, [script], { env, stdio: 'ignore' }), 'exit').then(([code]) => code);
}

test('each Mac gets an archive that it can run', () => {
  const files = ['V.dmg', 'V-arm64-mac.zip', 'V-mac.zip'].map(name => ({ url: name, sha512: '' }));
  const chosen = ['arm64', 'x64'].map(
    processor => archiveOf({ files }, 'https://feed/tai-ve/', processor).archiveUrl,
  );
  assert.deepEqual(chosen, ['https://feed/tai-ve/V-arm64-mac.zip', 'https://feed/tai-ve/V-mac.zip']);
  // With the disk image and the arm64 archive alone, an Intel Mac must get an error and not an
  // archive it cannot run.
  assert.throws(() => archiveOf({ files: files.slice(0, 2) }, 'https://feed/', 'x64'));
});

test('an altered archive changes nothing; a sound one is installed once the show is over', async () => {
  // The checksum is compared before the room is asked, hence the 0.
  assert.deepEqual([await runStep('other'), installed(), room.asked], [1, 'old', 0]);

  const step = runStep();
  // A second question means that the first answer, "connected", made the step wait. Another step
  // started meanwhile ends with 0 and changes nothing.
  await until(() => room.asked === 2);
  assert.deepEqual([await runStep(), installed(), apps[0]!.signalCode], [0, 'old', null]);
  // The app crashes in mid-show, and the user opens it again.
  apps.push(startApp());
  apps[0]!.kill('SIGKILL');
  const asked = room.asked;
  // One question may have been on its way during the crash. The second after it shows that the
  // step still waits.
  await until(() => room.asked > asked + 1);
  assert.deepEqual([installed(), apps[1]!.signalCode], ['old', null]);
  room.status = 'waiting';
  // The signal reached the app opened after the step had begun, so running copies are looked up
  // afresh at the end.
  assert.deepEqual([await step, installed(), apps[1]!.signalCode], [0, 'new', 'SIGTERM']);
  assert.equal(readFileSync(at('opened'), 'utf8'), 'new\n');
  // No unpacked copy or set-aside old bundle may remain beside the app.
  assert.deepEqual(readdirSync(at(APPS)), ['Velmora.app']);
});
