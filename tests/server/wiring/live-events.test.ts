/*
 * Checks how reader events are passed on to the modules: in which order, what happens when one
 * throws, and what reaches the ledger. The local `fanOut` wires a plain emitter to recording
 * modules and returns a function that emits one event and gives back the calls it caused. Failures
 * are expected to end up in the gift book, which is a real file in the data folder.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { EventEmitter } from 'node:events';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { setImmediate as settle } from 'node:timers/promises';
import { DATA_DIR, ensureDir } from '../../../app/server/core/paths.ts';
import type { Modules } from '../../../app/server/modules.ts';
import { wireLiveEvents } from '../../../app/server/wiring/live-events.ts';
import { until } from '../../support/until.ts';

/** The fan-out with modules that only note their calls, in which the named ones fail. */
function fanOut(failing: string[] = []) {
  const calls: [name: string, ...args: unknown[]][] = [];
  // Any method name yields a function, so the modules need no list of methods. The call is noted
  // before it throws, which lets a failing module still appear in the order.
  const module = (name: string) =>
    new Proxy(
      {},
      {
        get:
          (_target, method) =>
          (...args: unknown[]) => {
            calls.push([`${name}.${String(method)}`, ...args]);
            if (failing.includes(name)) throw new Error('database is full');
          },
      },
    );
  const reader = Object.assign(new EventEmitter(), { getStatus: () => ({ username: 'lan' }) });
  const named: Record<string, object> = {
    tiktokConnection: reader,
    triggerEngine: module('engine'),
    giftLog: module('log'),
    soXu: module('ledger'),
  };
  // Modules without a fixed entry, such as `io` and `live`, are made on demand under the name they
  // are asked for by.
  wireLiveEvents(new Proxy({} as Modules, { get: (_target, name: string) => named[name] ?? module(name) }));
  return async (event: string, payload?: object) => {
    // One array serves all events and is returned itself, so a result is valid only until the next
    // call.
    calls.length = 0;
    reader.emit(event, payload);
    // Some modules are called after the emit has returned; this waits for them.
    await settle();
    return calls;
  };
}

test('a module that fails costs no other module the event', async t => {
  // Keeps the expected failures out of the test output.
  t.mock.method(console, 'error', () => {});
  const tell = fanOut(['engine', 'log', 'ledger']);
  const gift = { type: 'gift', user: 'Lan', meta: {} };
  for (const [event, payload, expected] of [
    [
      'event',
      gift,
      ['engine.tagEvent', 'io.emit', 'log.add', 'live.hear', 'engine.handleEvent', 'ledger.cong'],
    ],
    ['combo-buoc', gift, ['engine.tagEvent', 'engine.buocCombo']],
    ['status', { status: 'waiting' }, ['io.emit', 'log.finishSession']],
    ['status', { status: 'idle' }, ['io.emit', 'log.endSession']],
    ['session-start', undefined, ['log.startSession', 'likeLeaderboard.enterRoom', 'lopPhu.batDauPhien']],
  ] as const) {
    const calls = await tell(event, payload);
    // Only the beginning is compared, so further modules may follow. A failing module in the
    // middle, such as `engine.tagEvent`, must not stop those after it.
    assert.deepEqual(
      calls.slice(0, expected.length).map(([name]) => name),
      expected,
    );
  }
});

test('a failed step is written into the gift book, with whom and what it was about', async t => {
  t.mock.method(console, 'error', () => {});
  const book = join(ensureDir(DATA_DIR), 'nhat-ky-qua.jsonl');
  const tell = fanOut(['engine', 'log']);
  await tell('combo-buoc', { type: 'gift', user: 'Minh', meta: { giftId: '5655' } });
  await tell('session-start');
  // The test above may have written to the same book, so only the last three lines count.
  const lastLines = () => readFileSync(book, 'utf8').trim().split('\n').slice(-3);
  // Lines reach the file with a delay; the last expected one shows that all three are there.
  await until(() => lastLines().at(-1)?.includes('gift-log-session'));
  const lines = lastLines().map(line => JSON.parse(line));
  // Time and stack differ from run to run and are set aside. `session-start` has no payload, so
  // its line names only the step.
  assert.deepEqual(
    lines.map(({ luc: _time, chiTiet: _stack, ...line }) => line),
    [
      { loi: 'tag', loai: 'gift', nguoi: 'Minh', qua: '5655' },
      { loi: 'combo', loai: 'gift', nguoi: 'Minh', qua: '5655' },
      { loi: 'gift-log-session', loai: 'gift-log-session' },
    ],
  );
  assert.match(lines[0].chiTiet, /^Error: database is full\n +at /);
});

test('the ledger gets what a real gift cost, and no test gift', async () => {
  const tell = fanOut();
  const coins = async (meta: object) => {
    const calls = await tell('event', { type: 'gift', user: 'Lan', meta });
    // No ledger call gives an empty list, which tells a skipped gift from one entered with 0
    // coins.
    return calls.flatMap(([name, gift]) => (name === 'ledger.cong' ? [(gift as { xu: number }).xu] : []));
  };
  // Price times count: 5 × 3 = 15. A count of 0 is taken as one gift, an unknown price as 0, and a
  // gift marked `thu` is not entered at all.
  assert.deepEqual(await coins({ diamonds: 5, repeatCount: 3 }), [15]);
  assert.deepEqual(await coins({ diamonds: 5, repeatCount: 0 }), [5]);
  assert.deepEqual(await coins({ diamonds: null, repeatCount: 3 }), [0]);
  assert.deepEqual(await coins({ diamonds: 5, thu: true }), []);
  const giver = { userId: '7', uniqueId: 'lan.test', avatar: 'https://pictures.test/lan' };
  const calls = await tell('event', { type: 'gift', user: 'Lan', meta: giver });
  const [, entry] = calls.find(([name]) => name === 'ledger.cong')!;
  // `uniqueId` becomes `id` and `user` becomes `ten`. The giver is entered even though no price is
  // known.
  assert.deepEqual(entry, { userId: '7', id: 'lan.test', ten: 'Lan', avatar: giver.avatar, xu: 0 });
});
