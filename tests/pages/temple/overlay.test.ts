import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, type TestContext, test } from 'node:test';
import { setTimeout } from 'node:timers/promises';
import { congTrinhView } from '../../../app/common/temple/construction.ts';
import { BOX_IDS, lamSachCoHu, lamSachKhung } from '../../../app/common/temple/layout.ts';
import { APP_DIR } from '../../../app/server/core/paths.ts';
import { pageAt } from '../../../app/server/core/static.ts';
import type { TempleEffect, TempleOverlayPackage } from '../../../app/types/temple.ts';
import { cutTexts } from '../../support/cut-text.ts';
import { openEverydayBrowser } from '../../support/everyday-browser.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { karmaStrike, templeEffect, templePackage } from '../../support/temple-overlay.ts';
import { until } from '../../support/until.ts';

const bench = await openObsBench('donate-overlay', 'chua-overlay', 'shared');
after(() => bench.close());

const voiceQueries: object[] = [];
// Answers a request for a spoken text with an ordinary sound file and keeps the query, so that a
// test can check what was to be said.
bench.app.get('/chua-overlay/tieng-qua', (req, res) => {
  voiceQueries.push({ ...req.query });
  res.sendFile(`${APP_DIR}/public/donate-overlay/chua/am/mo.mp3`);
});

const FRAME = { width: 1080, height: 1920 };

/** Stands in for the event channel, whose own timers would not survive a driven clock, and notes every sound. */
function rigPage(): void {
  // One handler is kept per event name, so a second `on` for the same name replaces the first.
  const listeners = new Map<string, (payload: unknown) => void>();
  const levels: number[] = [];
  const { connect } = AudioNode.prototype;
  Object.assign(AudioNode.prototype, {
    // Notes the gain, in percent, at the moment a gain node is joined to the output; a gain
    // changed later is not seen. The original `connect` still runs and its result is returned, so
    // chained calls go on working.
    connect(this: AudioNode, output: AudioNode) {
      if (this instanceof GainNode && output instanceof AudioDestinationNode)
        levels.push(Math.round(this.gain.value * 100));
      return Reflect.apply(connect, this, [output]);
    },
  });
  Object.assign(window, {
    levels,
    io: () => ({ on: listeners.set.bind(listeners), emit() {}, disconnect() {} }),
    // An event the page has not subscribed to is dropped without an error.
    hear: (name: string, payloads: unknown[]) => payloads.map(payload => listeners.get(name)?.(payload)),
  });
}

async function openOverlay(t: TestContext, query = '') {
  const page = await bench.browser.newPage({ viewport: FRAME });
  const faults: string[] = [];
  // The faults are compared after the page has closed, so a failed request or a console line
  // beginning with '[' fails the test even if its own checks passed.
  t.after(async () => {
    await page.close();
    assert.deepEqual(faults, []);
  });
  page.on('console', line => line.text().startsWith('[') && faults.push(line.text()));
  page.on('response', answer => answer.status() >= 400 && faults.push(answer.url()));
  // The client script is served empty, or it would put its own `io` in place of the one from
  // `rigPage`.
  await page.route('**/socket.io.js', route => route.fulfill({ body: '' }));
  // The rig and the clock must be in place before `goto`, because the page takes hold of `io` and
  // its timers while it loads.
  await page.addInitScript(rigPage);
  await page.clock.install({ time: Date.UTC(2027, 0, 1) });
  // The pause must lie later than the install time, as this clock only moves forward. From here
  // timers run only through `pass`, and the fixed date keeps texts such as '35 ngày' the same on
  // any day.
  await page.clock.pauseAt(Date.UTC(2027, 0, 2));
  await page.goto(`${bench.url}/chua-overlay/${query}`);
  // Text has to be measured in its final font. The empty `then` drops the font set, so it is not
  // handed back to the test.
  await page.evaluate('document.fonts.ready.then(() => {})');
  // Payloads travel as JSON and are delivered within one call, so no timer of the page can run
  // between two of them.
  const hear = (name: string, ...payloads: unknown[]) =>
    page.evaluate(`hear('${name}', ${JSON.stringify(payloads)})`);
  return {
    page,
    hear,
    // Each call sends a complete package: fields left out return to their defaults, so `send()`
    // also ends a pause or a hidden box set by the call before.
    send: (fields: Partial<TempleOverlayPackage> = {}) => hear('chua-trang-thai', templePackage(fields)),
    fire: (...effects: TempleEffect[]) => hear('chua-hieu-ung', ...effects),
    like: (so: number) => hear('chua-go-mo', { ten: 'Lan', avatar: null, so, amThanh: true }),
    pass: (ms: number) => page.clock.runFor(ms),
    texts: (selector: string) => page.locator(selector).allTextContents(),
    count: (selector: string) => page.locator(selector).count(),
    levels: (): Promise<number[]> => page.evaluate('levels'),
    boxOf: (selector: string): Promise<DOMRect> =>
      page.evaluate(`document.querySelector('${selector}').getBoundingClientRect().toJSON()`),
    shownBoxes: () =>
      page.evaluate(ids => ids.filter(id => !document.getElementById(id)!.hidden), Object.values(BOX_IDS)),
  };
}

