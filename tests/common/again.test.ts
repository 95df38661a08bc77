/*
 * Runs retried and remembered work on a fake clock, so that long waits pass at once and the time
 * of each try can be compared exactly.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { atLast, remembered } from '../../app/common/again.ts';
import { FakeClock } from '../support/fake-clock.ts';

test('failed work is done again, ever more seldom, while somebody wants it', async () => {
  const clock = new FakeClock();
  const tries: number[] = [];
  let isWanted = true;
  const work = async () => {
    tries.push(clock.steady());
    if (tries.length < 4) throw new Error('no network');
    return 'done';
  };
  // The wait doubles after each failure: 2, 4, then 8 seconds, which puts the tries at 0, 2000,
  // 6000 and 14,000.
  const result = atLast(work, () => isWanted, clock);
  await clock.pass(20_000);
  assert.deepEqual([await result, tries], ['done', [0, 2000, 6000, 14_000]]);

  tries.length = 0;
  const unwanted = atLast(work, () => isWanted, clock);
  await clock.pass(1000);
  // Interest ends within the first wait of 2 seconds, so no second try follows and the result is
  // undefined.
  isWanted = false;
  await clock.pass(1_000_000);
  assert.deepEqual([await unwanted, tries.length], [undefined, 1]);
});

test('a result is remembered, a failure and an empty result are not', async () => {
  const answers = [
    Promise.reject(new Error('no network')),
    Promise.resolve(undefined),
    Promise.resolve('here'),
  ];
  // Each answer can be taken once. The two calls made together must share the third, as the list
  // is then empty.
  const ask = remembered((_key: string) => answers.shift()!);
  await assert.rejects(ask('a'));
  assert.equal(await ask('a'), undefined);
  assert.deepEqual(await Promise.all([ask('a'), ask('a')]), ['here', 'here']);
  assert.equal(await ask('a'), 'here');
});
