/*
 * Checks the sound grid of the deck in real browser pages, against one server that all tests here
 * share. A page at /loa-may/ stays open as the speaker, and its audio elements are recorded, so a
 * test can ask what really sounds. The board is emptied before each test, which then makes tiles
 * over the HTTP API and opens one or more deck pages. Pages hear of changes some time after they
 * happen, so results are awaited by polling tile marks or stored slots rather than read once.
 */
import assert from 'node:assert/strict';
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { after, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import type {} from '../../../app/public/deck/globals.d.ts';
import type { SoundSlot } from '../../../app/types/rows.ts';
import { clickTwice, launchBrowser, toast } from '../../support/browser.ts';
import { ffmpeg } from '../../support/ffmpeg.ts';
import { formOf } from '../../support/requests.ts';
import { RunningServer } from '../../support/running-server.ts';
import { toneWav } from '../../support/tone.ts';
import { until } from '../../support/until.ts';

declare global {
  /** On the speaker page. */
  var sounding: () => HTMLAudioElement[];
}

const server = await RunningServer.start();
const browser = await launchBrowser();
after(async () => {
  await browser.close();
  await server.stop();
});
const speaker = await browser.newPage();
// Has to be registered before goto, because an init script runs ahead of the scripts of documents
// loaded afterwards. The subclass notes elements built with new Audio() and passes no address on,
// so it fits code that sets src later.
await speaker.addInitScript(() => {
  const made: HTMLAudioElement[] = [];
  const RealAudio = window.Audio;
  window.Audio = class extends RealAudio {
    constructor() {
      super();
      made.push(this);
    }
  };
  // An element that was paused or has run to its end reports paused, so this leaves those playing
  // now, though the list keeps all that were made.
  globalThis.sounding = () => made.filter(audio => !audio.paused);
});
await speaker.goto(`${server.url}/loa-may/`);

const tone = join(server.root, 'tiếng.wav');
writeFileSync(tone, toneWav(10));

const board = async (): Promise<SoundSlot[]> => (await server.call('GET /api/sounds')).data.slots;
const stored = async (id: number) => (await board()).find(slot => slot.id === id)!;

/**
 * The slot comes first, because the upload needs its id. A test that watches a sounding tile for
 * long should ask for many seconds or set lap.
 */
async function newTile(fields: Record<string, unknown> = {}, seconds = 10): Promise<number> {
  const { id } = (await server.call('POST /api/sounds')).data;
  const sound = new File([toneWav(seconds)], 'tone.wav', { type: 'audio/wav' });
  await server.call('POST /api/sounds/tep', formOf({ sound, slotId: String(id) }));
  await server.call(`PUT /api/sounds/${id}`, fields);
  return id;
}

// Only the slots go: the server, the speaker and the pages of earlier tests live on, so a test
// cannot count on a fresh server.
beforeEach(async () => {
  for (const { id } of await board()) await server.call(`DELETE /api/sounds/${id}`);
});

/**
 * The options come last and can replace the default viewport. browser.newPage gives each page its
 * own context, so two boards share no cookies or storage and agree only through the server.
 */
async function openBoard(options: Parameters<typeof browser.newPage>[0] = {}): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1400, height: 900 }, ...options });
  await page.goto(`${server.url}/deck/`);
  // Waits for the socket as well as the drawn grid, since a change made before the connection
  // stands could pass the page by.
  await page.waitForFunction(() => Deck!.socket.connected && document.querySelector('#sound-grid .tile-add'));
  return page;
}

const tiles = (page: Page) => page.locator('.sound-tile');
const marks = (page: Page) =>
  tiles(page).evaluateAll(all =>
    all.map(({ classList }) => ['is-playing', 'is-paused'].filter(mark => classList.contains(mark)).join()),
  );
/**
 * Both lists are compared as comma-joined text: a silent tile before a playing one gives
 * ",is-playing". Name a mark for every tile on the board, with '' for a silent one.
 */
const marksBecome = (page: Page, ...wanted: string[]) =>
  until(async () => String(await marks(page)) === String(wanted));

/** From now on nothing in the page happens by itself after a while. */
const holdTimers = (page: Page) => page.evaluate(() => Object.assign(window, { setTimeout: () => 0 }));

async function openSettings(page: Page, index = 0) {
  await tiles(page).nth(index).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Cài đặt' }).click();
  const panel = page.getByRole('dialog', { name: 'Cài đặt ô âm thanh' });
  await panel.locator('.is-ready').waitFor();
  return panel;
}

