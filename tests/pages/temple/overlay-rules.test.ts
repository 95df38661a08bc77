/*
 * Checks the parts of the temple overlay that calculate and queue, without opening a browser. The
 * queues and the page state get a `FakeClock`, so a test adds its input first and then ticks
 * through a minute or more at once. What the queues let out is caught by callbacks that write into
 * arrays, and the arrays are compared with exact counts, times and lanes. The layout and text
 * rules are plain functions, checked with tables of inputs and results.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { lamSachKhung } from '../../../app/common/temple/layout.ts';
import { Lanterns } from '../../../app/public/chua-overlay/gestures/lanterns.ts';
import { Strokes } from '../../../app/public/chua-overlay/gestures/strokes.ts';
import {
  seasonProgress,
  templeInitial,
  viewerInitial,
} from '../../../app/public/chua-overlay/page/figures.ts';
import { bandTop, giuTrongKhung } from '../../../app/public/chua-overlay/page/fit.ts';
import { PageState } from '../../../app/public/chua-overlay/page/state.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { templePackage } from '../../support/temple-overlay.ts';

/**
 * Builds a stroke queue whose `strike` callback notes how many likes a stroke stands for and how
 * long it swings.
 */
function openFish() {
  const fish = { clock: new FakeClock(), isPaused: false, counts: [] as number[], swings: [] as number[] };
  const strokes = new Strokes(fish.clock, {
    isPaused: () => fish.isPaused,
    strike({ so }, swingMs) {
      fish.counts.push(so);
      fish.swings.push(swingMs);
    },
  });
  // The same object is returned, not a copy, because the `isPaused` callback reads it: a test that
  // sets `fish.isPaused` thereby pauses the queue.
  return Object.assign(fish, {
    like: (so: number) => strokes.add({ ten: 'Lan', avatar: null, so, amThanh: true }),
  });
}

test('100 likes are 39 single strokes and one of 61', () => {
  const { like, clock, counts } = openFish();
  like(100);
  clock.tick(60_000);
  // 39 × 1 + 61 = 100: the last stroke carries what is left over, so the sum stays right.
  assert.deepEqual(counts, [...Array(39).fill(1), 61]);
});

test('a storm of likes is struck faster, stays within 160 waiting strokes and loses no like', () => {
  const { like, clock, counts, swings } = openFish();
  for (let message = 0; message < 50; message++) like(30);
  clock.tick(60_000);
  // 50 messages of 30 likes make 1500. The 161 strokes are the 160 that may wait and the one that
  // had already left the queue.
  assert.deepEqual([counts.length, counts.reduce((sum, count) => sum + count)], [161, 1500]);
  // The swing depends on how many strokes are still to come: 130 ms with 61 after it, 195 ms from
  // 60 down to 21, and 286 ms with 20.
  assert.deepEqual([swings.at(-62), swings.at(-61), swings.at(-22), swings.at(-21)], [130, 195, 195, 286]);
});

test('a pause discards the waiting strokes, and later likes are struck again', () => {
  const fish = openFish();
  fish.like(30);
  fish.isPaused = true;
  fish.clock.tick(200);
  fish.isPaused = false;
  // The first of the 30 likes was struck before the pause and the other strokes were dropped
  // during it. A message of 0 likes still gives one stroke of 1, hence [1, 1].
  fish.like(0);
  fish.clock.tick(60_000);
  assert.deepEqual(fish.counts, [1, 1]);
});

test('lanterns leave every 2.5 s in three lanes, eight at a time; the oldest of too many are dropped', () => {
  const clock = new FakeClock();
  const start = clock.now();
  const released: number[][] = [];
  let afloat = 0;
  const lanterns = new Lanterns<number>(clock, (lantern, lane) => {
    released.push([lantern, lane, clock.now() - start]);
    assert.ok(++afloat <= 8);
    return () => afloat--;
  });
  for (let lantern = 0; lantern < 25; lantern++) lanterns.add(lantern);
  clock.tick(200_000);
  // Lantern 0 leaves at once and the 24 behind it are cut to 20, so 1 to 4 are lost and lantern 5
  // is second. The lane is the release number modulo 3. The ninth would be due at 20,000 ms, but
  // eight are still afloat, so it goes one interval later.
  assert.deepEqual(
    [released[1], released[7], released[8]],
    [
      [5, 1, 2500],
      [11, 1, 17_500],
      [12, 2, 22_500],
    ],
  );
  // An `afloat` of 0 shows that the function returned at release was called once for every
  // lantern.
  assert.deepEqual([released.length, afloat], [21, 0]);
});

