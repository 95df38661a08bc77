/*
 * Drives the admin panel for the cards in a real browser and checks each change both on the page
 * and in what the server stores. One page and one server serve all tests, which run in order and
 * build on each other: the edits to the first card stay, and the last test counts on three cards
 * being there. New states are pushed from the test process while the page is busy, to show that a
 * redraw loses no input. The helpers wait for a result instead of sleeping.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { HonourCard } from '../../../app/types/honour.ts';
import { toast } from '../../support/browser.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';

const { server, browser } = await startServerAndBrowser();
const page = await browser.newPage({
  viewport: { width: 1400, height: 1400 },
  permissions: ['clipboard-read', 'clipboard-write'],
});
// Overlay addresses get an empty document, so anything the panel loads from there stays blank and
// the tests deal with the panel alone.
await page.route('**/morvantine/**', route => route.fulfill({ contentType: 'text/html', body: '' }));
await page.goto(`${server.url}/likeboard-admin/#vinhdanh`);

const list = page.locator('#vd-ds');
const row = (id: string) => list.locator(`[data-id="${id}"]`);
/**
 * The exact match matters: 'Xoá' is also the beginning of 'Xoá thẻ', and both buttons are pressed
 * in the last test.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const cards = async (): Promise<HonourCard[]> => (await server.call('GET /api/vinh-danh')).data.the;
/**
 * Only the first card is compared, and only in the fields given. It is the server's answer that
 * counts, not what the panel shows.
 */
const isStored = (fields: Partial<HonourCard>) =>
  until(async () => {
    const [card] = await cards();
    return Object.entries(fields).every(([name, value]) => card?.[name as keyof HonourCard] === value);
  });

let nudges = 0;
/** Lets a state arrive, and waits until it is drawn. */
async function stateArrives(): Promise<void> {
  // The counter makes every name new, so the wait cannot be satisfied by an earlier state. The
  // third card is renamed because the tests edit the others.
  const ten = `Thẻ ba ${++nudges}`;
  await server.call('POST /api/vinh-danh/config', { the: { id: 'top3', ten } });
  await row('top3').getByText(ten).waitFor();
}

test('the rows tell who stands on each card', async () => {
  const meta = { uniqueId: 'an', diamonds: 1200 };
  await server.call('POST /api/gia-lap/su-kien', { type: 'gift', user: '<i>An</i>', value: 'Hoa', meta });
  await row('top1').getByText('<i>An</i> · 1.200 xu').waitFor();
  await row('top2').getByText('Chưa có ai đủ hạng 2').waitFor();
});

test('states cost no keystroke, click or drag', async () => {
  const name = list.getByLabel('Tên thẻ');
  // The server stores the name without its trailing space, but the field must keep it. If the
  // arriving state rewrote the field, the typing below would end in 'Vuaquà'.
  await name.fill('Vua ');
  await isStored({ ten: 'Vua' });
  await stateArrives();
  await page.keyboard.type('quà');
  await button('Tên bên phải').hover();
  // A click needs press and release on the same element. A redraw that replaced the button in
  // between would swallow it.
  await page.mouse.down();
  await stateArrives();
  await page.mouse.up();
  await isStored({ ten: 'Vua quà', boCuc: 'ngang' });

  const { x, y, width, height } = (await list.getByLabel('Cỡ').boundingBox())!;
  await page.mouse.move(x + width * 0.3, y + height / 2);
  await page.mouse.down();
  // The drag ends 20 pixels past the slider's right end, which pins it to its maximum of 250. The
  // label follows at once, while the server still holds 100 until the button is released.
  await page.mouse.move(x + width + 20, y + height / 2, { steps: 3 });
  await stateArrives();
  assert.deepEqual([await list.locator('output').textContent(), (await cards())[0]?.co], ['250%', 100]);
  await page.mouse.up();
  await isStored({ co: 250 });
});

test('the editor shows the rows that its choices need', async () => {
  await list.getByLabel('Hạng').selectOption('Top 5');
  await button('Bằng tay').click();
  await row('top1').getByText('Chưa gõ @ID').waitFor();
  // The id is stored without its @ and in lower case, as 'binh'.
  await list.getByLabel('@ID TikTok').fill('@Binh');
  await list.getByLabel('Dưới tên', { exact: true }).selectOption('Chữ');
  await list.getByPlaceholder('KING').fill('VUA');
  await list.getByTitle('Hoàng gia · Bạc Sapphire').click();
  await isStored({
    hang: 5,
    cheDo: 'tay',
    tiktokId: 'binh',
    duoi: 'nhan',
    nhan: 'VUA',
    khung: 'hoang-gia-2',
  });
  // The wait for hidden is also met when the row is not in the document at all.
  for (const gone of ['Kiểu khung', 'Xếp theo xu']) await list.getByText(gone).waitFor({ state: 'hidden' });
});

test('a save that fails says so and takes the control back', async () => {
  // The route drops a single request, so the switch flips, the save fails and the card must show
  // as on again.
  await page.route('**/api/vinh-danh/config', route => route.abort(), { times: 1 });
  await row('top2').getByRole('switch').click();
  await toast(page, 'Không lưu được').waitFor();
  assert.equal(await row('top2').getByRole('switch').isChecked(), true);
});

test('a late answer does not bring back an older state', async () => {
  await page.route(
    '**/api/vinh-danh/config',
    async route => {
      // The server handles the save here, but its answer is held back until a newer state has been
      // drawn. The listener is added after that state, so the class marks the late answer's
      // arrival and not the state's.
      const response = await route.fetch();
      await stateArrives();
      await page.evaluate(() =>
        addEventListener('vinh-danh-ve', () => document.body.classList.add('answered'), { once: true }),
      );
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  await row('top2').getByRole('switch').click();
  await page.locator('body.answered').waitFor();
  assert.equal(await row('top3').locator('.vd-mo > b').textContent(), `Thẻ ba ${nudges}`);
});

test('a closed editor stays closed', async () => {
  await row('top1').locator('.vd-mo').click();
  await stateArrives();
  // Counting without a wait is enough, as stateArrives returns once the new state is drawn.
  assert.equal(await list.locator('.vd-sua').count(), 0);
});

test('an address is called copied only when it was', async () => {
  await row('top2').getByText('URL riêng').click();
  await toast(page, 'Đã chép URL riêng của thẻ').waitFor();
  assert.equal(
    await page.evaluate(() => navigator.clipboard.readText()),
    `${server.url}/morvantine/vinhdanh.live?the=top2`,
  );
  // Both ways of copying are made to fail: the clipboard call rejects and the older command
  // reports false. The panel may then show the refusal, but not the message of success.
  await page.evaluate(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('refused'));
    document.execCommand = () => false;
  });
  await page.click('#vd-copy');
  await toast(page, 'Trình duyệt không cho chép').waitFor();
  assert.equal(await toast(page, 'Đã chép URL lớp Phủ').count(), 0);
});

test('a new card opens, a ninth is refused, and deleting asks first', async () => {
  for (let count = 4; count <= 8; count++) {
    await page.click('#vd-them');
    await list.locator('.dang-mo .vd-mo').getByText(`Thẻ ${count}`).waitFor();
  }
  await button('Xoá thẻ').click();
  // Cancelling must leave the eighth card in place, which the refusal of a ninth then confirms.
  await button('Huỷ').click();
  await page.click('#vd-them');
  await toast(page, 'Tối đa 8 thẻ').waitFor();
  await button('Xoá thẻ').click();
  await button('Xoá').click();
  await until(async () => (await list.locator('.vd-dong').count()) === 7);
  assert.equal(await list.locator('.vd-sua').count(), 0);
});
