/*
 * Checks the pure calculations behind the room-entry page and its admin page with plain values,
 * without a browser. The functions take sizes, places or texts and return new ones, so each test
 * is a small table of inputs beside expected results. Together they cover wording, fitting names,
 * placing and resizing on the page, cutting clips and reordering rules.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { box } from '../../../app/common/box.ts';
import { luotXemTruoc } from '../../../app/public/vao-phong/frames/choice.ts';
import { coChuNguon, viTriTimDoi } from '../../../app/public/vao-phong/frames/slots.ts';
import { chuDuoiTen, fitText } from '../../../app/public/vao-phong/frames/wording.ts';
import {
  bandHeight,
  coToiDa,
  type Direction,
  moved,
  resized,
} from '../../../app/public/vao-phong/preview/moves.ts';
import {
  draggedSlice,
  fitted,
  stretched,
  visibleShare,
} from '../../../app/public/vao-phong-admin/clips/cut.ts';
import { reordered } from '../../../app/public/vao-phong-admin/rules/reorder.ts';
import { entry } from './turns.ts';

const PAGE = { width: 1000, height: 2000 };
/**
 * x and cach are percentages of the page, cach being measured up from the bottom; co is a scale
 * factor.
 */
const PLACE = { x: 50, cach: 30, co: 1 };

test('the second line tells points before coins', () => {
  const xu = { so: 12450, ky: 'tuần 3' };
  const lines = [
    {},
    { xu },
    { xu, loiChao: 'Chào' },
    { xu: { ...xu, so: 0 } },
    { xu, timDoi: { cap: 3, diem: 1200, anh: null } },
  ];
  assert.deepEqual(
    lines.map(fields => chuDuoiTen(entry('Lan', fields))),
    [
      'Vừa vào phòng',
      'Đã thả 12.450 xu tuần 3',
      'Chào · 12.450 xu tuần 3',
      'Vừa vào phòng',
      'Vừa vào phòng · 1.200 điểm tim đội',
    ],
  );
});

test('a long name shrinks first, then loses whole characters', () => {
  // Every character is taken to be as wide as the type size. Five letters fit 400 at size 80; nine
  // flowers do not fit even at 62, where five and the ellipsis take 6 × 62 = 372 and one more
  // would make 434.
  const fit = (text: string) => fitText(text, 100, 400, (part, size) => [...part].length * size);
  assert.deepEqual(['Lan', 'Hương', '🌸'.repeat(9)].map(fit), [
    { text: 'Lan', size: 100 },
    { text: 'Hương', size: 80 },
    { text: '🌸🌸🌸🌸🌸…', size: 62 },
  ]);
});

test('text size and badge row follow the frame file’s own scale', () => {
  // Scaled by four, the 300 by 25 layout covers 1200 by 100 of the movie, starting 500 from its
  // top.
  const pose = {
    alpha: 1,
    layout: { x: 0, y: 0, width: 300, height: 25 },
    transform: { a: 4, b: 0, c: 0, d: 4, tx: 0, ty: 500 },
  };
  const movie = {
    videoSize: { width: 1500, height: 800 },
    FPS: 30,
    frames: 100,
    images: {},
    sprites: [{ imageKey: 'name_dynamic', frames: [pose] }],
  };
  assert.deepEqual([coChuNguon(movie, 'name_dynamic'), viTriTimDoi(movie)], [10.2, 40.2]);
});

test('a review request is cleaned', () => {
  // A blank name gets the default, a level above 100 is cut to 100, and a hoVe that is no object
  // is dropped.
  const { nguoi, timDoi, hoVe } = luotXemTruoc({ action: 'play', ten: ' ', capTimDoi: 150, hoVe: 1 });
  assert.deepEqual([nguoi, timDoi?.cap, hoVe], ['Morvantine', 100, null]);
});

test('drags snap to the centre and keep within their limits', () => {
  // On a page 1000 wide, 14 pixels are 1.4 percent and snap back to the centre, while 15 are 1.5
  // and count. Downward, 200 of 2000 pixels take 10 from cach.
  assert.deepEqual(moved(PLACE, { x: 14, y: -9000 }, PAGE), { x: 50, cach: 90, co: 1 });
  assert.deepEqual(moved(PLACE, { x: 15, y: 200 }, PAGE), { x: 51.5, cach: 20, co: 1 });
  assert.deepEqual(
    [-50, 1000, 1990].map(y => bandHeight({ x: 0, y }, PAGE)),
    [100, 50, 15],
  );
});

test('a resize keeps the opposite side in place, and starts from what is visible', () => {
  // The box agrees with PLACE: its middle is at 500 of 1000 and its bottom at 1400 of 2000, which
  // leaves 30 percent below it.
  const resize = (direction: Direction, x: number, y: number, ceiling = 2) =>
    resized({ start: PLACE, box: box(300, 1200, 400, 200), direction, ceiling, lift: 0 }, { x, y }, PAGE);
  // The top left corner stays at 300, 1200 and the width halves to 200, so the middle moves to 400
  // and the bottom to 1300: 40 and 35 percent.
  assert.deepEqual(resize([1, 1], 500, 1300), { x: 40, cach: 35, co: 0.5 });
  assert.deepEqual(resize([0, -1], 0, 1100), { x: 50, cach: 30, co: 1.5 });
  // The scale of 1 is already above the ceiling of 0.83, so pulling outward must not shift the
  // place.
  assert.deepEqual(resize([1, 0], 5000, 0, coToiDa({ width: 1080, height: 1920 })), { ...PLACE, co: 0.83 });
});

test('the trimmer keeps a cut within the clip and within five to ten seconds', () => {
  const cut = { start: 3, length: 6 };
  assert.deepEqual(
    [9, -9, 1.4].map(by => stretched(cut, by, 25).length),
    [10, 5, 7],
  );
  // Three seconds and one more are raised to the minimum of five; 22 + 5 would pass the end at 25,
  // so the start moves back to 20.
  assert.deepEqual(fitted(stretched({ start: 22, length: 3 }, 1, 25), 25), { start: 20, length: 5 });
  // A clip shorter than five seconds gives up the minimum: three whole seconds, ending at 3.5.
  assert.deepEqual(fitted(cut, 3.5), { start: 0.5, length: 3 });
  assert.deepEqual([visibleShare(35, 1080, 1920), visibleShare(35, 16, 9)], [0.35, 1]);
  assert.deepEqual(
    [draggedSlice(100, -47, 100), draggedSlice(100, -30, 100), draggedSlice(20, 5, 0)],
    [50, 70, 100],
  );
});

test('a drop that changes no order saves nothing', () => {
  // An undefined result means that the order stays as it was, as when b is dropped after a or onto
  // itself.
  const order = (id: string, target: string, isAfter: boolean) =>
    reordered(
      [...'abc'].map(id => ({ id })),
      id,
      target,
      isAfter,
    )
      ?.map(item => item.id)
      .join('');
  assert.deepEqual(
    [order('a', 'c', true), order('c', 'a', false), order('b', 'a', true), order('b', 'b', true)],
    ['bca', 'cab', undefined, undefined],
  );
});
