/*
 * Checks how gifts are searched, merged by name, looked up from a stored pick and toggled in a
 * selection, all without a browser. A search text goes through `doc` once and `khop` then tests
 * rows or merged entries against the result. Picks may carry an id, a name or both, and the later
 * tests settle which of these finds the gift.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { nhanGia, nhomTheoTen, timQua } from '../../../app/public/shared/lib/gifts/gift-list.ts';
import { doc, khop } from '../../../app/public/shared/lib/gifts/gift-search.ts';
import { isPicked, selectionOf, togglePick } from '../../../app/public/shared/lib/gifts/gift-selection.ts';
import type { GiftRow } from '../../../app/types/rows.ts';

const gift = (id: string, name: string, price: number | null, more: Partial<GiftRow> = {}): GiftRow => ({
  id,
  name,
  diamond_count: price,
  image_url: null,
  updated_at: '2026-01-01 00:00:00',
  ...more,
});

const CATALOGUE = [
  gift('1', 'Trái Tim', 0),
  gift('2', 'Hoa Hồng', 1, { ten_khac: ['Rose', 'Rosa Đỏ'] }),
  gift('3', 'Đèn 99', 99),
  gift('4', 'Sư tử', 1000),
  gift('5', 'Quà mới', null),
];

/**
 * Each search maps to the ids it finds, joined into one string. '0' finds the free gift but not
 * the one whose price is null; '99 – 10' works like '10-99'; '500 -' has no upper end; a dot
 * counts as a thousands mark, so '1.5' finds nothing.
 */
const SEARCHES: Record<string, string> = {
  '': '12345',
  '  ': '12345',
  '99': '3',
  '0': '1',
  '10-99': '3',
  '99 – 10': '3',
  '10~99': '3',
  '500 -': '4',
  '1.000': '4',
  '1 000': '4',
  '1.5': '',
  '-10': '',
  '10-20-30': '',
  'hoa hong': '2',
  den: '3',
  'ĐÈN 99': '3',
  rose: '2',
  'hong rose': '2',
  'qua moi': '5',
};

test('gifts are found by name without marks, by price and by price range', () => {
  for (const [search, ids] of Object.entries(SEARCHES)) {
    const found = CATALOGUE.filter(row => khop(row, doc(search)));
    assert.equal(found.map(row => row.id).join(''), ids, `search "${search}"`);
  }
  // An entry with a span matches any price within it: 99 lies between 1 and 199.
  assert.ok(khop({ name: 'Yêu bạn', minPrice: 1, maxPrice: 199 }, '99'));
});

test('gifts of one name become one entry with its span of prices', () => {
  // 'constructor' is a name that every plain object already inherits, so a careless lookup table
  // would find a group that is not there. The first group takes its picture from its second row.
  const rows = [
    gift('1', 'Yêu bạn', 1),
    gift('2', 'constructor', null),
    gift('3', 'Yêu bạn', 199, { image_url: '/a.png' }),
    gift('4', 'Yêu bạn', 399),
  ];
  const groups = nhomTheoTen(rows);
  assert.deepEqual(
    groups.map(group => [group.id, nhanGia(group), group.image_url]),
    [
      ['1', '1–399', '/a.png'],
      ['2', '', null],
    ],
  );
  // The group got a picture, but the source row must not be changed by that.
  assert.equal(rows[0]?.image_url, null);
});

test('a stored gift is found again by id, else by any of its names', () => {
  // Gifts 2 and 6 have the same name once marks and capitals are ignored; the expected row is 6,
  // the one with an image. A numeric id 3 still finds '3'.
  const rows = [...CATALOGUE, gift('6', 'hoa hong', 5, { image_url: '/rose.png' })];
  const idOf = (pick: object) => timQua(rows, pick)?.id;
  assert.deepEqual(
    [{ id: 3 }, { id: 'gone', ten: 'ROSE' }, { ten: 'Hoa hồng ' }, { id: 'gone' }, { ten: 'none' }].map(idOf),
    ['3', '2', '6', undefined, undefined],
  );
});

test('however many rules are drawn, the names of a gift are folded once', () => {
  // Every lookup gets a new array around the same gift object, so folded names remembered per
  // array would be read three times.
  let reads = 0;
  const rose = {
    ...gift('1', '', 1),
    get name() {
      reads++;
      return 'Hoa Hồng';
    },
  };
  const found = ['hoa hong', 'none', 'HOA HỒNG'].map(ten => timQua([rose], { ten })?.id);
  assert.deepEqual([found, reads], [['1', undefined, '1'], 1]);
});

test('a pick saved by name only marks its gift; one click removes it, the next picks by id', () => {
  const rose = CATALOGUE[1]!;
  const selection = selectionOf([{ id: null, ten: 'ROSE' }]);
  assert.ok(isPicked(selection, rose));
  // The selection is changed in place. Removing by the gift must also find an entry stored under a
  // name alone, or the size would not return to 0.
  togglePick(selection, rose);
  assert.deepEqual([isPicked(selection, rose), selection.size], [false, 0]);
  togglePick(selection, rose);
  assert.deepEqual([...selection.values()], [{ id: '2', ten: 'Hoa Hồng' }]);
});