test('a live page shows its boxes only while the game runs; a preview always does, with samples', async t => {
  const { send, hear, fire, count, shownBoxes } = await openOverlay(t);
  const usual = ['bang', 'tien-do', 'mo-go', 'ho', 'cong-trinh'];
  assert.deepEqual(await shownBoxes(), []);
  await send();
  // Payloads that are not objects must leave the last good package in force.
  await hear('chua-trang-thai', null, 'text');
  assert.deepEqual(await shownBoxes(), usual);
  // Boxes without data stay away even where the layout allows them: the merit board and the
  // progress need `trangThai`, and the Top 50 needs its list.
  await send({
    trangThai: null,
    top50: null,
    khung: lamSachKhung({ bang: { noiDung: 'cong-duc' }, top50: { an: false } }),
  });
  assert.deepEqual(await shownBoxes(), ['mo-go', 'ho', 'cong-trinh']);
  // The game can be off in two ways, by the switch or by a season state that is not running; in
  // both, effects must build nothing.
  for (const off of [{ batTro: false }, { trangThai: { ...templePackage().trangThai!, chay: false } }]) {
    await send(off);
    await fire(templeEffect('danh-hieu'), templeEffect('den'));
    assert.deepEqual([await shownBoxes(), await count('.scene, .lantern')], [[], 0]);
  }

  const preview = await openOverlay(t, '?preview=1');
  // `hear` is used instead of `send`, which would fill in the missing fields; this way the texts
  // expected below can only be the page's own samples.
  await preview.hear('chua-trang-thai', { batTro: false, congTrinh: congTrinhView({ xu: 0 }) });
  assert.deepEqual(await preview.shownBoxes(), usual);
  assert.deepEqual(await preview.texts('.level-line, .lantern-wish, .site-figures, .next-promise'), [
    '🏯 Tự viện · Mùa Bính Ngọ · còn 35 ngày tới Tết',
    'Đèn hoa đăng trôi ở đây',
    '2.300 / 4.000 xu → Tháp chuông',
    'Còn 1.700 xu → sư phụ sẽ Hát một bài theo yêu cầu',
  ]);
});

