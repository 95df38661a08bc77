/*
 * Drives the deck page in a real browser while the store and the playback engine live in the
 * test's own process, so a test can change data behind the page's back and read at once what the
 * page has saved. A test puts tiles into the store, opens the page, acts on it, then polls the
 * store with until, because saves arrive by request. A row written straight into the store is made
 * known to an open page by a deck-changed message. Tiles are removed before each test, but the
 * bench, both clips and the overlays are shared, so leftovers matter to later tests. The
 * data-folder import stands first because modules are evaluated in import order, ahead of the
 * store.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { writeFileSync } from 'node:fs';
import { after, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import type {} from '../../../app/public/shared/thumbs.ts';
import { uploadPath } from '../../../app/server/core/upload.ts';
import { deckSlots, overlayChannels, videos } from '../../../app/server/store/index.ts';
import { openDeckBench } from '../../support/deck-bench.ts';
import { until } from '../../support/until.ts';

const bench = await openDeckBench();
after(() => bench.close());

/**
 * Only a row is made for this clip; unlike b.webm, no file is written for it here.
 */
const clip = videos.create({ filename: 'a.webm', original_name: 'Pháo hoa.webm' });
/**
 * The upload test sends this clip's own file again and expects the page to answer with this name.
 */
const other = videos.create({ filename: 'b.webm', original_name: 'Ngôi sao.webm' });
// no more of a clip than names its format
writeFileSync(uploadPath('b.webm'), Buffer.from('\x1a\x45\xdf\xa3\x86\x90V_MPEGH/ISO/HEVC', 'latin1'));

// Playback is stopped before the tiles are deleted, so no deleted tile is left playing. Overlays
// are kept: one that a test adds is still there for the tests after it.
beforeEach(() => {
  for (const { id } of overlayChannels.listByKind('deck')) bench.engine.stop(id);
  for (const { id } of deckSlots.list()) deckSlots.delete(id);
});

/**
 * The given fields are spread last and so win over the default clip: newTile({ video_id: null })
 * yields an empty tile.
 */
const newTile = (fields = {}) => deckSlots.update(deckSlots.create().id, { video_id: clip.id, ...fields })!;

/**
 * Tiles meant for the first drawing must exist before this call. It waits for the socket as well
 * as the grid, since a message emitted before the socket is connected would not reach the page.
 */
async function openPage(viewport?: { width: number; height: number }): Promise<Page> {
  const page = await bench.open('/deck/index.html', viewport);
  await page.waitForFunction(() => Deck!.socket.connected && document.querySelector('#deck-grid .tile-add'));
  return page;
}

/**
 * Counts direct children of the grid from 0. The locator is looked up afresh at each use, so after
 * a swap the same index means the other tile.
 */
const tileAt = (page: Page, index: number) => page.locator('#deck-grid > .deck-tile').nth(index);

test('a tile is set up with the mouse, and what was typed last is saved when the panel closes', async () => {
  const { id } = newTile();
  const page = await openPage();
  // Added after the page has loaded and with no message of its own; the overlay list in the panel
  // must still offer it.
  overlayChannels.create('Mới', 'deck');
  await tileAt(page, 0).click({ button: 'right' });
  // The menu is already open when the label changes, so the panel has to read the tile when it
  // opens and not when the right click came.
  deckSlots.update(id, { label: 'Từ cửa sổ khác' });
  bench.io.emit('deck-changed');
  // Without this wait the panel could open before the page has heard of the new label.
  await page.waitForFunction(() => Deck!.state.slots[0]?.label);
  await page.getByRole('menuitem', { name: 'Thiết lập' }).click();
  const panel = page.getByRole('dialog', { name: 'Thiết lập ô' });
  assert.equal(await panel.getByLabel('Tên nút').inputValue(), 'Từ cửa sổ khác');
  await panel.getByLabel('Phát ở overlay').selectOption('video2');
  await panel.getByRole('button', { name: 'Chữ' }).click();
  await panel.getByTitle('rose').click();
  await panel.getByLabel('Âm lượng').fill('40');
  // Markup as a name: the last step looks for these very characters as text, which fails if the
  // tile renders them as HTML.
  await panel.getByLabel('Tên nút').fill('<b>Hú</b>');
  // A click in the corner, outside the panel, closes it straight after typing; no Enter or Tab has
  // confirmed the name.
  await page.mouse.click(5, 5);
  await panel.waitFor({ state: 'detached' });
  await until(() => deckSlots.get(id)?.label === '<b>Hú</b>');
  const { volume, color, display_mode, channel_id } = deckSlots.get(id)!;
  // Relies on one deck overlay existing beforehand, so that the one created above is second in the
  // list.
  const second = overlayChannels.listByKind('deck')[1]!;
  assert.deepEqual([volume, color, display_mode, channel_id], [40, 'rose', 'text', second.id]);
  await tileAt(page, 0).getByText('<b>Hú</b>').waitFor();
});

