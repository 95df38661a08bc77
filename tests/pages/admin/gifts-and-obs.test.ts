/*
 * Tests the gift card and the OBS card on a small page of their own instead of the whole admin
 * page. Routes set up here answer with fixed gifts and an OBS state, and record what the page
 * writes. OBS state reaches the page both through socket events and through answers to GET
 * /api/obs, and some tests set one against the other. The page lives through all tests, so typed
 * values and the stored address carry over.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { openBench, type PageBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';

/**
 * Two gifts share the name "Yêu bạn" at prices of 1 and 1500, so a name alone cannot tell which
 * one was picked.
 */
const GIFTS = [
  { id: '1', name: 'TikTok', diamond_count: 1, image_url: null },
  { id: '2', name: 'Yêu bạn', diamond_count: 1, image_url: null },
  { id: '3', name: 'Thả tim cho tôi', diamond_count: 5, image_url: null, ten_khac: ['Heart Me'] },
  { id: '4', name: 'Yêu bạn', diamond_count: 1500, image_url: null },
];
const OBS = { bat: true, noi: true, loi: null, canhHienTai: 'Chính', danhSach: ['Chính', 'Nghỉ'] };

let bench: PageBench;
let page: Page;
/**
 * Later tests change the url in here. The routes spread this object anew for each answer, so the
 * page's next read brings the new address.
 */
const stored = { url: 'ws://[::1]:4460', coMatKhau: true };
let sent: Record<string, unknown>[] = [];
let refusal = false;

before(async () => {
  bench = await openBench('shared');
  const { app } = bench;
  app.get('/api/gifts', (_req, res) => void res.json(GIFTS));
  app.get('/api/obs', (_req, res) => void res.json({ ...OBS, ...stored }));
  // Reads pass on to the bench's other routes. A write is recorded before it is answered, so
  // refused ones stand in sent too.
  app.use((req, res, next) => {
    if (req.method === 'GET') return next();
    sent.push(req.body);
    if (refusal) res.status(400).json({ error: 'Địa chỉ phải bắt đầu bằng ws:// hoặc wss://' });
    else res.json({ ...OBS, ...stored });
  });
  // Object.assign puts the exports of the modules on window, where the tests can call functions
  // such as openGiftPicker and veDanhSachCanh through page.evaluate.
  const script = await bench.script(`
    import { openChannel } from './shared/lib/channel.ts';
    import * as gifts from './admin/cards/gifts.ts';
    import * as obs from './admin/cards/obs.ts';
    import * as scene from './admin/cards/obs-scene.ts';
    Object.assign(window, gifts, obs, scene);
    const channel = openChannel(), at = id => document.getElementById(id);
    gifts.startGifts(at('gifts'), channel);
    obs.startObs(at('obs'), at('scene'), channel);`);
  // The empty sections are what the cards draw into. Plain scripts run in document order, so the
  // shared ones are ready when the bundle at the end starts the cards.
  page = await bench.open(`<html lang="vi"><meta charset="utf-8">
    <link rel="stylesheet" href="/shared/theme.css"><link rel="stylesheet" href="/shared/utilities.css">
    <script src="/socket.io/socket.io.js"></script><script src="/shared/hop-thoai.js"></script>
    <script src="/shared/icon.js"></script><main class="page"><section class="card" id="obs"></section>
    <section class="card"><input id="rule-event-value"><div class="form-grid" id="scene"></div></section>
    <section class="card" id="gifts"></section></main>
    <script src="/shared/kho-qua.js"></script><script src="${script}"></script>`);
  await page.getByText('Đã kết nối').waitFor();
});
after(() => bench.close());
// The stored address and the page are not reset here, so the order of the tests matters.
beforeEach(() => {
  sent = [];
  refusal = false;
});

test('the combo test starts with the gift anyone can give and fires one event with the count', async () => {
  const card = page.locator('#gifts');
  // Gift 3 is the one chosen at the start, though it is neither the first in the list nor the
  // cheapest.
  await card.getByText('Thả tim cho tôi').waitFor();
  await card.getByLabel('Số lượng').fill('12000');
  // The sum uses the number as typed, 12000 × 5 = 60000. The limit of 9999 shows when the test is
  // fired.
  assert.equal(await card.locator('output').innerText(), '60.000');
  await card.getByText('Bắn thử', { exact: true }).click();
  await card.getByText('Đã bắn Thả tim cho tôi ×9999.').waitFor();
  const fired = { event_type: 'gift', event_value: 'Thả tim cho tôi', gift_id: '3', repeat_count: 9999 };
  assert.deepEqual(sent, [fired]);
});

test('a gift found by its price goes to the test with its own id; the rule form gets a name', async () => {
  await page.getByLabel('Món quà').click();
  await page.getByLabel('Tìm quà').fill('1500');
  // Only gift 4 costs 1500, so the search leaves a single "Yêu bạn"; with two of them the click
  // would fail.
  await page.getByRole('dialog').getByText('Yêu bạn').click();
  // An empty count is worth 1: the sum is 1 × 1500 and repeat_count becomes 1.
  await page.getByLabel('Số lượng').fill('');
  assert.equal(await page.locator('#gifts output').innerText(), '1.500');
  await page.evaluate('void openGiftPicker("rule")');
  await page.getByRole('dialog').getByText('TikTok', { exact: true }).click();
  assert.equal(await page.locator('#rule-event-value').inputValue(), 'TikTok');
  await page.getByText('Bắn thử', { exact: true }).click();
  await until(() => sent.length === 1);
  // Picking "TikTok" for the rule form must not touch the test card, which still fires gift 4.
  assert.deepEqual([sent[0]?.['gift_id'], sent[0]?.['repeat_count']], ['4', 1]);
});

