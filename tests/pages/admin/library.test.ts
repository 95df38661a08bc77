/*
 * Tests the video library of the admin page: uploads by file field and by drop, renaming,
 * deleting, previews, warnings and the refresh on return. The tests work on one page and one
 * library and must run in order, since several use clips that earlier ones left, such as "Sư
 * tử.webm". Expected tile counts follow from that too: two after the first test, three after the
 * second.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { type AdminBench, openAdminBench } from '../../support/admin-page.ts';
import { toast } from '../../support/browser.ts';
import { makeClip } from '../../support/clips.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { ffmpeg } from '../../support/ffmpeg.ts';
import { until } from '../../support/until.ts';

let bench: AdminBench;
let page: Page;
let clip: Buffer;

before(async () => {
  clip = readFileSync(makeClip(`${dataRoot}/clip.webm`, { seconds: 1, width: 90, height: 160 }));
  bench = await openAdminBench();
  page = await bench.open('/admin/');
  await page.getByRole('tab', { name: 'Video trên máy' }).click();
  // Shows that the library has been read and is empty before the first upload changes it.
  await page.getByText('Chưa có video nào.').waitFor();
});
after(() => bench.close());

/** Clips of one picture that differ as files. */
const file = (name: string, mark = name) => ({
  name,
  mimeType: name.endsWith('.txt') ? 'text/plain' : 'video/webm',
  buffer: Buffer.concat([clip, Buffer.from(mark)]),
});

const tiles = () => page.locator('#the-thu-vien article');
const upload = (...files: ReturnType<typeof file>[]) => page.locator('#file-video').setInputFiles(files);

/**
 * Right-clicks a tile and chooses from its menu. A part of the tile's text is enough, but it has
 * to fit exactly one tile, or Playwright refuses the click.
 */
async function pick(tile: string, entry: string): Promise<void> {
  await tiles().filter({ hasText: tile }).click({ button: 'right' });
  await page.locator('.menu').getByText(entry).click();
}

test('several clips come in at once; what is no clip, or is there already, is told at the end', async () => {
  // Two of the four files stay. The text file is skipped, and "Bản sao.webm" carries the mark of
  // "Sư tử.webm", so its bytes are equal and it counts as a copy despite its name.
  await upload(
    file('Hoa hồng.webm'),
    file('ghi chú.txt'),
    file('Sư tử.webm'),
    file('Bản sao.webm', 'Sư tử.webm'),
  );
  const report = await toast(page, '1 file bị bỏ qua vì không phải video.').innerText();
  assert.match(report, /Bản sao\.webm → đã có “Sư tử\.webm”$/);
  assert.equal(await tiles().count(), 2);
  await tiles().first().locator('img[src^=blob]').waitFor();
});

test('a clip keeps its place in the rule form when the library changes', async () => {
  const chosen = await page.evaluate(() => {
    const select = document.querySelector<HTMLSelectElement>('#rule-video-id')!;
    // Setting the index fires no change event, so the choice exists only in the select itself. A
    // redraw has to carry the value over, as the index may belong to another clip once the new one
    // is listed.
    select.selectedIndex = 1;
    return select.value;
  });
  await upload(file('Mới nhất.webm'));
  await until(async () => (await tiles().count()) === 3);
  assert.equal(await page.locator('#rule-video-id').inputValue(), chosen);
});

test('a clip gets a name of its own, gives it back, and goes', async () => {
  await pick('Sư tử', 'Đổi tên');
  // Nothing is cleared first, so the old name must be selected when the field opens for the typing
  // to replace it. The tags have to appear as text.
  await page.keyboard.type('<i>Gầm</i>');
  await page.keyboard.press('Enter');
  const renamed = tiles().getByText('<i>Gầm</i>');
  assert.equal(await renamed.getAttribute('title'), '<i>Gầm</i>  (tệp: Sư tử.webm)');

  await pick('Gầm', 'Đổi tên');
  // One Backspace empties the field, again because its text is selected. An empty name gives the
  // file's own name back.
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Enter');
  await tiles().getByText('Sư tử.webm').waitFor();

  await pick('Sư tử', 'Xoá video');
  await page.keyboard.press('Enter');
  await until(async () => (await tiles().count()) === 2);
});

