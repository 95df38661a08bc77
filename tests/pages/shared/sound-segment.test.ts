import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  doiDoan,
  keoCuoi,
  keoDau,
  quetDoan,
  viTriDoan,
} from '../../../app/public/shared/lib/media/sound-segment.ts';
import { dinhSong } from '../../../app/public/shared/lib/media/waveform.ts';

const LENGTH = 10_000;
const segment = { start: 2000, end: 5000 };

test('a dragged segment stays inside its file and never becomes a click', () => {
  assert.deepEqual(keoDau(segment, 9000), { start: 4900, end: 5000 });
  assert.deepEqual(keoDau({ start: 0, end: 60 }, 0), { start: 0, end: 60 });
  assert.deepEqual(keoCuoi(segment, 0, LENGTH), { start: 2000, end: 2100 });
  assert.deepEqual(keoCuoi({ start: 9950, end: LENGTH }, 0, LENGTH), { start: 9950, end: LENGTH });
  assert.deepEqual(doiDoan(segment, 9000, LENGTH), { start: 7000, end: LENGTH });
  assert.deepEqual(doiDoan(segment, -9000, LENGTH), { start: 0, end: 3000 });
  assert.deepEqual(quetDoan(500, 300), { start: 300, end: 500 });
  assert.equal(quetDoan(500, 450), null);
});

test('a segment is drawn within the track, also while the length is unknown or the end is wrong', () => {
  assert.deepEqual(viTriDoan(segment, LENGTH), { from: 0.2, to: 0.5 });
  assert.deepEqual(viTriDoan({ start: 5000, end: 2000 }, LENGTH), { from: 0.5, to: 0.5 });
  assert.deepEqual(viTriDoan({ start: 0, end: 0 }, 0), { from: 0, to: 0 });
});

test('columns hold the loudest sample of their stretch, and those past a short file stay empty', () => {
  const samples = Float32Array.of(0.25, 0, 0, 0, -0.5, 0, 0, 1);
  assert.deepEqual([...dinhSong(samples, 2, 1)], [0.25, 1]);
  assert.deepEqual([...dinhSong(samples, 2, 4)], [0.25, 0.5]);
  assert.deepEqual([...dinhSong(samples.slice(0, 2), 4, 1)], [0.25, 0, 0, 0]);
});
