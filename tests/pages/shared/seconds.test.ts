/*
 * Checks how the seconds helpers read typed text and write times back, as plain calls without page
 * or clock.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  clockText,
  docGiay,
  docGiayAm,
  giayRaChu,
  moTaGiay,
} from '../../../app/public/shared/lib/seconds.ts';

test('seconds are read and written as the fields show them', () => {
  // Results are rounded to tenths and held between 0 and 600; what cannot be read becomes 0.
  const held = {
    '2,5': 2.5,
    '2.5': 2.5,
    '1.25': 1.3,
    '0,35': 0.4,
    '0.04': 0,
    '-3': 0,
    abc: 0,
    '': 0,
    '700': 600,
  };
  for (const [text, seconds] of Object.entries(held)) assert.equal(docGiay(text), seconds, text);
  // Minutes are accepted as well: 1:05,25 is 60 + 5.25 = 65.25. In 1:75 the seconds exceed 59, so
  // the result is null.
  const points = {
    '12,5': 12.5,
    ' 12.5 ': 12.5,
    '0': 0,
    '': null,
    '-1': null,
    '1,2,3': null,
    '0:05': 5,
    '1:05,25': 65.25,
    '1:75': null,
  };
  for (const [text, seconds] of Object.entries(points)) assert.equal(docGiayAm(text), seconds, text);
  assert.deepEqual([1234, 1500, 0, null].map(giayRaChu), ['1.23', '1.5', '0', '']);
  assert.deepEqual([2.5, 0].map(moTaGiay), ['2,5s', '10s']);
});

test('a clock carries into the next minute', () => {
  // Rounding has to come before the split into minutes: 59,996 ms rounds to 60.00 seconds and must
  // read 1:00.00, not 0:60.00. Negative times show as zero.
  const times = [7400, 65_250, 59_996, -5].map(ms => clockText(ms, 2));
  assert.deepEqual(times, ['0:07.40', '1:05.25', '1:00.00', '0:00.00']);
  assert.equal(clockText(9960, 1), '0:10.0');
});
