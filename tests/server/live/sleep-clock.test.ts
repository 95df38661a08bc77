/*
 * Checks which jumps of the date countingSleep adds to its steady time.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { countingSleep } from '../../../app/server/live/sleep-clock.ts';
import { FakeClock } from '../../support/fake-clock.ts';

const HOUR = 60 * 60_000;

test('a date that is hours ahead at once tells of a night; one that was set right does not', () => {
  const clock = new FakeClock();
  const counting = countingSleep(clock);
  const passed = [1, -2, 1.9, 20, -20].map(hours => {
    // Each round ticks one second and then jumps; after that second is taken off, 20 hours remain
    // 20, while 1.9 hours or a step back give 0.
    const before = counting.steady();
    clock.tick(1000);
    clock.jump(hours * HOUR);
    return counting.steady() - before - 1000;
  });
  assert.deepEqual(passed, [0, 0, 0, 20 * HOUR, 0]);
});
