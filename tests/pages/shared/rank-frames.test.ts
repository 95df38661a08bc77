/*
 * Checks the frame calculation of the rank animation without drawing anything. The timeline turns
 * a frame number and the image sizes into a list of placed sprites, and the tests compare such
 * lists by content, length and position.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { VZLTopFrames } from '../../../app/public/shared/lib/rank-frames/player.ts';

const { timeline, parts, load } = VZLTopFrames;
/**
 * Every part gets the same size, so a sprite's middle is always at 50, 25 before its transform.
 */
const sizes = Object.fromEntries(parts.map(key => [key, [100, 50] as const]));

test('the loop wraps both ways, and options leave out the plate and the glints', () => {
  // The loop has 120 frames, so 120 equals 0 and -1 equals 119.
  assert.deepEqual(timeline(120, sizes), timeline(0, sizes));
  assert.deepEqual(timeline(-1, sizes), timeline(119, sizes));
  // The plate adds one sprite (5 to 6). Effects add one more at frame 0 (7) and three at frame 28
  // (9), when both glints are out.
  const frames = [
    timeline(28, sizes, { effects: false, label: false }),
    timeline(28, sizes, { effects: false }),
    timeline(0, sizes),
    timeline(28, sizes),
  ];
  assert.deepEqual(
    frames.map(sprites => sprites.length),
    [5, 6, 7, 9],
  );
});

test('the glints start together at the bottom of the ring and meet at its top', () => {
  // Applies each matrix to the middle of the image; positions 6 and 7 in the list are the two
  // glints.
  const centres = (frame: number) =>
    timeline(frame, sizes)
      .slice(6, 8)
      .map(({ transform: { a, b, c, d, tx, ty } }) => [a * 50 + c * 25 + tx, b * 50 + d * 25 + ty])
      .map(centre => centre.map(Math.round).join());
  // Around the centre 256, 266 with radius 180, both start at the bottom at frame 13, are left and
  // right at 28 and meet at the top at 43.
  assert.deepEqual([13, 28, 43].flatMap(centres), [
    '256,446',
    '256,446',
    '76,266',
    '436,266',
    '256,86',
    '256,86',
  ]);
});

test('a missing layer and an unknown rank are named', async () => {
  assert.throws(() => timeline(0, {}), /Missing image: laurel-left/);
  await assert.rejects(load(4), /rank must be 1, 2 or 3/);
});
