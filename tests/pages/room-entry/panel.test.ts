// The room-entry section of the advanced-features page with its preview, over the real server.
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import type { FrameLocator, Locator, Page } from 'playwright-core';
import type { RoomEntryConfig, RoomEntryPatch, RoomEntryState } from '../../../app/types/room-entry.ts';
import type { LibraryVideo } from '../../../app/types/rows.ts';
import { toast } from '../../support/browser.ts';
import { makeClip } from '../../support/clips.ts';
import { formOf, surely } from '../../support/requests.ts';
import { startServerAndBrowser } from '../../support/server-and-browser.ts';
import { until } from '../../support/until.ts';

/**
 * One server and one browser serve all tests here, so whatever a test stores is still there for
 * the next. That is why the hook below puts the settings back first.
 */
const { server, browser } = await startServerAndBrowser();
const call = surely(server.call);

/**
 * Asks the server and not the page, so a check on it proves that a change was really saved.
 */
const stored = async () => (await call<RoomEntryState>('GET /api/vao-phong')).config;
const store = (patch: RoomEntryPatch) => call('POST /api/vao-phong/config', patch);
/**
 * Polls the server and hands back the very config that met the condition. A condition may yield
 * undefined, as with a rule that is not there yet; that counts as "not yet" and the polling goes
 * on.
 */
const storedWhen = (holds: (config: RoomEntryConfig) => unknown) =>
  until(async () => {
    const config = await stored();
    return holds(config) ? config : null;
  });
/**
 * Read before a test has changed anything. It is both what each test is reset to and the number of
 * rules that a test counts from.
 */
const defaults = await stored();

let page: Page;
let preview: FrameLocator;
beforeEach(async () => {
  // The reset comes before the page opens, so the page's first drawing already shows the defaults
  // and not the rules of the test before.
  await store(defaults);
  page = await browser.newPage({ viewport: { width: 1500, height: 1200 }, reducedMotion: 'reduce' });
  page.setDefaultTimeout(120_000);
  // the screen overlay's preview is hidden in this section, and is most of the page's load
  await page.route('**/morvantine/lopphu*', route => route.fulfill({ contentType: 'text/html', body: '' }));
  // Only https is cut off; the app's own pages come over plain http and still load.
  await page.route(/^https:/, route => route.abort());
  await page.goto(`${server.url}/likeboard-admin/#vaophong`);
  preview = page.frameLocator('#lp-khung-vp');
  // The preview is a document of its own in a frame, so its readiness and the end of the page's
  // loading screen are waited for separately.
  await preview.locator('#vp-khung.hien').waitFor();
  await page.waitForSelector('#app-loading', { state: 'detached' });
});
afterEach(() => page.close());

/**
 * The exact match matters: by default a name also matches as part of a longer one, so "Bỏ" would
 * also find "Bỏ khỏi kho", and "Xoá" would find "Xoá luật".
 */
const press = (name: string, within: Page | Locator = page) =>
  within.getByRole('button', { name, exact: true }).click();

/** Returns once the panel has drawn a state that another window caused. */
async function stateArrives(): Promise<void> {
  // One more than the stored value, so the percentage waited for cannot already be on the page.
  // The label only has to be attached, because the tab it belongs to may be hidden.
  const vienMo = (await stored()).vienMo + 1;
  await store({ vienMo });
  await page.waitForSelector(`#vp-mo-so:text-is("${vienMo}%")`, { state: 'attached' });
}

/**
 * Presses the mouse at the centre of the handle, moves it by the given pixels in four steps and
 * lets go. What is passed as meanwhile runs with the button still down, which is how a test makes
 * a state arrive in the middle of a drag.
 */
async function drag(
  handle: Locator,
  across: number,
  down: number,
  meanwhile = async () => {},
): Promise<void> {
  await handle.hover();
  // The box is measured from the main page's viewport even for an element inside a frame, so the
  // same sum works for handles in the preview.
  const { x, y, width, height } = (await handle.boundingBox())!;
  await page.mouse.down();
  await page.mouse.move(x + width / 2 + across, y + height / 2 + down, { steps: 4 });
  await meanwhile();
  await page.mouse.up();
}

