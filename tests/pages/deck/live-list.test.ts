/*
 * Checks how overlapping reads of a list settle when their answers come in the wrong order.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { LiveList } from '../../../app/public/deck/model/live-list.ts';

test('the newest answer stays, with what was announced while it was on its way', async () => {
  const list = new LiveList();
  let rows: string[] = [];
  const put = (answer: string[]) => {
    rows = answer;
  };
  const [first, second] = [Promise.withResolvers<string[]>(), Promise.withResolvers<string[]>()];
  const reads = [list.read(() => first.promise, put), list.read(() => second.promise, put)];
  // Announced while both reads are open, so it must be applied again on top of the second answer;
  // the overtaken first read reports false.
  list.change(() => rows.push('announced'));
  second.resolve(['new']);
  await reads[1];
  first.resolve(['old']);
  assert.deepEqual(await Promise.all(reads), [false, true]);
  assert.deepEqual(rows, ['new', 'announced']);
});
