/*
 * Checks how loosely shaped gift data is turned into fixed rows, picture addresses and streak
 * flags, with plain literals and no state shared between tests.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { extractGifts, noiChuoi, pickImage } from '../../../app/server/gifts/gift-catalog.ts';

test('gift lists are read in every shape in which they come', () => {
  const rose = { id: 5655, name: 'Rose', diamond_count: 1, image: { url_list: ['a.webp', 'b.webp'] } };
  // The number becomes a string, and the first address of the list is taken.
  const row = { id: '5655', name: 'Rose', diamond_count: 1, image_url: 'a.webp' };
  // An empty list does not end the search: the second body has its gift one level up, the last one
  // only on its third page.
  const bodies = [
    { data: { gifts: [rose] } },
    { data: { gifts: [] }, gifts: [rose] },
    { data: { giftList: [rose] } },
    { data: { pages: [{ gifts: [] }, {}, { gifts: [rose] }] } },
  ];
  for (const body of bodies) assert.deepEqual(extractGifts(body), [row]);
  for (const body of [null, 'x', {}, { data: { pages: 3 } }]) assert.deepEqual(extractGifts(body), []);
});

test('an unknown price is null, a free gift costs 0, and an entry without id or name is passed over', () => {
  // A price of '0' is known and becomes 0, while a missing or unreadable one becomes null. Of the
  // five entries three remain.
  const gifts = [
    { gift_id: '5655', gift_name: 'Rose' },
    { id: 7, name: 'Free', diamond_count: '0' },
    { id: 8, name: 'Odd', coins: 'many' },
    { id: 9 },
    null,
  ];
  const prices = extractGifts({ gifts }).map(({ id, diamond_count }) => [id, diamond_count]);
  assert.deepEqual(prices, [
    ['5655', null],
    ['7', 0],
    ['8', null],
  ]);
});

test('the first picture that has an address wins', () => {
  assert.equal(pickImage({ image: 'https://x/a.png' }), 'https://x/a.png');
  // An empty list counts as no picture, so the icon is used, here with the other spelling of its
  // list.
  assert.equal(pickImage({ image: { url_list: [] }, icon: { urlList: ['b.png'] } }), 'b.png');
  assert.equal(pickImage({ image: {} }), null);
});

test('whether a gift streaks', () => {
  // A true combo outweighs type 2, and type 1 outweighs a false combo. Type 0 or no data gives
  // null, for not known.
  const cases: [object, boolean | null][] = [
    [{ combo: true, type: 2 }, true],
    [{ combo: false, type: 1 }, true],
    [{ combo: false, giftType: 2 }, false],
    [{ combo: false, type: 0 }, null],
    [{}, null],
  ];
  for (const [gift, streaks] of cases) assert.equal(noiChuoi(gift), streaks, JSON.stringify(gift));
});