test("a setup page's frame registers as a preview and follows a draft until it is taken back", async t => {
  // The listener must exist before the frame loads, or its registration would go by unheard.
  const registered = new Promise(resolve =>
    bench.io.once('connection', socket => socket.on('chua-register', resolve)),
  );
  const page = await bench.open(
    '<iframe src="/chua-overlay/?preview=1" width="1080" height="1920"></iframe>',
  );
  t.after(() => page.close());
  assert.deepEqual(await registered, { preview: true });
  // `bang` is reached as a global of the frame through the element's id. This page runs in real
  // time, so the edge is polled for.
  const drawsAt = async (khung: unknown, right: number) => {
    await page.evaluate(
      `frames[0].postMessage(${JSON.stringify({ type: 'vzl-chua-khung-draft', khung })}, '/')`,
    );
    await until(() => page.evaluate(`Math.round(frames[0].bang.getBoundingClientRect().right) === ${right}`));
  };
  // With x 0 the board rests on the left edge, so a width of 400 at scale 2 puts its right edge at
  // 800. The null draft then brings back the former layout.
  await drawsAt(lamSachKhung({ bang: { x: 0, scale: 2 } }), 800);
  await drawsAt(null, 1066);
});

test('the merit board shows ten rows, with names as text and titles by rank', async t => {
  const { send, texts } = await openOverlay(t);
  const state = templePackage().trangThai!;
  // Twelve rows are sent to show the cut at ten, and index 8 is rank 9, the one row with a title
  // of its own.
  const bxh = Array.from({ length: 12 }, (_, index) => ({
    ...state.bxh[0]!,
    ten: '<i>An</i>',
    hang: index + 1,
    chucVu: index === 8 ? 'Hộ pháp' : null,
  }));
  const khung = lamSachKhung({ bang: { noiDung: 'cong-duc' } });
  await send({ khung, trangThai: { ...state, bxh } });
  // The tags appear in the text itself, which proves that a name is not parsed as markup.
  assert.equal((await texts('.merit-row'))[0], '1<i>An</i>Phật tổ186.000');
  // The slice covers ranks 7 to 10: a title that was given wins over the one that goes with the
  // rank.
  assert.deepEqual((await texts('.who-title')).slice(6), ['Chú tiểu nhí', 'Thí chủ', 'Hộ pháp', 'Thí chủ']);
  await send({ khung, trangThai: { ...state, bxh: [] } });
  assert.match((await texts('.board-empty')).join(), /^Tặng quà để ghi danh/);
});

test('the tap board marks who rose, scrolls, and cheers only a goal that was reached', async t => {
  const { page, send, pass, texts, count } = await openOverlay(t);
  // Each letter is a viewer and its position the rank, so 'ba' puts b first and a second.
  const board = (order: string, tong: number, mucTieu: number) => {
    const top = [...order].map((id, index) => ({
      id,
      ten: id,
      avatar: null,
      tim: 50 - index,
      hang: index + 1,
    }));
    return send({ bangTim: { top, tong, mucTieu, tienDo: 0.5 } });
  };
  await board('abcdefghij', 5, 100);
  // There is no earlier board to compare with, so nobody counts as risen or new.
  assert.equal(await count('.rising, .entering'), 0);
  await board('bacgdfehijk', 5, 5000);
  // b went from 2 to 1, g from 7 to 4, and k is new; those who fell or stayed are not marked. The
  // goal moved from 100 to 5000 with a total of 5, so nothing was reached and nothing is cheered.
  assert.deepEqual(await texts('.rising .who-name, .entering .who-name, .goal-text'), [
    'b',
    'g',
    'k',
    'Mục tiêu: 5.000 tiếng mõ',
  ]);

  // Three of the eleven viewers sit in slots, which leaves eight rows. They move on by one every 3
  // s and return to the start after an offset of 3.
  const steps = [];
  for (let step = 0; step < 4; step++) {
    await pass(3000);
    steps.push(
      await page.evaluate(`document.querySelector('.tap-rows').style.getPropertyValue('--scrolled')`),
    );
  }
  assert.deepEqual(steps, ['1', '2', '3', '0']);

  // The total is measured against the goal of the package before: 5001 has passed 5000, although
  // the new goal is already 10,000.
  await board('ab', 5001, 10_000);
  await pass(1000);
  // A package that arrives during the cheer must not cut it short; its total and goal show once
  // the cheer is over.
  await board('ab', 5002, 10_000);
  assert.deepEqual(await texts('.goal-text'), ['🎉 Đạt mục tiêu 5.000 tiếng mõ!']);
  await pass(750);
  assert.deepEqual(await texts('.slot.empty .who-name, .tap-row, .goal-text, .goal .figure'), [
    '—',
    'Mục tiêu: 10.000 tiếng mõ',
    '5.002',
  ]);

  // A total of 0 means that nothing was counted yet, so the jump past 100 that follows is no
  // success.
  await board('', 0, 100);
  await board('ab', 52_000, 60_000); // the first total of a show already under way
  assert.deepEqual(await texts('.goal-text'), ['Mục tiêu: 60.000 tiếng mõ']);
});

