/*
 * Checks how stored merit settings are accepted or replaced by the defaults, and how an amount
 * finds its tier and a rank its title.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { CONG_DUC_MAC_DINH, congDucCua, danhHieuCua, mucCua } from '../../app/common/donations/merit.ts';

test('tiers and titles each stand or fall as a whole', () => {
  const danhHieu = [...'abcdefg'];
  const muc = danhHieu.map((ten, index) => ({ tu: index + 1, ten }));
  assert.deepEqual(congDucCua({ muc, danhHieu, tenChua: 'x' }), { muc, danhHieu });
  // One tier too few, a threshold that occurs twice, and a fractional one: each costs all the
  // tiers, but not the titles.
  for (const faulty of [muc.slice(1), muc.with(3, muc[2]!), muc.with(0, { tu: 0.5, ten: 'a' })])
    assert.deepEqual(congDucCua({ muc: faulty, danhHieu }), { muc: CONG_DUC_MAC_DINH.muc, danhHieu });
  assert.deepEqual(congDucCua({ muc, danhHieu: danhHieu.with(6, ' ') }).danhHieu, CONG_DUC_MAC_DINH.danhHieu);
});

test('the tier of an amount and the title of a rank', () => {
  // A threshold belongs to the tier it opens: 49,999 is still in tier 1, 50,000 in tier 2.
  const tiers = [5000, 49_999, 50_000, 9_000_000].map(amount => mucCua(CONG_DUC_MAC_DINH, amount));
  // Seven ranks have titles of their own, later ones share one, and what is no rank gets null.
  const titles = [1, 7, 8, 0, 1.5].map(rank => danhHieuCua(CONG_DUC_MAC_DINH, rank));
  assert.deepEqual(tiers, [0, 1, 2, 6]);
  assert.deepEqual(titles, ['Phật tổ', 'Chú tiểu nhí', 'Thí chủ', null, null]);
});
