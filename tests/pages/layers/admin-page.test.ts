// The advanced-features page with its preview, over the real server.
import assert from 'node:assert/strict';
import { afterEach, test } from 'node:test';
import type { FrameLocator, Locator, Page } from 'playwright-core';
import type { GiftList, OverlayLayersState } from '../../../app/types/layers.ts';
import { toast } from '../../support/browser.ts';
import { surely } from '../../support/requests.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';
import { tell } from '../likeboard/board-page.ts';
import { cellOf, listOf, slotsOf, stateOf } from './layouts.ts';

/**
 * Server and browser are shared by all tests here, so what one test stores is still there for the
 * next until open() replaces it.
 */
const { server, browser } = await startServerAndBrowser();
const call = surely(server.call);

let page: Page;
let preview: FrameLocator;
afterEach(() => page.close());

/**
 * Read from the server and not from the page, so the tests see what was really saved.
 */
const stored = async () => (await call<OverlayLayersState>('GET /api/lop-phu')).config;
const storedList = async (index = 0) => (await stored()).danhSach[index]!;
const placement = async (id = 'ds1') => (await stored()).khoi[id]!;

/**
 * Replaces the stored layout and resets the rest before the page loads, then waits for both the
 * preview and the page itself. Without these waits a first click could meet a part that is not
 * ready.
 */
async function open(lists: GiftList[], fragment = 'qua'): Promise<void> {
  await call('POST /api/lop-phu/config', stateOf(lists).config);
  await call('POST /api/lop-phu/dat-lai');
  page = await browser.newPage({ viewport: { width: 1500, height: 1000 } });
  // Requests over https are cut off, which keeps the tests independent of the internet.
  await page.route(/^https:/, route => route.abort());
  await page.goto(`${server.url}/likeboard-admin/#${fragment}`);
  preview = page.frameLocator('#lp-khung');
  await preview.locator('#khoi-hu[data-nhan]').waitFor({ state: 'attached' });
  await page.waitForSelector('#app-loading', { state: 'detached' });
}

/** A new state, as during a show; returns once page and preview have drawn it. The list needs a cell "z". */
async function gift(): Promise<void> {
  // The count is read back from the server because it grows over a test. Waiting for that number
  // in both places proves that this very state was drawn, and not an earlier one.
  await call('POST /api/lop-phu/thu', { id: 'z' });
  const giftsSent = (await call<OverlayLayersState>('GET /api/lop-phu')).tong['z']!.soLuong;
  await page.waitForSelector(`#qua-tong:has-text(" ${giftsSent} món")`, { state: 'attached' });
  await preview.locator(`[data-id=z] .qo-so:text-is("${giftsSent}")`).waitFor({ state: 'attached' });
}

/**
 * Presses the mouse on the middle of the target and leaves the button down; the caller moves on
 * from the returned point and must release it.
 */
async function pressOn(target: Locator): Promise<{ x: number; y: number }> {
  await target.scrollIntoViewIfNeeded();
  // none while a new state redraws the part
  const { x, y, width, height } = await until(() => target.boundingBox());
  const middle = { x: x + width / 2, y: y + height / 2 };
  await page.mouse.move(middle.x, middle.y);
  await page.mouse.down();
  return middle;
}

const dialog = () => page.locator('.dialog:visible');
const button = (name: string) => dialog().getByRole('button', { name, exact: true });

