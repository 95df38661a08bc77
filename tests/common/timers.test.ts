/*
 * Drives a repeating beat and a combined write with a fake clock, and checks when they run and
 * what happens to their errors.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { coalesce, every } from '../../app/common/timers.ts';
import { FakeClock } from '../support/fake-clock.ts';

test('a beat outlives its own failures and can stop itself', async t => {
  const logged = t.mock.method(console, 'error', () => {});
  const clock = new FakeClock();
  let beats = 0;
  // Ten beats would fit into the second. Thrown errors and rejected promises are both logged, even
  // the rejection of the beat that called stop.
  const stop = every(clock, 100, 'beat', () => {
    if (++beats === 1) throw new Error('disk full');
    if (beats === 3) stop();
    return Promise.reject(new Error('no network'));
  });
  await clock.pass(1000);
  assert.deepEqual([beats, logged.mock.callCount()], [3, 3]);
});

test('requests cost one run after the first of them; a flush does only what waits', () => {
  const clock = new FakeClock();
  const start = clock.now();
  const runs: number[] = [];
  // The request at 60 does not put off the run due at 100. At 120 the first flush finds nothing
  // waiting, the second runs at once, and the last request is cancelled.
  const write = coalesce(clock, 100, 'write', () => runs.push(clock.now() - start));
  write.request();
  clock.tick(60);
  write.request();
  clock.tick(60);
  write.flush();
  write.request();
  write.flush();
  write.request();
  write.cancel();
  clock.tick(500);
  assert.deepEqual(runs, [100, 120]);
});
