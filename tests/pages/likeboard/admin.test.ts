/*
 * Drives the real admin page in a browser against a running server, with likes sent through the
 * server's simulation route. All tests share one server and one page and build on each other: the
 * goal test counts from the zero that the reset before it leaves, and theme changes stay stored.
 * They must run in this order.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { toast } from '../../support/browser.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';
import { tell } from './board-page.ts';

const { server, browser } = await startServerAndBrowser();
/**
 * Without the clipboard permissions the copy test could not read back what the button wrote.
 */
const page = await browser.newPage({
  viewport: { width: 1400, height: 900 },
  permissions: ['clipboard-read', 'clipboard-write'],
});
await page.goto(`${server.url}/likeboard-admin/`);
// A marked theme button shows that the stored settings have arrived, so no test clicks before
// that.
await page.waitForSelector('.btn-theme.is-active');

const like = (user: string, likeCount: number) =>
  server.call('POST /api/gia-lap/su-kien', { type: 'like', user, value: 0, meta: { likeCount } });
const shows = (selector: string, text: string) =>
  until(async () => (await page.textContent(selector)) === text);
const stored = async () => (await server.call('GET /api/likeboard')).data.config;

test('the ranking shows names as text under a crown, and a reset asks first', async () => {
  await like('Lan', 5);
  await like('<b>Minh</b>', 1200);
  await shows('#total-likes', '1.205');
  assert.deepEqual(await page.locator('.tt-rank').allTextContents(), ['👑<b>Minh</b>1.200', '🥈Lan5']);
  assert.equal(await page.locator('.is-top .rank-frame').count(), 1);
  await page.click('#btn-reset');
  await page.getByRole('button', { name: 'Huỷ' }).click();
  // One more like after the cancelled reset gives 1206, which proves that the 1205 were kept. The
  // cancelled dialog alone would not show it.
  await like('Lan', 1);
  await shows('#total-likes', '1.206');
  await page.click('#btn-reset');
  await page.getByRole('button', { name: 'Xoá', exact: true }).click();
  await page.getByText('Chưa có ai thả tim trong phiên này.').waitFor();
});

test('a manual goal starts from the automatic one, and no update costs a keystroke', async () => {
  const field = page.locator('#goal-input');
  assert.deepEqual([await field.isDisabled(), await field.inputValue()], [true, '100']);
  await page.click('[data-field="goal"][data-mode="manual"]');
  await shows('#goal-hint', 'Đạt xong sẽ tự nhân lên mốc kế tiếp (200 tim…).');
  // Typed but not yet confirmed. The like that follows makes the page update, and the 3 has to
  // survive that.
  await field.fill('3');
  await like('Lan', 7);
  await shows('#total-likes', '7');
  assert.equal(await field.inputValue(), '3');
  await field.press('Enter');
  // 3 is taken as 10. The goal text shows it at once, but the field takes the new value only after
  // it has lost the focus, hence the blur.
  await shows('#goal-text', 'Mục tiêu: 10 tim');
  await field.blur();
  await until(async () => (await field.inputValue()) === '10');
});

test('two changes in a row both hold, and the preview wears the theme', async () => {
  // Both clicks happen in one go inside the page, with no time for the first save to return. If
  // the second were built on the old settings, it would undo the first.
  await page.evaluate(() => {
    for (const button of document.querySelectorAll<HTMLElement>(
      '.btn-theme[data-theme="hong"], [data-field="burst"][data-mode="manual"]',
    ))
      button.click();
  });
  await shows('#burst-hint', 'Ai tap liền mạch đủ số này sẽ được lên khung.');
  await page.frameLocator('#lp-khung').locator('html[data-theme="hong"] #board').waitFor();
  const { theme, burstMode } = await stored();
  assert.deepEqual([theme, burstMode], ['hong', 'manual']);
});

test('a save that fails says so and changes nothing', async () => {
  // Only the first save is cut off. The comparison below reads the settings straight from the
  // server, past the page, so it shows what was really kept.
  await page.route('**/api/likeboard/config', route => route.abort(), { times: 1 });
  await page.click('.btn-theme[data-theme="hoangkim"]');
  await toast(page, 'Không lưu được cấu hình').waitFor();
  assert.equal(await page.getAttribute('.btn-theme.is-active', 'data-theme'), (await stored()).theme);
});

test('the badge tells whether the room is live', async () => {
  for (const [status, text] of [
    ['connected', 'Đang LIVE: @abc'],
    ['waiting', 'Chưa LIVE'],
  ]) {
    await tell(page, 'connection-status', { status, username: 'abc' });
    assert.equal(await page.textContent('#status-badge'), text);
  }
});

test('the address is copied, and a copy that failed is not called one', async () => {
  await page.click('#btn-copy');
  await until(() =>
    page.evaluate(`navigator.clipboard.readText().then(text => text.endsWith('/morvantine/lopphu.live'))`),
  );
  await page.waitForSelector('#btn-copy svg');
  // Takes away both ways to copy, as the page could fall back from one to the other. The closing 0
  // is there because evaluate would otherwise get a function as its result and call it.
  await page.evaluate(
    'navigator.clipboard.writeText = () => Promise.reject(); document.execCommand = () => false; 0',
  );
  await page.click('#btn-copy');
  await toast(page, 'Trình duyệt không cho chép').waitFor();
  assert.equal(await page.textContent('#btn-copy'), 'Sao chép');
});
