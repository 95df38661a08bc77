/*
 * Checks how the temple follows the season state that the cloud reports. The first two tests hand
 * bare replies to the cleaning and comparing functions; the others run a `TempleStage`, whose
 * `routes` hold the cloud's answers and whose fake clock drives the polling. A new answer takes
 * effect only with the next poll, so each test sets the answer first, then lets time pass, then
 * reads what the page received. The data-folder import stands first so that it is evaluated before
 * the app's modules.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Fields } from '../../../app/common/fields.ts';
import { DANH_HIEU, DU_AN } from '../../../app/common/temple/tables.ts';
import { lamSachTrangThai, soSanh } from '../../../app/server/temple/web-state.ts';
import type { TempleOverlayPackage } from '../../../app/types/temple.ts';
import { gift, HOUR, MINUTE, refuse, TempleStage } from '../../support/temple-stage.ts';

/** "An 50, Bình 40" is a board. */
const reply = (board: string, fields: object = {}) => ({
  mua: { ma: 2026 },
  duAn: { chiSo: 0 },
  bxh: board.split(', ').map(row => ({ ten: row.split(' ')[0], kc: row.split(' ')[1] })),
  ...fields,
});

test('a promotion needs a better rank and new merit', () => {
  // Eighteen rows from 100 down to 83. With `a` and `z` they make a board of 20, so the newcomer
  // `n` with 101 pushes `z` off without `z` having lost anything.
  const tail = Array.from({ length: 18 }, (_, index) => `t${index} ${100 - index}`).join(', ');
  // In the climb, `c` goes from 3 to 2 with 15 more, while `a` gains but stays first. Of four
  // newcomers, the one ranked fourth is left out. In the linked rows, `c` rises from 40 to 90
  // exactly as `donor` with 50 disappears: merged merit is not new merit. With two rows called
  // `x`, a lookup by name alone could take the upper one for a climb from rank 3.
  for (const [why, before, after, promoted] of [
    ['a climb', 'a 50, b 40, c 30', 'a 60, c 45, b 40', ['c 2']],
    ['three at most', 'a 1', 'b 9, c 8, d 7, e 6, a 1', ['b 1', 'c 2', 'd 3']],
    ['linked rows', 'a 90, donor 50, b 45, c 40', 'a 90, c 90, b 45', []],
    ['two of one name', 'x 50, b 40, x 30', 'x 50, b 40, x 30', []],
    ['a row pushed off a full board', `a 900, ${tail}, z 80`, `a 900, n 101, ${tail}`, ['n 2']],
  ] as const) {
    const effects = soSanh(lamSachTrangThai(reply(before)), lamSachTrangThai(reply(after)));
    // An effect of another kind becomes `false` in the list, so it fails the comparison instead of
    // going unnoticed.
    const names = effects.map(effect => effect.loai === 'danh-hieu' && `${effect.ten} ${effect.hang}`);
    assert.deepEqual(names, promoted, why);
  }
  const before = lamSachTrangThai(reply('a 1'));
  // `b` overtakes `a`, but the season differs, so the two boards are not compared.
  assert.deepEqual(soSanh(before, lamSachTrangThai(reply('b 5, a 1', { mua: { ma: 2027 } }))), []);
  // A jump from level 0 to 4 gives one effect, for the level reached. The reply carries neither
  // name, so both are defaults.
  assert.deepEqual(soSanh(before, lamSachTrangThai(reply('a 1', { duAn: { chiSo: 4, kc: 7 } }))), [
    { loai: 'nang-cap', tenChua: 'Chùa', chiSo: 4, ten: 'Thiền viện', kc: 7 },
  ]);
});

test('levels are repaired one by one, titles fall as a whole', () => {
  // Thresholds equal the index, except for an unreadable one at index 2, and all names are empty.
  // Level 1 keeps its threshold and borrows only the name from the table, while level 2 equals the
  // table's entry. One blank among the seven titles discards all of them.
  const duAn = DU_AN.map((_, index) => ({ tu: index === 2 ? 'x' : index, ten: '' }));
  const { cauHinh } = lamSachTrangThai(reply('a 1', { cauHinh: { duAn, danhHieu: [...'abcdef', ' '] } }))!;
  assert.deepEqual(cauHinh.duAn.slice(1, 3), [{ kc: 1, ten: 'Thiền thất' }, DU_AN[2]]);
  assert.deepEqual(cauHinh.danhHieu, DANH_HIEU);
  assert.equal(lamSachTrangThai({ bxh: [] }), null);
});

test('the state is polled while somebody watches, and only what was watched is announced', async () => {
  const stage = new TempleStage();
  const answer = (board: string) => Object.assign(stage.routes, { '/trang-thai': () => reply(board) });
  answer('a 1');
  // A whole minute without a page must cause no request.
  await stage.clock.pass(MINUTE);
  assert.deepEqual(stage.calls, []);
  const page = stage.open();
  // Lets the first poll finish. Its board is the starting point for comparisons, which is why `a`
  // is not announced.
  await stage.clock.pass(0);
  answer('b 5, a 1');
  stage.chua.nhanQua(gift(5));
  await stage.clock.pass(6000);
  assert.deepEqual(
    page.of('danh-hieu').map(({ ten, danhHieu }) => [ten, danhHieu]),
    [['b', 'Phật tổ']],
  );
  stage.routes['/trang-thai'] = () => refuse(404);
  // The clock jumps back an hour while the polls are being refused; polling has to go on and the
  // error still has to show up.
  stage.clock.jump(-HOUR);
  await stage.clock.pass(3 * MINUTE);
  assert.match(stage.chua.state().loiHoi, /chưa có Chùa Công Đức/);
  answer('c 9, b 5, a 1');
  await stage.clock.pass(10_000);
  // `c` took the lead while no poll succeeded, so the new board of three is shown but no second
  // title is announced.
  assert.deepEqual([page.of('danh-hieu').length, page.packages.at(-1)!.trangThai!.bxh.length], [1, 3]);
});

