/*
 * Tests the overlay list, the switches, the TikTok card and the event log of the admin page. The
 * tests play the server's part: they emit socket events, make chosen routes refuse and read the
 * requests that the page sent. One page serves all tests in order, so each starts from what the
 * last one left, such as the single overlay that remains after the second test.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { type AdminBench, openAdminBench, READER } from '../../support/admin-page.ts';
import { toast } from '../../support/browser.ts';
import { until } from '../../support/until.ts';

let bench: AdminBench;
let page: Page;

before(async () => {
  bench = await openAdminBench();
  // the page opens while its first list cannot be read
  bench.refused.set('GET /api/channels', 'Chưa đăng nhập');
  page = await bench.open('/admin/');
});
after(() => bench.close());

const rows = () => page.locator('#the-overlay .row');

test('a page whose first reads failed lifts its loading screen and draws everything after a reconnection', async () => {
  // The loading screen must go even though the list could not be read, or it would cover the page
  // for good.
  await page.locator('#app-loading').waitFor({ state: 'detached' });
  assert.equal(await rows().count(), 0);
  // the counts come before the rows
  bench.io.emit('overlay-listeners', { channelId: 1, count: 2, danhSach: [{ ten: 'OBS', ip: '10.0.0.5' }] });
  // The refusals are lifted before the connections are cut, because the page reads again on
  // reconnecting and would otherwise fail a second time.
  bench.refused.clear();
  // Closes the connection beneath the socket. After a disconnect ordered by the server, a
  // Socket.IO client would not come back by itself.
  for (const socket of bench.io.sockets.sockets.values()) socket.conn.close();
  await rows().getByText('2 cửa sổ đang mở').waitFor();
  assert.match((await rows().locator('.badge-warn').getAttribute('title')) ?? '', /1\. OBS · 10\.0\.0\.5/);
  // This is the only overlay, and the last one cannot be deleted.
  assert.equal(await rows().getByRole('button', { name: 'Xoá' }).isDisabled(), true);
  assert.equal(await page.getByLabel('Chạy lần lượt').isChecked(), true);
});

test('an overlay is named in the page; Enter on "Huỷ" creates none', async () => {
  const add = page.getByText('Thêm overlay');
  await add.click();
  // Enter must act on the focused button. If the dialog took it as its usual "yes", an overlay
  // would be created here.
  await page.getByRole('dialog').getByText('Huỷ').press('Enter');
  await add.click();
  await page.keyboard.press('Enter');
  await rows().nth(1).waitFor();
  const address = rows().nth(1).locator('input');
  assert.equal(await address.inputValue(), `${bench.url}/morvantine/hieuung2.live`);

  await rows().nth(1).getByRole('button', { name: 'Xoá' }).click();
  await page.getByRole('dialog').getByText('Xoá', { exact: true }).click();
  // Had the cancelled dialog made a row as well, one deletion would leave two rows instead of one.
  await until(async () => (await rows().count()) === 1);
});

test('"Đã chép" is said only when the address was copied', async () => {
  const copy = rows().getByRole('button', { name: 'Sao chép' });
  await copy.click();
  await rows().getByText('✓ Đã chép').waitFor();
  // The button gets its old label back after a while. Waiting for that keeps the first "✓ Đã chép"
  // from being counted in the second part.
  await copy.waitFor();

  // as over plain http from another machine, with a browser that refuses the page's own command too
  await page.evaluate(() => {
    // A plain assignment would have no effect, as clipboard is a getter on the prototype of
    // navigator.
    Object.defineProperty(navigator, 'clipboard', { value: undefined });
    document.execCommand = () => false;
  });
  await copy.click();
  await toast(page, 'Trình duyệt không cho chép').waitFor();
  assert.equal(await rows().getByText('✓ Đã chép').count(), 0);
  // When copying fails, the address is left selected so that the user can copy it by hand.
  assert.match(await page.evaluate('getSelection().toString()'), /hieuung1\.live$/);
});

test('a switch that the server refuses goes back', async () => {
  bench.refused.set('POST /api/', 'Chưa đăng nhập');
  for (const [name, words] of [
    ['Tự động kết nối', 'Chưa đổi được chế độ tự động kết nối'],
    ['Chạy lần lượt', 'Chưa đổi được chế độ chạy lần lượt'],
  ] as const) {
    const box = page.getByLabel(name);
    assert.equal(await box.isChecked(), true);
    // A plain click, because Playwright's uncheck() reports an error when the box does not end up
    // unchecked, and this one jumps back.
    await box.click();
    await toast(page, words).waitFor();
    assert.equal(await box.isChecked(), true, name);
  }
  // The bench is shared, so refusals left in place would also hit the requests of the next test.
  bench.refused.clear();
});

test('the card follows the reader, and a logout asks more strongly while it waits for a live', async () => {
  const card = page.locator('#the-tiktok');
  assert.equal(await card.getByLabel('Username TikTok').inputValue(), 'tovelin');
  bench.io.emit('connection-status', { ...READER, status: 'reconnecting', error: 'Mất mạng' });
  await card.locator('.text-warn', { hasText: 'Mất mạng' }).waitFor();
  await card.getByText('Ngắt kết nối').waitFor();
  bench.io.emit('connection-status', { ...READER, status: 'waiting', username: 'tovelin' });
  await card.getByText('Đang chờ @tovelin lên sóng').waitFor();
  // Without exact the name could also match "Ngắt kết nối", since parts of names count and case is
  // ignored.
  await card.getByRole('button', { name: 'Kết nối', exact: true }).click();
  await until(() => bench.sent.some(({ route }) => route === '/api/connection/connect'));
  assert.deepEqual(bench.sent.at(-1)?.body, { username: 'tovelin' });

  // Another window enters another room while the caret still stands in the field.
  const name = card.getByLabel('Username TikTok');
  await name.click();
  bench.io.emit('connection-status', { ...READER, username: 'minh' });
  await card.getByText('Chưa kết nối').waitFor();
  // The caret alone does not protect the field: nothing has been typed, so the name from the other
  // window goes in. Once "lan" is typed, the next event leaves the field as it is.
  assert.equal(await name.inputValue(), 'minh');
  await name.fill('lan');
  bench.io.emit('connection-status', { ...READER, status: 'waiting', username: 'tovelin' });
  await card.getByText('Đang chờ @tovelin lên sóng').waitFor();
  assert.equal(await name.inputValue(), 'lan');

  await card.getByText('Đăng xuất TikTok').click();
  // The stronger words depend on the "waiting" status that was emitted last above.
  await page.getByText('NGẮT KẾT NỐI ngay').waitFor();
  await page.keyboard.press('Enter');
  await card.getByText('Đã đăng xuất. Bấm "Đăng nhập TikTok" để vào nick khác.').waitFor();
});

test('the login can be asked for again as soon as its window is gone', async () => {
  const button = page.getByRole('button', { name: 'Đăng nhập TikTok' });
  await button.click();
  await page.getByText('trang này tự nhận ra khi xong').waitFor();
  assert.equal(await button.isDisabled(), true);
  // This message ends the wait for the login, and the button must work again without a reload.
  await page.getByText('Chrome chưa chạy').waitFor();
  assert.equal(await button.isDisabled(), false);
});

test('the log shows each event as text, the newest first, and keeps a hundred', async () => {
  const send = (user: string, value: string | null) =>
    bench.io.emit('live-event', { type: 'gift', value, user, meta: { repeatCount: 5 } });
  // With the one below, 101 events meet a limit of 100: "Người 0" drops out and "Người 1" becomes
  // the last. The colon in the final pattern keeps "Người 10" from matching.
  for (let at = 0; at < 100; at++) send(`Người ${at}`, 'Hoa hồng');
  // Tags in a user name must appear as plain characters, and a gift without a value is called
  // "Quà".
  send('<b>Test</b>', null);
  const chips = page.locator('#the-nhat-ky [role=log] > *');
  await chips.first().getByText('<b>Test</b>: Quà tặng — Quà x5').waitFor();
  assert.equal(await chips.count(), 100);
  assert.match(await chips.last().innerText(), /Người 1: Quà tặng — Hoa hồng x5/);
});
