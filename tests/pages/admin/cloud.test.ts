/*
 * Runs the admin page and its server against a cloud service that the tests control, covering
 * accounts, backups, previews, downloads and recovery from faults. The tests reach into the
 * service to revoke sign-ins, answer with errors or stall and cut connections, then watch what the
 * page says. Service and server are shared by all tests, with tidy run after each one, while every
 * test opens its own pages.
 */
import assert from 'node:assert/strict';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { after, afterEach, test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { PASSWORD, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import { addSampleProducts } from '../../stand-ins/cloud/samples.ts';
import { toast } from '../../support/browser.ts';
import { openCloudPages } from '../../support/cloud-pages.ts';
import { setScreen } from '../../support/sleeping-phone.ts';
import { until } from '../../support/until.ts';

const { service, server, signIn, open, tidy, close } = await openCloudPages();
addSampleProducts(service.store);
afterEach(tidy);
after(close);

/**
 * Without exact, Playwright matches parts of a name, so "Đăng nhập" would also find "Đăng nhập
 * TikTok".
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Searches inside the dialog only, because the page behind it can have a button of the same name,
 * as with "Đăng xuất".
 */
const confirm = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name }).click();
const badge = (page: Page, text: string) => page.locator('#cloud-badge').getByText(text).waitFor();
const tile = (page: Page, id: string) => page.locator(`.store-tile[data-id="${id}"]`);

test('a new account signs in, is remembered through a lost sign-in, and signs out', async () => {
  const page = await open('/admin/');
  await page.getByText('Đăng nhập tài khoản đám mây ở mục dưới trang').waitFor();
  await press(page, 'Tạo tài khoản…');
  await page.getByLabel('Số điện thoại').fill(STREAMER);
  await page.getByLabel('Email').fill('lan@mail.example');
  await page.getByRole('dialog').getByLabel('Mật khẩu', { exact: true }).fill(PASSWORD);
  await page.keyboard.press('Enter');
  await page.getByRole('alert').getByText('Số điện thoại này đã có tài khoản.').waitFor();
  // STREAMER already has an account. Only the number is changed after the refusal, so the dialog
  // must have kept the email and the password.
  await page.getByLabel('Số điện thoại').fill('0911222333');
  await page.keyboard.press('Enter');
  await badge(page, '0911222333');
  await page.locator('#nav-tk').getByText('0911222333').waitFor();
  await page.locator('#so-cua-hang').getByText('5').waitFor();

  // The sign-in ends on the service while the page still believes in it; the next request brings
  // this to light.
  service.accounts.revokeAll();
  await press(page, 'Sao lưu ngay');
  await badge(page, 'Chưa đăng nhập');
  // The field is empty, yet the sign-in below succeeds without typing, so the password comes from
  // what the app remembered.
  assert.equal(await page.getByPlaceholder('Dùng mật khẩu đã lưu').inputValue(), '');
  await press(page, 'Đăng nhập');
  await badge(page, '0911222333');

  const data = join(server.root, 'data');
  // The prefix also takes in files stored beside app.db under longer names. latin1 turns each byte
  // into one character, so binary content can be searched as text.
  const files = readdirSync(data).filter(name => name.startsWith('app.db'));
  const written = server.output + files.map(name => readFileSync(join(data, name), 'latin1')).join();
  // Finding the phone number shows that the search reads the right data; without this, the absence
  // of the secrets would prove nothing.
  assert.ok(written.includes('0911222333'));
  // A request without a token yields an empty array, which flatMap drops from the list.
  for (const secret of [PASSWORD, ...service.requests.flatMap(({ token }) => token ?? [])])
    assert.ok(!written.includes(secret));

  await press(page, 'Đăng xuất');
  await confirm(page, 'Đăng xuất');
  await page.getByText('Đăng nhập tài khoản đám mây ở mục dưới trang').waitFor();
  // After a logout the name stays but the password is forgotten, so the button that worked above
  // with an empty field now asks for it.
  assert.equal(await page.locator('#cloud-username').inputValue(), '0911222333');
  await press(page, 'Đăng nhập');
  await toast(page, 'Nhập tên đăng nhập và mật khẩu.').waitFor();
});

test('a backup is made, restored after the warning, and deleted', async () => {
  await signIn(STREAMER);
  const rule = { name: 'Cảnh quà', event_type: 'follow', hanh_dong: 'obs_canh', obs_canh: 'Quà' };
  const { id } = (await server.call('POST /api/triggers', rule)).data;
  const page = await open('/admin/');
  // The first read of the list fails. The page has to show the error and then arrive at the empty
  // list without another click.
  service.faults.add('GET /config', { status: 500 });
  await press(page, 'Bản đã lưu…');
  await page.locator('#cloud-backups').getByText('Máy chủ trả lỗi 500.').waitFor();
  await page.getByText('Chưa có bản nào trên đám mây.').waitFor();
  await press(page, 'Sao lưu ngay');
  await page
    .locator('#cloud-backups')
    .getByText(/^1 luật · \d overlay — /)
    .waitFor();
  await press(page, 'Sao lưu ngay');
  // An unchanged set-up must not be stored twice. The later click on "Xoá" depends on this too, as
  // it fails when more than one element matches.
  await toast(page, 'Thiết lập trên máy không khác bản đã lưu').waitFor();

  await server.call(`DELETE /api/triggers/${id}`);
  await press(page, 'Khôi phục');
  await confirm(page, 'Nhập vào');
  await toast(page, 'Đã nhập xong.').waitFor();
  // The name alone would also fit a list that was never refreshed; a different id shows that the
  // rule is the restored one.
  await until(() => page.evaluate(`rulesCache[0]?.name === 'Cảnh quà' && rulesCache[0].id !== ${id}`));

  await page.locator('#cloud-backups').getByText('Xoá').click();
  await confirm(page, 'Xoá');
  await page.getByText('Chưa có bản nào trên đám mây.').waitFor();
});

