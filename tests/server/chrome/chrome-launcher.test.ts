/*
 * Exercises the launcher on real child processes: the program at room.chromePath is started on a
 * free debugging port, and the tests check what ensure() and stop() report and whether the process
 * lives. One launcher serves several tests in turn, so their order matters, and a test that needs
 * the port for another launcher stops the shared one first. The window commands of macOS and
 * Windows are recorded instead of run. The last test concerns the profile folder alone.
 */
import assert from 'node:assert/strict';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { after, type TestContext, test } from 'node:test';
import { startLiveRoom } from '../../stand-ins/live-room.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { freePort } from '../../support/ports.ts';

// Set before the two modules below load. They are imported dynamically because static imports
// would be evaluated before this assignment.
process.env['CDP_PORT'] = String(await freePort());
const { ChromeLauncher, cdpVersion } = await import('../../../app/server/chrome/chrome-launcher.ts');
const profile = await import('../../../app/server/chrome/chrome-profile.ts');

const room = await startLiveRoom();
const launcher = new ChromeLauncher();
after(async () => {
  launcher.stop();
  await launcher.answers();
  await room.stop();
});

test('one Chrome is started, however often it is asked for, and stopped at once', async () => {
  process.env['CHROME_PATH'] = room.chromePath;
  // Both calls are made before either has finished, so the second joins the start in progress: it
  // reports started false, yet owned true.
  const starts = await Promise.all([launcher.ensure(), launcher.ensure()]);
  assert.deepEqual(
    starts.map(({ started, owned }) => [started, owned]),
    [
      [true, true],
      [false, true],
    ],
  );

  launcher.stop();
  assert.equal((await launcher.ensure({ hidden: false })).started, true);
  assert.deepEqual([launcher.owns, launcher.hidden], [true, false]);

  // This launcher finds the port answered by a Chrome that it did not start, so its stop() has to
  // leave that process running.
  const stranger = new ChromeLauncher();
  assert.deepEqual(await stranger.ensure(), { started: false, owned: false, port: launcher.port });
  stranger.stop();
  assert.ok(await cdpVersion(launcher.port), 'a Chrome of somebody else is never stopped');
});

test('a Chrome that hangs is replaced', async () => {
  launcher.stop();
  const impatient = new ChromeLauncher({ patienceMs: 500 });
  await launcher.answers();
  await impatient.ensure();
  const hung = impatient.pid ?? 0;
  // SIGSTOP freezes the process without ending it: it still exists but replies to nothing.
  process.kill(hung, 'SIGSTOP');
  assert.equal((await impatient.ensure()).started, true);
  // Signal 0 delivers nothing and throws when no such process exists.
  assert.throws(() => process.kill(hung, 0), 'the old process is gone');
  impatient.stop();
  await impatient.answers();
});

test('a Chrome that cannot start or ends at once is reported, and the next start works', async () => {
  launcher.stop();
  const script = join(dataRoot, 'chrome');
  writeFileSync(script, '#!/bin/sh\nexit 1\n');
  process.env['CHROME_PATH'] = script;
  await assert.rejects(launcher.ensure(), /Không mở được Chrome/); // not executable
  // The script gets a second name because mode applies just when a file is created; writing over
  // the first one would leave it not executable.
  writeFileSync(`${script}-2`, '#!/bin/sh\nexit 1\n', { mode: 0o755 });
  process.env['CHROME_PATH'] = `${script}-2`;
  await assert.rejects(launcher.ensure(), /không phản hồi cổng gỡ lỗi/);
  process.env['CHROME_PATH'] = room.chromePath;
  // The assertion is attached before stop(), so the rejection of the interrupted start already has
  // a handler.
  const stopped = assert.rejects(launcher.ensure());
  launcher.stop();
  await stopped;
  assert.equal(launcher.owns, false);
});

/** A launcher that believes to run on this system, and the last argument of every command that it ran. */
async function startOn(platform: NodeJS.Platform, t: TestContext) {
  process.env['CHROME_PATH'] = room.chromePath;
  const commands: string[][] = [];
  const run = async (program: string, args: string[]) => {
    commands.push([program, args.at(-1) ?? '']);
    return '';
  };
  const chrome = new ChromeLauncher({ platform, run });
  assert.equal(await chrome.applyVisibility(true), false, 'nothing to hide yet');
  await chrome.ensure({ hidden: true });
  const pid = chrome.pid ?? 0;
  // On win32, stop() passes the killing to run, which merely records taskkill, so the process is
  // killed here by its pid.
  t.after(async () => {
    process.kill(pid);
    chrome.stop();
    await chrome.answers();
  });
  assert.equal(await chrome.reveal(), true);
  return { chrome, commands, pid };
}

test('on macOS the windows are hidden, shown and brought to the front by script', async t => {
  const { commands, pid } = await startOn('darwin', t);
  const target = `of (first process whose unix id is ${pid})`;
  // The first command comes from ensure() with hidden true, the other two from reveal(). The
  // applyVisibility() call before the start adds none.
  assert.deepEqual(commands, [
    ['osascript', `tell application "System Events" to set visible ${target} to false`],
    ['osascript', `tell application "System Events" to set visible ${target} to true`],
    ['osascript', `tell application "System Events" to set frontmost ${target} to true`],
  ]);
});

test('on Windows every window of the process is hidden or shown, and its whole tree killed', async t => {
  const { chrome, commands, pid } = await startOn('win32', t);
  const [hide, show] = commands.map(([, script = '']) => script);
  assert.ok(hide?.includes(`$owner -ne ${pid}`) && hide.includes('ShowWindow($w, 0)'));
  assert.match(show ?? '', /MoveWindow\(\$w, 60, 60, 1280, 800, \$true\).*ShowWindow\(\$w, 9\)/);
  chrome.stop();
  assert.deepEqual(
    commands.map(([program]) => program),
    ['powershell', 'powershell', 'taskkill'],
  );
});

test('the login is wiped wherever this Chrome keeps its cookies', () => {
  assert.deepEqual(profile.clearProfileCookies().stillThere, false);
  assert.equal(profile.profileHasBeenUsed(), false);
  for (const folder of ['Default/Network', 'Default']) {
    mkdirSync(join(profile.PROFILE_DIR, folder), { recursive: true });
    for (const file of ['Cookies', 'Cookies-journal', 'Preferences']) {
      writeFileSync(join(profile.PROFILE_DIR, folder, file), '');
    }
    assert.equal(profile.profileHasBeenUsed(), true);
    // Three files are written and two removed. The second round counts 2 again, so the first
    // folder had no cookie file left over.
    assert.deepEqual(profile.clearProfileCookies(), { removed: 2, stillThere: false });
  }
});