test('every window shows what sounds, also one opened later, and all of them after the app restarts', async () => {
  // Long enough to sound on while a busy machine looks at every window.
  await newTile({}, 100);
  await newTile({ loai: 'music', lap: true });
  const page = await openBoard();
  const other = await openBoard();
  const music = page.getByRole('button', { name: 'dừng nhạc' });
  await tiles(page).nth(1).click();
  await marksBecome(other, '', 'is-playing');
  // This button pauses the music instead of ending it, so the second tile must become is-paused
  // while the effect sounds.
  await music.click();
  await tiles(page).nth(0).click();
  // The third window opens after all the presses, so it has to learn the state on loading and not
  // from messages.
  for (const window of [page, other, await openBoard()]) await marksBecome(window, 'is-playing', 'is-paused');
  assert.equal(await tiles(other).nth(1).getAttribute('title'), 'tone.wav — bấm để tắt');

  await tiles(other).nth(1).click();
  await marksBecome(page, 'is-playing', '');
  await server.kill();
  await server.start();
  // The speaker plays on, so the server that never started this sound shows it and stops it.
  await until(async () => (await server.call('GET /api/sounds')).data.slots[0].is_playing);
  for (const window of [page, other]) await marksBecome(window, 'is-playing', '');
  const secondSpeaker = server.connect();
  const told: number[] = [];
  secondSpeaker.on('sounds-playing', ({ ids }) => void told.push(ids.length));
  // The second speaker reports an empty dangKeu list. The last count told must still be 1: a
  // speaker that plays nothing does not wipe out what the first one plays.
  secondSpeaker.emit('join-loa-may', { dangKeu: [] });
  await until(() => told.at(-1) === 1);
  await page.getByRole('button', { name: 'Tắt hết' }).click();
  await marksBecome(other, '', '');
  await until(() => speaker.evaluate(() => sounding().length === 0));
});

test('an effect is hit in rhythm, while a double click on music starts it', async () => {
  await newTile();
  await newTile({ loai: 'music' });
  const page = await openBoard();
  const presses: string[] = [];
  // Collects the presses that really leave the page. The 3 expected below are two for the effect,
  // which the second click strikes anew, and one for the music, where a second would turn it off.
  page.on('request', request => request.url().endsWith('/bam') && presses.push(request.url()));
  // The index counts from 0, nth-child from 1. A tile still marked is-pending has not settled,
  // even if it already shows as playing.
  const settled = (index: number) => () =>
    page.locator(`.sound-tile:nth-child(${index + 1}).is-playing:not(.is-pending)`).waitFor();
  for (const index of [0, 1]) await clickTwice(tiles(page).nth(index), settled(index));
  await marksBecome(page, 'is-playing', 'is-playing');
  assert.equal(presses.length, 3);
});

test('a press that waits for its answer is not sent again, though the board is read anew meanwhile', async () => {
  const id = await newTile({ loai: 'music', lap: true }, 100);
  const page = await openBoard();
  const music = page.getByRole('button', { name: 'dừng nhạc' });
  for (const [button, path, label] of [
    [tiles(page).first(), `${id}/bam`, 'Nhạc nền'],
    [music, 'nhac', 'Nhạc chờ'],
  ] as const) {
    const { promise: answer, resolve: letAnswer } = Promise.withResolvers<void>();
    let presses = 0;
    await page.route(`**/api/sounds/${path}`, async route => {
      presses++;
      await answer;
      await route.continue();
    });
    await button.click();
    await until(() => presses === 1);
    // A change from outside makes the page draw the board anew; seeing the new label proves that
    // this happened before the second click, while the first press is still held.
    await server.call(`PUT /api/sounds/${id}`, { label });
    await page.getByText(label).waitFor();
    await button.click();
    letAnswer();
    // The rounds build on each other: the first leaves the music playing, and the second pauses
    // it.
    await marksBecome(page, path === 'nhac' ? 'is-paused' : 'is-playing');
    assert.equal(presses, 1);
  }
});

test('a new tile takes a file at once, before the app has answered, and then asks for its trimming', async () => {
  const page = await openBoard();
  const { promise: answer, resolve: letAnswer } = Promise.withResolvers<void>();
  await page.route('**/api/sounds', async route => {
    // The board is read from the same address, so only the POST that makes the tile is held.
    if (route.request().method() === 'POST') await answer;
    await route.continue();
  });
  const opened = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Thêm ô âm thanh' }).click();
  const chooser = await opened;
  assert.ok(await chooser.element().evaluate(field => field.isConnected), 'Safari forgets a loose field');
  // The file is chosen while the POST still waits, so the page has to keep it until the tile has
  // an id.
  await chooser.setFiles(tone);
  letAnswer();
  await page.getByRole('dialog', { name: 'Cài đặt ô âm thanh' }).waitFor();
  assert.deepEqual(
    (await board()).map(tile => tile.sound_original_name),
    ['tiếng.wav'],
  );
});

