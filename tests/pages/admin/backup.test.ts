/*
 * Drives the admin page in a browser through saving the set-up as a JSON file and reading such a
 * file back in. One bench, one page and one stored rule serve all three tests, which must run in
 * order: the first leaves the downloaded bytes in a shared buffer and the second feeds them back.
 * Results are checked both on the page and in the rule store.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { triggerRules } from '../../../app/server/store/index.ts';
import { type AdminBench, openAdminBench } from '../../support/admin-page.ts';
import { toast } from '../../support/browser.ts';
import { until } from '../../support/until.ts';

let bench: AdminBench;
let page: Page;
let exported: Buffer;

before(async () => {
  bench = await openAdminBench();
  // Stored before the page opens, so that the export dialog has one rule to count.
  triggerRules.create({ name: 'Cảnh quà', event_type: 'gift', hanh_dong: 'obs_canh', obs_canh: 'Quà' });
  page = await bench.open('/admin/');
});
after(() => bench.close());

const choose = (name: string, buffer: Buffer) =>
  page.locator('#file-thiet-lap').setInputFiles({ name, mimeType: 'application/json', buffer });

test('the chosen parts are saved as a file that is named after them', async () => {
  await page.getByText('Xuất file JSON…').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByText('1 luật').waitFor();
  const boxes = await dialog.getByRole('checkbox').all();
  for (const box of boxes) await box.uncheck();
  await dialog.getByText('Chọn ít nhất một phần.').waitFor();
  const save = dialog.getByRole('button', { name: 'Xuất file' });
  assert.equal(await save.isDisabled(), true);
  await boxes[0]!.check();
  await boxes[3]!.check();
  // The wait for the download starts before the click, as an event that fires before anyone
  // listens is lost.
  const [download] = await Promise.all([page.waitForEvent('download'), save.click()]);
  assert.match(download.suggestedFilename(), /^vzl-triggers-settings-\d{4}-\d\d-\d\d\.json$/);
  exported = readFileSync(await download.path());
  assert.deepEqual(JSON.parse(exported.toString()).parts, ['triggers', 'settings']);
});

test('a file is taken in after a warning, the same file as often as it is chosen', async () => {
  const [rule] = triggerRules.list();
  // The first round backs out with Escape and the second accepts with Enter. Both choose the same
  // file, so the warning has to come up twice.
  for (const answer of ['Escape', 'Enter']) {
    await choose('thiet-lap.json', exported);
    await page.getByText('LƯU Ý: toàn bộ luật kích hoạt đang có sẽ bị thay thế.').waitFor();
    await page.keyboard.press(answer);
  }
  await toast(page, 'Đã nhập xong.').waitFor();
  const rules = triggerRules.list();
  assert.deepEqual(
    rules.map(({ name, obs_canh }) => [name, obs_canh]),
    [['Cảnh quà', 'Quà']],
  );
  // An import replaces the rules: name and scene are equal, but the row has a new id, which the
  // page's own list must pick up too.
  assert.notEqual(rules[0]?.id, rule?.id);
  await until(() => page.evaluate(`rulesCache[0]?.id === ${rules[0]?.id}`));
});

test('what is no set-up file is refused before anything changes', async () => {
  // "{" is not JSON at all; the next file parses but names another app. Neither may open the
  // warning dialog.
  await choose('ảnh.json', Buffer.from('{'));
  await toast(page, 'File không phải JSON hợp lệ.').waitFor();
  await choose('khác.json', Buffer.from('{"app":"Khác"}'));
  await toast(page, 'File này không phải cài đặt của Velmora.').waitFor();
  assert.equal(await page.getByRole('dialog').count(), 0);
});