test('saving the link keeps host and stored password, corrects the port and tells a refusal', async () => {
  const password = page.getByLabel('Mật khẩu WebSocket');
  assert.equal(await password.getAttribute('placeholder'), '••••••• (đã lưu — gõ để đổi)');
  await page.getByLabel('Cổng WebSocket').fill('70000');
  await page.getByText('Lưu & kết nối').click();
  await until(() => sent.length === 1);
  // 70000 is brought down to 65535, the highest port there is. The body has no matKhau because the
  // field was left alone, which lets the server keep the stored password.
  assert.deepEqual(sent[0], { url: 'ws://[::1]:65535', bat: true });

  refusal = true;
  await password.fill(' bí mật ');
  await page.getByText('Lưu & kết nối').click();
  await page.getByText('Địa chỉ phải bắt đầu bằng').waitFor();
  // The spaces at both ends are part of the password and must not be trimmed. After the refusal
  // the field still holds it, so it need not be typed again.
  assert.equal(sent[1]?.['matKhau'], ' bí mật ');
  assert.equal(await password.inputValue(), ' bí mật ');
});

test('the switch follows other pages, and a tick just made by the user stays', async () => {
  const box = page.getByLabel('Bật điều khiển OBS');
  bench.io.emit('obs-state', { ...OBS, bat: false, noi: false });
  await page.getByText('Đang tắt', { exact: true }).waitFor();
  assert.equal(await box.isChecked(), false);
  await box.check();
  // This event still says that the switch is off. It may bring its error text, but must not undo
  // the tick.
  bench.io.emit('obs-state', { ...OBS, bat: false, noi: false, loi: 'Sai mật khẩu' });
  await page.getByText('Sai mật khẩu').waitFor();
  assert.equal(await box.isChecked(), true);
  bench.io.emit('obs-state', OBS);
  await page.getByText('Đọc được 2 cảnh từ OBS.').waitFor();
});

test('back in this window, the address that another one stored replaces what was typed, nothing else does', async () => {
  const port = page.getByLabel('Cổng WebSocket');
  // Focus makes the page read /api/obs again. The wait is set up before the event and lasts until
  // the whole answer is in, so that the checks do not run too early.
  const comeBack = async () => {
    const answer = page.waitForResponse('**/api/obs');
    await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    await (await answer).finished();
  };
  await port.fill('4470');
  // The stored address is still the one the page knows, so the typed 4470 stays. Only after it
  // changes below does a return put 4461 in the field.
  await comeBack();
  assert.equal(await port.inputValue(), '4470');
  stored.url = 'ws://127.0.0.1:4461';
  await comeBack();
  await page.getByText('ws://127.0.0.1:').waitFor();
  assert.equal(await port.inputValue(), '4461');
});

test('an answer from before the scenes were read takes none of them away', async () => {
  const known = page.getByText('Cảnh đang chiếu: Chính · 3 cảnh');
  // Holds back one read of the page. While it hangs, an event brings three scenes, and then the
  // answer arrives with an empty list. Later reads go through, as the route serves a single
  // request.
  await page.route(
    '**/api/obs',
    async route => {
      bench.io.emit('obs-state', { ...OBS, danhSach: ['Chính', 'Game', 'Nghỉ'] });
      await known.waitFor();
      stored.url = 'ws://127.0.0.1:4462';
      await route.fulfill({ json: { ...OBS, ...stored, danhSach: [] } });
    },
    { times: 1 },
  );
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  // The new port is the sign that the late answer has been taken in; before that, the scene count
  // would prove nothing.
  await until(async () => (await page.getByLabel('Cổng WebSocket').inputValue()) === '4462');
  assert.equal(await known.count(), 1);
});

test('the rule form keeps a scene that OBS no longer has, and reads half-typed seconds', async () => {
  const scenes = page.getByLabel('Chuyển OBS sang cảnh');
  // "Cũ" is not among the scenes of OBS, yet it stays in the list, so that opening a rule does not
  // quietly change its scene. With an empty name there is nothing to keep and "Chính" is chosen.
  await page.evaluate('veDanhSachCanh("Cũ")');
  bench.io.emit('obs-state', { ...OBS, danhSach: ['Chính'] });
  await page.getByText('Đọc được 1 cảnh từ OBS.').waitFor();
  assert.deepEqual([await scenes.inputValue(), await scenes.innerText()], ['Cũ', 'Cũ\nChính']);
  await page.evaluate('veDanhSachCanh("")');
  assert.equal(await scenes.inputValue(), 'Chính');

  const seconds = page.locator('#rule-obs-giay');
  // An unfinished "2," must be left alone while the user types. The limit applies on leaving the
  // field: 700 becomes 600, while the slider stands at 120.
  await seconds.fill('2,');
  assert.equal(await seconds.inputValue(), '2,');
  await seconds.fill('700');
  await seconds.blur();
  assert.equal(await seconds.inputValue(), '600');
  assert.equal(await page.locator('#rule-obs-giay-keo').inputValue(), '120');
  // Zero is kept as 0 and shown as the default of 10 seconds.
  assert.equal(await page.evaluate('datGiayObs(0)'), 0);
  await page.getByText('10 giây (mặc định)').waitFor();
});