test('the part that plays is dragged with the mouse, moved by keys and tried out', async () => {
  const id = await newTile({ start_ms: 1000 });
  const page = await openBoard();
  const panel = await openSettings(page);
  const start = panel.getByRole('slider', { name: 'Điểm bắt đầu' });
  const end = panel.getByRole('slider', { name: 'Điểm kết thúc' });
  const track = (await panel.locator('.trim-track').boundingBox())!;
  // Takes a share of the track's width: 0.5 on a tone of 10 s means 5000 ms. The pointer ends 100
  // px above the track, so the drag must go on outside it.
  const dragTo = async (handle: typeof start, share: number) => {
    await handle.hover();
    await page.mouse.down();
    await page.mouse.move(track.x + track.width * share, track.y - 100, { steps: 3 });
    await page.mouse.up();
  };
  await dragTo(end, 0.5);
  // A share of 0.9 would be 9000 ms, beyond the end at 5000, so the start stops 100 ms short of
  // it, at 4900.
  await dragTo(start, 0.9);
  await until(async () => (await stored(id)).start_ms === 4900);
  assert.equal((await stored(id)).end_ms, 5000);
  await panel.getByRole('button', { name: 'Nghe thử' }).click();
  await panel.getByRole('button', { name: 'Dừng' }).waitFor();
  await panel.getByRole('button', { name: 'Nghe thử' }).waitFor();
  // The key takes 1000 ms off, from 4900 to 3900. The drag past the right edge then stores null,
  // which means no cut at the end, and 10 s less 3.9 s gives the 6.1 s shown.
  await start.press('PageDown');
  await dragTo(end, 1.2);
  await until(async () => (await stored(id)).end_ms === null);
  assert.equal((await stored(id)).start_ms, 3900);
  await panel.getByText('(6.1s)').waitFor();
});

test('a recording that does not tell its length keeps its start and is tried out to its end', async () => {
  const id = await newTile();
  // As a browser records it: written as a stream, with no length in its head.
  const recording = ffmpeg(...'-f lavfi -i sine=d=3 -live 1 -f webm -'.split(' '));
  const sound = new File([recording], 'giọng.webm', { type: 'audio/webm' });
  await server.call('POST /api/sounds/tep', formOf({ sound, slotId: String(id) }));
  await server.call(`PUT /api/sounds/${id}`, { start_ms: 500 });
  const page = await openBoard();
  await tiles(page).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Cài đặt' }).click();
  const tryOut = page.getByRole('button', { name: 'Nghe thử' });
  await tryOut.click({ trial: true }); // until the panel has settled
  const since = performance.now();
  await tryOut.click();
  await tryOut.waitFor();
  // From 0.5 s to the end of a 3 s recording there are about 2.5 s to hear. The limit of 2 s
  // leaves some room, yet catches a preview that stops early.
  assert.ok(performance.now() - since > 2000, 'the preview was cut short');
  assert.deepEqual(await page.locator('.trim output').allTextContents(), ['0:00.5', '—']);
});

test('the panel stays inside a small window, also when it grows', async () => {
  await newTile();
  const page = await openBoard({ viewport: { width: 420, height: 800 } });
  const panel = await openSettings(page);
  await panel.getByRole('button', { name: 'Music' }).click();
  await panel.getByLabel('Vòng lặp').waitFor();
  await until(async () => {
    const { x, y, width, height } = (await panel.boundingBox())!;
    // The window's 420 by 800 less a margin of 4 px on the right and at the bottom.
    return x + width <= 416 && y + height <= 796;
  });
});

test('settings are saved field by field, and "Lưu" confirms only what the server took', async () => {
  const id = await newTile({ loai: 'music' });
  const page = await openBoard();
  const panel = await openSettings(page);
  const { data: channel } = await server.call('POST /api/channels', { name: 'Hai', kind: 'deck' });
  await panel.getByLabel('Vòng lặp').check();
  await panel.getByTitle('rose').click();
  // 7000 is cut to 5000, both in the store and in the field, while the dot in "1.000" is taken for
  // a thousands mark and gives 1000.
  await panel.getByLabel('Fade vào').fill('7000');
  await panel.getByLabel('Fade ra').fill('1.000');
  await until(async () => (await stored(id)).fade_in_ms === 5000 && (await stored(id)).fade_out_ms === 1000);
  assert.equal(await panel.getByLabel('Fade vào').inputValue(), '5000');
  await panel.getByLabel('Chữ trên nút').fill('Hú');
  await panel.getByLabel('Âm lượng').fill('40');
  await panel.getByRole('button', { name: 'Lưu' }).click();
  await page.getByText('Đã lưu').click();
  const { label, volume, color, lap } = await stored(id);
  assert.deepEqual([label, volume, color, lap], ['Hú', 40, 'rose', 1]);

  const again = await openSettings(page);
  await again.getByLabel('Phát ra ở').selectOption(`Overlay ${channel.slug}`);
  await until(async () => (await stored(id)).channel_id === channel.id);
  await again.getByLabel('Phát ra ở').selectOption('🔊 Loa máy tính (khuyên dùng)');
  await until(async () => (await stored(id)).channel_id === null);

  await server.call(`DELETE /api/sounds/${id}`);
  await holdTimers(page); // so that the name is sent by the button alone
  await again.getByLabel('Chữ trên nút').fill('Mất');
  // Pressed twice, because a failed save must not leave the name counted as sent. Emptying the
  // notices makes the second round wait for a message of its own.
  for (const _attempt of [1, 2]) {
    await again.getByRole('button', { name: 'Lưu' }).click();
    await page.getByText('Không tìm thấy ô').first().waitFor();
    assert.equal(await page.getByText('Đã lưu').count(), 0);
    await page.locator('#kho-thong-bao').evaluate(notices => notices.replaceChildren());
  }
  assert.equal(await again.isVisible(), true);
});

