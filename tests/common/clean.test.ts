/*
 * Feeds hostile and merely unusual input to the functions that clean numbers, texts, names, ids
 * and picture addresses, and checks that honest values come out unchanged.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { catChu, chuoi, lamSachAnh, legible, maSach, soNguyen } from '../../app/common/clean.ts';

test('numbers: what converts is clamped and rounded, everything else takes the fallback', () => {
  // Strict comparison tells -0 from 0, so -0.2 has to come out as a plain 0.
  const converting = [null, '', true, ' 12 ', 2.5, -0.2, '1e9'];
  assert.deepEqual(
    converting.map(value => soNguyen(value, -5, 50, 99)),
    [0, 0, 1, 12, 3, 0, 50],
  );
  // The fallback 99 lies above the maximum of 50, so it cannot be mistaken for a clamped value.
  // Number() would turn '0x10' into 16 and throw on the last object.
  for (const value of [undefined, 'abc', '0x10', [0.5], {}, Infinity, { toString: 1 }]) {
    assert.equal(soNguyen(value, -5, 50, 99), 99);
  }
});

test('no cut leaves half an emoji', () => {
  // The rose takes two UTF-16 units: a limit of 3 would split it, so it goes whole, while 4 has
  // room for it.
  assert.equal(chuoi(' ab🌹c ', 3), 'ab');
  assert.equal(chuoi(' ab🌹c ', 4), 'ab🌹');
  // Here the limit counts whole characters, so 2 keeps the letter and one rose.
  assert.equal(catChu('a🌹🌹🌹', 2), 'a🌹');
  assert.equal(catChu('\uD83Ca b', 2), 'a');
});

test('a name turns no line round and grows no column, and every honest one stays whole', () => {
  for (const [name, expected] of [
    ['An\u202E', 'An'],
    ['\u2067Lan\u2069\u200F', 'Lan'],
    [`Ty${'\u0301\u0316'.repeat(30)} nè`, 'Ty\u0301\u0316\u0301\u0316 nè'],
    [`Z${'\u0301\u200D'.repeat(9)}`, `Z${'\u0301\u200D'.repeat(4)}`],
  ] as const)
    assert.equal(legible(name), expected);
  for (const name of [
    'Nguyễn Thị Huệ'.normalize('NFD'),
    'محمد علي',
    'שָׁלוֹם',
    '👨‍👩‍👧‍👦❤️‍🔥1️⃣🏴󠁧󠁢󠁳󠁣󠁴󠁿',
    'น้ำผึ้ง',
    'مُحَمَّد',
    'می‌روم',
  ])
    assert.deepEqual([legible(name), catChu(name, 99), chuoi(name, 99)], [name, name, name]);
});

test('ids and picture addresses let nothing through that could run', () => {
  assert.deepEqual([' <b>o-1_ ', 7, null, { toString: 1 }].map(maSach), ['bo-1_', '7', '', '']);
  assert.deepEqual(['HTTPS://a.test/x', '/x.png', 'javascript:1', 'data:,', 5].map(lamSachAnh), [
    'HTTPS://a.test/x',
    '/x.png',
    null,
    null,
    null,
  ]);
});
