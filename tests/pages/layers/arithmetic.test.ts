/*
 * Checks the plain arithmetic behind the overlay and its admin page without a browser or server:
 * values go into the imported functions and the results are compared exactly. Lists are built with
 * listOf, where a letter is a cell and a dot an empty slot, and slotsOf turns a result back into
 * that notation. The gold and time bar tests feed each result into a later call, so the order of
 * their steps matters.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { batDinh, movedBox, resized } from '../../../app/public/likeboard/edit/moves.ts';
import { tinhVang } from '../../../app/public/likeboard/gift-boards/gold.ts';
import { planScroll } from '../../../app/public/likeboard/gift-boards/scroll-plan.ts';
import { barAfter, reportFor } from '../../../app/public/likeboard/gift-boards/time-bar.ts';
import { viTriTuKhung } from '../../../app/public/likeboard/host/geometry.ts';
import { coKhung } from '../../../app/public/likeboard-admin/frame/preview-size.ts';
import * as reshape from '../../../app/public/likeboard-admin/lists/reshape.ts';
import { dinhDang } from '../../../app/public/shared/lib/vietnamese.ts';
import type { GiftList } from '../../../app/types/layers.ts';
import { cellOf, listOf, slotsOf, stateOf } from './layouts.ts';

const FRAME = { width: 1080, height: 1920 };
const BOX = { left: 100, top: 200, width: 200, height: 100 };

test('a block is anchored to its nearest edges, the very middle counting as right and bottom', () => {
  assert.deepEqual(viTriTuKhung(BOX, FRAME), { ngang: 'trai', doc: 'tren', x: 0.0926, y: 0.1042 });
  // Left 440 leaves 1080 - 640 = 440 on the right, and top 910 leaves 910 below, so both axes are
  // exact ties.
  const centred = { ...BOX, left: 440, top: 910 };
  assert.deepEqual(viTriTuKhung(centred, FRAME), { ngang: 'phai', doc: 'duoi', x: 0.4074, y: 0.474 });
});

test('a moved block stays in the frame, and one that is larger than the frame at its start', () => {
  assert.deepEqual(movedBox(BOX, { x: 5000, y: -5000 }, FRAME), { ...BOX, left: 880, top: 0 });
  // A width of 1500 would put the furthest left at 1080 - 1500 = -420, so the start must win over
  // that limit.
  assert.equal(movedBox({ ...BOX, width: 1500 }, { x: 50, y: 0 }, FRAME).left, 0);
});

test('an axis snaps to the nearest line within 26 px, the earlier one of two', () => {
  const cases = [
    [10, 0, 0],
    [11, 20, 20],
    [426, 400, 500],
    [427, 427, null],
    [760, 780, 980],
    [795, 800, 1000],
  ] as const;
  for (const [from, start, line] of cases) assert.deepEqual(batDinh(from, 200, 1000), { start, line });
});

test('a handle scales a block about the opposite corner or side, within the limits', () => {
  const corner = (x: number, y: number) => resized(BOX, 1, { hx: 1, hy: 1 }, { x, y });
  assert.deepEqual(corner(500, 400), { co: 2, box: { left: 100, top: 200, width: 400, height: 200 } });
  assert.deepEqual([corner(5000, 5000).co, corner(0, 0).co], [2.5, 0.4]);
  // With hy 0 the pointer's y is ignored. The right edge stays at 300, so the width becomes 400
  // and doubles the scale of 0.5, while the height grows evenly about the middle at 250.
  assert.deepEqual(resized(BOX, 0.5, { hx: -1, hy: 0 }, { x: -100, y: 999 }), {
    co: 1,
    box: { left: -100, top: 150, width: 400, height: 200 },
  });
});

test('totals are shortened to fit their pill', () => {
  // The unit is chosen before rounding, so 999,500 gives 1000K and not 1M.
  const totals = [-4, 99_999, 123_456, 999_500, 1_000_000, 1_234_567, 10_500_000];
  assert.deepEqual(totals.map(dinhDang), ['0', '99.999', '123K', '1000K', '1M', '1,2M', '11M']);
});

test('a tie keeps the leading cell gold until another passes it', () => {
  const list = listOf('abc');
  let gold: string[] = [];
  // The gold of the round before is passed back in, since the totals alone cannot tell who led
  // first. In the third round a draws level and stands earlier in the list, yet b stays.
  const seen = [{}, { b: 5 }, { a: 5, b: 5 }, { a: 5, b: 5, c: 6 }, {}].map(gifts => {
    gold = tinhVang(list, stateOf([list], gifts, { noiBat: 'dan-dau' }), gold);
    return gold.join();
  });
  assert.deepEqual(seen, ['', 'b', 'b', 'c', '']);
});

test('a board scrolls by whole cells at its speed, and not at all when it fits', () => {
  const plan = (fields: Partial<GiftList>) => {
    const { window, motion } = planScroll(listOf('abcdef', { cuon: 'ngang', ...fields }), 150, 10);
    return [window, motion?.keyframes.at(-2)?.transform, motion && Math.round(motion.durationMs / 100)];
  };
  // Two cells of 150 and a gap of 10 make the window 310; the four hidden cells make the travel 4
  // × 160 = 640. Durations are in tenths of a second.
  assert.deepEqual(plan({}), [310, 'translateX(-640px)', 316]);
  assert.equal(plan({ cuonKieu: 'lap' })[2], 213);
  assert.deepEqual(plan({ hien: 9 }), [950, undefined, undefined]);
});

test('the time bar is refilled by a new gift and only corrected by anything else', () => {
  const report = (conMs: number, dangChayMs: number) => ({ giftId: null, ten: ' a ', conMs, dangChayMs });
  // Without a gift id the name decides, trimmed and in any case. Two missing ids are no match, or
  // b would take this report.
  assert.ok(reportFor(cellOf('a'), [report(1, 0)]));
  assert.equal(reportFor(cellOf('b', { giftId: null }), [report(1, 0)]), undefined);
  const running = barAfter(null, report(8000, 3000), 0);
  // A waiting bar does not run down, so at 60 s it still counts 5000 left: 5300 is a small
  // correction, 6000 a refill that sets a new full length.
  const waiting = barAfter(running, report(5000, 0), 3000);
  const stillWaiting = barAfter(waiting, report(5300, 0), 60_000);
  const refilled = barAfter(waiting, report(6000, 0), 60_000);
  assert.deepEqual([waiting?.fullMs, stillWaiting?.fullMs, refilled?.fullMs], [8000, 8000, 6000]);
  assert.equal(barAfter(waiting, undefined, 4000), null);
});

test('the preview takes the room that there is', () => {
  assert.deepEqual(coKhung('doc', 1000, 900), { width: 416, height: 740, scale: 416 / 1080 });
  assert.deepEqual(coKhung('ngang', 1600, 700), { width: 862, height: 485, scale: 862 / 1920 });
  assert.equal(coKhung('ngang', 1600, 372).height, 360);
});

test('a change of kind packs the cells and has a slot for each', () => {
  // Slots, kind, then columns and rows after the change. The size follows the slots and not the
  // cells: 15 slots holding four cells become 2 by 8.
  const cases = [
    ['abc def', 'luoi', 1, 6],
    ['a b c d e f', 'thanh', 3, 2],
    ['a...b ..c.. d....', 'luoi', 2, 8],
    ['a b', 'thanh', 2, 1],
    [Array(12).fill('abcd').join(' '), 'thanh', 4, 12],
  ] as const;
  for (const [slots, kieu, cot, hang] of cases) {
    const list = listOf(slots, { kieu });
    const other = kieu === 'luoi' ? 'thanh' : 'luoi';
    assert.deepEqual(reshape.withKind(list, other), { kieu: other, cot, hang, o: list.o.filter(Boolean) });
  }
});

test('a column or row step keeps cells in their places and never removes one', () => {
  const withColumns = (slots: string, cot: number) => {
    const change = reshape.doiCot(listOf(slots), cot);
    return change && slotsOf({ cot, o: change.o! });
  };
  // The third column goes, so a moves to a free slot in its own row. A row with two cells cannot
  // become one column.
  assert.equal(withColumns('..a b..', 2), 'a. b.');
  assert.equal(withColumns('ab cd', 3), 'ab. cd.');
  assert.equal(withColumns('ab cd e.', 1), undefined);
  assert.equal(withColumns('a...........', 13), undefined);
  assert.deepEqual(
    [reshape.withRows(listOf('a. .b'), 1), reshape.withRows(listOf('ab .c'), 1)],
    [{ hang: 1 }, undefined],
  );
});

test('the scroll settings and the glow time step as their buttons promise', () => {
  const list = listOf('abc def');
  assert.deepEqual([reshape.withScroll(list, 'doc')?.hien, reshape.withScroll(list, 'ngang')?.hien], [1, 2]);
  assert.equal(reshape.shownAtOnce({ ...list, hien: 9 }), 3);
  // 35 is as far from 25 as from 45 and takes the lower; 62 is 17 from 45 and 18 from 80.
  assert.deepEqual([35, 62, 63].map(reshape.nearestSpeed), [25, 45, 80]);
  // Steps are 1 s up to 10 and 5 s above it; going down from 11 stops at 10 instead of jumping to
  // 6.
  assert.deepEqual(
    [10, 11].map(seconds => reshape.steppedGlow(seconds, 1)),
    [11, 16],
  );
  assert.deepEqual(
    [15, 11].map(seconds => reshape.steppedGlow(seconds, -1)),
    [10, 10],
  );
});
