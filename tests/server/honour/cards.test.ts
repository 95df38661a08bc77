/*
 * Checks the honour cards from the outside: gifts, entering viewers, session starts and edits go
 * in, and the standings, the announced states and the stored text are compared. Time is moved by
 * hand, so the second in which updates are gathered and the 15 minutes that a tally outlives are
 * tested at their edges. Restarts are played by building another model on the same settings. The
 * last test drives a model through its HTTP routes.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createVinhDanhRouter } from '../../../app/server/routes/honour.ts';
import type { HonourCard } from '../../../app/types/honour.ts';
import { openApi } from '../../support/api-bench.ts';
import { gift, MINUTE } from '../layers/bench.ts';
import { honourBench, standing } from './bench.ts';

const PHOTO = 'https://example.com/an.png';

test('ranks follow the coins; of equal totals the earlier stands higher, and odd gifts spoil nothing', () => {
  const { honour, give, clock } = honourBench();
  // An and Binh both carry the user id '0' and must still be kept apart, so that id cannot serve
  // as the key of a viewer.
  give('An', 5, { userId: '0' });
  clock.tick(10);
  give('Binh', 10, { userId: '0', repeatCount: 3 });
  clock.tick(10);
  honour.nhanSuKien({ type: 'gift', value: 'Hoa', user: 'An', meta: { uniqueId: '@AN', diamonds: 25 } });
  // None of the next four may reach the cards: a test gift, a gift worth 0, a like in the shape of
  // a gift, and a gift without a giver.
  give('Chi', 999, { thu: true });
  give('Dung', 0);
  honour.nhanSuKien({ ...gift('Hoa', { diamonds: 999 }), type: 'like' });
  honour.nhanSuKien(gift('Hoa', { diamonds: 999 }, ''));
  assert.deepEqual(standing(honour), ['Binh 30', 'An 30', null]);
});

test('a burst costs one update, a second after its first gift; an edit goes out at once and takes it along', () => {
  const { honour, give, clock, updates } = honourBench();
  // The loop ends 500 ms after the first gift. Another 499 ms make 999 with nothing announced, and
  // the next one brings a single update with all 50 coins.
  for (let count = 0; count < 50; count++) {
    give('An', 1);
    clock.tick(10);
  }
  clock.tick(499);
  assert.equal(updates.length, 0);
  clock.tick(1);
  // This gift begins a new wait, which the edit cuts short by announcing 51 at once. If the
  // waiting timer were left running, the five seconds after it would show a third update.
  give('An', 1);
  honour.setConfig({ bat: false });
  clock.tick(5000);
  assert.deepEqual(
    updates.map(state => state.the[0]?.nguoi?.xu),
    [50, 51],
  );
});

test('the tally outlives a restart and a reconnect for 15 minutes, and keep-alives prolong it', () => {
  const { honour, live, give, clock, start, updates } = honourBench();
  give('An', 30_000);
  honour.flush();
  assert.equal(standing(start())[0], 'An 30000');
  // Twenty minutes pass before the reconnect, more than the tally may wait, but the keep-alive
  // halfway leaves only ten minutes of silence.
  clock.tick(10 * MINUTE);
  live.conSong();
  clock.tick(10 * MINUTE);
  honour.batDauPhien(live.start('lan'));
  assert.deepEqual([standing(honour)[0], standing(start())[0]], ['An 30000', 'An 30000']);
  // Sixteen silent minutes are past the limit, so even the same streamer starts with empty cards,
  // and the change is announced within the following second.
  clock.tick(16 * MINUTE);
  honour.batDauPhien(live.start('lan'));
  clock.tick(1000);
  assert.equal(updates.at(-1)?.the[0]?.nguoi, null);
});

test('no giver stands on the cards of another streamer, and no change of the date ends a show', () => {
  const show = honourBench();
  const { honour, live, give, clock, store } = show;
  honour.batDauPhien(live.start('lan'));
  give('An', 30_000);
  clock.jump(60 * MINUTE);
  honour.batDauPhien(live.start('@Lan'));
  assert.equal(standing(honour)[0], 'An 30000');
  honour.flush();
  // The second round runs on a new bench filled from the stored settings, so the change of
  // streamer is checked after a restart as well.
  for (const { honour, live } of [show, honourBench(Object.fromEntries(store))]) {
    assert.equal(standing(honour)[0], 'An 30000');
    honour.batDauPhien(live.start('minh'));
    assert.equal(standing(honour)[0], null);
  }
});

test('the 500 richest are stored, and broken stored values cost only themselves', () => {
  const { give, clock, store } = honourBench();
  // Each viewer gives as many coins as the number in the name. The 500 stored therefore run from
  // V510 down to V11, and V1 to V10 drop out.
  for (let coins = 1; coins <= 510; coins++) give(`V${coins}`, coins);
  clock.tick(3000);
  const { nguoi } = JSON.parse(store.get('vinh_danh_phien')!);
  assert.deepEqual([nguoi.length, nguoi[0].khoa, nguoi.at(-1).xu], [500, '@v510', 11]);

  // Only the last row is usable: the others are no objects, lack a key or hold an unreadable
  // number. The settings beside them are broken JSON, which must cost the cards no more than their
  // edits.
  const rows = [null, 7, { xu: 9 }, { khoa: 'x', ten: 'X', xu: 'abc' }, nguoi[0]];
  const { honour } = honourBench({ vinh_danh: '{', vinh_danh_phien: JSON.stringify({ nguoi: rows }) });
  assert.deepEqual(standing(honour), ['V510 510', null, null]);
});

test('week and month follow the ledger, and a ledger that fails costs only their cards', t => {
  const { honour, give, soXu, clock } = honourBench();
  soXu.cong({ id: 'An', ten: 'An cũ', avatar: PHOTO, xu: 500 });
  // Eight days put the first 500 coins outside the week but leave them within the month.
  clock.tick(8 * 24 * 60 * MINUTE);
  soXu.cong({ userId: '7', id: 'an', xu: 40 });
  give('An', 3, { userId: '7' });
  // A manual card names its viewer by TikTok id, and neither the '@' nor the case may matter when
  // the ledger is searched.
  const named = { cheDo: 'tay', tiktokId: '@An' };
  honour.setConfig({
    the: [
      {},
      { nguon: 'tuan' },
      { nguon: 'thang' },
      { ...named, nguon: 'tuan' },
      { ...named, nguon: 'thang' },
    ],
  });
  // The month shows 500 and not 540, because the 500 were booked under the id alone and the 40
  // under user id 7, and the two are not added up.
  assert.deepEqual(standing(honour), ['An 3', 'an 40', 'An cũ 500', 'An 40', 'An 500']);
  assert.equal(honour.getState().the[3]?.nguoi?.avatar, PHOTO);

  t.mock.method(console, 'error', () => {});
  // With these lookups throwing, the session card goes on from its own tally, the ranked cards
  // stand empty, and the manual cards keep their name with 0 coins.
  for (const method of ['top', 'tong', 'timTheoId'] as const)
    t.mock.method(soXu, method, () => assert.fail('the database is locked'));
  assert.deepEqual(standing(honour), ['An 3', null, null, 'An 0', 'An 0']);
});

test('a manual card learns name and picture when its viewer enters, also while it is switched off', () => {
  const { honour, clock, updates } = honourBench();
  honour.setConfig({ the: [{ cheDo: 'tay', tiktokId: 'an', bat: false }] });
  // Binh matches no card, so the second that follows must bring no update; the first state noted
  // comes from the edit.
  honour.nhanVaoPhong({ id: 'binh', ten: 'Bình', userId: null, avatar: null });
  clock.tick(1000);
  honour.nhanVaoPhong({ id: 'An', ten: 'An Nhiên', userId: '7', avatar: PHOTO });
  // An entry with an empty name must wipe neither the name nor the picture learnt a moment before.
  // Both entries fall within one wait and make one update.
  honour.nhanVaoPhong({ id: 'an', ten: '', userId: null, avatar: '/uploads/x.png' });
  clock.tick(1000);
  assert.deepEqual(
    updates.map(state => state.the[0]?.nguoi),
    [
      { ten: '@an', id: 'an', avatar: null, xu: 0, hang: null },
      { ten: 'An Nhiên', id: 'an', avatar: PHOTO, xu: 0, hang: null },
    ],
  );
});

test('an edit cleans its field, keeps the others, and is there after a restart', () => {
  // Each row holds a field, the value given and the value stored. In `co`, 300 is held at 250,
  // while null ends at 40 and 'abc' at 100, so null is not treated like unreadable text. The label
  // is cut by whole characters: a crown takes two UTF-16 units, and 30 crowns remain, not 15.
  const cases: [keyof HonourCard, unknown, unknown][] = [
    ['co', 300, 250],
    ['co', null, 40],
    ['co', 'abc', 100],
    ['hang', 0, 1],
    ['hang', '4.6', 5],
    ['tiktokId', ' @@Ngoc.Anh ', 'ngoc.anh'],
    ['ten', '  ', 'Thẻ'],
    ['nhan', 2026, '2026'],
    ['nhan', '👑'.repeat(31), '👑'.repeat(30)],
    ['khung', 'gone', 'hoang-gia-1'],
    ['duoi', 'other', 'xu'],
  ];
  for (const [field, given, stored] of cases) {
    const { honour, start } = honourBench();
    const before = honour.getState().config.the[1];
    // `the` given as an object instead of an array edits the one card with that id. The unknown
    // field must not be stored.
    honour.setConfig({ the: { id: 'top2', [field]: given, unknown: 1 } });
    // The card is read from a restarted model, so the edit must have been stored by then.
    // `kieuKhung` is expected to be 'dong' whatever it was before.
    assert.deepEqual(start().getState().config.the[1], { ...before, kieuKhung: 'dong', [field]: stored });
  }
});

test('the routes add, refuse, replace and remove cards, and empty the session', async () => {
  const { honour, give } = honourBench();
  const { call } = await openApi({ '/api': createVinhDanhRouter(honour) });
  const cards = async (route: string, body?: unknown): Promise<HonourCard[]> =>
    (await call(route, body)).data.the;

  // Three cards exist at the start, so the added one is at index 3 and takes its name, label and
  // rank from being the fourth.
  const { ten, nhan, hang, khung } = (await cards('POST /api/the'))[3]!;
  assert.deepEqual([ten, nhan, hang, khung], ['Thẻ 4', 'TOP 4', 4, 'tu-phuong-ma-thuat']);
  assert.deepEqual(await call('POST /api/config', { the: { id: 'none' } }), {
    status: 400,
    data: { error: 'Không có thẻ này' },
  });

  // Nine cards share one id. Eight are kept, the first under 'a' and the rest under ids of their
  // own, and the next card to be added is then refused.
  const twins = await cards('POST /api/config', { the: Array(9).fill({ id: 'a', hang: 3 }) });
  assert.deepEqual(
    [twins[0]?.id, new Set(twins.map(card => card.id)).size, twins[7]?.nhan],
    ['a', 8, 'TOP 1'],
  );
  assert.deepEqual(await call('POST /api/the'), { status: 400, data: { error: 'Tối đa 8 thẻ' } });

  // A null list brings the standard cards back, which is why top1 and top3 remain once top2 is
  // deleted.
  await call('POST /api/config', { the: null });
  assert.deepEqual(
    (await cards('DELETE /api/the/top2')).map(card => card.id),
    ['top1', 'top3'],
  );
  give('An', 5);
  await call('POST /api/dat-lai');
  assert.deepEqual(standing(honour), [null, null]);
});