test('lanterns that float side by side cover none of their words, and no box cuts the marks of a name', async t => {
  const { page, send, fire, pass, count } = await openOverlay(t);
  await send({ khung: lamSachKhung({ top50: { an: false } }) });
  // Lanterns set off 2.5 s apart, so three sent together are all afloat after 5 s.
  await fire(...Array(3).fill(templeEffect('den')));
  await pass(5000);
  assert.equal(await count('.lantern'), 3);
  const words = await page.$$eval('.lantern-words', parts =>
    parts.map(part => part.getBoundingClientRect()).flatMap(({ top, bottom }) => [top, bottom]),
  );
  // The list runs top, bottom, top, bottom from lantern to lantern. It is in ascending order only
  // if each block of words ends before the next begins.
  assert.deepEqual(
    words,
    words.toSorted((a, b) => a - b),
  );
  assert.deepEqual(await cutTexts(page), []);
});

test('the construction shows rises, falls and promises; a new session is no loss', async t => {
  const { send, fire, pass, texts, count } = await openOverlay(t);
  const build = (xu: number, batDau = 1) => send({ congTrinh: congTrinhView({ xu, batDau }) });
  // With no building known yet, this strike must leave no trace: the losses read below contain
  // just the 7.
  await fire(karmaStrike('before the first package', 5));
  await build(1400);
  await fire(karmaStrike('Tèo', 7));
  for (const xu of [1500, 1700, 1400, 30_000]) await build(xu);
  // A figure is the difference from the package before: 1700 - 1500 = +200, 1400 - 1700 = −300 and
  // 30,000 - 1400 = +28,600. The +100 of the first step is no longer among them.
  assert.deepEqual(await texts('.karma-loss, .fly-up'), ['−7', '+200 xu', '−300 xu', '+28.600 xu']);
  await pass(1700);
  assert.deepEqual(await texts('.site-figures, .fly-up'), ['✨ 30.000 xu — chùa đã hoàn thiện!']);
  // A new `batDau` starts counting from zero, so 5 after 30,000 reads as +5 and not as a loss of
  // 29,995.
  await build(5, 2);
  assert.deepEqual(
    [await texts('.site-title, .fly-up'), await count('.frame.rose')],
    [['Chuẩn bị khởi công', '+5 xu'], 1],
  );

  // Of three open promises the first is written out and the other two become '+2'.
  const cho = ['Hát', 'Múa', 'Kể'].map(loi => ({ id: loi, chiSo: 1, ten: 'Nền móng', loi, nguoi: '' }));
  await send({ loiHua: { tiep: null, cho } });
  assert.deepEqual((await texts('#cong-trinh .promise > *')).slice(1), [
    'Hát',
    'Nhờ thí chủ ẩn danh xây xong Nền móng',
    '+2 lời hứa nữa đang chờ',
  ]);
});