test('a new user adds a rule for one @ID, gives it a frame and a trimmed clip, and tries it', async () => {
  await press('Kho & Cửa hàng');
  const clip = makeClip(join(server.root, 'pháo hoa.webm'), { seconds: 20, width: 72, height: 128 });
  // The second file is this test's own source, which is no video, hence "1/2" in the message.
  await page.setInputFiles('#vp-kho-file', [clip, import.meta.filename]);
  await page.getByText('Đã thêm 1/2 video vào kho.').waitFor();

  await press('Hiệu ứng User');
  await press('Thêm luật');
  const card = page.locator('#vp-luat .mo');
  // The name is typed in two halves with a redraw between them. The second half goes to whatever
  // has the focus, so "Khách quý" comes out whole only if the redraw keeps the field, its text and
  // its caret.
  await card.getByLabel('Tên luật').pressSequentially('Khách ');
  await stateArrives();
  await page.keyboard.type('quý');
  await press('Dành riêng @ID', card);
  // Typed with an @ and capitals, and expected below as "lan.test".
  await card.locator('textarea').fill('@Lan.Test');
  await press('Đổi khung', card);
  await press('Cánh tím');
  await press('Khung + Video', card);
  await press('Chọn video', card);
  await press('pháo hoa.webm');
  await card.getByText('/ cả clip 0:20').waitFor();

  // The strip stands for the whole clip of 20 seconds, so a twentieth of its width is one second.
  // Moving the part by four of these must store videoTu 4, even though a state arrives during the
  // drag.
  const second = (await card.locator('.vp-cat-dai').boundingBox())!.width / 20;
  await drag(card.locator('.vp-cat-doan'), 4 * second, 0, stateArrives);
  await storedWhen(({ quyTac }) => quyTac.at(-1)?.videoTu === 4);
  await drag(card.locator('.vp-cat-tay'), 9 * second, 0);
  await press('Giữa', card);
  // The press on "Giữa" is the last change made, so the config that shows videoY 50 is the one to
  // examine.
  const { quyTac } = await storedWhen(config => config.quyTac.at(-1)?.videoY === 50);
  const { ten, users, khung, videoTu, videoDai } = quyTac.at(-1)!;
  assert.deepEqual([ten, users, khung, videoTu, videoDai], ['Khách quý', ['lan.test'], '02_canh_tim', 4, 10]);

  await card.getByLabel('Lời chào dưới tên').fill('Xin chào');
  // Listening starts before the press, since the answer could otherwise be over before anyone
  // waits for it.
  const reply = page.waitForResponse('**/api/vao-phong/thu');
  await press('Diễn thử', card);
  assert.equal((await (await reply).json()).loiChao, 'Xin chào');
  // The clip was trimmed to start at second 4, so a time beyond 4 on a video that is not paused
  // shows that it really plays.
  await until(() =>
    preview
      .locator('#vp-video')
      .evaluate((video: HTMLVideoElement) => !video.paused && video.currentTime > 4),
  );

  await press('Kho & Cửa hàng');
  // Taking a clip out of the library while a rule uses it brings up a question first. The rule
  // itself stays, and its card then says that the video is gone.
  await page.getByTitle('Bỏ khỏi kho').click();
  await page.getByText('Video này đang dùng ở 1 luật.').waitFor();
  await press('Bỏ');
  await press('Hiệu ứng User');
  await press('Sửa luật', page.locator('#vp-luat .vp-luat').last());
  await card.getByText('(video không còn trong kho)').waitFor();
});

test('clips that may lose their picture in OBS are told in one notice', async () => {
  const clip = (name: string) => {
    // Not a playable video, only some leading bytes and a codec name. With latin1 each character
    // becomes one byte, where UTF-8 would turn those above 7F into two. The file name at the end
    // makes the two files differ.
    const buffer = Buffer.from(`\x1a\x45\xdf\xa3\x86\x90V_MPEGH/ISO/HEVC${name}`, 'latin1');
    return { name, mimeType: 'video/x-matroska', buffer };
  };
  await page.setInputFiles('#vp-kho-file', ['a.mkv', 'b.mkv'].map(clip));
  await page.getByText('“a.mkv”, “b.mkv”: Trong OBS').waitFor();
});

