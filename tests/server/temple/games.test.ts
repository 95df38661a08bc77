/*
 * Plays viewers' gifts, likes, comments and follows into the temple and checks what its pages
 * receive. openRoom gives a new stage with one open page, and the clock is moved by hand, so waits
 * are tested to the millisecond. Input goes in through chua; results are read from the page's
 * effects, strokes and packages or from chua.state(). The karma settings, the stick phrases and
 * the word filter are also tested directly as functions.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { laXinXam } from '../../../app/server/temple/free-games.ts';
import { lamSachNghiep, laQuaNghiep } from '../../../app/server/temple/karma.ts';
import { locTu } from '../../../app/server/temple/loc-tu.ts';
import { gift, HOUR, MINUTE, TempleStage } from '../../support/temple-stage.ts';

/**
 * One item costs 1 coin and is repeated, so the total equals the argument while the price of a
 * single item stays 1.
 */
const karma = (coins: number) => gift(1, 'Mèo', { giftId: '6064', repeatCount: coins });

function openRoom() {
  const stage = new TempleStage({ timers: false });
  const { chua, clock } = stage;
  return {
    stage,
    chua,
    clock,
    page: stage.open(),
    // The name serves as the user id too, so two different names are two viewers with waits of
    // their own.
    say: (text: string, ten = 'Lan') =>
      chua.nhanBinhLuan({ text, ten, userId: ten, uniqueId: null, avatar: null }),
    like: (userId: string, likeCount: number, user = userId) =>
      chua.nhanTim({ type: 'like', value: null, user, meta: { userId, likeCount } }),
  };
}

test('one page sounds; a silent one hands over, and comes back last with a package', () => {
  const { stage, chua, clock, page } = openRoom();
  const pages = [stage.open('preview', { xemTruoc: true }), page, stage.open('second')];
  // Empties the lists, sets off one test effect and tells for each page whether it came with
  // sound; undefined means that the page got no effect at all.
  const sounding = () => {
    for (const { effects } of pages) effects.length = 0;
    chua.thu('xin-xam');
    return pages.map(({ effects }) => effects[0]?.amThanh);
  };
  assert.deepEqual(sounding(), [false, true, false]);
  page.isBeating = false;
  clock.tick(16_000);
  // After 16 seconds without a beat the page receives nothing, and the sound passes to the second
  // page, not to the preview.
  assert.deepEqual(sounding(), [false, undefined, true]);
  chua.heartbeat('obs');
  assert.deepEqual([sounding(), page.packages.length], [[false, false, true], 2]);
  // 'constructor' exists on every plain object, so a careless lookup would find something. It ends
  // as an ordinary 'danh-hieu' effect, on the preview only.
  chua.thu('constructor', { chiXemTruoc: true });
  assert.deepEqual(
    pages.map(({ of }) => of('danh-hieu').length),
    [1, 0, 0],
  );
});

test('gifts build, karma breaks, and a promise is asked once in a session', () => {
  const { chua, clock, page } = openRoom();
  chua.controls({ loiHua: ['x', ' Hát\n hò ', '', '', 'Nhảy', 'Múa'] });
  chua.nhanQua(gift(4600));
  // Karma earns no merit, hence 0, and it does not join the queue: hangDoi below counts just the
  // two other gifts.
  assert.equal(chua.nhanQua(karma(3000)), 0);
  clock.tick(150);
  // 4600 coins less 3000 leave 1600, which takes the building from step 4 back to step 3.
  assert.equal(page.packages.at(-1)!.congTrinh.xu, 1600);
  // 1600 and 2400 make 4000, and step 4 is reached a second time; its promise was already asked,
  // so the effect carries null.
  chua.nhanQua(gift(2400));
  assert.deepEqual(
    page.of('cong-trinh').map(({ chiSo, loiHua }) => [chiSo, loiHua]),
    [
      [4, 'Nhảy'],
      [4, null],
    ],
  );
  assert.deepEqual(
    page.of('tao-nghiep').map(({ bac, sap }) => [bac, sap]),
    [[3, { tu: 4, ve: 3, ten: 'Tháp chuông' }]],
  );
  const { hua, hangDoi } = chua.state();
  assert.deepEqual([hua.cho.map(({ loi }) => loi), hua.tiep?.con, hangDoi], [['Hát hò', 'Nhảy'], 6000, 2]);
  assert.throws(() => chua.xongHua('unknown'), { status: 404 });
  chua.xongHua('*');
  // The first '*' ends all waiting promises with a single effect; the second finds none waiting
  // and must send nothing.
  chua.xongHua('*');
  assert.deepEqual(
    page.of('xong-hua').map(({ loi }) => loi),
    ['Nhảy'],
  );
  clock.tick(3 * HOUR + MINUTE);
  // The pause alone clears nothing. The old 4000 stay visible until the next gift, which begins
  // the new session with its own 99.
  assert.equal(chua.state().congTrinh.xu, 4000);
  chua.nhanQua(gift(99));
  assert.equal(chua.state().congTrinh.xu, 99);
  assert.deepEqual(
    page.of('nghi-le').map(({ bac, doc }) => [bac, doc]),
    [
      [3, true],
      [3, true],
      [1, false],
    ],
  );
});