test('a short Top 50 fills its runner, and the own temple is marked as soon as it is known', async t => {
  const { send, boxOf, count } = await openOverlay(t);
  const khung = lamSachKhung({ top50: { an: false, y: 98, scale: 0.5, rong: 100 } });
  // Only `cuaToi` differs between the two packages, so a page that redraws just when the names
  // change would miss the mark.
  for (const cuaToi of [false, true]) {
    await send({ khung, top50: { mua: null, ds: [{ ...templePackage().top50!.ds[0]!, cuaToi }] } });
    assert.equal(await count('.own-label'), cuaToi ? 2 : 0);
  }
  const { width, bottom } = await boxOf('#top50');
  // A width of 100 % must span the frame, and a y of 98 % must not push the band past the lower
  // edge.
  assert.deepEqual([width, bottom], [FRAME.width, FRAME.height]);
  // One temple alone is narrower than the band, so it has to be repeated until the strip fills it;
  // the pixel less allows for rounding.
  assert.ok((await boxOf('.strip')).width >= (await boxOf('.runner')).width - 1);
});

test('every scene says its words, finds its pictures and leaves', async t => {
  const { page, send, fire, pass, texts, count } = await openOverlay(t, '?muted=1');
  // Each effect is paired with a part of its scene's text. The odd inputs matter most: an unknown
  // kind becomes a title scene with default words, and rank 9 still gets the great ceremony. The
  // strikes start from 2300 xu, so 900 leaves 1400, and 2000 leaves 300, which falls back to the
  // gate's 500.
  const cases: [TempleEffect, string][] = [
    [
      templeEffect('danh-hieu'),
      '✦ SẮC PHONG ✦Thí chủ Minh AnhthăngPhật tổTop 1 bảng công đức · 186.000TikTok',
    ],
    [{ loai: 'unheard-of' } as never, '✦ SẮC PHONG ✦Thí chủ ẩn danhthăngChú tiểu nhíTop 7 bảng công đức'],
    [templeEffect('nang-cap'), '🏯 Chùa Mây nâng cấp lên Thiền viện!Công đức mùa này đạt 1.500.200'],
    [
      templeEffect('nghi-le', { bac: 9 }),
      'ĐẠI LỄ CÚNG DƯỜNG🙏 Thí chủ Bảo Ngọc mở đại lễ cúng dường!2 × Thiên hà · +2.000',
    ],
    [templeEffect('nghi-le', { bac: 2, qua: '', xu: 100 }), 'được khắc tên lên bia công đức!100 xu · +100'],
    [
      templeEffect('cong-trinh', { loiHua: 'Hát' }),
      'Nhờ thí chủ Gia Huy · cả phòng 1.600 xu🙏 Mời sư phụ thực hiện lời hứaHát',
    ],
    [templeEffect('cong-trinh', { chiSo: 6 }), 'CHÙA HOÀN THIỆN🏯 Chùa của bạn đã xây xong!'],
    [templeEffect('xong-hua'), 'Hát một bài theo yêu cầuĐa tạ thí chủ Gia Huy và cả phòng!'],
    [
      templeEffect('xin-xam'),
      'Quẻ số 8 · Đại cát“Mây tan trăng tỏ, việc khó hoá lành.”🎋 Thí chủ Thu Hà xin xăm',
    ],
    [
      karmaStrike('Tèo', 900),
      'gọi sét đánh!−900 xu · công trình còn 1.400 xu💥 Chính điện sập rồi! Mau xây lại nha 🙏',
    ],
    [karmaStrike('Tèo', 2000), 'tới Cổng tam quan! Mau xây lại nha 🙏🏗️ Nền móng → Cổng tam quan300 / 500 xu'],
  ];
  await send();
  for (const [effect, words] of cases) {
    await fire(effect);
    // Pictures load in real time while the page's clock stands still, so they are awaited before
    // time moves. `complete` is also true for a failed picture; that one is caught by the fault
    // list.
    await until(() =>
      page.evaluate(`[...document.querySelectorAll('.scene img')].every(image => image.complete)`),
    );
    await pass(3000);
    const [text = ''] = await texts('.scene');
    assert.ok(text.includes(words), text);
    // After 8650 ms in all the stage must be empty, or the next effect would have to wait behind
    // this scene.
    await pass(5650);
    assert.equal(await count('.scene'), 0);
  }
});

