import assert from 'node:assert/strict';
import { join } from 'node:path';
import { type TestContext, test } from 'node:test';
import type { Fields } from '../../../app/common/fields.ts';
import type { TempleAdminState, TempleEffect } from '../../../app/types/temple.ts';
import { PARTNER, PASSWORD, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import { openDonationApp } from '../../support/donation-app.ts';
import { gift } from '../../support/temple-stage.ts';
import { until } from '../../support/until.ts';

// Imports run before this line, so only code that reads the variable later, such as when openApp
// starts an app, finds it set.
process.env['VZL_GIA_LAP'] = '1';

async function openApp(t: TestContext) {
  const app = await openDonationApp(t);
  const { page, server, cloud, account } = app;
  // The account starts without any `congDuc`, so the page has to make up a temple name from the
  // display name: An becomes "Chùa An". The theme is deliberately not the temple one, which the
  // readiness texts depend on.
  account.page = { slug: 'idol.an', displayName: 'An', appearance: { theme: 'tet' } };
  return {
    ...app,
    state: async (): Promise<TempleAdminState> => (await server.call('GET /api/chua')).data,
    // Lists the bodies of the saves that reached the cloud, including those it refused. A test can
    // therefore also prove that nothing was sent.
    saves: () => cloud.seen('POST /donate/config').map(({ body }) => body as { congDuc: Fields }),
    shows: (selector: string, hasText: string) => page.locator(selector, { hasText }).waitFor(),
    async open() {
      await page.goto(`${server.url}/chua-admin/`);
      // The name field is empty until the settings have arrived. Typing earlier is a case of its
      // own, which the tests about loading cover without this helper.
      await until(() => page.inputValue('#ten-chua'));
      await page.locator('#readiness.badge-ok').waitFor();
    },
  };
}

test('name and mode are written in turn, and never for another account', async t => {
  const { page, server, cloud, account, open, saves, shows } = await openApp(t);
  await open();
  assert.equal(await page.inputValue('#ten-chua'), 'Chùa An');
  // The first save is held open while the mode is clicked. The second save may only follow once
  // the first is answered, and the first must not carry a mode that nobody had chosen when it was
  // sent.
  const letIn = cloud.faults.hold('POST /donate/config');
  await page.fill('#ten-chua', ' Chùa   Sen ');
  await until(() => saves().length === 1);
  await page.click('#che-do [value="qua-donate"]');
  letIn();
  await shows('#notice', 'Đã chọn Quà + Donate');
  assert.deepEqual(
    saves().map(body => [Object.keys(body), 'cheDo' in body.congDuc]),
    [
      [['congDuc'], false],
      [['congDuc'], true],
    ],
  );
  // The mode save leaves the name in place, and the spaces around and within the typed name have
  // been reduced to single ones between words.
  assert.deepEqual(
    [account.page.congDuc!['tenChua'], account.page.congDuc!['cheDo']],
    ['Chùa Sen', 'qua-donate'],
  );
  await shows('#readiness', 'Donate chưa dùng bộ Chùa');
  await shows('#canh-bo', 'đang dùng bộ Tết');

  cloud.faults.add('POST /donate/config', { status: 503 });
  await page.click('#che-do [value="qua"]');
  await shows('#notice.error', 'Chưa đổi được chế độ');
  await shows('#che-do .is-active', 'Quà + Donate');

  // The server changes to another account while the page still shows the old one. The click must
  // not write An's settings to Bình: the count stays at 3, made up of the name, the mode and the
  // refused mode, and the field moves on to the new name.
  cloud.donations.of(PARTNER).page.displayName = 'Bình';
  await server.call('POST /api/cloud/login', { username: PARTNER, password: PASSWORD });
  await page.click('#tham-gia');
  await shows('#tu-luu.error', 'Chưa tự lưu');
  assert.deepEqual([saves().length, await page.inputValue('#ten-chua')], [3, 'Chùa Bình']);
});

test('a name typed while the settings load is saved, and undoes nothing that another window chose', async t => {
  const { page, server, cloud, account } = await openApp(t);
  // The settings are held back, so the name is typed into a page that does not know the account
  // yet. It has to be kept and sent once they arrive.
  const letIn = cloud.faults.hold('GET /donate/config');
  await page.goto(`${server.url}/chua-admin/`);
  await page.fill('#ten-chua', 'Chùa Sen');
  letIn();
  await until(() => account.page.congDuc?.['tenChua'] === 'Chùa Sen');
  // This changes the cloud behind the page's back. If the page sent its whole old state along with
  // the opt-in, or did so when it tries again, the mode chosen here would be lost.
  Object.assign(account.page.congDuc!, { cheDo: 'qua-donate' });
  cloud.faults.add('POST /donate/config', { status: 503 }); // the page tries again by itself
  await page.uncheck('#tham-gia');
  await until(() => account.page.congDuc!['thamGiaBxh'] === false);
  assert.equal(account.page.congDuc!['cheDo'], 'qua-donate');
});

test('a name and an opt-in that another window has saved are shown, and what is typed here stays', async t => {
  const { page, server, open, saves, shows } = await openApp(t);
  await open();
  const saveElsewhere = (changes: Fields) => server.call('POST /api/donate/cong-duc', changes);
  await saveElsewhere({ tenChua: 'Chùa Sen', thamGiaBxh: false });
  await until(async () => (await page.inputValue('#ten-chua')) === 'Chùa Sen');
  assert.equal(await page.isChecked('#tham-gia'), false);
  // From here on the name field has the focus. A refresh may change the opt-in but not the text
  // under the cursor, even though nothing has been typed yet.
  await page.focus('#ten-chua');
  await saveElsewhere({ tenChua: 'Chùa Mây', thamGiaBxh: true });
  // The opt-in was saved together with the new name, so once it shows, the refresh has arrived.
  // Without this wait the next check could pass merely by being too early.
  await until(() => page.isChecked('#tham-gia'));
  assert.equal(await page.inputValue('#ten-chua'), 'Chùa Sen');

  // Whoever is about to type means the account whose name stands there.
  const saved = saves().length;
  await server.call('POST /api/cloud/login', { username: PARTNER, password: PASSWORD });
  // Typing starts only after the page has received the partner's loaded profile. By then it knows
  // that the name in the field belongs to somebody else.
  await page.waitForResponse(async answer => {
    if (!answer.url().endsWith('/api/donate')) return false;
    const { account, profile } = await answer.json();
    return account === PARTNER && profile !== null;
  });
  await page.keyboard.type(' Mới');
  await shows('#tu-luu.error', 'Chưa tự lưu');
  assert.equal(saves().length, saved);
});

test('a page that could not read the settings writes none until somebody signs in', async t => {
  const { page, server, account, saves, shows } = await openApp(t);
  await server.call('POST /api/cloud/logout', {});
  await page.goto(`${server.url}/chua-admin/`);
  await shows('#readiness', 'Cần đăng nhập');
  await page.fill('#ten-chua', 'Chùa Sen');
  await shows('#tu-luu.error', 'Chưa tải xong thiết lập từ máy chủ — chưa lưu.');
  await page.click('#bat-tro');
  await shows('#notice.error', 'Đăng nhập tài khoản VZL');
  // The refused click must not leave the switch off, so it is waited for until it is ticked again.
  await until(() => page.isChecked('#bat-tro'));
  assert.deepEqual(saves(), []);
  await server.call('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
  await page.locator('#notice').waitFor({ state: 'hidden' });
  // The name typed before signing in is not typed again; the page has kept it and sends it by
  // itself.
  await until(() => account.page.congDuc?.['tenChua'] === 'Chùa Sen');

  // The page asks once more after a save.
  await page.route('**/api/chua', route => route.abort(), { times: 2 });
  await shows('#notice.error', 'Chưa thực hiện được.');
  await page.locator('#notice').waitFor({ state: 'hidden' });
});

test('the picture, karma gifts and a donor who is linked by hand', async t => {
  const { page, cloud, open, state, shows } = await openApp(t);
  // The name contains markup to show that it is treated as text: the notice further down must
  // display the tags literally.
  cloud.temples.of().claim('<b>Hà</b>', 'thu.ha');
  await open();
  // The wait starts before the click, because an event that fires before anybody listens is
  // missed.
  const chooser = page.waitForEvent('filechooser');
  await page.click('#anh-nguon [value="rieng"]');
  await (await chooser).setFiles(join(import.meta.dirname, '../donations/bank-qr-named.png'));
  // naturalWidth is 0 until a picture has been decoded, so this waits for the image itself and not
  // just for its element.
  await until(() =>
    page.locator('#anh-xem img').evaluate((image: HTMLImageElement) => image.naturalWidth === 256),
  );

  await page.click('[title="Bỏ GG"]');
  await shows('#nghiep-qua-ds', 'Chưa chọn quà nào');
  await page.click('#nghiep-chon');
  await page.locator('.vzl-lop-mo [data-id]').first().click();
  await page.getByRole('button', { name: /^Xong/ }).click();
  await shows('#notice', 'Quà Tạo Nghiệp: ');
  await page.click('#nghiep-hinh-thuc [value="muc"]');
  // An emptied upper limit means no limit and is stored as null, not as 0. Tab leaves the field,
  // which is what makes the page save it.
  await page.fill('#nghiep-den', '');
  await page.keyboard.press('Tab');
  await until(async () => (await state()).nghiep.khoang.den === null);
  assert.equal((await state()).nghiep.qua.length, 1);

  await page.click('#cho-ds button');
  await page.locator('.vzl-lop-mo').getByRole('button', { name: 'Gộp' }).click();
  await shows('#notice', 'Đã gộp @thu.ha vào thí chủ <b>Hà</b>.');
  assert.deepEqual([cloud.temples.of().waiting(), await page.isHidden('#cd-cho')], [[], true]);
});

test('a promise falls due on both pages, and is done on the control panel', async t => {
  const { page, server, browser, open, state, shows } = await openApp(t);
  await open();
  // The inputs are one behind the stored list: entry 0 has no input here, so the first field is
  // `loiHua[1]` and the second is `loiHua[2]`.
  const [first, second] = [0, 1].map(index => page.locator('#hua-ds input').nth(index));
  await second!.focus();
  // null leaves a promise as it is, so only entry 2 changes. The second field is focused and still
  // empty on this page, and saving the first one must not write that emptiness over "Múa".
  await server.call('POST /api/chua/controls', { loiHua: [null, null, 'Múa'] }); // in another window
  await first!.fill('Hát một bài');
  await page.keyboard.press('Tab');
  await shows('#notice', 'Đã lưu lời hứa.');
  assert.deepEqual((await state()).loiHua.slice(0, 3), ['', 'Hát một bài', 'Múa']);
  const panel = await browser.newPage();
  await panel.goto(`${server.url}/deck/pad.html`);
  const panelSays = (hasText: string) => panel.locator('#su-phu-bao', { hasText }).waitFor();
  await panelSays('Còn 100 xu → Hát một bài');
  // The first stage costs 100, so 120 completes it and its promise falls due. The next one is
  // reached at 500, which leaves 380.
  await server.call('POST /api/gia-lap/su-kien', gift(120));
  await shows('#hua-cho', 'Hát một bài — Nền móng, nhờ Lan');
  await shows('#ct-trang-thai', 'Buổi này: 120 xu — đã xong Nền móng · còn 380 xu tới Cổng tam quan.');
  // Only the first request fails. The promise has to stay on the panel with its button, so that a
  // second click can finish it.
  await panel.route('**/xong-hua', route => route.abort(), { times: 1 });
  await panel.click('#su-phu-cho button');
  await panelSays('Chưa đánh dấu được — thử lại.');
  await panel.click('#su-phu-cho button');
  await page.locator('#hua-cho').waitFor({ state: 'hidden' });
  await panelSays('Còn 380 xu → Múa');
  await page.click('#bat-tro');
  await panel.locator('#chua-section').waitFor({ state: 'hidden' });
});

test('boxes are placed on the preview, and a failed save falls back', async t => {
  const { page, open, state, shows } = await openApp(t);
  await open();
  const drag = async (selector: string, dx: number, dy: number) => {
    // Hovering scrolls the box into view, so it comes before measuring. The offsets count from the
    // middle of the box, and the move is split into steps so that the page sees a drag and not a
    // jump.
    await page.hover(selector);
    const { x, y, width, height } = (await page.locator(selector).boundingBox())!;
    await page.mouse.down();
    await page.mouse.move(x + width / 2 + dx, y + height / 2 + dy, { steps: 3 });
    await page.mouse.up();
  };
  // Both drags go far beyond the edge, and the position stops at 0 instead of turning negative.
  await drag('#h-congTrinh', 0, -400);
  await until(async () => (await state()).khung.congTrinh.y === 0);
  await drag('#h-moGo', -200, 0);
  await until(async () => (await state()).khung.moGo.x === 0);
  await page.uncheck('#an-top50');
  // This corner changes the width of the list, which stops at 30, while its scale remains 1.
  await drag('#h-top50 .card-scale', -200, 0);
  await until(async () => (await state()).khung.top50.rong === 30);
  assert.equal((await state()).khung.top50.scale, 1);
  for (const key of ['Shift+ArrowLeft', 'ArrowLeft', 'ArrowLeft']) await page.keyboard.press(key);
  await until(async () => (await state()).khung.top50.x === 43);

  // The route stays in place to the end of the test, so the promise typed below is refused as well
  // and its field returns to being empty.
  await page.route('**/controls', route => route.fulfill({ status: 400, json: { error: 'Không lưu.' } }));
  await page.check('#an-top50');
  await shows('#notice.error', 'Không lưu.');
  await until(async () => !(await page.isChecked('#an-top50')) && page.isVisible('#h-top50'));
  const promise = page.locator('#hua-ds input').first();
  await promise.fill('Hát một bài');
  await page.keyboard.press('Tab');
  await until(async () => (await promise.inputValue()) === '');
});

test('a slider that keeps the focus undoes nothing that another window has placed', async t => {
  const { page, open, state, server } = await openApp(t);
  await open();
  await page.press('#co-bang', 'ArrowRight');
  await until(async () => (await state()).khung.bang.scale === 0.95);
  await server.call('POST /api/chua/controls', { khung: { bang: { x: 33, an: true }, ho: { y: 12 } } });
  // The slider has kept the focus since the first key press. It may send its own scale, now 0.95 +
  // 0.05 = 1, but not the position and visibility it remembers from before the other window's
  // change.
  await page.press('#co-bang', 'ArrowRight');
  await until(async () => (await state()).khung.bang.scale === 1);
  const { bang, ho } = (await state()).khung;
  assert.deepEqual([bang.x, bang.an, ho.y], [33, true, 12]);
});

test('a new size is shown in the preview alone, a test everywhere; the donor page wears the temple theme', async t => {
  const { page, server, open, state, shows } = await openApp(t);
  const obs = server.connect();
  // The connection listens from the start and registers as a real overlay, not a preview. The
  // changed size runs a test as well, so finding only "danh-hieu" in the list at the end shows
  // that the size test stayed in the preview.
  const onAir: TempleEffect[] = [];
  obs.on('chua-hieu-ung', effect => onAir.push(effect));
  await open();
  obs.emit('chua-register', { preview: false });
  await until(async () => (await state()).obs);
  const shown = page.waitForResponse('**/api/chua/thu');
  await page.locator('#co-hieu-ung-xin-xam').fill('150');
  assert.equal((await (await shown).json()).coHieuUng['xin-xam'], 150);
  await page.click('[data-thu="danh-hieu"]');
  await shows('#notice', 'Đã chạy thử hiệu ứng lên danh hiệu trên khung này và OBS.');
  await until(() => onAir.length);
  assert.deepEqual(
    onAir.map(({ loai }) => loai),
    ['danh-hieu'],
  );
  await page.click('#view-modes [value="viewer"]');
  // The saved theme is still another one. The temple theme appears only in the draft that is
  // handed to the preview.
  await page.frameLocator('#page-preview').locator('#draft', { hasText: '"theme": "chua"' }).waitFor();
});

test("the donation page shows the temple's figures, and its boxes while the game runs", async t => {
  const { page, server, state, shows } = await openApp(t);
  await server.call('POST /api/chua/controls', { cheDo: 'qua' });
  await server.call('POST /api/gia-lap/su-kien', gift(1200));
  // The figures take a while to reach the season's total, so the sync is repeated until it is
  // there. Opening the page earlier could show it without the number.
  await until(async () => (await server.call('POST /api/chua/sync', {})).data.trangThai?.duAn.kc);
  await page.goto(`${server.url}/donate-admin/`);
  await shows('#poster-chips', '1.200 KC mùa này');
  await page.click('#view-modes [value="idol"]');
  const handle = page.locator('.khung-gop[title^="Tiến độ chùa"]');
  await handle.waitFor();
  await handle.press('Shift+ArrowRight');
  await until(async () => (await state()).khung.tienDo.x === 29);
  await server.call('POST /api/chua/controls', { batTro: false });
  await handle.waitFor({ state: 'hidden' });
});