test('a date that is set right begins no new session in mid-show, and keeps none from an earlier show', () => {
  const { stage, clock } = openRoom();
  const built = (coins: number) => {
    stage.chua.nhanQua(gift(coins));
    return stage.chua.state().congTrinh.xu;
  };
  built(2000);
  // jump changes the date without time going by, whereas tick lets time pass. Seven hours would be
  // more than enough to end a session if the date alone decided.
  clock.jump(7 * HOUR);
  assert.equal(built(100), 2100);
  clock.jump(7 * HOUR);
  stage.restart();
  assert.equal(built(10), 2110);
  clock.tick(3 * HOUR + MINUTE);
  // The show is really over after the tick. Setting the date back before the restart must not make
  // the old session look recent, so the last gift counts from 1.
  clock.jump(-7 * HOUR);
  stage.restart();
  clock.jump(7 * HOUR);
  assert.equal(built(1), 1);
});

test('a karma gift is known by its id, else by its name, or by the price of one item', () => {
  const byPrice = { hinhThuc: 'muc', khoang: { tu: 5, den: 2 } };
  // In the first two rows a gift without an id is matched by its name, ignoring spaces and
  // capitals, but an id that is present decides alone. An empty list matches nothing. By price, 5
  // fits even with the ends of the range reversed, and five items at 1 coin do not add up to 5. An
  // unreadable upper end means no limit.
  for (const [settings, event, isKarma] of [
    [{}, { ...gift(1, 'a', { giftId: '' }), value: ' gg ' }, true],
    [{}, { ...gift(1), value: 'GG' }, false],
    [{ qua: [] }, karma(1), false],
    [{ id: 5655 }, gift(1), true],
    [byPrice, gift(5, 'a', { repeatCount: 99 }), true],
    [byPrice, karma(5), false],
    [{ khoang: { bat: true, den: 'x' } }, gift(30_000), true],
  ] as const)
    assert.equal(laQuaNghiep(lamSachNghiep(settings), event), isKarma, JSON.stringify([settings, event]));
});

