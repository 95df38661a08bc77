/*
 * Drives the overlay model on a simulated clock, store and disk, and checks how long gift totals,
 * jar beads and donors last. Gifts enter through nhanSuKien or the bench's happen. The model
 * announces its state through updates and writes itself to the store after a delay, and
 * connecting, reloading or restarting then decides what survives. The tests set the configuration
 * first, then connect, then send gifts, and move time by hand, so the expected limits are exact to
 * the millisecond where that matters.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { LopPhu } from '../../../app/server/layers/lop-phu.ts';
import { gift, MINUTE, overlayModel } from './bench.ts';

const GG = gift('GG', { giftId: '6064', diamonds: 1 });

const oneList = (...o: object[]) => ({ danhSach: [{ id: 'ds1', o }] });

/** How many cells have totals, beads lie in the jar and donors are known. */
const holdings = (model: LopPhu) => [
  Object.keys(model.getState().tong).length,
  model.getHu().vien.length,
  model.getHu().top.length,
];

/**
 * Leaves one unit of GG in the default cell goiy1, so holdings starts at [1, 1, 1]. The patch goes
 * in before the connect, because the connect already acts on the reset settings.
 */
function runningShow(patch: object = {}) {
  const bench = overlayModel();
  bench.model.setConfig(patch);
  bench.connect('minhlive');
  bench.happen(GG);
  return bench;
}

test('a gift counts in every cell that takes it by id or name, at its own price if it has one', () => {
  const { model } = overlayModel();
  model.setConfig({
    danhSach: [
      { o: [{ id: 'a', giftId: 1, kimCuong: 7 }, { id: 'other' }] },
      { o: [{ id: 'b', ten: 'ROSE' }] },
    ],
  });
  // Cell a gets 3 × 10 at the gift's own price, plus its own 7 for just one of the two later
  // gifts, which makes 37. A repeatCount of 0 still counts as one unit, hence 3 + 1 + 1 = 5. Cell
  // b matches ROSE regardless of case.
  model.nhanSuKien(gift('Rose', { giftId: '1', diamonds: 10, repeatCount: 3 }));
  model.nhanSuKien(gift('Rose', { giftId: '1', diamonds: null, repeatCount: 0 }));
  model.nhanSuKien(gift('Rose', { giftId: '1', diamonds: 0 }));
  assert.deepEqual(model.getState().tong, { a: { giaTri: 37, soLuong: 5 }, b: { giaTri: 30, soLuong: 5 } });
});

test('a burst of gifts is announced 250 ms after its first, and stored after 3 s', () => {
  const { model, clock, updates, disk, connect } = overlayModel();
  for (let sent = 0; sent < 10; sent++) {
    model.nhanSuKien(GG);
    assert.equal(updates.length, 0);
    // Ten steps of 25 ms end exactly at 250 ms. Were the delay restarted by each gift, no update
    // would have come by then.
    clock.tick(25);
  }
  assert.deepEqual(
    updates.map(({ tong }) => tong),
    [{ goiy1: { giaTri: 10, soLuong: 10 } }],
  );
  // 250 + 2749 is 2999 ms after the first gift, one short of the write.
  clock.tick(2749);
  assert.equal(disk.writes.length, 0);
  clock.tick(1);
  assert.equal(disk.writes.length, 4);
  connect('lan');
  model.xaHet();
  clock.tick(MINUTE);
  assert.deepEqual(disk.writes.slice(4), ['lop_phu_tong', 'phien_live']);
});

test('a total follows its cell, but not to another gift', () => {
  const cell = { id: 'goiy1', giftId: '6064', ten: 'GG' };
  for (const [change, isKept] of [
    [{ nhan: 'Mới', kimCuong: 5 }, true],
    [{ ten: 'Rose' }, false],
    [{ giftId: '1' }, false],
    [{ id: 'x' }, false],
  ] as const) {
    // The cell also moves to second place behind an empty one, so a kept total shows that it hangs
    // on the cell's id and gift, not on the position.
    const layout = oneList({}, { ...cell, ...change });
    const edited = runningShow();
    edited.model.setConfig(layout);
    const imported = runningShow();
    // Writing the layout straight into the store and reloading takes the import path, which must
    // judge a changed cell as setConfig does.
    imported.store.set('lop_phu', JSON.stringify(layout));
    imported.model.napLai();
    for (const { updates } of [edited, imported]) assert.equal('goiy1' in updates.at(-1)!.tong, isKept);
  }
});