test('a box is kept inside the frame, with room for its roof', () => {
  const frame = { width: 500, height: 1000 };
  // Boxes are [x %, y %, scale]; spots are [centre x, top y, scale] in pixels. For [0, 98, 0.5]
  // the width is 400 × 0.5 = 200, so the centre is at least 100, and the height is 150, so the top
  // is at most 850. At y 0 the roof takes 80 × scale: 40 or 96. Scale 2 would be wider than the
  // frame and is cut to 1.2. A box taller than the frame keeps its wanted spot.
  const cases: [box: number[], height: number, spot: number[]][] = [
    [[50, 50, 1], 300, [250, 500, 1]],
    [[100, 50, 1], 300, [300, 500, 1]],
    [[0, 98, 0.5], 300, [100, 850, 0.5]],
    [[50, 0, 0.5], 300, [250, 40, 0.5]],
    [[90, 0, 2], 300, [260, 96, 1.2]],
    [[50, 50, 1], 1200, [250, 500, 1]],
  ];
  for (const [[x = 0, y = 0, scale = 1], height, spot] of cases)
    assert.deepEqual(
      Object.values(giuTrongKhung({ x, y, scale, an: false }, { width: 400, height }, 100, frame)),
      spot,
    );
  // 98 % would be 980, but the band is 92 × 2 = 184 high, so its top is moved up to 1000 - 184 =
  // 816.
  assert.equal(bandTop({ x: 50, y: 98, scale: 2, an: false }, 92, frame), 816);
});

test('initials are whole characters, and a kind of temple is dropped only as a whole word', () => {
  assert.deepEqual(['🌸 Lan', ' an', '', '  '].map(viewerInitial), ['🌸', 'a', '?', '♥']);
  // NFD splits the accents from their letters, and the kind must still be recognised. 'Amy' merely
  // begins like the kind 'am' and keeps its A; 'am' alone leaves no name, so the fallback C is
  // used.
  const names = ['Chùa Núi Đá'.normalize('NFD'), 'THIỀN VIỆN đông', 'Amy', 'am'];
  assert.deepEqual(names.map(templeInitial), ['N', 'Đ', 'A', 'C']);
});

test("the season's progress is worked out where the cloud leaves it open", () => {
  const state = templePackage().trangThai!;
  const progress = (kc: number, chiSo: number, now: number) => {
    const { next, percent, daysLeft } = seasonProgress(
      { ...state, duAn: { kc, chiSo, ten: '', tiep: null, phanTram: 0 } },
      now,
    );
    return [next?.ten, percent, daysLeft];
  };
  // The package says 0 % and names no next level, so these values come from `kc` and `chiSo`. One
  // millisecond before the end still counts as a day, and after the end the count stays at 0.
  assert.deepEqual(progress(125_000, 1, state.mua.den! - 1), ['Chùa làng', 50, 1]);
  assert.deepEqual(progress(10_000_000, 6, state.mua.den! + 1e9), [undefined, 100, 0]);
});

test('the board follows its setting, the mode and the wall clock', () => {
  const clock = new FakeClock();
  const state = new PageState(clock, false);
  const kind = (noiDung: string, cheDo: 'qua' | 'qua-donate' = 'qua') => {
    state.take({ cheDo, khung: lamSachKhung({ bang: { noiDung } }) });
    return state.loaiBang;
  };
  assert.deepEqual(
    [kind('tu-dong'), kind('tu-dong', 'qua-donate'), kind('xen')],
    ['cong-duc', 'tim', 'cong-duc'],
  );
  // The last `kind` call left the setting at 'xen', which changes boards as time passes, without a
  // new package.
  clock.tick(12_000);
  assert.equal(state.loaiBang, 'tim');
});

test('a pause whose end is never reported ends a minute after the last package', () => {
  const clock = new FakeClock();
  const state = new PageState(clock, false);
  state.take({ timDoi: true });
  clock.tick(59_999);
  assert.equal(state.dangTimDoi, true);
  clock.tick(1);
  assert.equal(state.dangTimDoi, false);
});