test('a text tile follows the name of its clip', async () => {
  newTile({ display_mode: 'text' });
  const page = await openPage();
  await tileAt(page, 0).getByText('Pháo hoa').waitFor();
  // The store is renamed directly, so the tile can only learn of it through the message that
  // follows.
  videos.rename(clip.id, 'Giao thừa');
  bench.io.emit('deck-changed');
  await tileAt(page, 0).getByText('Giao thừa').waitFor();
  // The clip is shared: the picker test further down looks for “Pháo hoa.webm”, so the new name is
  // taken off again.
  videos.rename(clip.id, null);
});

test('a name is saved also when the page is closed right after it was typed', async () => {
  const { id } = newTile();
  const page = await openPage();
  await tileAt(page, 0).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Thiết lập' }).click();
  await page.getByLabel('Tên nút').fill('Hú');
  // With runBeforeUnload the page's leave handlers run, and close does not wait for the page to be
  // gone; hence the polling of the store below.
  await page.close({ runBeforeUnload: true });
  await until(() => deckSlots.get(id)?.label === 'Hú');
});

test('the keyboard reaches the settings and comes back to the tile', async () => {
  const { id } = newTile();
  const page = await openPage();
  await tileAt(page, 0).locator('.tile-face').focus();
  await page.keyboard.press('Shift+F10');
  await page.getByRole('menu').waitFor();
  // Two steps down must land on the settings entry, so this test depends on the order of the menu
  // items.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await page.getByRole('dialog', { name: 'Thiết lập ô' }).waitFor();
  // Likewise two Tabs must lead to the name field; another control put before it would receive the
  // typing.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.type('Hú');
  await page.keyboard.press('Escape');
  await until(() => deckSlots.get(id)?.label === 'Hú');
  // Compares the whole class attribute, so a further class on the focused face would fail here
  // too.
  assert.equal(await page.evaluate(() => document.activeElement?.className), 'tile-face');
});

test('a key held down presses a tile once', async () => {
  const { id } = newTile();
  const page = await openPage();
  await tileAt(page, 0).locator('.tile-face').focus();
  await page.keyboard.down('Enter');
  // The first press must be fully answered before the key repeats; a repeat that counted would now
  // act on a playing tile.
  await page.locator('#deck-grid .is-playing:not(.is-pending)').waitFor();
  // A second down without an up in between is sent as an auto-repeat, as from a key that is held.
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  assert.equal(await page.locator('#deck-grid .is-pending').count(), 0);
  assert.deepEqual(bench.engine.getActiveSlotIds(), [id]);
});

test('a long touch opens the menu without pressing the tile, a short one presses it', async () => {
  const { id } = newTile();
  // Opened by hand because tap needs a context with touch, which openPage has no option for.
  const page = await bench.browser.newPage({ viewport: { width: 420, height: 800 }, hasTouch: true });
  await page.goto(`${bench.url}/deck/index.html`);
  await tileAt(page, 0).tap({ trial: true }); // until the page has settled
  const { x, y, width } = (await tileAt(page, 0).boundingBox())!;
  // tap lifts the finger at once, so the long touch is sent through the DevTools protocol as
  // separate start and end events.
  const touch = await page.context().newCDPSession(page);
  await touch.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: [{ x: x + width / 2, y: y + 10 }],
  });
  // The finger is still down here: the menu has to come from the holding and not from the release.
  await page.getByRole('menu').waitFor();
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await page.getByRole('menuitem', { name: 'Thiết lập' }).tap();
  await page.getByRole('button', { name: 'Xong' }).tap();
  // Checked after the release and both taps in the settings, none of which may have played the
  // tile.
  assert.deepEqual(bench.engine.getActiveSlotIds(), []);
  await tileAt(page, 0).tap({ position: { x: 10, y: 10 } });
  await until(() => bench.engine.getActiveSlotIds().includes(id));
});

test('dragging one tile onto another swaps them and presses neither', async () => {
  const [a, b] = [newTile(), newTile({ label: 'b' })];
  const page = await openPage();
  await tileAt(page, 0).dragTo(tileAt(page, 1));
  // The store is checked first and the page's own state next, because the page follows only after
  // the save.
  await until(() => deckSlots.list()[0]?.id === b.id);
  await page.waitForFunction(id => Deck!.state.slots[1]?.id === id, a.id);
  assert.equal(await tileAt(page, 0).locator('.tile-face').getAttribute('aria-label'), 'b');
  assert.deepEqual(bench.engine.getActiveSlotIds(), []);
});