test('review clips load only under the pointer or in the large preview', async () => {
  await signIn(STREAMER);
  const page = await open('/admin/');
  const whale = tile(page, 'web:ca-voi');
  await whale.scrollIntoViewIfNeeded();
  // Once the tile's picture has been asked for, a clip that loads along with the tile would show
  // up among the requests.
  await until(() => service.seen('GET /shop/205.svg').length);
  assert.equal(service.seen('GET /shop/preview.webm').length, 0);
  await whale.hover();
  await whale.locator('.dang-xem').click();
  const large = page.locator('#xem-truoc-video');
  await until(() => large.evaluate((video: HTMLVideoElement) => video.currentTime > 0));
  // A click on the video itself keeps the preview open. The click at (5, 5) lands outside, closes
  // it and must also remove the src, so that no clip stays attached to the hidden player.
  await large.click();
  assert.equal(await large.isVisible(), true);
  await page.mouse.click(5, 5);
  assert.deepEqual([await large.isVisible(), await large.getAttribute('src')], [false, null]);
});

test("a running download outlives another one's end, in every window", async () => {
  await signIn(STREAMER);
  const [page, other] = [await open('/admin/'), await open('/admin/')];
  await tile(other, 'fx:1').waitFor();
  // The stalled answer keeps fx:2 unfinished while web:tet starts and ends. The end of one
  // download must not reset the tile of the other, neither here nor in the second window.
  service.faults.add('GET /store/2/download', 'stall');
  await tile(page, 'fx:2').getByText('Tải về').click();
  await tile(other, 'fx:2')
    .getByText(/Đang tải \d+%/)
    .waitFor();

  await tile(page, 'web:tet').getByText('Tải về').click();
  await toast(page, 'Đã thêm 4 hiệu ứng của “Combo Tết” vào thư viện.').waitFor();
  for (const window of [page, other]) {
    await tile(window, 'web:tet').getByText('Đã có').waitFor();
    // The pack brings 4 effects and fx:2 has added nothing yet, so both windows count 4.
    await window.locator('#so-video').getByText('4').waitFor();
    assert.equal(
      await tile(window, 'fx:2')
        .getByText(/Đang tải \d+%/)
        .isDisabled(),
      true,
    );
  }
  assert.equal(await page.locator('#xem-truoc-lop').isVisible(), false);

  // Cutting the connections turns the stall into a failure, after which both windows must offer
  // the download again.
  service.dropConnections();
  await toast(page, 'Tải bị gián đoạn giữa chừng. Hãy thử lại.').waitFor();
  for (const window of [page, other])
    assert.equal(await tile(window, 'fx:2').getByText('Tải về').isEnabled(), true);
});

test('the store tells what is wrong with the web site, the service or the sign-in, and gets well by itself', async () => {
  await signIn(STREAMER);
  // The two faults differ in reach: the 500 leaves no list at all, while webError takes away the
  // web goods and lets fx:1 appear beside a warning.
  service.store.webError = 'Bảo trì';
  service.faults.add('GET /cua-hang', { status: 500 });
  const page = await open('/admin/');
  await page.locator('#store-list').getByText('Máy chủ trả lỗi 500.').waitFor();
  await setScreen(page, false);
  const asked = () => service.seen('GET /cua-hang').length;
  // The count is taken with the screen already off and must stand still for three seconds.
  const before = asked();
  await sleep(3000);
  assert.equal(asked(), before, 'nobody looks');
  await setScreen(page, true);
  const warning = page.getByText('Chưa xem được hàng bán trên web: Bảo trì');
  await warning.waitFor();
  await tile(page, 'fx:1').waitFor();
  service.store.webError = null;
  // Nothing is clicked after the error is lifted, so the page has to find the web goods by asking
  // again itself.
  await tile(page, 'web:ca-voi').waitFor();
  assert.equal(await warning.isVisible(), false);

  service.store.webError = 'Bảo trì';
  await page.locator('#btn-store-refresh').click();
  await warning.waitFor();
  // The sign-in is lost while the warning stands. The refused download has to sign the page out
  // and take the warning down as well.
  service.accounts.revokeAll();
  await tile(page, 'fx:1').getByText('Tải về').click();
  await page.getByText('Đăng nhập tài khoản đám mây ở mục dưới trang').waitFor();
  await badge(page, 'Chưa đăng nhập');
  assert.equal(await page.locator('#store-canh-bao').isVisible(), false);
});
