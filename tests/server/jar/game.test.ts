/*
 * Plays the jar's game on the overlay model: a call gift opens a window for its giver, and that
 * viewer's next gift decides a turn, which takes beads from the jar or brings them back. `play`
 * feeds gifts, streak steps and pauses to a fresh model and returns the bench with the turns and
 * drops it noted. Tests of the turn itself call `thuTroChoi` and, where chance matters, queue its
 * numbers in `draws`.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { LiveEvent } from '../../../app/types/live.ts';
import { gift, overlayModel } from '../layers/bench.ts';

const beads = (...prices: number[]) => prices.map(k => ({ a: null, k }));
const STEAL = gift('TikTok');
const RETURN = gift('Rose');
const BOX = gift('Box', { diamonds: 30 });

/**
 * `chuoi` ties the steps of a streak to its finished gift. The event is copied, so the shared
 * constants stay as they are.
 */
const ofStreak = (event: LiveEvent, chuoi: string): LiveEvent => ({
  ...event,
  meta: { ...event.meta, chuoi },
});
const step = (event: LiveEvent, chuoi: string) => ({ step: ofStreak(event, chuoi) });

/** A finished gift, a step of a streak, or seconds that pass. */
type Happening = LiveEvent | { step: LiveEvent } | number;

/**
 * The game settings go in before the first gift. A running streak enters through `nhanComboBuoc`,
 * and its end arrives as an ordinary gift.
 */
function play(happenings: Happening[], troChoi: object = {}) {
  const bench = overlayModel();
  bench.model.setConfig({ hu: { troChoi } });
  for (const happening of happenings) {
    if (typeof happening === 'number') bench.clock.tick(happening * 1000);
    else if ('step' in happening) bench.model.nhanComboBuoc(happening.step);
    else bench.model.nhanSuKien(happening);
  }
  return bench;
}

/**
 * The window is open for 5 s: a gift at 5 s plays, one at 6 s does not. A streak begun in time
 * holds it for a minute from its first step, so a step at 40 s does not help a streak that ends at
 * 70 s. A second call gift renews the window, which lets a gift at 8 s play. When a call streak's
 * first step has opened the window, its end at 4 s does not, and a gift at 6 s is too late.
 */
const WINDOWS: [name: string, happenings: Happening[], sides: string[]][] = [
  ['the next gift within 5 s plays, once', [STEAL, 5, BOX, BOX], ['trom']],
  ['a later gift does not', [STEAL, 6, BOX], []],
  ["another viewer's gift does not", [STEAL, { ...BOX, user: 'Minh' }], []],
  ['another call gift turns and renews it', [STEAL, 4, RETURN, 4, BOX], ['cuu']],
  ['a streak that begins in time is waited for', [STEAL, step(BOX, 'a'), 40, ofStreak(BOX, 'a')], ['trom']],
  ['but only for a minute', [STEAL, step(BOX, 'a'), 40, step(BOX, 'a'), 30, ofStreak(BOX, 'a')], []],
  ['a streak that begins too late is not', [STEAL, 6, step(BOX, 'a'), ofStreak(BOX, 'a')], []],
  ['another streak does not take a held window', [STEAL, step(BOX, 'a'), ofStreak(BOX, 'b')], []],
  ['a call step leaves a held window', [STEAL, step(BOX, 'a'), step(RETURN, 'r'), 20, BOX], ['trom']],
  ['a finished call gift replaces it', [STEAL, step(BOX, 'a'), RETURN, 20, ofStreak(BOX, 'a')], []],
  ['a call step opens it', [step(RETURN, 'r'), BOX], ['cuu']],
  [
    'the late end of that streak does not renew it',
    [step(RETURN, 'r'), 4, ofStreak(RETURN, 'r'), 2, BOX],
    [],
  ],
];

for (const [name, happenings, sides] of WINDOWS)
  test(`the window of a call gift: ${name}`, () => {
    assert.deepEqual(
      play(happenings).turns.map(({ phe }) => phe),
      sides,
    );
  });

test('the deciding gift counts for its giver and sets the tier, but does not fall', () => {
  // The turn is worth 30 × 4 = 120. The giver's total is 121, because the call gift has no price
  // and counts 1.
  const { turns, drops } = play([STEAL, gift('Box', { diamonds: 30, repeatCount: 4 })]);
  assert.deepEqual(
    drops.map(({ ten }) => ten),
    ['TikTok'],
  );
  const { cap, nganSach, tongXu, tenQua, top } = turns[0]!;
  assert.deepEqual([cap, nganSach, tongXu, tenQua, top[0]?.giaTri], [3, 500, 120, 'Box', 121]);
});

