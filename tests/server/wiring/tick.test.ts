/*
 * Runs `startTick` on a fake clock with proxies for modules and compares the method names called
 * in two minutes for three connection statuses.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Modules } from '../../../app/server/modules.ts';
import { startTick } from '../../../app/server/wiring/tick.ts';
import { FakeClock } from '../../support/fake-clock.ts';

test('the minute looks for the end of a show unless the room is read or about to be', () => {
  for (const [status, expected] of [
    ['connected', ['sweep']],
    ['reconnecting', ['sweep']],
    ['waiting', ['sweep', 'hetPhienNeuIm']],
  ] as const) {
    const calls: unknown[] = [];
    // Whatever method is asked for, the proxy returns a function that passes its name to `note`,
    // so `calls` shows the method but not which module had it.
    const module = (note: (method: unknown) => unknown) =>
      new Proxy({}, { get: (_target, method) => () => note(method) });
    const noting = module(method => calls.push(method));
    const named: Record<string, object> = {
      tiktokConnection: { getStatus: () => ({ status }) },
      likeLeaderboard: noting,
      lopPhu: noting,
    };
    const clock = new FakeClock();
    // Modules not in `named` accept calls and return nothing.
    startTick(
      new Proxy({} as Modules, { get: (_target, name: string) => named[name] ?? module(() => {}) }),
      clock,
    );
    // 120,000 ms are two minutes, hence `expected` twice.
    clock.tick(120_000);
    assert.deepEqual(calls, [...expected, ...expected]);
  }
});
