/*
 * Checks the arithmetic behind the jar's look without a page: bead sizes, the interior measured
 * from a picture, the place of the donor row and the lettering of the title. Most tests feed fixed
 * numbers in and compare rounded results. One goes further and lets beads fall into a measured
 * outline, so that measuring and physics are proven to fit together.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { roundTo } from '../../../app/common/numbers.ts';
import { radius } from '../../../app/public/likeboard/jar/shape/gift-size.ts';
import { measureInterior } from '../../../app/public/likeboard/jar/shape/interior.ts';
import { OUTLINES } from '../../../app/public/likeboard/jar/shape/outlines.ts';
import { plan } from '../../../app/public/likeboard/jar/shape/top-layout.ts';
import { fitLettering, type MeasureText } from '../../../app/public/likeboard/jar/title/fit.ts';
import { countInGlass, run, worldOf } from './bench.ts';

test('a bead grows with its value, and never beyond the mouth', () => {
  // The columns are coins, scale, spread and the expected radius. Even 0 coins give 4, while
  // 50,000 coins at scale 1.4 stop at 60.
  const cases = [
    [0, 1, 1, 4],
    [1, 1.4, 1, 7.86],
    [299, 1.4, 1, 32.68],
    [50_000, 1.4, 1, 60],
    [99, 3, 1, 55.78],
    [1, 1, 2, 2],
    [1000, 1, 2, 57.48],
    [30_000, 1, 2, 138.7],
  ] as const;
  for (const [coins, scale, spread, size] of cases)
    assert.equal(roundTo(radius(coins, scale, OUTLINES.classic, spread), 2), size);
});

/** A glass from column 20 to 80 and row 20 to 85, with a band of so many rows across it from row 30. */
const glass = (bandRows: number) => (column: number, row: number) => {
  // The hollow reaches up to row 20, so the glass is open at the top. Its walls are five columns
  // thick, and its floor is rows 81 to 85.
  const isHollow = column > 24 && column < 76 && row < 81 && !(row >= 30 && row < 30 + bandRows);
  return column >= 20 && column <= 80 && row >= 20 && row <= 85 && !isHollow ? 255 : 0;
};

test('a thin band across a design is bridged, a thick one cuts off its mouth, and an open side is no jar', () => {
  // A band of three rows leaves the mouth at 92, but with four it moves down to 154, below the
  // band.
  assert.deepEqual(
    [3, 4].map(rows => Math.round(measureInterior(glass(rows))!.yMieng)),
    [92, 154],
  );
  assert.equal(
    measureInterior((column, row) => (column > 50 ? 0 : glass(0)(column, row))),
    null,
  );
});

test('a measured design holds its beads', () => {
  const world = worldOf(measureInterior(glass(0))!);
  world.drop({ url: null, k: 1 }, 40);
  run(world, 8);
  assert.equal(countInGlass(world), 40);
});

test('the donor row is scaled to the room in the jar', () => {
  const thanh = [
    [60, 40],
    [369, 378],
  ] as const;
  const { top, scale, left } = plan({ ...OUTLINES.cute, yCo: 136, thanh }, 'cute');
  assert.deepEqual([roundTo(top, 2), scale, left], [175.29, 0.7025, 50]);
  assert.equal(plan({ ...OUTLINES.cute, longTop: 40 }, 'custom').scale, 0.24);
});

test('a title shrinks to its plaque, and takes only a real colour', () => {
  const measure: MeasureText = (text, size) => ({
    width: text.length * size * 0.6,
    ascent: size * 0.7,
    descent: 0,
  });
  const long = fitLettering({ label: 'W'.repeat(24), color: '#FF0000' }, measure);
  assert.ok(measure(long.label, long.size, '').width < long.width);
  assert.deepEqual(long.material.face.slice(0, 5), ['#fff0f0', '#ffa8a8', '#ff5252', '#ff0000', '#cf0000']);
  const short = fitLettering({ label: 'A', fontSize: 10, color: 'red', depth: 0 }, measure);
  // Size 10 is raised to 16, a depth of 0 is kept and not taken for a missing one, and 'red'
  // leaves the face white.
  assert.deepEqual([short.size, short.depth, short.material.face[0]], [16, 0, '#ffffff']);
});
