/*
 * Checks through weak references that BoundedMap lets go of replaced values, which its size alone
 * would not show.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { setImmediate as settle } from 'node:timers/promises';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { BoundedMap } from '../../../app/server/core/bounded-map.ts';

// The flag must be set before the new context is made, or that context has no gc function to give.
setFlagsFromString('--expose-gc');
const collectGarbage: () => void = runInNewContext('gc');

test('a map that only renews its entries keeps no value that was replaced', async () => {
  const map = new BoundedMap<number, object>(5);
  const given = Array.from({ length: 1000 }, (_, index) => {
    const value = {};
    // Keys 0 to 5 overfill the map of 5; from index 6 on, keys 1 to 5 take turns, so 5 of the 1000
    // values may live.
    map.renew(index < 6 ? index : 1 + (index % 5), value);
    return new WeakRef(value);
  });
  await settle(); // until then, a new WeakRef itself keeps its value
  collectGarbage();
  const alive = given.filter(reference => reference.deref());
  assert.equal(alive.length, map.size);
});
