/*
 * Checks pure calculations: how a dragged start, end or whole segment is limited, which shares of
 * the track it covers, and how samples are reduced to column peaks. Neither a browser nor a sound
 * file is needed.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  dragEnd,
  dragStart,
  segmentShares,
  shiftSegment,
  sweepSegment,
} from '../../../app/public/shared/lib/media/sound-segment.ts';
import { columnPeaks } from '../../../app/public/shared/lib/media/waveform.ts';

const LENGTH = 10_000;
const segment = { start: 2000, end: 5000 };

test('a dragged segment stays inside its file and never becomes a click', () => {
  // An edge stops 100 short of the other one, so 5000 - 100 gives 4900. A segment that is already
  // shorter, such as 0 to 60, is left alone and not stretched.
  assert.deepEqual(dragStart(segment, 9000), { start: 4900, end: 5000 });
  assert.deepEqual(dragStart({ start: 0, end: 60 }, 0), { start: 0, end: 60 });
  assert.deepEqual(dragEnd(segment, 0, LENGTH), { start: 2000, end: 2100 });
  assert.deepEqual(dragEnd({ start: 9950, end: LENGTH }, 0, LENGTH), { start: 9950, end: LENGTH });
  assert.deepEqual(shiftSegment(segment, 9000, LENGTH), { start: 7000, end: LENGTH });
  assert.deepEqual(shiftSegment(segment, -9000, LENGTH), { start: 0, end: 3000 });
  assert.deepEqual(sweepSegment(500, 300), { start: 300, end: 500 });
  assert.equal(sweepSegment(500, 450), null);
});

test('a segment is drawn within the track, also while the length is unknown or the end is wrong', () => {
  assert.deepEqual(segmentShares(segment, LENGTH), { from: 0.2, to: 0.5 });
  assert.deepEqual(segmentShares({ start: 5000, end: 2000 }, LENGTH), { from: 0.5, to: 0.5 });
  assert.deepEqual(segmentShares({ start: 0, end: 0 }, 0), { from: 0, to: 0 });
});

test('columns hold the loudest sample of their stretch, and those past a short file stay empty', () => {
  const samples = Float32Array.of(0.25, 0, 0, 0, -0.5, 0, 0, 1);
  assert.deepEqual([...columnPeaks(samples, 2, 1)], [0.25, 1]);
  // The last argument is a stride. With 4, only samples 0 and 4 are read, so -0.5 counts as 0.5
  // and the 1 at index 7 goes unseen.
  assert.deepEqual([...columnPeaks(samples, 2, 4)], [0.25, 0.5]);
  assert.deepEqual([...columnPeaks(samples.slice(0, 2), 4, 1)], [0.25, 0, 0, 0]);
});
