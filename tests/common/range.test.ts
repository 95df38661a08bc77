/*
 * Checks how a range is read from text, written back and compared with a total.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { formatRange, inRange, parseRange } from '../../app/common/range.ts';

test('range texts', () => {
  assert.deepEqual(parseRange(' 10 - 20 '), { min: 10, max: 20 });
  assert.deepEqual(parseRange('10-'), { min: 10, max: Number.POSITIVE_INFINITY });
  // Besides a wrong order or missing parts, digits of other scripts are refused, and so is a
  // minimum of 400 nines, which as a number would be Infinity.
  for (const wrong of ['10-5', '-5', '5', '1.5-2', '٣-٤', `${'9'.repeat(400)}-`, 5, null]) {
    assert.equal(parseRange(wrong), null, String(wrong));
  }
});

test('both bounds belong to a range', () => {
  const range = parseRange('10-20');
  assert.deepEqual(
    [9, 10, 20, 21].map(total => inRange(total, range)),
    [false, true, true, false],
  );
  // A text that could not be read gives null, and null contains no total.
  assert.equal(inRange(5, null), false);
});

test('a maximum of 0 or nothing means no upper limit', () => {
  assert.equal(formatRange('10', '200'), '10-200');
  assert.equal(formatRange('', '500'), '0-500');
  assert.equal(formatRange(' 20 ', ''), '20-');
  // An unreadable minimum counts as 0.
  for (const max of ['', '0', '-3', null, undefined, 'x']) assert.equal(formatRange('x', max), '0-');
});