test('a patch is merged and cleaned, and a bad field keeps those before it', () => {
  const { stage, chua } = openRoom();
  const { khung, nghiep } = chua.controls({
    khung: { moGo: { x: 150, scale: '1.234', y: 'x' }, top50: { rong: 10 } },
    nghiep: { khoang: { bat: true, tu: '', den: '' } },
  });
  // x is cut to 100, scale is rounded to two places, the unreadable y leaves 70, and a width of 10
  // is raised to 30.
  assert.deepEqual(
    [khung.moGo, khung.top50.rong],
    [{ x: 100, y: 70, scale: 1.23, an: false, tieng: true }, 30],
  );
  assert.deepEqual([nghiep.hinhThuc, nghiep.khoang], ['ca-hai', { bat: true, tu: 0, den: null }]);
  const roses = { qua: [{ id: '5655', ten: 'Rose' }] };
  // truoc holds the list that the sender last saw. It matches here, so the change is taken; the
  // same truoc afterwards is out of date and is refused.
  chua.controls({ nghiep: { ...roses, truoc: { qua: nghiep.qua } } });
  const fromOldList = { nghiep: { qua: [], truoc: { qua: nghiep.qua } } };
  assert.throws(() => chua.controls(fromOldList), /vừa đổi ở cửa sổ khác/);
  assert.deepEqual(chua.state().nghiep.qua, roses.qua);
  // nghiLe comes after batTro in this patch but is applied all the same: the order of handling
  // counts, not the order of the keys.
  assert.throws(() => chua.controls({ batTro: 1, nghiLe: false }), /Trạng thái trò không hợp lệ/);
  assert.equal(chua.state().nghiLe, false);
  stage.username = null;
  assert.throws(() => chua.controls({}), /Đăng nhập tài khoản VZL/);
});

test('test effects touch no points', () => {
  const { stage, chua, clock, page } = openRoom();
  const before = chua.state();
  for (let count = 0; count < 7; count++) chua.thu('cong-trinh');
  for (const kind of ['tao-nghiep', 'nghi-le', 'den', 'go-mo', 'nang-cap']) chua.thu(kind);
  clock.tick(8000);
  assert.deepEqual(
    page.of('cong-trinh').map(({ chiSo }) => chiSo),
    [1, 2, 3, 4, 5, 6, 1],
  );
  // A single karma test runs through four sizes, each taking from what the last one left: 4595,
  // then 50, 500 and 3000 less.
  assert.deepEqual(
    page.of('tao-nghiep').map(({ conLai }) => conLai),
    [4595, 4545, 4045, 1045],
  );
  assert.ok([...page.effects, ...page.strokes].every(({ thu }) => thu));
  assert.deepEqual(
    [page.effects.length, page.strokes.length, chua.state(), stage.writes],
    [20, 6, before, 0],
  );
});

test('sticks queue seven seconds apart, and a full queue costs nobody a turn', () => {
  for (const text of ['cho mình xin 1 quẻ', 'gieo một cái quẻ nha', '#xinxam', 'XIN-XĂM', 'xăm'])
    assert.ok(laXinXam(text), text);
  for (const text of ['xinh xắn', 'xin chào', 'xin quen', 'hình xăm']) assert.ok(!laXinXam(text), text);
  const { clock, page, say } = openRoom();
  const taken = [...'0123456789'].map(name => say('xin xăm', name));
  // Nine are accepted: the first is shown at once and eight wait. The tenth viewer is turned away.
  assert.equal(taken.indexOf(false), 9);
  clock.tick(6999);
  assert.equal(page.effects.length, 1);
  clock.tick(1);
  // Viewer 0 has had a turn and must wait, while viewer 9, refused earlier, gets the place that
  // has just become free.
  assert.deepEqual([page.effects.length, say('xin xăm', '0'), say('xin xăm', '9')], [2, false, true]);
});

test('lanterns carry masked wishes, and each source has its own wait', () => {
  const { chua, page, say } = openRoom();
  // NFD splits letters from their marks, as some keyboards send them; both the request and the bad
  // word must still be recognised.
  say('Cầu an: đồ ngu!'.normalize('NFD'));
  say('cầu an lần nữa');
  // 'cầu anh' only begins like a request. It lights nothing and must not use up the turn that this
  // viewer takes in the next line.
  say('cầu anh', 'Bình');
  say('cầu nguyện', 'Bình');
  for (const type of ['follow', 'follow', 'share'])
    chua.nhanSuKien({ type, value: null, user: 'Lan', meta: {} });
  assert.deepEqual(
    page.of('den').map(({ nguon, loi }) => `${nguon} ${loi}`),
    ['cau-an ***!', 'cau-an null', 'follow null', 'share null'],
  );
});