test('strikes merged before and after the impact all reach the bar', async t => {
  const { send, fire, pass, texts } = await openOverlay(t);
  await send();
  // The third number is the amount before the strike: 2300 - 5 = 2295, then 2295 - 5 = 2290.
  await fire(karmaStrike('Tèo', 5, 2300), karmaStrike('Tèo', 5, 2295));
  await pass(1500);
  assert.deepEqual(await texts('.damage .figure'), ['2.290 / 4.000 xu']);
  // This one comes after the impact but joins the same card: 5 + 5 + 50 = 60 lost, and 2290 - 50 =
  // 2240 left on the bar.
  await fire(karmaStrike('Tèo', 50, 2290));
  await pass(600);
  assert.deepEqual(await texts('.karma .second-line, .damage .figure'), [
    '−60 xu · công trình còn 2.240 xu',
    '2.240 / 4.000 xu',
  ]);
});

test('an enlarged card keeps its backdrop and rain on the whole frame, and its words inside a low one', async t => {
  const { page, send, fire, boxOf } = await openOverlay(t);
  const low = { width: 1920, height: 1080 };
  await page.setViewportSize(low);
  await send({ coHieuUng: lamSachCoHu({ 'danh-hieu': 160 }) });
  await fire(templeEffect('danh-hieu'));
  // Both layers belong to the enlarged scene, but they must keep the frame's size and corner
  // instead of growing with the card.
  for (const layer of ['.vignette', '.rain']) {
    const { x, y, width, height } = await boxOf(layer);
    assert.deepEqual({ x, y, width, height }, { x: 0, y: 0, ...low });
  }
  // Browsers differ in whether a zoomed box reports zoomed lengths; the card's known width tells.
  const bottom = ((await boxOf('.scroll')).bottom * 860 * 1.6) / (await boxOf('.card')).width;
  // A card reported as 1376 wide (860 × 1.6) gives a factor of 1, and one reported as 860 gives
  // 1.6. The lower bound shows that the card really was enlarged, the upper one that it still
  // fits.
  assert.ok(bottom > 900 && bottom < low.height, `${bottom}`);
});

test('the combo card sits in the board or over the fish, is updated in place, and leaves', async t => {
  const { send, fire, pass, texts, count, boxOf } = await openOverlay(t);
  await send();
  // Both effects belong to the same viewer, so the second changes the card that is there instead
  // of adding another.
  await fire(templeEffect('combo-mo'), templeEffect('combo-mo', { chuoi: 1200 }));
  assert.deepEqual(await texts('.combo-line, .combo-total, .bounced'), [
    'đang gõ liên tục 1.200 cái',
    'tổng 4.200 tim buổi này',
    '×1.200',
  ]);
  const [card, board] = [await boxOf('#mo-combo'), await boxOf('#bang')];
  // The card keeps 14 px to both sides of the board, and its middle lies at 62 % of the board's
  // height.
  assert.ok(Math.abs(card.left - board.left - 14) < 1 && Math.abs(board.right - card.right - 14) < 1);
  assert.ok(Math.abs(card.top + card.height / 2 - board.top - board.height * 0.62) < 1);

  // With the board hidden the card moves to the fish, which is put in the corner to show that the
  // card stops 8 px from the edges.
  await send({ khung: lamSachKhung({ bang: { an: true }, moGo: { x: 0, y: 0 } }) });
  await pass(4200);
  // Another `khoa` means another viewer, and a total of 0 leaves its line blank instead of showing
  // a zero.
  await fire(templeEffect('combo-mo', { khoa: 'u:2', ten: 'Mai', tong: 0 }));
  await pass(3900);
  const { left, top } = await boxOf('#mo-combo');
  assert.deepEqual([Math.round(left), top, await texts('.combo-name, .combo-total')], [8, 8, ['Mai', '']]);
  // Still there after 3900 ms, the card is gone at 4400, and its element is both hidden and
  // emptied.
  await pass(500);
  assert.equal(await count('#mo-combo[hidden]:empty'), 1);
});

