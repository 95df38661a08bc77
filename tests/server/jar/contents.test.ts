/*
 * Exercises the jar: the cleaning of its settings, the way gifts become beads and donors, and what
 * remains after a restart. Settings go straight to `lamSachHu`, together with the older settings
 * that a refused value falls back to. Gifts go through the overlay model of the shared bench, and
 * the tests compare its announced drops with the contents of the jar.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { defaultJar } from '../../../app/common/jar/defaults.ts';
import { lamSachHu } from '../../../app/server/jar/config.ts';
import { gift, overlayModel } from '../layers/bench.ts';

test('the settings take a valid value and keep the old one otherwise', () => {
  const artwork = '/hu-qua-ai/anh/01234567-89ab-cdef-0123-456789abcdef.png';
  const old = lamSachHu({ anhRieng: artwork, skin: 'luxury' }, defaultJar());
  // Emptiness differs by field: '' clears `mauChu` and a blank clears `tieuDe`, but '' leaves
  // `anhRieng` as it was. The artwork path must match from its first character, so the one with
  // '/x/..' in front is refused, as is a colour of seven digits.
  for (const [field, value, expected] of [
    ['toiDa', 50, 10_000],
    ['anhRieng', '', artwork],
    ['anhRieng', `/x/..${artwork}`, artwork],
    ['mauChu', ' #AABB0C ', '#aabb0c'],
    ['mauChu', '#aabbcc1', '#ffe0a0'],
    ['mauChu', '', ''],
    ['coQua', null, 0.6],
    ['chenh', 1.25, 1.3],
    ['thongBaoGiay', '7', 7],
    ['skin', 'classic', 'luxury'],
    ['tieuDe', ' ', ''],
  ] as const)
    assert.deepEqual(lamSachHu({ [field]: value }, old), { ...old, [field]: expected });
});

test('a game list holds the first 24 distinct gifts, and may be empty', () => {
  // Shifting the index halves it, so the 60 entries are 30 gifts, each twice. After 7 and {} are
  // skipped, gifts 0 to 23 fill the list, and the last id is stored as the text '23'.
  const many = Array.from({ length: 60 }, (_, index) => ({ giftId: index >> 1 }));
  const { troChoi } = lamSachHu({ troChoi: { trom: [7, {}, ...many], cuu: [], kichCuu: {} } }, defaultJar());
  assert.equal(troChoi.trom.length, 24);
  assert.deepEqual(troChoi.trom.at(-1), { giftId: '23', ten: 'Quà', anh: null, kimCuong: 1 });
  // An empty array is a valid choice and stays empty, whereas an empty object for `kichCuu` leaves
  // its name at 'Rose'.
  assert.deepEqual([troChoi.cuu, troChoi.kichCuu.ten], [[], 'Rose']);
});

test('a long streak of an unknown gift is 40 beads, and counts a diamond a piece for its giver', () => {
  const { model, drops } = overlayModel();
  model.nhanSuKien(gift('', { repeatCount: 999, giftImage: 'data:,x', avatar: '/a.png' }, ' '));
  const top = [{ hang: 1, ten: 'Ai đó', avatar: '/a.png', giaTri: 999, soQua: 999 }];
  assert.deepEqual(drops, [
    {
      nguoi: 'Ai đó',
      avatar: '/a.png',
      ten: 'quà',
      anh: null,
      soLuong: 999,
      kimCuong: 0,
      vien: 40,
      hang: 1,
      top,
      session: 0,
    },
  ]);
  assert.deepEqual(model.getHu().vien, Array(40).fill({ a: null, k: 0 }));
});

test('the top list has ten places, equal donors in the order of their first gifts', () => {
  const { model, drops } = overlayModel();
  // A tally kept in a plain object would trip over '__proto__' and 'constructor', which here must
  // rank like other names. Eleven donors compete for ten places.
  const names = ['__proto__', 'constructor', ...'abcdefghi'];
  for (const name of names) model.nhanSuKien(gift('Box', { diamonds: 5 }, name));
  assert.deepEqual(
    model.getHu().top.map(({ ten }) => ten),
    names.slice(0, 10),
  );
  // A drop carries a place only for the first three donors; the fourth gets null although it is in
  // the top list.
  assert.deepEqual(
    drops.slice(0, 4).map(({ hang }) => hang),
    [1, 2, 3, null],
  );
});

test('a test gift falls but makes no donor; a hidden jar takes nothing', () => {
  const { model, drops } = overlayModel();
  model.nhanSuKien(gift('Box', { thu: true }));
  model.setConfig({ khoi: { hu: { hien: false } } });
  model.nhanSuKien(gift('Box'));
  // The single drop and bead come from the test gift. The gift sent to the hidden jar adds neither
  // a bead nor a donor.
  assert.deepEqual(
    [drops.map(({ hang }) => hang), model.getHu().vien.length, model.getHu().top],
    [[null], 1, []],
  );
});

test('a full jar lets its oldest beads go', () => {
  // The stored beads are numbered 0 to 10,000. With three more the jar must lose the four oldest,
  // 0 to 3, to end at 10,000.
  const { model } = overlayModel({ lop_phu_hu: Array.from({ length: 10_001 }, (_, k) => ({ k })) });
  model.nhanSuKien(gift('Box', { repeatCount: 3, diamonds: 7 }));
  const { vien } = model.getHu();
  assert.deepEqual([vien.length, vien[0]?.k, vien.at(-1)?.k], [10_000, 4, 7]);
});

test('of 250 donors the best outlives a restart, and of the equal ones the latest', () => {
  const { model, start, store } = overlayModel();
  // One donor gives 1000 and 249 give 1. The 200 stored are v0 and the 199 latest, v51 to v249, so
  // v51 comes second after the restart.
  for (let index = 0; index < 250; index++)
    model.nhanSuKien(gift('Box', { diamonds: index === 0 ? 1000 : 1 }, `v${index}`));
  model.xaHet();
  assert.equal(JSON.parse(store.get('lop_phu_hu_top')!).length, 200);
  const [first, second] = start().getHu().top;
  assert.deepEqual([first?.ten, second?.ten], ['v0', 'v51']);
});