test('a new user makes a list, fills, drags and resizes it, and a test gift counts on the OBS page', async () => {
  await open([], 'abc');
  // The fragment 'abc' names no section, so the page falls back to the first one.
  assert.ok(page.url().endsWith('#likeboard'));
  await page.click('.nav-muc[data-muc=qua] .nav-chu');
  await page.click('#ds-tao');
  await preview.locator('.qo-trong[data-cho="1"]').click();
  await dialog().getByRole('searchbox').fill('rose');
  await dialog().locator('.gift-tile[title="Hoa hồng"]').click();
  await preview.locator('.qo.o-chon[data-cho="1"]').waitFor();
  // The app chose the id of the new list, so it has to be read before the block can be found by
  // it.
  const { id } = await storedList();

  const from = await pressOn(preview.locator('.qo-anh'));
  // The steps send moves in between, as a hand would. Left and down across the preview must end
  // with the bottom left corner as the anchor.
  await page.mouse.move(from.x - 600, from.y + 150, { steps: 4 });
  await page.mouse.up();
  await page.waitForSelector('#ds-the .khoi-vi-tri:text-is("Dưới trái")');
  const corner = await pressOn(preview.locator('.tay-co[data-hx="1"][data-hy="1"]'));
  await page.mouse.move(corner.x + 40, corner.y + 40, { steps: 4 });
  await page.mouse.up();
  await until(async () => (await placement(id)).co > 1.1);

  // 12000 is more than a test may send; it is cut to 9999, and the OBS page must show that same
  // number.
  await page.fill('#ban-thu-so', '12000');
  await page.press('#ban-thu-so', 'Enter');
  await page.waitForSelector('#ban-thu-bao:text-is("Đã bắn Hoa hồng ×9999")');
  const onAir = await browser.newPage({ viewport: { width: 1080, height: 1920 } });
  await onAir.goto(`${server.url}/morvantine/lopphu.live`);
  await onAir.waitForSelector('.qo-so:text-is("9.999")');
  // Both boxes are measured inside their own document, so the size at which the admin page
  // displays the preview does not matter. Equal boxes mean that the preview shows what OBS will
  // show.
  const boxIn = (root: Page | FrameLocator) =>
    root.locator(`[data-khoi=${id}]`).evaluate(block => JSON.stringify(block.getBoundingClientRect()));
  assert.equal(await boxIn(onAir), await boxIn(preview));
  await onAir.close();

  await page.click('#ds-the .khoi-ve-cho');
  await page.click('#ds-the .khoi-co-goc');
  await page.waitForSelector('#ds-the .khoi-co-so:text-is("100%")');
  await page.waitForSelector('#ds-the .khoi-vi-tri:text-is("Trên phải")');
});

test('states that arrive meanwhile take back no drag and no unsent nudge', async () => {
  await open([listOf('z')]);
  const block = preview.locator('[data-khoi=ds1]');
  const left = () => block.evaluate(element => Math.round(element.getBoundingClientRect().left));
  // A first short move starts the drag, and the next one goes far past the edge, where the block
  // must stop at 0. The state that arrives while the button is down must not put it back at its
  // stored place.
  const from = await pressOn(block);
  await page.mouse.move(from.x - 100, from.y, { steps: 3 });
  await preview.locator('.dang-keo').waitFor();
  await page.mouse.move(from.x - 1000, from.y);
  await until(async () => (await left()) === 0);
  await gift();
  assert.equal(await left(), 0);
  await page.mouse.move(from.x - 340, from.y);
  await page.mouse.up();
  // A move after the release must not take the block along any more.
  await page.mouse.move(from.x - 200, from.y - 200);
  await until(async () => (await placement()).ngang === 'trai');
  await gift();

  const start = await left();
  // With the clock stopped, the delay before a nudge is saved cannot run out by itself. So the
  // state with +7 surely arrives while the first nudge is still unsent.
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(3_600_000);
  await page.keyboard.press('Shift+ArrowRight');
  await call('POST /api/lop-phu/thu', { id: 'z', soLuong: 7 });
  await preview.locator('.qo-cong:text-is("+7")').waitFor({ state: 'attached' });
  await page.keyboard.press('ArrowRight');
  // Shift moves by 20 and a plain key by 3, which makes 23. Had the new state reset the position,
  // only the second step would remain.
  assert.equal(await left(), start + 23);
  await page.clock.runFor(350);
  // The stored x is a fraction of the width, hence the factor of 1080.
  await until(async () => Math.round((await placement()).x * 1080) === start + 23);

  await page.keyboard.press('ArrowRight');
  await until(async () => (await left()) === start + 26);
  await page.goto('about:blank'); // before the key counts as let go
  // The clock still stands, so the delay cannot have sent this last nudge; leaving the page must
  // do it.
  await until(async () => Math.round((await placement()).x * 1080) === start + 26);
});

test('a label is edited in place; an untouched long name and Escape save nothing', async () => {
  // Cell a has a long name and no label of its own. If opening and closing the editor saved the
  // text it shows, the name would turn into a label.
  const ten = 'Một món quà có cái tên rất dài';
  await open([listOf('az', { o: [cellOf('a', { ten }), cellOf('z')] })]);
  const edit = async (id: string) => {
    await preview.locator(`[data-id=${id}] .qo-nhan`).dblclick();
    await preview.locator('.dang-sua-chu').waitFor();
  };
  await edit('a');
  await page.keyboard.press('Enter');
  await edit('a');
  await page.keyboard.type('bỏ');
  await page.keyboard.press('Escape');
  await edit('z');
  // The text is typed in two halves with a new state between them, so the edit must survive a
  // redraw. The extra spaces check the tidying: 'Hát một bài' is stored.
  await page.keyboard.type('  Hát   một');
  await gift();
  await page.keyboard.type(' bài ');
  // Clicking elsewhere ends the edit and saves it.
  await preview.locator('[data-id=a] .qo-anh').click();
  await until(async () => (await storedList()).o[1]?.nhan);
  // The empty label of a proves that neither Enter on the untouched name nor the text dropped with
  // Escape was saved.
  assert.deepEqual(
    (await storedList()).o.map(cell => cell?.nhan),
    ['', 'Hát một bài'],
  );
});

