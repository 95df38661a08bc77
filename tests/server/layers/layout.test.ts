/*
 * Checks how `apDung` lays a patch over a layout and how a stored layout is brought up to date at
 * a start. `merged` applies patches in turn to the defaults, each to the result of the one before.
 * The helpers write a grid as a string with a dot for an empty cell, so that its order can be
 * compared at a glance. The later tests build the overlay model on stored values to see what it
 * changes, writes back or ignores.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { cauHinhMacDinh } from '../../../app/common/layers/defaults.ts';
import { tatCaO } from '../../../app/server/layers/cell-totals.ts';
import { apDung } from '../../../app/server/layers/layout.ts';
import type { GiftList } from '../../../app/types/layers.ts';
import { overlayModel } from './bench.ts';

const merged = (...patches: unknown[]) =>
  patches.reduce<ReturnType<typeof apDung>>((old, patch) => apDung(old, patch), cauHinhMacDinh());
/**
 * 'ds1' is the id of the default list, so fields left out keep that list's values, among them its
 * 3 columns and 2 rows.
 */
const listOf = (fields: object) => merged({ danhSach: [{ id: 'ds1', ...fields }] }).danhSach[0]!;
const slotsOf = (list: GiftList) => list.o.map(cell => cell?.id ?? '.').join('');
const cellsOf = (slots: string) => [...slots].map(id => (id === '.' ? null : { id }));

test('a patch that says nothing usable changes nothing', () => {
  const before = merged({
    khung: 'ngang',
    likeboard: { tieuDe: 'Tim', mau: false },
    khoi: { hu: { x: 0.5 } },
  });
  // Real parts of the layout with values of the wrong shape, and a block `ghost` that the layout
  // does not have.
  const groups = { khoi: { hu: 7, ghost: { x: 1 } }, qua: null, hu: [], likeboard: 'x', danhSach: {} };
  for (const patch of [undefined, null, 'x', [], {}, groups]) assert.deepEqual(apDung(before, patch), before);
});

test('numbers are read, held within their range and rounded; anything else keeps the old one', () => {
  // The old value is 3, so a 3 marks a refusal, except that 2.5 is rounded to it. null ends at 1
  // just as 0 does, while '0x10' and [5] are refused although Number would read them as 16 and 5.
  for (const [cot, expected] of [
    [0, 1],
    [13, 12],
    [2.5, 3],
    ['4', 4],
    [null, 1],
    ['0x10', 3],
    [[5], 3],
  ])
    assert.equal(listOf({ cot }).cot, expected, `${cot}`);
  // 3 is lowered to 2.5 and -1 raised to 0. 'abc', 'TREN' and a 0 in place of a boolean are
  // refused and leave the defaults.
  assert.deepEqual(merged({ khoi: { hu: { co: 3, x: -1, y: 'abc', doc: 'TREN', hien: 0 } } }).khoi.hu, {
    ...cauHinhMacDinh().khoi.hu,
    co: 2.5,
    x: 0,
  });
});

test('a grid that shrinks loses a cell only when it is full', () => {
  // The grid has four cells. Gifts beyond its edge move into free ones: in the last row d takes
  // the empty first place, and only e, which finds none, is lost.
  for (const [slots, expected] of [
    ['a....b...c..', 'abc.'],
    ['abcde', 'abcd'],
    ['.abcde', 'dabc'],
  ] as const)
    assert.equal(slotsOf(listOf({ cot: 2, hang: 2, o: cellsOf(slots) })), expected);
});

test('a cell takes only safe pictures and real prices', () => {
  // The emoji takes two UTF-16 units, and cutting the label must remove it whole instead of
  // leaving half a pair. An empty or negative price becomes null, not 0, and a 1 does not count as
  // true for `vang`.
  const o = [
    { giftId: 5655, ten: 7, anh: 'javascript:alert(1)', kimCuong: '', vang: 1 },
    { giftId: ' ', nhan: `${'a'.repeat(23)}🎁`, anh: 'HTTPS://x/a.png', kimCuong: '12', vang: true },
    { anh: 'data:image/png;base64,', kimCuong: -1 },
  ];
  assert.deepEqual(
    tatCaO(merged({ danhSach: [{ o }] })).map(({ id: _id, ...cell }) => cell),
    [
      { giftId: '5655', ten: '', nhan: '', anh: null, kimCuong: null, vang: false },
      { giftId: null, ten: '', nhan: 'a'.repeat(23), anh: 'HTTPS://x/a.png', kimCuong: 12, vang: true },
      { giftId: null, ten: '', nhan: '', anh: null, kimCuong: null, vang: false },
    ],
  );
});

test('ids that are taken, also by a fixed block or by every object, are replaced', () => {
  // Seven lists are given and six kept. 'a b!' is cleaned to 'ab', which makes the second entry a
  // duplicate; 'hu' is the id of a fixed block, and '__proto__' and 'constructor' exist on every
  // plain object.
  const ids = ['a b!', 'ab', 'hu', '__proto__', 'constructor', undefined, 'seventh'];
  const config = merged({ danhSach: ids.map(id => ({ id, o: [{ id }] })) });
  const lists = config.danhSach.map(({ id }) => id);
  const cells = tatCaO(config).map(({ id }) => id);
  assert.match(lists.join(' '), /^ab( ds\w+){5}$/);
  assert.match(cells.join(' '), /^ab( o\w+){5}$/);
  // The fixed blocks hold the first six keys, and the blocks of the lists follow in the order of
  // the lists.
  assert.deepEqual(Object.keys(config.khoi).slice(6), lists);
});

