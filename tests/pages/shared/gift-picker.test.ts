/*
 * Opens the gift picker in a browser page and compares what its promise yields with the clicks
 * made. `openPicker` starts it and leaves the promise on `window`; `picked` collects the result
 * after the test has finished or dismissed the dialog. The first two tests share a page, and the
 * last replaces it with one that lacks the theme and the search script.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import type {} from '../../../app/public/shared/kho-qua.ts';
import { openBench, type PageBench } from '../../support/page-bench.ts';

/**
 * The two gifts of one name merge when `gop` is set, so four rows show as three. The last name is
 * markup and has to appear as plain text.
 */
const GIFTS = [
  { id: '5655', name: 'Hoa Hồng', diamond_count: 1, image_url: '/no-such.png', ten_khac: ['Rose'] },
  { id: '7', name: 'Yêu bạn', diamond_count: 1, image_url: null },
  { id: '8', name: 'Yêu bạn', diamond_count: 199, image_url: null },
  { id: '9', name: '<img src=x onerror="window.hacked=1">', diamond_count: null, image_url: null },
];

let bench: PageBench;
let page: Page;

before(async () => {
  bench = await openBench('shared');
  page = await bench.open(`<link rel="stylesheet" href="/shared/theme.css"><button>Mở</button>
    <script src="/shared/tim-qua.js"></script><script src="/shared/kho-qua.js"></script>`);
});
after(() => bench.close());

const openPicker = (options: object) =>
  page.evaluate(
    given => {
      // Nothing is returned, so evaluate comes back while the picker is still open.
      Object.assign(window, { picked: KhoQua!.chon(given as never) });
    },
    { kho: GIFTS, ...options },
  );
/**
 * Evaluating a promise waits for it, so this call must come after the action that closes the
 * picker.
 */
const picked = () => page.evaluate('window.picked');
const tile = (name: string) => page.locator('.kq-o', { hasText: name });

test('many gifts: search, choose, take back an old pick, finish', async () => {
  // The old pick has no id and is matched through the other name 'Rose', whatever its capitals.
  // The first click on the tile therefore removes it.
  await openPicker({ daChon: [{ id: null, ten: 'rose' }], gop: true });
  assert.match(await page.locator('.dialog').innerText(), /3 quà — bấm để chọn \/ bỏ chọn/);
  assert.match((await tile('Hoa Hồng').getAttribute('class')) ?? '', /kq-chon/);
  await tile('Hoa Hồng').click();
  await page.keyboard.press('Tab');
  await page.getByLabel('Tìm quà').fill('199');
  // With 199 in the search the click picks id 8, the row of that price, rather than 7, although
  // the merged tile later shows 1–199.
  await tile('Yêu bạn').click();
  await page.getByLabel('Tìm quà').fill('');
  assert.match(await tile('Yêu bạn').innerText(), /1–199/);
  await tile('Hoa Hồng').click();
  assert.match(await page.locator('.dialog').innerText(), /Đã chọn 2 món/);
  await page.getByText('Xong').click();
  // The order is that of picking: Hoa Hồng was taken out and chosen again after Yêu bạn, so it
  // comes last.
  assert.deepEqual(await picked(), [
    { id: '8', ten: 'Yêu bạn' },
    { id: '5655', ten: 'Hoa Hồng' },
  ]);
});

test('one gift: a click chooses, Escape and a click beside the dialog give null', async () => {
  await openPicker({ nhieu: false });
  await tile('Hoa Hồng').click();
  assert.deepEqual(await picked(), [{ id: '5655', ten: 'Hoa Hồng' }]);
  await openPicker({ nhieu: false });
  await page.keyboard.press('Escape');
  assert.equal(await picked(), null);
  await openPicker({ kho: [] });
  assert.ok(await page.getByText('Kho quà trống.').isVisible());
  await page.mouse.click(5, 5);
  assert.equal(await picked(), null);
  // Had a tile inserted the name of gift 9 as HTML, its onerror handler would have set this flag.
  assert.equal(await page.evaluate('window.hacked'), undefined);
});

test('on a long page that loads nothing else the picker still lies over the window', async () => {
  page = await bench.open('<div style="height: 3000px"></div><script src="/shared/kho-qua.js"></script>');
  await openPicker({});
  // The box equals the window and not the 3000 px page, without a stylesheet linked by the page.
  assert.deepEqual(await page.locator('.vzl-lop-mo').boundingBox(), { x: 0, y: 0, width: 1400, height: 900 });
  await page.mouse.click(5, 5);
  assert.equal(await picked(), null);
});
