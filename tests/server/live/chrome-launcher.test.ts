import assert from 'node:assert/strict';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { after, test } from 'node:test';
import { startLiveRoom } from '../../stand-ins/live-room.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { freePort } from '../../support/ports.ts';

// The port has to be in the environment before the launcher module loads. Static imports are
// evaluated before any statement here, so these modules are imported dynamically.
process.env['CDP_PORT'] = String(await freePort());
const { ChromeLauncher, cdpVersion } = await import('../../../app/server/live/chrome-launcher.ts');
const profile = await import('../../../app/server/live/chrome-profile.ts');

const room = await startLiveRoom();
const launcher = new ChromeLauncher();
after(async () => {
  launcher.stop();
  await launcher.answers();
  await room.stop();
});

test('one Chrome is started, however often it is asked for, and stopped at once', async () => {
  process.env['CHROME_PATH'] = room.chromePath;
  // Both calls overlap, and the second must join the running start: it owns the Chrome too but
  // reports that it started nothing.
  const starts = await Promise.all([launcher.ensure(), launcher.ensure()]);
  assert.deepEqual(
    starts.map(({ started, owned }) => [started, owned]),
    [
      [true, true],
      [false, true],
    ],
  );

  // The old process reports its end only after the next one has started.
  launcher.stop();
  assert.equal((await launcher.ensure({ hidden: false })).started, true);
  // Leaves time for the late exit of the old process to arrive, which must not make the launcher
  // forget its new Chrome.
  await new Promise(resolve => setTimeout(resolve, 200));
  assert.deepEqual([launcher.owns, launcher.hidden], [true, false]);

  // This launcher finds a Chrome already answering on the port and uses it without owning it, so
  // its stop must leave the process running.
  const stranger = new ChromeLauncher();
  assert.deepEqual(await stranger.ensure(), { started: false, owned: false, port: launcher.port });
  stranger.stop();
  assert.ok(await cdpVersion(launcher.port), 'a Chrome of somebody else is never stopped');
});

test('a Chrome that cannot start or ends at once is reported, and the next start works', async () => {
  launcher.stop();
  const script = join(dataRoot, 'chrome');
  writeFileSync(script, '#!/bin/sh\nexit 1\n');
  process.env['CHROME_PATH'] = script;
  await assert.rejects(launcher.ensure(), /Không mở được Chrome/); // not executable
  // A second file is needed because writeFileSync applies the mode only when it creates a file.
  writeFileSync(`${script}-2`, '#!/bin/sh\nexit 1\n', { mode: 0o755 });
  process.env['CHROME_PATH'] = `${script}-2`;
  await assert.rejects(launcher.ensure(), /không phản hồi cổng gỡ lỗi/);
  process.env['CHROME_PATH'] = room.chromePath;
  // The rejection is awaited only after the stop, but assert.rejects takes hold of the promise
  // now, so it cannot surface as unhandled.
  const stopped = assert.rejects(launcher.ensure());
  launcher.stop();
  await stopped;
  assert.equal(launcher.owns, false);
});

test('windows are hidden and shown with the commands of the system', async () => {
  process.env['CHROME_PATH'] = room.chromePath;
  for (const platform of ['win32', 'darwin'] as const) {
    const commands: [string, string][] = [];
    const own = new ChromeLauncher({
      platform,
      // Records the last argument of each command, which carries the script, and runs nothing.
      run: async (program, args) => {
        commands.push([program, args.at(-1) ?? '']);
        return '';
      },
    });
    // No command may go out here either: the lists compared below begin with the one from ensure.
    assert.equal(await own.applyVisibility(true), false, 'nothing to hide yet');
    await own.ensure({ hidden: true });
    assert.equal(await own.reveal(), true);
    const pid = own.pid;
    if (platform === 'darwin') {
      // Puts the process into the middle of the phrase: "visible to false" becomes "visible of
      // (first process whose unix id is …) to false".
      const tell = (what: string) =>
        `tell application "System Events" to set ${what.replace(' to', ` of (first process whose unix id is ${pid}) to`)}`;
      assert.deepEqual(commands, [
        ['osascript', tell('visible to false')],
        ['osascript', tell('visible to true')],
        ['osascript', tell('frontmost to true')],
      ]);
      own.stop();
    } else {
      assert.deepEqual(
        commands.map(([program]) => program),
        ['powershell', 'powershell'],
      );
      // Without the s flag the dot stops at a line end, so the process filter and the hiding call
      // must stand on one line. The next pattern has the flag and checks that the window is moved
      // before it is shown.
      assert.match(commands[0]?.[1] ?? '', new RegExp(`-ne ${pid}\\).*ShowWindow\\(\\$w, 0\\)`));
      assert.match(
        commands[1]?.[1] ?? '',
        /MoveWindow\(\$w, 60, 60, 1280, 800, \$true\).*ShowWindow\(\$w, 9\)/s,
      );
      own.stop();
      assert.deepEqual(commands.at(-1), ['taskkill', '/F']);
      // The taskkill went only into the recorded list, so the process still runs and must be ended
      // here, or the next round would find its port taken.
      process.kill(pid!);
    }
    await own.answers();
  }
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
    // Only the two cookie files go and Preferences stays. In the second round the first folder has
    // no cookies left, so the count is 2 again.
    assert.deepEqual(profile.clearProfileCookies(), { removed: 2, stillThere: false });
  }
});