test('typing, a click and a drag in the editor outlast states and saves that come between', async () => {
  // A letter stands for a gift, the dot for an empty slot, and the space parts the rows without
  // being a slot.
  await open([listOf('ab .z')]);
  const slot = (index: number) => page.locator('#ds-luoi > *').nth(index);
  await slot(0).click();
  await page.locator('#o-nhan').pressSequentially('Nhảy');
  // The field is not clicked again before typing goes on, so the focus must outlast this state.
  await gift();
  await page.keyboard.type(' đi');
  // Pressing on the second slot makes the field save, and the result is drawn before the button is
  // released. The press and the release must still count as one click and open B.
  await pressOn(slot(1));
  await preview.locator('.qo-nhan:has-text("Nhảy đi")').waitFor();
  await page.mouse.up();
  await page.waitForSelector('#o-ten:text-is("B")');
  assert.equal(await page.inputValue('#o-nhan'), '');
  await page.waitForSelector('.ds-o-chu:text-is("Nhảy đi")');

  await pressOn(slot(0));
  await slot(1).hover();
  // The same for a drag: a new state comes between picking the gift up and putting it down.
  await gift();
  await slot(2).hover();
  await slot(2).hover();
  await page.mouse.up();
  await until(async () => slotsOf(await storedList()) === '.b az');
  // The gift and the empty slot have changed places, and the label went along with its gift.
  assert.deepEqual(
    (await storedList()).o.map(cell => cell?.nhan),
    [undefined, '', 'Nhảy đi', ''],
  );
});

test('an edit made before the answer to the one before it loses neither', async () => {
  await open([listOf('ab')]);
  const { promise: answered, resolve: answer } = Promise.withResolvers<void>();
  // Holds back every save until answer() is called, so the second edit is made while the first has
  // no reply yet. Built on the old state, the second save would bring back the old name.
  await page.route('**/api/lop-phu/config', route => answered.then(() => route.continue()));
  await page.fill('#ds-ten', ' Thử thách ');
  await page.click('#ds-kieu [value=thanh]');
  answer();
  await until(async () => (await storedList()).kieu === 'thanh');
  // The spaces around the name are trimmed before it is stored.
  assert.equal((await storedList()).ten, 'Thử thách');
  // A name of spaces alone is not accepted, and the field returns to the stored one.
  await page.fill('#ds-ten', '  ');
  await page.locator('#ds-ten').blur();
  await until(async () => (await page.inputValue('#ds-ten')) === 'Thử thách');
});

test('a question acts on what it was asked about, whatever is open by then', async () => {
  await open([listOf('ab'), listOf('c', { id: 'ds2', ten: 'Hai' })]);
  await page.click('#ds-xoa');
  assert.equal(await dialog().locator('p').textContent(), 'Xoá danh sách “Thực đơn” cùng 2 ô quà trong đó?');
  // The open dialog covers the tabs, so the click is sent to the tab directly instead of through
  // the mouse. The answer must still delete the list named in the question, not the one now open.
  await page.getByRole('tab', { name: 'Hai' }).dispatchEvent('click');
  await button('Xoá').click();
  await until(async () => (await stored()).danhSach.length === 1);
  assert.equal((await storedList()).id, 'ds2');
});

test('the picker reads the catalogue again after a failure; only a suggestion changes a label', async () => {
  await open([listOf('a', { o: [cellOf('a', { nhan: 'Hát', vang: true })] })]);
  // Once the test bar names its gift it has read the catalogue, so the single failure set up next
  // is left for the picker.
  await page.waitForSelector('#ban-thu-ten:has-text("Hoa hồng")');
  await page.route('**/api/gifts', route => route.abort(), { times: 1 });
  await page.click('.ds-o');
  await page.click('#o-doi');
  await dialog().getByText('Kho quà chưa có gì.').waitFor();
  await page.keyboard.press('Escape');
  // A gift from the catalogue leaves the label 'Hát' alone, while a suggestion brings its own,
  // 'Giải cứu'. Either way the cell keeps its id and its vang mark.
  const cases = [
    ['.gift-tile[title="Hoa hồng"]', 'Hoa hồng', 'Hát'],
    ['.lp-goi-y:has-text("Paper Crane")', 'Hạc giấy', 'Giải cứu'],
  ] as const;
  for (const [choice, ten, nhan] of cases) {
    await page.click('#o-doi');
    await dialog().locator(choice).click();
    await page.waitForSelector(`#o-ten:text-is("${ten}")`);
    const cell = (await storedList()).o[0];
    assert.deepEqual([cell?.id, cell?.nhan, cell?.vang], ['a', nhan, true]);
  }
});