test('a team-heart pause clears the stage and stops all but lanterns', async t => {
  const { send, fire, like, pass, count } = await openOverlay(t);
  await send();
  await like(1);
  await fire(templeEffect('xin-xam'));
  // The fortune is in the middle of its scene when the pause begins.
  await pass(2400);
  await send({ timDoi: true });
  await like(5);
  await fire(
    templeEffect('combo-mo'),
    templeEffect('nghi-le', { bac: 0 }),
    karmaStrike('Tèo', 5),
    templeEffect('den'),
  );
  // What was on stage is gone, and of all that was sent during the pause just the lantern was let
  // through.
  assert.deepEqual(
    [await count('.scene, .risen, .bubble, .combo, .small-ritual, .karma-mark'), await count('.lantern')],
    [0, 1],
  );
  await send();
  // The fortune that was cut off returns after the pause; nothing else sent in this test could put
  // it on stage.
  await pass(400 + 4050);
  assert.equal(await count('.scene.fortune'), 1);
});

test('a storm stays within its limits and leaves the page as it found it', async t => {
  const { send, fire, like, pass, count } = await openOverlay(t, '?muted=1');
  await send();
  // The count is taken after the first package, when the boxes are filled but nothing is passing
  // by.
  const atRest = await count('*');
  for (let wave = 0; wave < 12; wave++) {
    await like(500);
    // Three names take turns, so strikes come both from one person again and from several at once.
    const others = [
      templeEffect('den'),
      templeEffect('combo-mo'),
      templeEffect('danh-hieu'),
      karmaStrike(`${wave % 3}`, 5),
    ];
    await fire(...others, templeEffect('nghi-le', { bac: wave % 2 }));
    await pass(100);
  }
  // These are the most that may be on the page together, however much was sent; scenes play one at
  // a time.
  assert.deepEqual(
    await Promise.all(['.bubble', '.small-ritual', '.karma-mark', '.scene'].map(count)),
    [14, 6, 4, 1],
  );
  await pass(70_000);
  // An equal number of elements shows that nothing which waited or passed by was left behind in
  // the document.
  assert.deepEqual([await count('*'), await count('.risen')], [atRest, 0]);
});

test('only the elected page sounds, each channel at its own volume', async t => {
  const amLuong = { hieuUng: 40, mo: 50, giong: 200 };
  const ritual = templeEffect('nghi-le', { doc: true, thu: true });
  // Three reasons for silence: a preview, a muted page, and effects whose `amThanh` says that
  // another page sounds.
  for (const [query, amThanh] of [
    ['?preview=1', true],
    ['?muted=1', true],
    ['', false],
  ] as const) {
    const silent = await openOverlay(t, query);
    await silent.send();
    await silent.fire(
      { ...ritual, amThanh },
      { ...templeEffect('combo-mo'), amThanh },
      { ...karmaStrike('Tèo', 5), amThanh },
    );
    assert.deepEqual(await silent.levels(), []);
    await silent.page.close();
  }

  const { send, fire, like, pass, levels } = await openOverlay(t);
  // Sounds are fetched and decoded in real time, so the count is polled for. Awaiting each one
  // before the next effect also fixes the order of the levels.
  const heard = (count: number) => until(async () => (await levels()).length === count);
  await send({ amLuong });
  await fire(ritual);
  await heard(2);
  // The voice waits for the page's clock, so time is moved in small steps until it is heard.
  await until(async () => {
    await pass(100);
    return (await levels()).length === 3;
  });
  await like(1);
  await heard(4);
  await fire(karmaStrike('Tèo', 5));
  await heard(5);
  // In percent: two ritual sounds at 75 % and 85 % of the effects' 40, the voice at its full 200,
  // the tap at 40 % of 50, and the strike at the full 40.
  assert.deepEqual(await levels(), [30, 34, 200, 20, 40]);
  // Exactly one request also proves that the silent pages asked for no voice. The list is shared,
  // so a test placed earlier that has a ritual read aloud would break this.
  assert.deepEqual(voiceQueries, [{ ten: 'Bảo Ngọc', xu: '2000', qua: 'Thiên hà', so: '2', thu: '1' }]);
});