test('a connect clears the show only for another channel or after 15 minutes of silence', () => {
  for (const [minutes, channel, patch, expected] of [
    [15, 'minhlive', {}, [1, 1, 1]],
    [0, '@MinhLive', {}, [1, 1, 1]],
    [0, null, {}, [1, 1, 1]],
    [16, 'minhlive', {}, [0, 0, 0]],
    [0, 'lan', {}, [0, 0, 0]],
    [0, 'lan', { qua: { tuDatLai: false } }, [1, 0, 0]],
    [0, 'lan', { hu: { tuDatLai: false } }, [0, 1, 0]],
  ] as const) {
    const { model, clock, updates, jars, connect } = runningShow(patch);
    // The extra 250 ms let the pending announcement go out. The 15-minute row goes without them,
    // since it tests the last moment that still keeps the show.
    clock.tick(minutes * MINUTE + (minutes === 15 ? 0 : 250));
    connect(channel);
    assert.deepEqual(holdings(model), expected, `${minutes} ${channel}`);
    assert.deepEqual(updates.at(-1), model.getState());
    // The jar is announced whenever the donors are cleared, even in the last row, where its bead
    // stays.
    assert.deepEqual(jars, expected[2] ? [] : [model.getHu()]);
  }
});

test("a change of the machine's date ends no session when the reader reconnects", () => {
  const { model, clock, connect } = runningShow();
  const before = holdings(model);
  // Both jumps are longer than 15 minutes, so silence measured by the date would clear the show at
  // the first of them.
  for (const hours of [1, -2]) {
    clock.jump(hours * 60 * MINUTE);
    connect('minhlive');
  }
  assert.deepEqual(holdings(model), before);
});

test('a like is a sign of life; a test gift and the idle check are none', () => {
  const { model, clock, happen } = runningShow();
  clock.tick(10 * MINUTE);
  happen({ type: 'like', value: 1, user: 'Lan', meta: {} });
  clock.tick(10 * MINUTE);
  assert.equal(model.hetPhienNeuIm(), false);
  // The first round ends 16 minutes after the like. In the second, one minute is enough to clear
  // the new test gift, because neither it nor the clearing restarted the silence. The check
  // answers true only when it cleared something, so the last call gives false.
  for (const minutes of [6, 1]) {
    happen(gift('GG', { thu: true }));
    clock.tick(minutes * MINUTE);
    assert.equal(model.hetPhienNeuIm(), true);
    assert.deepEqual(holdings(model), [0, 0, 0]);
  }
  assert.equal(model.hetPhienNeuIm(), false);
});

test('a show outlives an import and a restart, but not the night', () => {
  const { model, clock, start } = runningShow();
  clock.tick(3000);
  // This gift has not reached the 3 s write when napLai runs, so a reload that simply took the
  // stored state would lose it.
  model.nhanSuKien(gift('GG', { diamonds: 30_000 }, 'Minh'));
  const show = [model.getState().tong, model.getHu()];
  model.napLai();
  for (const after of [model, start()]) assert.deepEqual([after.getState().tong, after.getHu()], show);
  clock.tick(8 * 60 * MINUTE);
  assert.deepEqual(holdings(start()), [0, 0, 0]);
});

test('a full disk costs no gift, also across an import', t => {
  const logged = t.mock.method(console, 'error', () => {});
  const { model, clock, disk, start } = runningShow();
  clock.tick(3000);
  disk.isFull = true;
  // One gift is already stored, this one meets a failing write, and the next is still waiting when
  // the import comes. All three must be written once there is space, without a further gift to set
  // it off.
  model.nhanSuKien(GG);
  clock.tick(3000);
  model.nhanSuKien(GG);
  model.napLai();
  assert.match(String(logged.mock.calls[0]?.arguments), /lop-phu.*disk is full/s);
  disk.isFull = false;
  clock.tick(3000);
  assert.equal(start().getState().tong['goiy1']?.soLuong, 3);
});