test('the picker keeps its catalogue until a room brings new gifts; the test bar keeps its choice and tries again', async () => {
  await open([listOf('a')]);
  // Opens a picker, reads the names on offer and closes it again, waiting until it is gone so that
  // the next call cannot read the old dialog.
  const offered = async (opener: string) => {
    await page.click(opener);
    await dialog().getByRole('searchbox').waitFor();
    const names = await dialog().locator('.kq-ten').allTextContents();
    await button('Đóng').click();
    await dialog().waitFor({ state: 'detached' });
    return names;
  };
  await page.waitForSelector('#ban-thu-ten:has-text("Hoa hồng")');
  await page.click('.ds-o');
  const known = await offered('#o-doi');
  await page.route('**/api/gifts', route => route.fulfill({ json: [{ id: 1, name: 'Sao băng' }] }));
  // The server would answer differently by now, but nobody has told the page, so it goes on
  // offering what it knows.
  assert.deepEqual(await offered('#o-doi'), known);
  // The newest route is asked first, so one request fails and later ones get the new catalogue
  // from the route above.
  await page.route('**/api/gifts', route => route.abort(), { times: 1 });
  await tell(page, 'gifts-updated', { count: 1 });
  assert.deepEqual(await offered('#o-doi'), ['Sao băng']);
  await until(async () => (await offered('#ban-thu-qua')).join() === 'Sao băng');
  // The chosen gift stays, although the new catalogue no longer contains it.
  assert.match(await page.innerText('#ban-thu-ten'), /^Hoa hồng/);
});

test('the sidebar switches all lists at once without leaving the section; a failed save undoes a switch', async () => {
  await open([listOf('a'), listOf('b', { id: 'ds2' })], 'likeboard');
  // One switch in the sidebar turns off both lists, and the address shows that the open section
  // did not change.
  await page.click('[data-muc=qua] [role=switch]');
  await page.waitForSelector('[data-muc=qua] [aria-checked=false]');
  assert.deepEqual([(await placement()).hien, (await placement('ds2')).hien], [false, false]);
  assert.ok(page.url().endsWith('#likeboard'));
  // From here on no save gets through, so the switch must return to off after the message.
  await page.route('**/api/lop-phu/config', route => route.abort());
  await page.click('#muc-likeboard .khoi-hien');
  await toast(page, 'Không lưu được cài đặt lớp phủ').waitFor();
  assert.equal(await page.isChecked('#muc-likeboard .khoi-hien'), false);
});

test('sections follow the preview, and room entry has it to itself', async () => {
  await open([listOf('a')], 'vaophong');
  // Shown in this order: the page address, the preview, the test bar and the part for room entry.
  // Room entry hides the middle two.
  const parts = ['#board-url', '#lp-khung', '#ban-thu', '#lp-tiktok'];
  const shown = () => Promise.all(parts.map(part => page.isVisible(part)));
  assert.deepEqual(await shown(), [true, false, false, true]);
  await page.click('.nav-muc[data-muc=likeboard] .nav-chu');
  await page.click('#lp-huong [value=ngang]');
  await page.waitForSelector('#lp-hop-xem.ngang');
  assert.deepEqual(await shown(), [true, true, true, false]);
  // Sends just the blocks to be changed, as another client might, and the open preview must
  // follow.
  await call('POST /api/lop-phu/config', { khoi: { hu: { hien: true, x: 1 }, maybay: { hien: true } } });
  // Clicking a block in the preview opens its section in the page around it; clicking a gift also
  // selects its slot in the editor.
  await preview.locator('#khoi-maybay').click();
  await page.waitForURL(/#hu$/);
  await preview.locator('[data-id=a] .qo-anh').click();
  await page.waitForSelector('.ds-o.dang-chon');

  await page.setViewportSize({ width: 1100, height: 800 });
  await page.click('.nav-muc[data-muc=vaophong] .nav-chu');
  // In the narrower window the tabs must fit without scrolling sideways.
  await until(() => page.$eval('#vp-nhom', tabs => tabs.scrollWidth <= tabs.clientWidth));
});