test('played by its lists, a gift on both steals, at the price of the list when it has none', () => {
  // In this mode a listed gift plays by itself, with no call gift before it. 'both' matches 'Both'
  // whatever the case and takes the 99 of the list, while 'Back' keeps its own 500.
  const lists = {
    cheDo: 'thu-cong',
    trom: [{ ten: 'Both', kimCuong: 99 }],
    cuu: [{ ten: 'Both' }, { ten: 'Back' }],
  };
  const gifts = [STEAL, BOX, gift('both'), gift('Back', { diamonds: 500 })];
  assert.deepEqual(
    play(gifts, lists).turns.map(({ phe, tongXu }) => [phe, tongXu]),
    [
      ['trom', 99],
      ['cuu', 500],
    ],
  );
  // With the game off, all four gifts fall like ordinary ones.
  assert.equal(play(gifts, { ...lists, bat: false }).drops.length, 4);
});

test('a steal draws its count, its luck, its shuffle and its id, in this order', () => {
  const { model, draws, clock } = overlayModel({ lop_phu_hu: beads(0, 299, 9) });
  // The first steal uses three numbers, 0 for the count, 0.75 for luck and 0.25 for the id, since
  // a failure shuffles nothing. The second uses the other five, two of them for the shuffle. An
  // extra or moved draw in the model would shift every number behind it.
  draws.push(0, 0.75, 0.25, 0, 0.72, 0, 0, 0.5);
  const failed = model.thuTroChoi({});
  assert.deepEqual([failed.ketQua, failed.id], ['that-bai', `${clock.now()}-250000`]);
  const { ketQua, id, chiSoBiTrom, vienTacDong, tongXuTacDong, xuBiTrom } = model.thuTroChoi({});
  // The bead with k 0 counts 1 in `tongXuTacDong`, which makes 10, but nothing in `xuBiTrom`,
  // which stays at 9.
  assert.deepEqual(
    [ketQua, id, chiSoBiTrom, vienTacDong, tongXuTacDong, xuBiTrom],
    ['thanh-cong', `${clock.now()}-500000`, [2, 0], beads(9, 0), 10, 9],
  );
  // Only the bead of 299 is left; it is too much for this turn, so it stays in the jar.
  draws.push(0, 0);
  assert.equal(model.thuTroChoi({ cap: 2 }).ketQua, 'qua-nang');
  assert.deepEqual(model.getHu().vien, beads(299));
});

test('at most 100 beads move, the bag holds 2000, and a return brings them back', () => {
  const { model } = overlayModel({
    lop_phu_hu: beads(...Array(3000).fill(1)),
    lop_phu_hu_trom: { biTrom: beads(...Array(1950).fill(2)) },
  });
  const counts = () => [model.getHu().vien.length, model.getHu().biTrom];
  // 100 beads of 1 join 1950 of 2 in the bag. The 50 oldest go to keep it at 2000, which leaves
  // 1900 × 2 + 100 × 1 = 3900.
  assert.equal(model.thuTroChoi({ cap: 4 }).xuBiTrom, 3900);
  assert.deepEqual(counts(), [2900, 2000]);
  assert.deepEqual(model.thuTroChoi({ phe: 'cuu', cap: 4 }).chiSoBiTrom, []);
  assert.deepEqual(counts(), [3000, 1900]);
});

test('with nothing to move, a steal finds the jar empty and a return drops its own gift', () => {
  const swans = gift('Swan', { repeatCount: 15, giftImage: '/swan.png' });
  // 'GG' finds an empty jar and adds nothing to it. The fifteen swans then fall as ten beads, each
  // at 699 although the gift names no price.
  const { turns, model } = play([gift('GG'), swans], { cheDo: 'thu-cong' });
  assert.deepEqual(
    turns.map(({ ketQua }) => ketQua),
    ['hu-trong', 'ban-phuoc'],
  );
  assert.deepEqual(model.getHu().vien, Array(10).fill({ a: '/swan.png', k: 699 }));
});

test('a test turn runs with the game off, and a test steal fills an empty jar in silence', () => {
  const { model, drops, jars } = play([], { bat: false });
  const { nguoi, tenQua, tongXu, biTrom } = model.thuTroChoi({ cap: 3 });
  assert.deepEqual([nguoi, tenQua, tongXu], ['Siêu Đạo Chích', 'Sunglasses', 199]);
  // Jar and bag are counted together, so the eight beads are found whether the steal succeeds or
  // fails. Neither a drop nor the jar's contents may be announced.
  assert.deepEqual([model.getHu().vien.length + biTrom, drops, jars], [8, [], []]);
});