test('an empty tile takes a clip of the library, or a new one from this computer', async () => {
  const { id } = newTile({ video_id: null });
  const page = await openPage();
  // Gives every clip a picture, so the wait for an image with a src does not depend on a readable
  // clip file.
  await page.evaluate(() => Object.assign(Thumbs!, { get: async () => '/shared/logo.png' }));
  await tileAt(page, 0).click();
  const picker = page.getByRole('dialog', { name: 'Đổi video cho ô' });
  // Upper case with the accent as a separate combining character must still find “Pháo hoa”, and
  // only that clip.
  await picker.getByLabel('Tìm video theo tên').fill('PHÁO'.normalize('NFD'));
  assert.equal(await picker.locator('.cv-o').count(), 1);
  await picker.locator('.cv-anh > .tile-img[src]').waitFor();
  await picker.getByRole('button', { name: 'Pháo hoa.webm' }).click();
  await picker.waitFor({ state: 'detached' });
  assert.equal(deckSlots.get(id)?.video_id, clip.id);

  await tileAt(page, 0).getByText('Đổi video').click();
  // Listening starts before the click, or the event could pass unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await picker.getByText('Tải video mới từ máy').click();
  // The same bytes as the stored clip, so the tile must receive the existing row's id and not a
  // new one.
  await (await chooser).setFiles(uploadPath('b.webm'));
  await page.getByText('Video này đã có trong thư viện (“Ngôi sao.webm”)').waitFor();
  await page.getByText('“Ngôi sao.webm”: Trong OBS, clip định dạng HEVC').waitFor();
  await picker.waitFor({ state: 'detached' });
  assert.equal(deckSlots.get(id)?.video_id, other.id);
});

test('a name being typed survives a text selection that ends beside the dialog', async () => {
  const page = await openPage();
  await page.getByText('Thêm overlay').click();
  const field = page.getByLabel('Tên overlay mới:');
  await field.fill('Sân khấu');
  const { x, y } = (await field.boundingBox())!;
  await page.mouse.move(x + 60, y + 10);
  await page.mouse.down();
  // The button goes down in the field and up outside the dialog, which must not be taken for a
  // click beside it.
  await page.mouse.move(5, y + 10);
  await page.mouse.up();
  // Works only if the dialog is still open with its text.
  await field.press('Enter');
  await until(() => overlayChannels.listByKind('deck').some(({ name }) => name === 'Sân khấu'));
});

test('an overlay that is open twice is warned about, and the last one cannot be deleted', async () => {
  // Earlier tests leave overlays behind; all but the first go, so that the remaining one is the
  // last.
  for (const { id } of overlayChannels.listByKind('deck').slice(1)) overlayChannels.delete(id);
  const channelId = overlayChannels.listByKind('deck')[0]!.id;
  const page = await openPage();
  const windows = [
    { ten: 'OBS Studio', ip: '' },
    { ten: 'Chrome', ip: '192.168.1.7' },
  ];
  // No overlay page is opened; the message alone makes the panel believe in two windows.
  bench.io.emit('overlay-listeners', { channelId, count: 2, danhSach: windows });
  const badge = page.locator('#ds-overlay').getByText('2 cửa sổ đang mở');
  // A window with an empty ip is listed by name alone, the other with its address after a dot.
  assert.match(
    (await badge.getAttribute('title')) ?? '',
    / {2}1\. OBS Studio\n {2}2\. Chrome · 192\.168\.1\.7\n/,
  );
  assert.equal(await page.locator('#ds-overlay').getByText('Xoá').isDisabled(), true);
});

test('an overlay that another window adds comes into the list, and what is typed there stays', async () => {
  // Makes the insert into OBS fail in the way that brings up the password field. The route stays
  // on the bench after this test.
  bench.app.post(
    '/api/obs/chen',
    (_req, res) => void res.status(409).json({ error: 'OBS', canCaiDat: true }),
  );
  const page = await openPage();
  const list = page.locator('#ds-overlay');
  await list.getByText('Chèn vào OBS').first().click();
  const password = list.getByPlaceholder('Mật khẩu WebSocket của OBS');
  await password.fill('nửa ch');
  const { slug } = overlayChannels.create('Từ cửa sổ khác', 'deck');
  // The overlay was created without a message, so regaining focus is what makes the page read the
  // list again.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await list.getByText(slug, { exact: true }).waitFor();
  // Half a password survives only if the refresh leaves the row being typed in alone.
  assert.equal(await password.inputValue(), 'nửa ch');
});
