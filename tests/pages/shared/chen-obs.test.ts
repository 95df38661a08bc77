import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { tenNguon } from '../../../app/public/shared/lib/obs-source-name.ts';
import { replyWithError } from '../../../app/server/core/http.ts';
import * as obs from '../../../app/server/obs/index.ts';
import { createObsRouter } from '../../../app/server/routes/obs.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { openBench } from '../../support/page-bench.ts';

/**
 * An empty name means that the address gets none, as with a broken percent code or a page that is
 * no overlay.
 */
const NAMES = {
  '/morvantine/lopphu.live': 'VZL Lớp phủ',
  '/morvantine/hieuung1.live': 'VZL Phát Video hieuung1',
  '/overlay.live': 'VZL overlay',
  '/morvantine/vinhdanh.live?the=3': 'VZL Khung vinh danh',
  '/morvantine/vinhdanh.live?id=4&khung=2': 'VZL Khung vinh danh 2',
  '/morvantine/constructor.live': 'VZL Phát Video constructor',
  '/morvantine/qu%C3%A0.live': 'VZL Phát Video quà',
  '/morvantine/%E0.live': '',
  '/deck/pad.html': '',
  '/.live': '',
};

test('the source name follows from the address', () => {
  for (const [path, name] of Object.entries(NAMES)) assert.equal(tenNguon(`http://a${path}`), name, path);
  assert.equal(tenNguon('Đang tải…'), '');
});

test('one press puts the address of a field into OBS, or tells how to set OBS up', async () => {
  const fake = await FakeObs.start({ password: 'bí mật' });
  // The scene's name holds markup on purpose. It has to come out as text, tags included, in the
  // messages compared below.
  fake.scenes.set('<b>Chính</b>', []);
  fake.putOnAir('<b>Chính</b>');
  const bench = await openBench('shared');
  bench.app.use('/api/obs', createObsRouter(), replyWithError);
  after(async () => {
    obs.ngat();
    await bench.close();
    await fake.stop();
  });
  obs.luuCauHinh({ url: fake.url, bat: true });

  const address = `${bench.url}/morvantine/lopphu.live`;
  // One button is expected in all. The pad page, the editable field, the other site and the last
  // address get none, and loading the script twice must not double it.
  const page = await bench.open(`<link rel="stylesheet" href="/shared/theme.css">
    <div><div class="row"><input id="late" readonly value="Đang tải…"><button>Sao chép</button></div></div>
    <input readonly value="${bench.url}/deck/pad.html"><input value="${address}">
    <input readonly value="https://site.example/idol.live"><input readonly value="${bench.url}/idol.live">
    <script src="/shared/chen-obs.js"></script><script src="/shared/chen-obs.js?v=2"></script>`);
  // Setting a value from script fires no input event, so the button has to come without one.
  await page.evaluate(value => {
    document.querySelector<HTMLInputElement>('#late')!.value = value;
  }, address);

  const button = page.locator('button.chen-obs');
  const box = page.locator('.row + .chen-obs-hop');
  await button.click();
  await box.getByText('⚠ OBS đang bật mật khẩu WebSocket mà ở đây chưa nhập.').waitFor();
  assert.equal(await button.textContent(), 'Chèn vào OBS');
  assert.equal(await box.locator('li').count(), 3);

  await box.locator('input').fill('bí mật');
  await box.getByText('Lưu & chèn lại').click();
  await page.locator('.chen-obs-hop.ok').waitFor();
  const done =
    'nguồn VZL Lớp phủ vào cảnh <b>Chính</b> — 1080×1920, phủ kín màn hình 1080×1920, nằm trên cùng.';
  assert.equal(await box.textContent(), `✓ Đã chèn ${done}`);
  await button.click();
  await box.getByText('cập nhật').waitFor();
  assert.equal(await box.textContent(), `✓ Đã cập nhật ${done}`);
  assert.deepEqual(fake.inputs.get('VZL Lớp phủ')?.['url'], address);
  // The button stands directly after the copy button, in the same row.
  assert.equal(await page.locator('button + button.chen-obs').count(), 1);
});