test('lists are replaced as a whole, but each keeps what its entry leaves out, and its place', () => {
  // 'ds1' is named without any field and comes second, so whatever it keeps must be found by its
  // id and not by its position.
  const { danhSach, khoi } = merged(
    { khoi: { ds1: { x: 0.3 } } },
    { danhSach: [{ id: 'new', kieu: 'thanh' }, { id: 'ds1' }] },
  );
  assert.deepEqual(
    danhSach.map(({ ten, cot, hang }) => [ten, cot, hang]),
    [
      ['Danh sách 1', 1, 4],
      ['Trộm & Giải cứu quà', 3, 2],
    ],
  );
  assert.deepEqual(danhSach[1], cauHinhMacDinh().danhSach[0]);
  // The new list gets a starting place of its own, while 'ds1' keeps the 0.3 it was moved to.
  assert.deepEqual([khoi['new']?.x, khoi['ds1']?.x], [0.02, 0.3]);
  // The block of a list goes when the list goes.
  assert.equal(merged({ danhSach: [] }).khoi['ds1'], undefined);
});

test('the one board of an old layout becomes a list that holds all of its gifts', () => {
  // The grid is fitted to the gifts, not to the stored `cot`: two gifts get 2 × 1, twenty in one
  // column become 2 × 10, and an empty board gets 3 × 2. The block's place moves on to 'ds1'.
  for (const [slots, cot, grid] of [
    ['ab', 6, [2, 1]],
    ['abcdefghijklmnopqrst', 1, [2, 10]],
    ['', 5, [3, 2]],
  ] as const) {
    const config = merged({ qua: { items: cellsOf(slots), cot, so: 'so-luong' }, khoi: { qua: { x: 0.7 } } });
    const list = config.danhSach[0]!;
    assert.deepEqual([list.cot, list.hang], grid);
    assert.equal(slotsOf(list).replaceAll('.', ''), slots);
    assert.deepEqual([config.khoi['ds1']?.x, config.qua.so], [0.7, 'so-luong']);
  }
});

test('an old stored layout is brought up to date and written back once', () => {
  // The stored `coQua` of 9 is held at 1.4, and the jar's block returns to its default place but
  // stays hidden. The list 'mine' names no cells and so takes those of the default list.
  const { model, start, disk } = overlayModel({
    lop_phu: {
      danhSach: [{ id: 'mine', tocDo: 90 }],
      hu: { coQua: 9, tieuDe: 'Của tôi', troChoi: { bat: true } },
      khoi: { hu: { x: 0.9, hien: false } },
    },
  });
  const { config } = model.getState();
  assert.deepEqual(
    [config.hu.coQua, config.hu.tieuDe, config.hu.troChoi.cheDo],
    [1.4, 'Của tôi', 'thu-cong'],
  );
  assert.deepEqual(config.khoi.hu, { ...cauHinhMacDinh().khoi.hu, hien: false });
  assert.deepEqual(config.danhSach, [{ ...cauHinhMacDinh().danhSach[0], id: 'mine', tocDo: 90 }]);
  assert.deepEqual(start().getState().config, config);
  // The second start above has already happened, so a repeated update would show here as further
  // writes.
  assert.deepEqual(disk.writes, ['lop_phu', 'lop_phu_tro_choi_che_do_cu']);
});

test('a list of the user is never filled with suggestions', () => {
  // The first cell is empty by choice and must remain so after the start.
  const { model } = overlayModel({ lop_phu: { danhSach: [{ cot: 2, hang: 1, o: cellsOf('.a') }] } });
  assert.equal(slotsOf(model.getState().config.danhSach[0]!), '.a');
});

test('edited game lists switch the game to its lists at the next start, and only once', () => {
  const { model, start } = overlayModel();
  model.setConfig({ hu: { troChoi: { trom: [] } } });
  const second = start();
  assert.equal(second.getState().config.hu.troChoi.cheDo, 'thu-cong');
  // The user's later choice has to survive the third start, so the switch must be remembered as
  // done, even though the edited list is still there.
  second.setConfig({ hu: { troChoi: { cheDo: 'chuyen-nghiep' } } });
  assert.equal(start().getState().config.hu.troChoi.cheDo, 'chuyen-nghiep');
});

test('no stored rubbish stops a start', () => {
  const keys = ['lop_phu', 'lop_phu_tong', 'lop_phu_hu', 'lop_phu_hu_trom', 'lop_phu_hu_top'];
  // Turning this object into text or a number throws a TypeError, because its `toString` and
  // `valueOf` are not functions. A bare String(id) would therefore stop the start.
  const odd = { toString: 1, valueOf: 1 };
  const nested = {
    hu: { troChoi: { trom: [null, odd] } },
    danhSach: [{ id: odd, cot: odd }],
    tong: [],
    biTrom: 1,
  };
  // Each value is stored under all five keys at once, from broken JSON to a well-formed object
  // with rubbish deep inside, and the model must come up with empty totals and the default frame.
  for (const value of ['{', 'null', '7', [null, 7, { khoa: odd }], nested]) {
    const { model } = overlayModel(Object.fromEntries(keys.map(key => [key, value])));
    assert.deepEqual(
      [model.getState().tong, model.getHu().top, model.getState().config.khung],
      [{}, [], 'doc'],
    );
  }
});
