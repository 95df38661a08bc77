/*
 * Runs the wheel's logic without a browser, on a fake clock and with a chosen random number. Spins
 * and states go into a WheelShow, and the tests read back which slots lay under the pointer when
 * it reported a win. That slot is worked out from the final angle, so the geometry is checked and
 * not just the announced number. The last tests cover the slot colours and the fitting of texts.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { vietVua } from '../../../app/common/fit-text.ts';
import { splitInTwo } from '../../../app/public/vong-quay/player/result-frame.ts';
import { WheelShow } from '../../../app/public/vong-quay/player/show.ts';
import { oDuoiKim } from '../../../app/public/vong-quay/renderer/angles.ts';
import { slotColour } from '../../../app/public/vong-quay/renderer/classic.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { spinOf, stateOf } from './spins.ts';

function openShow(random = () => 0.5) {
  const clock = new FakeClock();
  const stops: number[] = [];
  // The closure reads show, which is declared just below; that works because it is called only
  // after the show exists.
  const underPointer = () => oDuoiKim(show.frame.goc, show.frame.o.length, show.frame.kim);
  const show: WheelShow = new WheelShow({
    clock,
    random,
    editing: false,
    onChange() {},
    onBegin() {},
    onTick() {},
    onWin: () => stops.push(underPointer()),
  });
  // Moves clock and show together in steps of 50 ms, so a moment is known only to within one step.
  const play = (ms: number) => {
    for (let passed = 0; passed < ms; passed += 50) {
      clock.tick(50);
      show.advance(0.05);
    }
  };
  /** Nothing is drawn meanwhile. */
  const wait = (ms: number) => clock.tick(ms);
  return { show, stops, play, wait, underPointer };
}

test('the pointer stops on the drawn slot, for every count, side and offset', () => {
  // The two chances are the ends of what random can give, so the pointer is tried near both edges
  // of a slot.
  for (const kim of ['tren', 'duoi', 'trai', 'phai'] as const)
    for (const chance of [0, 0.999_999])
      for (let count = 2; count <= 18; count++) {
        const { show, stops, play } = openShow(() => chance);
        const winners = [...Array(count).keys()];
        show.takeState(stateOf({ kim, giayKetQua: 2 }));
        for (const winner of winners) show.nhanLuot(spinOf(winner, count, { nhanh: true }));
        // Allows 5100 ms for each quick spin with its result time of 2, enough for all winners to
        // have stopped in turn.
        play(count * 5100);
        assert.deepEqual(stops, winners);
      }
});

test('the winner stays under a pointer that changes sides', () => {
  const { show, stops, play, underPointer } = openShow();
  show.takeState(stateOf());
  show.nhanLuot(spinOf(4));
  play(3000);
  // The first change of side comes in the middle of the turn, the second after the stop; slot 4
  // has to be under the pointer, and lit, after both.
  show.takeState(stateOf({ kim: 'phai' }));
  play(5000);
  show.takeState(stateOf({ kim: 'trai', hienKhi: 'luon' }));
  play(5000);
  assert.deepEqual([stops, underPointer(), show.frame.oSang], [[4], 4, 4]);
});

test('only a wheel that appears waits for its entrance, and it leaves with its last result', () => {
  const { show, stops, play } = openShow();
  // This spin comes before any state and waits for one: 10 seconds pass without a stop.
  show.nhanLuot(spinOf(1));
  play(10_000);
  show.takeState(stateOf());
  show.nhanLuot(spinOf(2));
  // The first stop falls between 7600 and 7650 ms, entrance included. The next spin follows after
  // 6000 ms of result and needs at most 7200, so it has no entrance. The wheel leaves 6000 ms
  // after the last stop.
  const seen = [7600, 50, 6000 + 7150, 50, 5950, 50].map(ms => {
    play(ms);
    return `${stops.length} ${show.isShown}`;
  });
  assert.deepEqual(seen, ['0 true', '1 true', '1 true', '2 true', '2 true', '2 false']);
});

test('a pause holds up to 41 spins, and the end drops them with the running one', () => {
  const { show, stops, play } = openShow();
  show.takeState(stateOf({}, true));
  show.nhanLuot(spinOf(0, 1));
  for (let count = 0; count < 50; count++) show.nhanLuot(spinOf(3));
  play(20_000);
  assert.deepEqual([show.waiting, show.isShown, stops], [41, false, []]);
  show.takeState(stateOf());
  play(15_000);
  // After 15 seconds one spin has stopped and the next is turning, so 41 - 2 = 39 wait. The spin
  // with a single slot was not played.
  assert.deepEqual([show.waiting, show.frame.dangQuay, stops], [39, true, [3]]);
  show.endNow();
  play(20_000);
  assert.deepEqual([show.waiting, show.isShown, stops, show.title], [0, false, [3], 'Vòng quay may mắn']);
});

test('what an earlier LIVE has left goes, also from the wheel; a spin by hand stays', () => {
  const { show, stops, play } = openShow();
  show.takeState(stateOf());
  for (const [winner, session] of [[1, 1], [2, 1], [3], [4, 2]] as const)
    show.nhanLuot(spinOf(winner, 6, { session }));
  play(3000);
  // A spin without a session counts as 2 and stays. Spin 1 is already turning after 3 seconds and
  // still goes, with spin 2.
  show.drop(({ session = 2 }) => session < 2);
  play(40_000);
  assert.deepEqual([stops, show.isShown], [[3, 4], false]);
});

test('a spin that waited for its scene turns when that comes; what was seen elsewhere goes, unless it has begun', () => {
  const { show, stops, play, wait } = openShow();
  show.takeState(stateOf());
  for (const winner of [1, 2, 3, 4]) show.nhanLuot(spinOf(winner, 6, { id: `${winner}` }));
  // Ten minutes without a frame must not use up the first spin.
  wait(600_000);
  show.dropSeen(['1', '3']);
  play(7000);
  assert.deepEqual([stops, show.waiting], [[], 1]);
  // Spin 2 is turning by now, so having been seen elsewhere no longer removes it.
  show.dropSeen(['2']);
  play(25_000);
  assert.deepEqual(stops, [2, 4]);
});

test('no classic slot has the colour of its neighbour', () => {
  for (let count = 2; count <= 18; count++)
    for (let slot = 0; slot < count; slot++)
      assert.notEqual(slotColour(slot, count), slotColour((slot + 1) % count, count));
});

test('texts shrink, then lose whole characters; a long result breaks near its middle', () => {
  const fit = (text: string, width: number) =>
    Object.values(
      vietVua(text, { width, largest: 20, smallest: 10 }, (part, size) => [...part].length * size),
    );
  // Each character is as wide as its size: 'abcd' fits 60 at 15, while six gifts need 60 even at
  // the smallest size, so three and the dots fill the 40.
  assert.deepEqual(
    [fit('abc', 100), fit('abcd', 60), fit('🎁🎁🎁🎁🎁🎁', 40), fit('ab', 5)],
    [
      ['abc', 20],
      ['abcd', 15],
      ['🎁🎁🎁…', 10],
      ['ab', 10],
    ],
  );
  // In 'a bb ccc d' the spaces are at 1, 4 and 8, and the one at 4 is nearest the middle. A text
  // without a space stays whole.
  assert.deepEqual(['a bb ccc d', 'aa b c', 'abc'].map(splitInTwo), [
    ['a bb', 'ccc d'],
    ['aa', 'b c'],
    ['abc'],
  ]);
});
