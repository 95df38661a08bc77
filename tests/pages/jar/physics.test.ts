/*
 * Drops beads into simulated jars and checks where they end up: inside the glass, on the page
 * below it, or faded out. A test builds a world from an outline, places it with follow(), adds
 * beads with drop() or refill(), and lets simulated seconds pass with run(). Nothing moves without
 * run(), so positions and isAtRest are read after it. The last test leaves the world out and
 * compares the pair search with a brute-force one.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { JarScreenBead } from '../../../app/public/likeboard/jar/physics/bead.ts';
import { Neighbours } from '../../../app/public/likeboard/jar/physics/neighbours.ts';
import { OUTLINES } from '../../../app/public/likeboard/jar/shape/outlines.ts';
import { randomFrom } from '../../support/random.ts';
import { beadsOf, countInGlass, PAGE, run, worldOf } from './bench.ts';

for (const [skin, geometry] of Object.entries(OUTLINES))
  test(`cheap gifts stay in the ${skin} jar at every size, and come to rest`, () => {
    for (const [scale, count] of [
      [0.4, 12],
      [1, 40],
      [2.4, 40],
    ] as const) {
      const world = worldOf(geometry, scale);
      world.drop({ url: null, k: 1 }, count);
      run(world, 13);
      // The scale is part of the compared values so that a failure tells which size it was.
      assert.deepEqual([scale, countInGlass(world), world.isAtRest], [scale, count, true]);
    }
  });

test('heavy gifts press no light one through the glass', () => {
  const world = worldOf(OUTLINES.classic);
  // Forty beads of little worth lie together with four worth 30,000; all 44 must still be inside
  // after ten seconds.
  world.refill([...beadsOf(40), ...beadsOf(4, 30_000)]);
  run(world, 10);
  assert.equal(countInGlass(world), 44);
});

test('an overflowing jar comes to rest; what spills stays on the page, or fades when that is not wanted', () => {
  const [kept, faded] = [true, false].map(tran => {
    const world = worldOf();
    world.rules.tran = tran;
    world.follow({ ox: 320, oy: 450, s: 1 }, PAGE);
    world.refill([...beadsOf(20, 99), ...beadsOf(400)]);
    run(world, 18);
    assert.ok(world.isAtRest);
    return world.vien;
  });
  assert.equal(kept!.length, 420);
  // At least one bead lies within a pixel of the page's bottom edge, so the jar really did
  // overflow and the next check is not empty.
  assert.ok(kept!.some(({ y, r }) => y > PAGE.height - r - 1));
  assert.ok(kept!.every(({ x, y }) => x > 0 && x < PAGE.width && y < PAGE.height));
  // Without tran, the beads that are left all count as being in the glass, and more than 30 of
  // them remain.
  assert.ok(faded!.length > 30 && faded!.every(bead => bead.trong));
});

for (const page of [PAGE, { width: 1920, height: 1080 }])
  test(`a thousand beads leave a low heap on a page of ${page.width} × ${page.height}`, () => {
    const world = worldOf();
    const [oy, price] = [page.height - 700, [1, 1, 1, 10, 99]];
    world.follow({ ox: 30, oy, s: 1 }, page);
    // 1200 beads fall in 120 drops, 0.6 seconds apart. The url carries the number of the drop,
    // which later tells old beads from new ones.
    for (let gift = 0; gift < 120; gift++) {
      world.drop({ url: String(gift), k: price[gift % price.length]! }, 10);
      run(world, 0.6);
    }
    run(world, 12);
    assert.ok(world.isAtRest);
    // Whatever lies to the right of the jar or below it belongs to the heap. On a page 1080 high,
    // its top edge must be between 67.5 and 135 pixels above the bottom.
    const heap = world.vien.filter(({ x, y }) => x > 410 || y > oy + 370);
    const height = page.height - Math.min(...heap.map(({ y, r }) => y - r));
    assert.ok(height > page.height / 16 && height <= page.height / 8, `${height} pixels high`);
    assert.ok(
      heap.every(({ url }) => Number(url) > 30),
      'the oldest go first',
    );
    assert.ok(world.vien.length - heap.length > 100, 'the jar stays full');
    // The record in huDu keeps all 1200 beads, although some have gone from the page; refill()
    // without beads follows from there.
    assert.equal(world.huDu.length, 1200);
    world.refill();
    run(world, 20);
    assert.ok(world.isAtRest, 'after a reload only what fits falls in again');
  });

test('every gift of a dear drop falls, and none fades before it lies', () => {
  const world = worldOf();
  world.drop({ url: null, k: 30_000 }, 40);
  const seen = new Set<JarScreenBead>();
  const speeds = new Map<JarScreenBead, number>();
  // Twelve seconds pass frame by frame, because a bead that came and went between two looks would
  // be missed.
  for (let frame = 0; frame < 720; frame++) {
    run(world, 1 / 60);
    for (const bead of world.vien) {
      if (bead.y > 0 && bead.mo === 0) seen.add(bead);
      // On the first frame in which a bead fades, the distance it moved during that frame is
      // noted. Below one pixel it was lying, not falling.
      if (bead.mo > 0 && !speeds.has(bead)) speeds.set(bead, Math.abs(bead.y - bead.startY));
    }
  }
  assert.deepEqual([seen.size, world.isAtRest], [40, true]);
  assert.ok(speeds.size > 10 && Math.max(...speeds.values()) < 1, 'the heap stays low');
});

test('the pile goes with a moved jar and keeps its size in a larger one', () => {
  const world = worldOf();
  world.refill(beadsOf(30, 10));
  run(world, 10);
  // Read before the move: the larger scale of 1.5 applies to the glass, while beads already in it
  // keep their radius.
  const { r } = world.vien[0]!;
  world.follow({ ox: 300, oy: 700, s: 1.5 }, PAGE);
  assert.equal(world.isAtRest, false);
  run(world, 3);
  assert.deepEqual([countInGlass(world), world.vien[0]!.r], [30, r]);
});

test('beyond the limit the oldest beads go', () => {
  const world = worldOf();
  world.rules.toiDa = 5;
  for (const url of ['old', 'new']) {
    world.drop({ url, k: 1 }, 4);
    run(world, 3);
  }
  const left = ['old', 'new', 'new', 'new', 'new'];
  // Of 4 + 4 beads, three are too many, and all three are taken from the old ones. Both the beads
  // and their record must shrink alike.
  assert.deepEqual([world.vien.map(({ url }) => url), world.huDu.map(({ a }) => a)], [left, left]);
});

test('every touching pair is found once, whatever the sizes, and few others', () => {
  const random = randomFrom(3);
  const beads = Array.from({ length: 1500 }, (_, index) => {
    // Three beads of radius 110 among small ones of 2 to 8 are the hard case, as one search
    // distance does not suit both. The seeded random numbers make every run the same.
    const r = index % 500 === 0 ? 110 : 2 + 6 * random();
    return new JarScreenBead({ url: null, k: 1 }, r, r, [600 * random(), 600 * random() - 300]);
  });
  const neighbours = new Neighbours();
  neighbours.find(beads);
  const found = new Set<string>();
  for (let at = 0; at < neighbours.length; at += 2) found.add(neighbours.pairs.slice(at, at + 2).join());
  // The reference compares all pairs directly and puts the lower index first, so the search must
  // do so as well.
  const touching = beads.flatMap((a, first) =>
    beads.flatMap((b, second) =>
      first < second && Math.hypot(a.x - b.x, a.y - b.y) < a.r + b.r ? [`${first},${second}`] : [],
    ),
  );
  // pairs holds two indices for a pair; equal counts mean that none was listed twice.
  assert.equal(found.size * 2, neighbours.length);
  assert.deepEqual(
    touching.filter(pair => !found.has(pair)),
    [],
  );
  assert.ok(found.size < 2 * touching.length);
});
