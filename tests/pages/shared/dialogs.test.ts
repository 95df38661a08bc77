/*
 * Drives toasts and yes/no questions in a browser page, then the notice about changes that a full
 * disk did not keep. The earlier tests share one page, so whatever a test opens there is closed
 * again before the next begins. An answer travels from the promise of hoiDialog into a data
 * attribute on the body, and `answered` reads it from there. The last test opens a page of its
 * own, because it needs two separate scripts in one document.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { UNSTORED_MARK } from '../../../app/common/unstored-mark.ts';
import type {} from '../../../app/public/shared/globals.d.ts';
import { openBench, type PageBench } from '../../support/page-bench.ts';

let bench: PageBench;
let page: Page;

before(async () => {
  bench = await openBench('shared');
  page = await bench.open(`<link rel="stylesheet" href="/shared/theme.css"><button id="before">Xoá</button>
    <script src="/shared/hop-thoai.js"></script>`);
});
after(() => bench.close());

/** Opens a question and keeps its answer under a name. */
const ask = (name: string, ...args: Parameters<NonNullable<typeof hoiDialog>>) =>
  page.evaluate(
    ([key, question]) => {
      // The promise is deliberately not returned: page.evaluate would wait for it, and the test
      // could never go on to press the key that answers.
      hoiDialog!(...question).then(answer => document.body.setAttribute(`data-${key}`, String(answer)));
    },
    [name, args] as const,
  );

async function answered(name: string): Promise<boolean> {
  // The selector matches once the attribute exists, so getAttribute waits for the answer instead
  // of reading too early. A name used twice on the page would find the old answer.
  const body = page.locator(`body[data-${name}]`);
  return (await body.getAttribute(`data-${name}`)) === 'true';
}

test('toasts stack, show any value as text and close after their own time or on a click', async () => {
  await page.clock.install();
  await page.evaluate(() => {
    thongBao!('<b>Đã lưu</b>\nhai dòng');
    thongBao!(42, 'loi');
    thongBao!('Xong', 'xong');
    thongBao!(null);
  });
  const texts = () => page.locator('#kho-thong-bao > *').allInnerTexts();
  assert.deepEqual(await texts(), ['<b>Đã lưu</b>\nhai dòng', '42', 'Xong', 'null']);
  await page.getByText('Xong').click();
  assert.deepEqual(await texts(), ['<b>Đã lưu</b>\nhai dòng', '42', 'null']);
  // All four toasts began at about the same moment. By 4600 ms the plain ones have gone while the
  // 'loi' one stays; it goes within the next 4500 ms, so it lives longer.
  await page.clock.runFor(4600);
  assert.deepEqual(await texts(), ['42']);
  await page.clock.runFor(4500);
  assert.deepEqual(await texts(), []);
  // Later tests use this same page and need its timers to run by themselves again.
  await page.clock.resume();
});

test('every way to answer a question', async () => {
  const ways: [string, () => Promise<unknown>, boolean][] = [
    ['enter', () => page.keyboard.press('Enter'), true],
    ['escape', () => page.keyboard.press('Escape'), false],
    ['confirm', () => page.getByText('Đồng ý').click(), true],
    ['cancel', () => page.getByText('Huỷ').click(), false],
    ['beside', () => page.mouse.click(5, 5), false],
    ['enter-on-cancel', () => page.keyboard.press('Tab').then(() => page.keyboard.press('Enter')), false],
  ];
  for (const [name, act, expected] of ways) {
    await ask(name, 'Chắc chưa?');
    // A click on the question's own text must leave it open, unlike the click beside it. The focus
    // is then put on the confirm button, so that each way starts from the same place and one Tab
    // leads to cancel.
    await page.locator('.dialog-text').click();
    await page.getByText('Đồng ý').focus();
    await act();
    assert.equal(await answered(name), expected, name);
    assert.equal(await page.locator('.vzl-lop-mo').count(), 0, name);
  }
});

test('a key that opens a question, and a key held down, do not answer it', async () => {
  await page.evaluate(() => {
    const open = (event: KeyboardEvent) => {
      if (event.key === 'Enter') {
        // Removed at the first Enter, or the repeated keydown further down would open a second
        // question.
        document.removeEventListener('keydown', open);
        hoiDialog!('Xoá?', 'Xoá', true).then(answer =>
          document.body.setAttribute('data-held', String(answer)),
        );
      }
    };
    document.addEventListener('keydown', open);
  });
  await page.keyboard.down('Enter');
  // A second down without an up in between reaches the page as a repeat of the held key. Neither
  // it nor the keydown that opened the question may answer; a fresh press after the release does.
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  assert.equal(await page.locator('.vzl-lop-mo').count(), 1);
  await page.keyboard.press('Enter');
  assert.equal(await answered('held'), true);
});

test('only the question opened last hears keys; the one below hears them again afterwards', async () => {
  await ask('covered', 'Xoá video?', 'Xoá', true);
  await ask('reminder', 'Cập nhật ngay?');
  // Enter goes to the reminder alone. Had both questions heard it, 'covered' would have been
  // confirmed too, and the Escape below could not turn it into false.
  await page.keyboard.press('Enter');
  assert.equal(await answered('reminder'), true);
  assert.equal(await page.getByText('Xoá video?').count(), 1);
  await page.keyboard.press('Escape');
  assert.equal(await answered('covered'), false);
});

test('a long question scrolls inside the box and leaves the buttons in view', async () => {
  await ask('long', 'Một dòng\n'.repeat(200));
  const text = await page.locator('.dialog-text').boundingBox();
  assert.ok(text && text.height <= 540.5, `${text?.height}`);
  await page.getByText('Huỷ').click();
});

test('a page tells once that a full disk has not kept its changes, whichever of its scripts sent them', async () => {
  bench.app.post('/change', (_req, res) => void res.set(UNSTORED_MARK, '1').json({}));
  // The first script leaves [undefined, promise] and the second flattens that into [undefined,
  // promise, promise]. Promise.all accepts the undefined, so one wait covers both calls.
  const source = `import { callApi } from './shared/lib/api.ts';
    window.changes = [window.changes, callApi('/change', { method: 'POST' })].flat();`;
  const scripts = [await bench.script(source), await bench.script(source)];
  const changed = await bench.open(
    `<body>${scripts.map(path => `<script src="${path}"></script>`).join('')}`,
  );
  await changed.evaluate('Promise.all(window.changes)');
  const notices = await changed.locator('#kho-thong-bao > *').allInnerTexts();
  // Two marked replies must give one notice, though the code that sends them runs twice in the
  // page. With no notice at all, the optional access yields undefined and the comparison fails
  // with a readable difference.
  assert.deepEqual([notices.length, notices[0]?.slice(0, 14)], [1, 'Ổ đĩa đã đầy: ']);
});
