// The wheel's section of the advanced-features page, over the real server.
import assert from 'node:assert/strict';
import { afterEach, beforeEach, test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { cauHinhMacDinh } from '../../../app/server/wheel/config.ts';
import type { WheelState } from '../../../app/types/wheel.ts';
import { toast } from '../../support/browser.ts';
import { surely } from '../../support/requests.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';

const { server, browser } = await startServerAndBrowser();
const call = surely(server.call);

let page: Page;
beforeEach(async () => {
  // One server serves all tests of the file, so the settings that an earlier test stored have to
  // be put back before the page loads them.
  await call('POST /api/vong-quay/config', cauHinhMacDinh());
  await call('POST /api/vong-quay/ket-thuc');
  page = await browser.newPage({ viewport: { width: 1500, height: 1000 } });
  await page.route(/^https:/, route => route.abort());
  // The previews animate without a pause, which starves the page on a loaded machine.
  await page.route('**/morvantine/**', route => route.fulfill({ contentType: 'text/html', body: '' }));
  // The clock has to be replaced before goto, so that the page's scripts meet it from their first
  // timer on.
  await page.clock.install();
  await page.goto(`${server.url}/vong-quay-admin`);
  await page.waitForSelector('.vq-luat');
});
afterEach(() => page.close());

/**
 * Asks the server rather than the page, so that an assertion proves a change was saved and not
 * merely painted.
 */
const stored = async () => (await call<WheelState>('GET /api/vong-quay')).config;
/**
 * Slots are counted from 1 here, as a person would: slot(1) is nth(0).
 */
const slot = (number: number) => page.locator('#vq-o input').nth(number - 1);

test('typed slots outlive a state and a change of set, and stay in their own set', async () => {
  // From here on the page's timers do not fire, so whatever the page puts off is still pending
  // when the state arrives and the set changes.
  await page.clock.pauseAt(Date.now() + 10_000);
  await slot(1).fill('Một');
  await page.keyboard.press('Tab');
  await call('POST /api/vong-quay/tam-dung', { tamDung: true });
  await page.waitForSelector('#vq-tam-dung:text("Tiếp tục")');
  assert.equal(await slot(1).inputValue(), 'Một');

  // A dispatched event moves no focus and waits for no checks, unlike a real click. The button at
  // index 2 belongs to set 3.
  await page.locator('#vq-bo button').nth(2).dispatchEvent('click');
  await slot(2).fill('Hai');
  await until(async () => (await stored()).cauHinhDang === 3);
  // The server moves on to set 4 just after "Hai" was typed into set 3. The text must be saved
  // under the set it was typed in.
  await call('POST /api/vong-quay/config', { cauHinhDang: 4 });
  await until(async () => (await stored()).cauHinh[2]!.o.length > 0);
  const [first, , third, fourth] = (await stored()).cauHinh.map(set => set.o);
  // Only slot 2 of set 3 was filled, so its first slot is stored as an empty text; set 4 stays
  // empty, in the store and on the page.
  assert.deepEqual([first![0], third, fourth, await slot(2).inputValue()], ['Một', ['', 'Hai'], [], '']);
});

test('the bulk edit refuses one line and drops empty ones; a hand spin turns the result', async () => {
  await page.locator('#vq-bo button').nth(4).click();
  await page.click('#vq-bat-dau');
  await toast(page, 'Cấu hình 5 cần ít nhất 2 ô có chữ.').waitFor();
  await slot(2).fill('B');
  await page.click('#vq-hang-loat');
  // Slot 1 is still empty and keeps its line, so the slots '' and 'B' read as '\nB'. That is one
  // line with text, which the save refuses.
  assert.equal(await page.inputValue('#vq-hl-chu'), '\nB');
  await page.click('#vq-hl-luu');
  await toast(page, 'Cần ít nhất 2 dòng').waitFor();
  // The spaces around a line go and the empty line is dropped, but equal lines both count: two
  // slots '<i>B' remain, enough for a spin. Their markup must show as text.
  await page.fill('#vq-hl-chu', ' <i>B \n\n<i>B');
  await page.click('#vq-hl-luu');
  await page.click('#vq-bat-dau');
  await page.waitForSelector('#vq-lich-su > div:has-text("Bấm trong app") b:text-is("<i>B")');
  assert.deepEqual((await stored()).cauHinh[4]!.o, ['<i>B', '<i>B']);
});

test('coins are read as the page writes them, and what is no number changes nothing', async () => {
  const [from, to] = ['Từ', 'Đến'].map(label => page.getByLabel(label, { exact: true })) as [
    Locator,
    Locator,
  ];
  // A dot groups thousands here, so '1.000' is 1000 and not 1. This field gets no Enter: leaving
  // it for the next one is enough to save it.
  await from.fill('1.000');
  await to.fill('29.999');
  await to.press('Enter');
  await until(async () => (await stored()).kichHoat[0]!.den === 29_999);
  await to.fill('10-99');
  await to.press('Enter');
  await toast(page, '“10-99” không phải là một số nguyên').waitFor();
  const { tu, den } = (await stored()).kichHoat[0]!;
  // The refused text is replaced by the stored number, which the field writes without a dot.
  assert.deepEqual([tu, den, await to.inputValue()], [1000, 29_999, '29999']);

  // On a phone, too, they can be read.
  await page.setViewportSize({ width: 375, height: 812 });
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setTouchEmulationEnabled', { enabled: true });
  // Makes sure that the emulation took hold; otherwise the widths would be measured with the
  // styles for a mouse.
  assert.ok(await page.evaluate(() => matchMedia('(pointer: coarse)').matches));
  // A scrollWidth above the clientWidth would mean that part of the number is cut off.
  for (const field of [from, to]) assert.ok(await field.evaluate(el => el.scrollWidth <= el.clientWidth));
});

test('quick changes of a rule keep each other, and a failed one is taken back', async () => {
  const answers = Promise.withResolvers<void>();
  // Holds each save before it reaches the server, so three changes are made with no answer in
  // between. If each were built on the last answer alone, the later ones would undo the earlier.
  await page.route('**/api/vong-quay/config', route => answers.promise.then(() => route.continue()));
  await page.getByLabel('Đến', { exact: true }).fill('5');
  await page.getByLabel('Mỗi món một lượt').check();
  await page.click('.vq-bat');
  answers.resolve();
  await until(async () => !(await stored()).kichHoat[0]!.bat);
  const { den, moiMon } = (await stored()).kichHoat[0]!;
  // The default rule starts at 30 coins, so an end of 5 is stored as 30, and the field then
  // follows the stored value.
  assert.deepEqual([den, moiMon], [30, true]);
  await until(async () => (await page.getByLabel('Đến', { exact: true }).inputValue()) === '30');

  // Playwright asks the route added last first, so this one wins over the route above and the save
  // fails. The button must go back to the text it had before the click.
  await page.route('**/api/vong-quay/config', route => route.abort());
  await page.click('.vq-bat');
  await toast(page, 'Không lưu được cài đặt vòng quay').waitFor();
  assert.equal(await page.textContent('.vq-bat'), 'Tắt');
});

test('a rule that another window adds during a save outlives the next change', async () => {
  const late = Promise.withResolvers<void>();
  // Only the page's first save is held; the call below does not go through the page and is not
  // caught by the route.
  await page.route('**/api/vong-quay/config', route => late.promise.then(() => route.continue()), {
    times: 1,
  });
  await page.click('#vq-them-gia');
  const { kichHoat } = await stored();
  await call('POST /api/vong-quay/config', { kichHoat: [...kichHoat, { loai: 'gia', tu: 7 }] });
  late.resolve();
  // The list was read while the page's save was held, so the two more are the page's rule and the
  // other window's. A save that replaced the whole list would leave only one more.
  await until(async () => (await stored()).kichHoat.length === kichHoat.length + 2);
});

test('an answer that comes after a newer state does not bring the older one back', async () => {
  const late = Promise.withResolvers<void>();
  await page.route('**/api/vong-quay/config', async route => {
    // The request itself goes through at once and only its answer waits, so the server has already
    // stored 'trai' when the newer state is made.
    const response = await route.fetch();
    await late.promise;
    await route.fulfill({ response });
  });
  await page.click('#vq-kim [value=trai]');
  await until(async () => (await stored()).kim === 'trai');
  await call('POST /api/vong-quay/config', { kim: 'phai', giayKetQua: 9 });
  // The 9 proves that the newer state has reached the page before the old answer is let go.
  await until(async () => (await page.inputValue('#vq-giay')) === '9');
  late.resolve();
  await page.waitForSelector('#vq-kim [value=phai].dang-chon');
  assert.equal(await page.inputValue('#vq-giay'), '9');
});

test('a picked gift spins for real and test gifts, and is suggested by the gift picker', async () => {
  await page.click('#vq-them-qua');
  await page.fill('#vq-kho-tim', '1');
  await page.locator('#vq-kho-luoi button').first().click();
  // Index 0 is the rule from the default settings, so the picked gift makes the rule at index 1.
  const { giftId, ten } = await until(async () => (await stored()).kichHoat[1]);
  // This event carries the gift's id, the next one only its name; both have to find the rule.
  await call('POST /api/gia-lap/su-kien', { type: 'gift', user: 'Linh', value: ten, meta: { giftId } });
  await call('POST /api/connection/test', { event_type: 'gift', event_value: ten });
  for (const who of ['Linh', 'Test'])
    await page.locator('#vq-lich-su').getByText(`${who} · ${ten}`).waitFor();

  // Not awaited yet: the promise settles only when a gift is chosen, which the clicks below do.
  const picked = page.evaluate('new Promise(chonQua => LopPhuAdmin.moKhoQua({ chonQua }))');
  // The default rule covers a range of prices and names no single gift, so its suggestion cannot
  // be pressed.
  await page.locator('.lp-goi-y:disabled', { hasText: 'Quà 30–98 xu · quay bộ 1' }).waitFor();
  await page.locator('.lp-goi-y', { hasText: '1 xu · quay bộ 1' }).click();
  assert.partialDeepStrictEqual(await picked, { giftId, nhan: 'Quay thưởng' });
});

test('an imported settings file brings its wheel to the open page', async () => {
  await call('POST /api/vong-quay/config', { giayKetQua: 9 });
  // Exported between the two changes, the file holds the 9 but not 'trai', so the import has to
  // move the needle back and keep the 9.
  const file = await call('GET /api/settings/export?parts=likeboard');
  await page.click('#vq-kim [value=trai]');
  await until(async () => (await stored()).kim === 'trai');
  await call('POST /api/settings/import', file);
  await page.waitForSelector('#vq-kim [value=tren].dang-chon');
  assert.equal(await page.inputValue('#vq-giay'), '9');
});
