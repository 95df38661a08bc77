/*
 * Checks how the app and Chrome are kept from being put to sleep on a Mac, without touching the
 * system. The helper mac() hands taoChongNgu a fake Electron and a fake command runner that write
 * into one shared list, so the tests can compare both what was asked and in which order.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { goiAppCua } from '../../../app/common/mac-bundle.ts';
import { taoChongNgu } from '../../../app/server/chrome/chong-ngu-mac.ts';

const CHROME = '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome';

/** The shell's blocker and the "defaults" command, both writing down what they were asked. */
function mac({
  defaults = {},
  nenTang = 'darwin',
}: {
  defaults?: Record<string, string>;
  nenTang?: NodeJS.Platform;
} = {}) {
  const calls: string[] = [];
  const started = new Set<number>();
  const electron = {
    powerSaveBlocker: {
      start: (kind: string) => {
        // The id is the length of the list after the push, so it is never 0, and a later start
        // gets a higher one.
        started.add(calls.push(kind));
        return calls.length;
      },
      // Only an id that is still held writes 'stop', so stopping twice would not show up twice.
      stop: (id: number) => void (started.delete(id) && calls.push('stop')),
      isStarted: (id: number) => started.has(id),
    },
    systemPreferences: { setUserDefault: (...setting: unknown[]) => void calls.push(setting.join(' ')) },
  };
  const chay = async (program: string, args: string[]) => {
    calls.push([program, ...args].join(' '));
    // In 'defaults read <domain> <key>' the key is the third argument; a key that is not set gives
    // null.
    return defaults[args[2] ?? ''] ?? null;
  };
  return { calls, started, awake: taoChongNgu({ electron, nenTang, chay }) };
}

test('the app stays awake from the first connecting to the end of the show', () => {
  const { calls, started, awake } = mac();
  const show = ['idle', 'connecting', 'connected', 'reconnecting', 'connected', 'waiting'] as const;
  // The method is passed on without its object, so it must not rely on this.
  const held = show.map(awake.theoTrangThai);
  assert.deepEqual(held, [false, true, true, true, true, false]);
  assert.deepEqual(calls, ['NSAppSleepDisabled boolean true', 'prevent-app-suspension', 'stop']);

  awake.theoTrangThai('connected');
  started.clear(); // the system dropped it
  // The hold has to be checked against the system and taken again, not remembered from the first
  // call.
  assert.equal(awake.theoTrangThai('connected'), true);
  assert.equal(started.size, 1);
});

test('Chrome is kept from napping under the identifier of its own bundle', async () => {
  const { calls, awake } = mac({ defaults: { CFBundleIdentifier: 'com.google.Chrome' } });
  assert.equal(await awake.tatNguChoChrome(CHROME), 'com.google.Chrome');
  // The second call reads the identifier again but neither reads nor writes the setting, hence the
  // single readId at the end.
  await awake.tatNguChoChrome(CHROME);
  const readId = 'defaults read /Applications/Google Chrome.app/Contents/Info CFBundleIdentifier';
  assert.deepEqual(calls, [
    readId,
    'defaults read com.google.Chrome NSAppSleepDisabled',
    'defaults write com.google.Chrome NSAppSleepDisabled -bool YES',
    readId,
  ]);
});

test('nothing is run for another program, an odd identifier or another system', async () => {
  // An identifier that starts with a dash would be read as an option by the command, so only the
  // reading of it is run.
  const odd = mac({ defaults: { CFBundleIdentifier: '-g; rm' } });
  assert.equal(await odd.awake.tatNguChoChrome(CHROME), null);
  assert.equal(odd.calls.length, 1);
  const linux = mac({ nenTang: 'linux' });
  assert.equal(await linux.awake.tatNguChoChrome(CHROME), null);
  assert.equal(linux.awake.theoTrangThai('connected'), false);
  assert.deepEqual(linux.calls, []);
  assert.equal(goiAppCua('/usr/bin/google-chrome'), null);
});