test('a name typed just before a click beside the panel is saved by that click, which may leave the page', async () => {
  const id = await newTile();
  const page = await openBoard();
  const panel = await openSettings(page);
  // With timers held, no delayed save can send the name, which leaves the click outside the panel.
  await holdTimers(page);
  await panel.getByLabel('Chữ trên nút').fill('Vội');
  await page.mouse.click(5, 5);
  await until(async () => (await stored(id)).label === 'Vội');
});

test('a name needs at most two lines, else it runs along one', async () => {
  await newTile({ label: 'Ngắn' });
  await newTile({ label: 'Nhạc nền sôi động cho phần chơi trò chơi' });
  const page = await openBoard();
  const scrolling = () =>
    page.locator('.sound-name').evaluateAll(all => all.map(n => n.classList.contains('is-scrolling')));
  await until(async () => String(await scrolling()) === 'false,true');
  // Three columns make the tiles wide enough for two lines. The window keeps its size, so the
  // names have to be measured again without a resize event.
  await page.addStyleTag({ content: '#sound-grid { grid-template-columns: repeat(3, 1fr) }' });
  await until(async () => String(await scrolling()) === 'false,false');
});

test('"Lưu" waits for a fade that is still to be sent, and does not call it saved when it fails', async () => {
  const id = await newTile();
  const page = await openBoard();
  const panel = await openSettings(page);
  // The test answers in place of the server, so the fade fails while the panel is open.
  await page.route(`**/api/sounds/${id}`, route =>
    route.fulfill({ status: 500, json: { error: 'Đĩa đầy' } }),
  );
  await holdTimers(page);
  await panel.getByLabel('Fade vào (ms)').fill('700');
  await panel.getByRole('button', { name: 'Lưu' }).click();
  await page.getByText('Đĩa đầy').waitFor();
  assert.deepEqual([await page.getByText('Đã lưu').count(), await panel.isVisible()], [0, true]);
});

test('a sound that no browser can read is told in its settings, and where it is pressed', async () => {
  const id = await newTile();
  const [page, other] = [await openBoard(), await openBoard()];
  await other.clock.install();
  await tiles(other).click(); // as long as all is well
  // This page pressed the tile while it could still be played. Five seconds on its clock make that
  // press old, so the failure that the first page sets off must not be told here.
  await other.clock.fastForward(5000);
  const bytes = ffmpeg(...'-f lavfi -i sine=d=1 -f aiff -'.split(' '));
  const sound = new File([bytes], 'Vỗ tay.aiff', { type: 'audio/aiff' });
  await server.call('POST /api/sounds/tep', formOf({ sound, slotId: String(id) }));
  await tiles(page).getByText('Vỗ tay.aiff').waitFor();
  await tiles(page).click();
  await toast(page, '“Vỗ tay.aiff”: Không phát được').waitFor();
  await tiles(page).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Cài đặt' }).click();
  await page.getByText('Không đọc được file này').waitFor();
  assert.equal(await toast(other, 'Không phát được').count(), 0);
});

test("a rule's sound can be silenced from a page that opens later, also after the board was edited", async () => {
  const id = await newTile({}, 60);
  const { sound_id } = await stored(id);
  const rule = { event_type: 'follow', hanh_dong: 'am_thanh', sound_id, enabled: 1 };
  const { id: rule_id } = (await server.call('POST /api/triggers', rule)).data;
  await server.call('POST /api/connection/test', { event_type: 'follow', rule_id });
  const page = await openBoard();
  // The edit makes the page draw the board anew; the stop button has to survive that, although no
  // tile was pressed to start the sound.
  await server.call(`PUT /api/sounds/${id}`, { label: 'Mới' });
  await page.getByText('Mới', { exact: true }).waitFor();
  await page.locator('#stop-all-btn').click();
  await page.locator('#stop-all-btn').waitFor({ state: 'hidden' });
});