test('the last state outlives a restart by a day, with the mode that was chosen last', async () => {
  const stage = new TempleStage({ timers: false });
  stage.donorPage.look.bo = 'tet';
  assert.equal(stage.chua.dangChay(), true);
  stage.routes['/trang-thai'] = () => reply('a 1', { cheDo: 'qua-donate', boChua: false });
  await stage.chua.sync();
  // The cloud's reply put the temple in `qua-donate` with `boChua` false, and the gift counts for
  // nothing. Choosing `qua` takes effect at once, without another poll.
  assert.equal(stage.chua.nhanQua(gift(5)), 0);
  assert.equal(stage.chua.controls({ cheDo: 'qua' }).trangThai!.chay, true);
  stage.clock.tick(23 * HOUR);
  stage.restart();
  assert.deepEqual([stage.chua.state().trangThai!.bxh.length, stage.chua.nhanQua(gift(5))], [1, 5]);
  // Now 25 hours after the sync. The restart at 23 hours did not renew the state's age, or it
  // would still be here.
  stage.clock.tick(2 * HOUR);
  stage.restart();
  assert.equal(stage.chua.state().trangThai, null);
});

test('a sign-out changes nothing on the picture, also after a restart', async () => {
  const stage = new TempleStage();
  const first = stage.open().packages;
  stage.routes['/trang-thai'] = () => reply('a 1');
  stage.routes['/bxh'] = () => ({
    mua: { ten: 'Bính Ngọ' },
    chua: [{ slug: 'an', tenChua: 'Chùa An', kc: 5 }],
  });
  await stage.clock.pass(MINUTE);
  // Values that differ from the defaults, so that a setting lost on sign-out or restart would show
  // in the comparison.
  stage.chua.controls({
    khung: { moGo: { an: true }, bang: { x: 5 }, top50: { an: false } },
    amLuong: { mo: 20 },
    docTu: 0,
  });
  stage.chua.nhanQua(gift(700));
  await stage.clock.pass(MINUTE);
  stage.routes['/trang-thai'] = () => reply('a 2');
  await stage.clock.pass(11_000);
  // `dangChay` is left out of the comparison; all other fields must stay equal.
  const picture = ({ dangChay: _, ...shown }: TempleOverlayPackage) => shown;
  const before = picture(first.at(-1)!);
  stage.username = null;
  await stage.clock.pass(MINUTE);
  // The single Top 50 row is checked too, so that the equality doesn't rest on a bar that was
  // empty all along.
  assert.deepEqual([picture(first.at(-1)!), before.top50?.ds.length], [before, 1]);
  stage.restart();
  assert.deepEqual(picture(stage.open().packages[0]!), before);

  stage.username = 'binh';
  // With the cloud refusing, nothing of the new account can arrive. What remains must be the frame
  // of a fresh stage, zero coins and no state, with nothing taken over from the account before.
  stage.routes['/trang-thai'] = () => refuse(503);
  await stage.clock.pass(MINUTE);
  const { khung, congTrinh, trangThai } = stage.chua.goi();
  assert.deepEqual([khung, congTrinh.xu, trangThai], [new TempleStage().chua.goi().khung, 0, null]);
});

test('a poll that was asked for before the mode was chosen does not undo the choice', async () => {
  const stage = new TempleStage({ timers: false });
  stage.donorPage.look.bo = 'tet';
  // Holds the reply back, so that the mode can be chosen while the request is under way.
  const answer = Promise.withResolvers<Fields>();
  stage.routes['/trang-thai'] = () => answer.promise;
  const polled = stage.chua.sync();
  // Gives the poll time to send its request before the choice is made.
  await stage.clock.pass(0);
  stage.chua.controls({ cheDo: 'qua' });
  answer.resolve(reply('a 1', { cheDo: 'qua-donate', boChua: false }));
  await polled;
  // Had the late `qua-donate` won, the gift would count 0, as in the restart test above.
  assert.equal(stage.chua.nhanQua(gift(5)), 5);
});

test('the Top 50 is asked for only while its bar can be seen', async () => {
  const stage = new TempleStage();
  stage.donorPage.look.slug = 'An';
  // The slug with a path in it is dropped and the ranks close up, so `AN` is first. Slugs are
  // lowered for the picture's address, and `An` and `AN` count as the same temple.
  stage.routes['/bxh'] = () => ({ chua: [{ slug: '../x' }, { slug: 'AN', anh: true }, { slug: 'binh' }] });
  const page = stage.open();
  await stage.clock.pass(2 * MINUTE);
  // An open page alone is not enough; the bar must also be switched on by `top50.an` being false.
  assert.deepEqual(stage.callsOf('/bxh'), []);
  stage.chua.controls({ khung: { top50: { an: false } } });
  await stage.clock.pass(90_000);
  assert.equal(stage.callsOf('/bxh').length, 2);
  assert.deepEqual(
    page.packages.at(-1)!.top50!.ds.map(({ hang, anh, cuaToi }) => [hang, anh, cuaToi]),
    [
      [1, 'https://cloud.example/api/chua/anh/an', true],
      [2, null, false],
    ],
  );
});