test('a clip that no browser can read, or perhaps not that of OBS, says so in its tile', async () => {
  // One second of a plain picture in HEVC, which some browsers can show and others cannot, hence
  // the milder warning.
  const hevc = '-f lavfi -i color=d=1:s=64x64 -c:v libx265 -x265-params log-level=none';
  const path = `${dataRoot}/quay.mov`;
  ffmpeg(...hevc.split(' '), path);
  await upload(
    { name: 'hỏng.mp4', mimeType: 'video/mp4', buffer: Buffer.from('no clip') },
    { name: 'quay.mov', mimeType: 'video/quicktime', buffer: readFileSync(path) },
  );
  for (const [name, warning] of [
    ['hỏng.mp4', 'Không phát được'],
    ['quay.mov', 'Có thể mất hình'],
  ] as const) {
    await tiles().filter({ hasText: name }).getByText(warning).waitFor();
    // A count of one shows that neither the good clips nor the other doubtful one carry this
    // warning.
    assert.equal(await page.getByText(warning, { exact: true }).count(), 1);
    await pick(name, 'Xoá video');
    await page.keyboard.press('Enter');
    await tiles().filter({ hasText: name }).waitFor({ state: 'detached' });
  }
});

test('a clip plays under the pointer, and lets go of its file when the pointer leaves', async () => {
  const tile = tiles().first();
  await tile.hover();
  await tile.locator('.dang-xem video').waitFor();
  await page.locator('h1').hover();
  // Pausing would not be enough, as a paused video still has its source.
  assert.equal(await tile.locator('video').getAttribute('src'), null);
});

test('clips are taken from a drop; one batch runs at a time, and its tile outlives a redraw', async () => {
  const held = Promise.withResolvers<void>();
  // Only the upload waits for held. Other requests pass, so the list can still be read while the
  // batch is running.
  await page.route('**/api/videos', async route => {
    if (route.request().method() === 'POST') await held.promise;
    await route.continue();
  });
  // Builds the drop inside the page, because a DataTransfer with files has to be made by the
  // browser. The event bubbles, so a listener higher up can get it, and can be cancelled, so the
  // browser need not open the file.
  const drop = (name: string) =>
    page.evaluate(name => {
      const dataTransfer = new DataTransfer();
      dataTransfer.items.add(new File(['x'], name, { type: 'video/webm' }));
      const event = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true });
      document.querySelector('#tab-kho')!.dispatchEvent(event);
    }, name);
  await page.getByRole('tab', { name: 'Cửa hàng' }).click();
  await drop('Thả vào.webm');
  await page.locator('.dang-tai').waitFor();
  await drop('Sớm quá.webm');
  await toast(page, 'Đang tải lượt trước, chờ xong rồi thả tiếp.').waitFor();
  // The tile of a running upload stands for no stored clip yet, so a redraw from the list alone
  // would lose it.
  await page.evaluate('renderVideos()');
  assert.equal(await page.locator('.dang-tai').count(), 1);
  // Lets the held upload finish, after which its tile must give way to that of the clip.
  held.resolve();
  await tiles().getByText('Thả vào.webm').waitFor();
  assert.equal(await page.locator('.dang-tai').count(), 0);
});

test('what another window changed shows when the user comes back', async () => {
  const [video] = await fetch(`${bench.url}/api/videos`).then(reply => reply.json());
  // Sent from the test process, so the page has no part in the change, just as if another window
  // had made it.
  await fetch(`${bench.url}/api/videos/${video.id}`, { method: 'DELETE' });
  // Counted after the deletion: the page still shows the old tile, and the focus event is what
  // makes it read the list again.
  const before = await tiles().count();
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await until(async () => (await tiles().count()) === before - 1);
});