test('without permission to sound nothing is scheduled, and no ritual waits for its voice', async t => {
  const { page, send, fire, pass, count, levels } = await openOverlay(t);
  await page.evaluate(() => {
    // `state` is a read-only accessor, so it has to be redefined; a plain assignment would not
    // change it.
    Object.defineProperty(AudioContext.prototype, 'state', { value: 'suspended' });
    // A promise that never settles stands for a permission that is never given.
    AudioContext.prototype.resume = () => new Promise(() => {});
    AudioContext.prototype.decodeAudioData = async () => {
      Object.assign(window, { hasVoice: true });
      // 160,000 samples at 8000 a second make 20 s, far longer than the 7150 ms after which the
      // scene must be gone.
      return new AudioBuffer({ length: 160_000, sampleRate: 8000 });
    };
  });
  await send();
  await fire(templeEffect('nghi-le', { doc: true }));
  await until(() => page.evaluate('window.hasVoice'));
  await pass(7150);
  assert.deepEqual([await count('.scene'), await levels()], [0, []]);
});

test("an emoji that Windows 10 lacks is drawn from the app's own font", async t => {
  const { page, send, fire } = await openOverlay(t);
  await send();
  await fire(templeEffect('combo-mo'));
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('DOM.enable');
  // The CSS domain needs the DOM domain switched on first, and node ids exist only once the
  // document has been asked for.
  await devtools.send('CSS.enable');
  const { root } = await devtools.send('DOM.getDocument');
  const label = await devtools.send('DOM.querySelector', { nodeId: root.nodeId, selector: '.combo-label' });
  const { fonts } = await devtools.send('CSS.getPlatformFontsForNode', label);
  // `isCustomFont` is true for a font the page loaded and false for one installed on the machine.
  // The set is [true] only if no glyph of the label came from the system.
  assert.deepEqual([...new Set(fonts.map(({ isCustomFont }) => isCustomFont))], [true]);
});

test('off air nothing is built that only passes by, or a long break would fill the memory', async t => {
  bench.app.get('/morvantine/chua', pageAt('chua-overlay/index.html'));
  const browser = await openEverydayBrowser();
  t.after(() => browser.close());
  const { promise: registered, resolve } = Promise.withResolvers<void>();
  // Waiting for the registration matters, because a package sent before the page is connected
  // would reach nobody.
  bench.io.once('connection', socket => socket.once('chua-register', () => resolve()));
  const temple = await browser.open(`${bench.url}/morvantine/chua`);
  await registered;
  bench.io.emit('chua-trang-thai', templePackage());
  // Sends a fresh message at every call, so a count of 0 means that new likes build nothing, not
  // merely that the old bubbles have left.
  const bubblesOfLikes = async () => {
    bench.io.emit('chua-go-mo', { ten: 'Lan', avatar: null, so: 2, amThanh: false });
    await setTimeout(300);
    return Number(await temple.evaluate('document.querySelectorAll(".bubble").length'));
  };
  await until(async () => (await bubblesOfLikes()) > 0);
  // Another page in front puts the temple in the background, where it still receives every
  // message.
  await browser.open('about:blank');
  await until(async () => (await bubblesOfLikes()) === 0);
  await temple.show();
  // Likes must show again once the temple is back in front, without a reload.
  await until(async () => (await bubblesOfLikes()) > 0);
});