// With n rules at the start, the held save stores n + 1 and the other window makes it n + 2. The
// page's next edit must then store n + 3, with the other window's rule second to last.
test('a rule that another window adds during a save outlives the next edit', async () => {
  const late = Promise.withResolvers<void>();
  await page.route(
    '**/api/vao-phong/config',
    async route => {
      // The request does reach the server, and only its answer is held back. The page is thus
      // still waiting for its save while the server already has the rule.
      const response = await route.fetch();
      await late.promise;
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  await press('Hiệu ứng User');
  const rules = page.locator('#vp-luat .vp-luat');
  await press('Thêm luật');
  const { quyTac } = await storedWhen(config => config.quyTac.length > defaults.quyTac.length);
  await store({ quyTac: [...quyTac, { ten: 'Cửa sổ khác' }] });
  await rules.getByText('Cửa sổ khác').waitFor();
  // Let go only after the other window's rule has been drawn, so the page receives an older list
  // after a newer one. Building the next edit on that older list would lose the rule.
  late.resolve();
  await press('Thêm luật');
  const after = await storedWhen(config => config.quyTac.length > quyTac.length + 1);
  assert.equal(after.quyTac.at(-2)!.ten, 'Cửa sổ khác');
});

test('a volume dragged back to its start blocks no redraw, and a closed card lets go of its clip', async () => {
  const path = makeClip(join(server.root, 'clip.webm'), { seconds: 6, width: 72, height: 128 });
  const video = new File([readFileSync(path)], 'clip.webm', { type: 'video/webm' });
  const { id: videoId } = await call<LibraryVideo>('POST /api/videos', formOf({ video }));
  const rule = { id: 'a', hien: 'video', videoId };
  await store({ kho: [videoId], quyTac: [rule] });
  const card = page.locator('.vp-luat[data-id="a"]');
  await press('Sửa luật', card);

  const slider = card.getByLabel('Âm lượng video');
  // The drag goes 40 pixels to the right, then the hover brings the mouse back to the centre where
  // it began. The button is released at the starting value of 50, after a higher one has been
  // saved.
  await drag(slider, 40, 0, async () => {
    await storedWhen(({ quyTac }) => quyTac[0]!.videoAmLuong > 50);
    await slider.hover();
  });
  await storedWhen(({ quyTac }) => quyTac[0]?.videoAmLuong === 50);
  // If the page still took the slider for held, it would not draw this state. Start 1 and length 5
  // must appear as 0:01 to 0:06.
  await store({ quyTac: [{ ...rule, videoTu: 1, videoDai: 5 }] });
  await card.getByText('0:01 → 0:06').waitFor();

  // Only the next save fails. The card must then go back to the stored part of the clip and not
  // keep the one just dragged.
  await page.route('**/api/vao-phong/config', route => route.abort(), { times: 1 });
  await drag(card.locator('.vp-cat-doan'), -40, 0);
  await toast(page, 'Không lưu được cài đặt').waitFor();
  await card.getByText('0:01 → 0:06').waitFor({ timeout: 20_000 });

  // Keeps hold of the element itself, because a locator would find nothing once the card is
  // closed. A media element whose network state is empty has no source loaded.
  const clip = (await card.locator('video').elementHandle())!;
  await press('Thu gọn', card);
  await until(() => clip.evaluate((shown: HTMLVideoElement) => shown.networkState === shown.NETWORK_EMPTY));
});

test('the previews do no work while nothing plays', async () => {
  await preview.locator('.vp-td.hien').first().waitFor();
  const isRunning = () => document.getAnimations().some(({ playState }) => playState === 'running');
  // Waits for the animations that bring the first element in to end, since what counts is the
  // preview at rest.
  await until(async () => !(await preview.locator('body').evaluate(isRunning)));
  // A browser runs no animation frames for a frame that is not rendered. One is requested in the
  // hidden preview, five pass on the page itself, and the count must still be 0.
  const hiddenFrames = await page.$eval('#lp-khung', async (frame: HTMLIFrameElement) => {
    let count = 0;
    frame.contentWindow!.requestAnimationFrame(() => count++);
    for (let index = 0; index < 5; index++) await new Promise(requestAnimationFrame);
    return count;
  });
  assert.equal(hiddenFrames, 0);
});

test('drags on the preview are saved, also when a state arrives while one is held', async () => {
  const { height } = (await page.locator('#lp-hop-xem').boundingBox())!;
  await store({ vungVideo: 100 });
  // The handle may be grabbed only when the band has been drawn at nearly full height; before that
  // it would still stand elsewhere.
  await until(() => preview.locator('#vp-gioi-video').evaluate(band => band.clientHeight > innerHeight - 20));
  // Pulling down by 74 percent of the height takes 100 to about 26, which the tolerance of one
  // around 25 accepts.
  await drag(preview.locator('#vp-tay-video'), 0, height * 0.74);
  await storedWhen(({ vungVideo }) => Math.abs(vungVideo - 25) <= 1);
  // While the focus is inside a frame, the outer document names the frame as its active element.
  // The drag must have put it there.
  assert.equal(await page.evaluate('document.activeElement.id'), 'lp-khung-vp');
  // The two pixels sideways are on purpose: khungX has to come out at exactly 50 all the same.
  await drag(preview.locator('#vp-gioi-khung'), 2, -height * 0.2, stateArrives);
  await storedWhen(({ khungCach, khungX }) => khungCach === 50 && khungX === 50);

  await press('Tim đội');
  await preview.locator('.tc-mau').waitFor();
  await press('Dừng');
  // One frame is let pass after the stop, so that a sample about to vanish would have done so
  // before it is counted.
  await preview.locator('body').evaluate(() => new Promise(requestAnimationFrame));
  assert.equal(await preview.locator('.tc-mau').count(), 1);
  await drag(preview.locator('#vp-gioi-tc [data-hx="1"][data-hy="0"]'), -100, 0);
  await page.getByText(/Riêng · cỡ \d\d%/).waitFor();
  await press('Mặc định');
  await page.getByText('Theo khung tên', { exact: true }).waitFor();
});

test('a field shows what was stored once it is left, and a failed save opens nothing', async () => {
  await page.fill('#vp-cho-lai', '500');
  await page.keyboard.press('Enter');
  // 500 is more than the server keeps: it stores 240, and the field has to show that number once
  // it has lost the focus.
  await storedWhen(({ choLaiPhut }) => choLaiPhut === 240);
  await page.locator('#vp-cho-lai').blur();
  await until(async () => (await page.inputValue('#vp-cho-lai')) === '240');

  // Without a limit on times, each save from this page fails. The test's own calls do not go
  // through the page, so a state can still arrive, and it must not open a card for the rule that
  // was refused.
  await page.route('**/api/vao-phong/config', route => route.abort());
  await press('Thêm luật');
  await toast(page, 'Không lưu được cài đặt').waitFor();
  await stateArrives();
  assert.equal(await page.locator('.vp-luat.mo').count(), 0);
});

// Typing goes on from field to field without waiting for a save. The focus is checked before and
// after the values are stored, because the redraw that follows a save could take it away.
test('a rule is filled in with Tab, whether the server answers at once or late', async () => {
  const card = page.locator('.vp-luat[data-id="a"]');
  const focused = () =>
    page.evaluate('document.activeElement.ariaLabel ?? document.activeElement.textContent');
  for (const answersAfterMs of [0, 300]) {
    // The second round adds a handler on top of the first. The newest one runs first, waits 300 ms
    // and falls back to the older one, which waits 0 ms and lets the request go on to the server.
    await page.route('**/api/vao-phong/config', async route => {
      await sleep(answersAfterMs);
      await route.fallback();
    });
    await store({ quyTac: [{ id: 'a', ten: 'Khách quý', loai: 'cap', tu: 10, den: null }] });
    await card.getByText('Cấp TikTok từ 10 trở lên').waitFor();
    // The card stays open into the second round, so a second press is not needed.
    if (answersAfterMs === 0) await press('Sửa luật', card);
    await card.getByLabel('Từ', { exact: true }).selectText();
    await page.keyboard.type('20');
    await page.keyboard.press('Tab');
    await page.keyboard.type('50');
    await page.keyboard.press('Tab');
    assert.equal(await focused(), 'Khung');
    const { quyTac } = await storedWhen(config => config.quyTac[0]?.den === 50);
    assert.deepEqual([quyTac[0]!.tu, quyTac[0]!.ten], [20, 'Khách quý']);
    assert.equal(await focused(), 'Khung');
  }
});

test("a tier's editor that the keyboard opens comes into view whole", async () => {
  await page.setViewportSize({ width: 1500, height: 800 });
  await press('Tim đội');
  // Pressing a key on a locator focuses the button first, so the editor opens without a mouse. The
  // window was made lower beforehand to leave less room below.
  await page.getByRole('button', { name: 'Sửa bậc này' }).nth(1).press('Enter');
  const isInView = (editor: Element) => editor.getBoundingClientRect().bottom <= innerHeight;
  await until(() => page.locator('#vp-len-cap .mo').evaluate(isInView));
});

test('a full list takes no further rule, and a rule that was for everyone gets its @IDs back', async () => {
  const vip = { id: 'vip', ten: 'Khách quý', loai: 'user', users: ['lan', 'minh'], khung: '15_canh_hong' };
  const rest = Array.from({ length: 40 }, (_, at) => ({ id: `r${at}`, ten: `Luật ${at}`, loai: 'tat-ca' }));
  // The 40 others and this rule make 41. Taking the last 40 drops r0, so the list is exactly full
  // and this rule stands at its end.
  await store({ quyTac: [...rest, vip].slice(-40) });
  const card = page.locator('#vp-luat > *', { hasText: 'Khách quý' });
  await card.waitFor();
  await press('Thêm luật');
  await toast(page, 'Danh sách luật đã đầy').waitFor();
  assert.equal(await page.locator('#vp-luat .mo').count(), 0);

  await press('Sửa luật', card);
  // Each choice is waited for in the store before the next is made, so the rule really was for
  // everyone in between. Its two names must still be there at the end.
  for (const [name, type] of [
    ['Mọi người', 'tat-ca'],
    ['Dành riêng @ID', 'user'],
  ] as const) {
    await press(name, card);
    await storedWhen(({ quyTac }) => quyTac.some(({ id, loai }) => id === 'vip' && loai === type));
  }
  assert.deepEqual((await stored()).quyTac.find(({ id }) => id === 'vip')?.users, vip.users);
});

test('rules are reordered by their handles and deleted after a question', async () => {
  await store({ quyTac: [...'abc'].map(id => ({ id, ten: `Luật ${id}`, loai: 'tat-ca' })) });
  // The stored list goes on after the test's rules with an id that begins with "lc". Asking for
  // those letters as well means that no other rule may stand between.
  const order = (ids: string) =>
    storedWhen(({ quyTac }) =>
      quyTac
        .map(({ id }) => id)
        .join('')
        .startsWith(`${ids}lc`),
    );
  const card = (id: string) => page.locator(`.vp-luat[data-id="${id}"]`);
  // The drop point is five pixels below the top edge of card a, which puts c in front of it: abc
  // becomes cab.
  await card('c')
    .locator('.vp-keo')
    .dragTo(card('a'), { targetPosition: { x: 200, y: 5 } });
  await order('cab');
  await press('Sửa luật', card('a'));
  await press('Xoá luật');
  await press('Xoá');
  await order('cb');
});

test('the benches say what plays, and an open Top rule stands still in the preview', async () => {
  let runs = 0;
  // Counts the requests that the first bench sends. The end of the test expects one, so the Enter
  // key must not run it twice.
  page.on('request', request => request.url().endsWith('vao-phong/gia-lap') && runs++);
  await page.fill('#vp-thu-cap', '5');
  await page.press('#vp-thu-chay', 'Enter');
  await page.getByText('Không luật nào khớp: cấp 5, tim đội 0.').waitFor();

  await press('BXH và User');
  await press('Sửa luật', page.locator('#vp-tiktok .vp-luat').first());
  await preview.locator('#vp-top.dung-yen').getByText('Đã thả 12.450 xu tuần này').waitFor();
  await until(() =>
    preview.locator('#vp-top video').evaluate((video: HTMLVideoElement) => video.currentTime > 3),
  );

  await press('Tim đội');
  await page.click('.bac-4 > img');
  await page.getByText(/^Đang diễn “Bậc 4/).waitFor();
  // The class tc-mau marks the sample that stands still, so leaving it out makes sure that the
  // banner found is one that plays.
  await preview.locator('.tc-san-khau:not(.tc-mau) #tc-chu-cap-moi:text-is("Cấp 30")').waitFor();
  await page.locator('#vp-len-cap').getByText('Lên tới Lv. 30–39').waitFor();
  assert.equal(runs, 1);
});