test('the word filter sees through disguises and spares ordinary Vietnamese', () => {
  // Repeated letters, dots, spaces and look-alike signs do not hide a word, but punctuation around
  // it is kept: in '!sh!t!' only the inner sign counts as a letter.
  for (const [text, masked] of [
    ['Ngu quá', '*** quá'],
    ['NGUUUU', '***'],
    ['n.g.u thật', '*** thật'],
    ['súc v@t, wtf!!!', '***, ***!!!'],
    ['n g u !', '*** !'],
    ['n g u!', '***!'],
    ['!sh!t!', '!***!'],
  ] as const)
    assert.equal(locTu(text), masked);
  const ordinary = 'Các bạn lớn ngủ đủ buổi, đeo kính đi du lịch dù mà con đi mua ốc cho mẹ, nguyên vải lớn!';
  // Tone marks decide: 'ngủ' passes here, although 'ngu' is masked above.
  assert.equal(locTu(ordinary), ordinary);
});

test('likes are struck three at a time, and a storm stays within forty viewers', () => {
  const { chua, clock, page, like } = openRoom();
  for (const likes of [2, 0, 5000]) like('a', likes);
  clock.tick(300);
  // 5000 likes in one event count as 1000, so 2 + 0 + 1000 arrive as one stroke of 1002.
  assert.deepEqual(page.strokes, [{ ten: 'a', avatar: null, so: 1002, amThanh: true }]);
  chua.controls({ khung: { moGo: { tieng: false } } });
  for (let viewer = 0; viewer < 500; viewer++) like(`v${viewer}`, 1);
  clock.tick(300);
  // Of 500 viewers the latest forty are kept, v460 to v499, and three are struck in 300 ms. A name
  // shows up here only if its stroke is silent.
  assert.deepEqual(
    page.strokes.slice(1).map(({ ten, amThanh }) => amThanh || ten),
    ['v460', 'v461', 'v462'],
  );
  chua.controls({ khung: { moGo: { an: true } } });
  like('b', 9);
  clock.tick(MINUTE);
  // One stroke at first and forty from the storm make 41. Those already waiting are still struck
  // after the block is hidden, but b's likes add none.
  assert.equal(page.strokes.length, 41);
});

test("the combo card shows the longest streak with that viewer's own total", () => {
  const { chua, clock, page, like } = openRoom();
  chua.layTim = () => ({
    top: [
      { id: '1', name: 'Lan', likes: 4200 },
      { id: '2', name: 'Lan', likes: 30 },
    ],
  });
  // 4 likes show no card, and 4 + 2 show 6. The equal streak of viewer 1 does not replace it, but
  // after a pause of over four seconds a streak of 5 is enough. Both viewers are called Lan, so
  // the total has to be found by id.
  for (const [id, likes, pauseMs] of [
    ['2', 4, 300],
    ['2', 2, 300],
    ['1', 6, 4001],
    ['1', 5, 300],
  ] as const) {
    like(id, likes, 'Lan');
    clock.tick(pauseMs);
  }
  assert.deepEqual(
    page.of('combo-mo').map(({ chuoi, tong }) => `${chuoi} of ${tong}`),
    ['6 of 30', '6 of 30', '5 of 4200'],
  );
});

test('only a page that is on air beside the temple speaks of what the viewers see', () => {
  const { chua, stage } = openRoom();
  const seen = () =>
    [{}, { isHidden: true }, { inObs: true }].map(place => chua.overlays.isSeenBeside(place));
  assert.deepEqual(seen(), [true, false, true]);
  stage.open('in OBS', { inObs: true });
  // Once a temple page is open in OBS, an ordinary page no longer counts as being beside what
  // viewers see.
  assert.deepEqual(seen(), [false, false, true]);
});

test('a team-heart pause lasts until every page has ended it, and a minute at most', () => {
  const { chua, clock, page } = openRoom();
  const isPaused = () => page.packages.at(-1)!.timDoi;
  chua.timDoiDien('a', true);
  chua.timDoiDien('b', true);
  chua.timDoiDien('a', false);
  clock.tick(MINUTE - 1);
  assert.equal(isPaused(), true);
  // b never ends its pause. These 51 ms go past the full minute and leave 50 ms for the package
  // that tells the pages.
  clock.tick(51);
  assert.equal(isPaused(), false);
});
