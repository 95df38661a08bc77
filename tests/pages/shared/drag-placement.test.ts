/*
 * Checks the arithmetic behind dragging, resizing and nudging a block, with plain numbers and no
 * browser.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  movePlace,
  nudgePlace,
  stretch,
  widthAround,
} from '../../../app/public/shared/lib/overlay-preview/drag-placement.ts';

test('a dragged block stays within its limits and lands on round values', () => {
  const stage = { width: 200, height: 400 };
  const limits = { x: [0, 100], y: [0, 98] } as const;
  // Pixels become percent of the stage: 33 / 200 adds 16.5 to x, while 900 / 400 would add 225 to
  // y, which stops at 98.
  assert.deepEqual(movePlace({ x: 10, y: 50 }, { x: 33, y: 900 }, stage, limits), { x: 26.5, y: 98 });
  assert.equal(stretch(1, 100, 33.333, [0.4, 2]), 1.33);
  assert.equal(stretch(1, 100, -500, [0.4, 2]), 0.4);
  // Both pointers are 30 px from the centre at 100, so either side gives the same width.
  assert.equal(widthAround(100, 70, 200, [20, 100]), widthAround(100, 130, 200, [20, 100]));
  assert.deepEqual(nudgePlace({ x: 98, y: 3.25 }, 'ArrowRight', true, limits), { x: 100, y: 3.25 });
  assert.equal(nudgePlace({ x: 0, y: 0 }, 'Enter', false, limits), null);
});
