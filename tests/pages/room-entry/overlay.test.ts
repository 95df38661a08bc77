// The room-entry page in the browser that OBS has, with the shipped frames and the real player.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, afterEach, test } from 'node:test';
import express from 'express';
import type { Page } from 'playwright-core';
import { TOP_RANKS } from '../../../app/common/room-entry/rules.ts';
import { listFrames } from '../../../app/server/room-entry/frames.ts';
import type { RoomEntryClip, RoomEntryTurn } from '../../../app/types/room-entry.ts';
import { roomEntry } from '../../server/room-entry/bench.ts';
import { makeClip } from '../../support/clips.ts';
import { cutTexts } from '../../support/cut-text.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { until } from '../../support/until.ts';
import { entry, LONG_NAME, levelUp } from './turns.ts';

const PAGE = '/vao-phong/index.html';
/**
 * Level 57 belongs to the highest tier, so the plate looked for is the one with data-bac 6.
 */
const TITLES = { timDoi: { cap: 57, diem: null, anh: null }, hoVe: { anh: null }, superFan: { anh: null } };

const clips = mkdtempSync(join(tmpdir(), 'velmora-entry-'));
makeClip(join(clips, 'wide.webm'), { seconds: 30, width: 128, height: 64 });
const bench = await openObsBench('vao-phong', 'likeboard');
bench.app.use('/uploads', express.static(clips));
const { engine } = roomEntry();
const announced: boolean[] = [];
let pages = 0;
// A page that connects gets the engine's state at once. Its own messages are only noted:
// registrations are counted in pages, and the starts and ends of banners are collected in
// announced.
bench.io.on('connection', socket => {
  socket.emit('vao-phong', engine.getState());
  socket.on('am-dang-ky', () => pages++);
  socket.on('tim-doi-dien', ({ dang }) => announced.push(dang));
});
after(async () => {
  await bench.close();
  rmSync(clips, { recursive: true });
});

/**
 * Each test puts its page here, so that the hook can close it even after a failure.
 */
let page: Page;
afterEach(() => page.close());

/** The page's clock stands still until the test moves it. */
async function open(): Promise<void> {
  // A turn sent before the page has registered would be lost, so opening waits until the count
  // goes up.
  const before = pages;
  page = await bench.browser.newPage({ viewport: { width: 540, height: 960 } });
  await page.clock.install({ time: 0 });
  await page.goto(bench.url + PAGE);
  await until(() => pages > before);
  // The clock can be paused only at a time still to come, hence the ten seconds added to the
  // page's own time.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));
}

const play = (turn: RoomEntryTurn) => bench.io.emit('vao-phong-luot', { ...turn, thu: true });
const has = async (selector: string) => (await page.locator(selector).count()) > 0;
const shows = (selector: string) => until(() => has(selector));
/**
 * The clip is asked to start at 28 for six seconds, which is more than the 30-second file has
 * left.
 */
const clip = (url: string): RoomEntryClip => ({ url, tu: 28, dai: 6, y: 0, am: 0, luatId: 'none' });

/** Lets time pass in small steps until the page shows this. */
const reaches = (selector: string, stepMs = 100) =>
  until(async () => (await has(selector)) || page.clock.fastForward(stepMs));

async function comesToRest(): Promise<void> {
  // fastForward resolves to nothing, which until takes as "not yet". Each miss therefore moves the
  // clock on by a second and the check is repeated.
  await until(async () => !(await has('.hien, video[src^="/uploads"]')) || page.clock.fastForward(1000));
  // What was hidden may still be fading out; two more seconds let that finish before the
  // animations are counted.
  await page.clock.fastForward(2000);
  await until(() => page.evaluate(() => document.getAnimations().length === 0));
}

const drawnPixels = () =>
  page.$eval('#vp-svga canvas', (canvas: HTMLCanvasElement) => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
    // The four bytes of a pixel are read as one number, which is zero only where nothing was
    // drawn.
    return new Uint32Array(data.buffer).filter(Boolean).length;
  });

/** Notes on the frame's canvas how many of the page's own pictures were drawn, fully visible, since it was cleared. */
const countSlots = () =>
  page.$eval('#vp-svga canvas', (canvas: HTMLCanvasElement) => {
    const pen = canvas.getContext('2d')!;
    // The originals are bound to the pen before they are replaced, since they fail without it. The
    // frame's player gets this same pen from the canvas, so its calls pass through the versions
    // below.
    const [clearRect, drawImage] = [pen.clearRect.bind(pen), pen.drawImage.bind(pen)];
    let slots = 0;
    // Clearing begins a new picture, so the count starts over and never adds up several frames.
    pen.clearRect = (...area) => {
      slots = 0;
      canvas.dataset['slots'] = '0';
      clearRect(...area);
    };
    // Just three arguments are passed on, so this holds only while pictures are drawn at their own
    // size.
    pen.drawImage = (picture: CanvasImageSource, x: number, y: number) => {
      if (picture instanceof HTMLCanvasElement && pen.globalAlpha > 0.95)
        canvas.dataset['slots'] = String(++slots);
      drawImage(picture, x, y);
    };
  });

test('every shipped frame plays with a long name, and leaves nothing behind', async () => {
  await open();
  // The counting must be in place before the first frame is drawn.
  await countSlots();
  assert.equal(listFrames().length, 31);
  for (const khung of listFrames()) {
    play(entry(LONG_NAME, { khung, ...TITLES }));
    await shows('#vp-khung.hien .vp-td.hien[data-bac="6"]');
    await page.clock.fastForward(2500);
    // runFor lets the drawing steps inside the 34 milliseconds happen, where a jump would skip
    // most of them. Waiting ends when three of the page's pictures are visible on a well-filled
    // canvas.
    await until(async () => {
      await page.clock.runFor(34);
      return (await has('canvas[data-slots="3"]')) && (await drawnPixels()) > 30_000;
    });
    await comesToRest();
    // An empty canvas at rest shows that the frame cleared its last picture; the message names the
    // frame that did not.
    assert.equal(await drawnPixels(), 0, khung);
  }
});

/** Whether the highest plate's crown, once it has come in, stays under the middle of a Top frame's second line. */
function crownClearsText(): boolean {
  const plate = document.querySelector('.vp-td[data-bac="6"]')!;
  // Entrances are put at their end first, because a crown still on its way would be measured in
  // the wrong place.
  for (const entrance of plate.getAnimations()) entrance.finish();
  const crown = plate.querySelector('.td-vuong-mien path')!.getBoundingClientRect();
  const line = document.querySelector('#vp-top-dong')!.getBoundingClientRect();
  return crown.top > line.top + line.height / 2;
}

test('both Top sets show their strip and plates while the clip stands still', async () => {
  await open();
  for (const kieuTop of ['tu-linh', 'rong-con'] as const) {
    for (const khungTop of TOP_RANKS) {
      // The name begins with the rank, so the wait below cannot be satisfied by the turn shown
      // before.
      play(
        entry(`${khungTop} ${LONG_NAME}`, { khungTop, kieuTop, xu: { so: 12450, ky: 'tuần 3' }, ...TITLES }),
      );
      await shows(`#vp-top.hien:has-text("${khungTop} Nguyễn")`);
      // A video runs in real time, whatever the page's clock does, so it is stopped at a fixed
      // picture. The strip and plates must then appear by the clock alone.
      await page.$eval('#vp-top video', (video: HTMLVideoElement) => {
        video.pause();
        video.currentTime = 3;
      });
      await reaches('#vp-top.dung-yen .vp-td.dh-hv.hien', 17);
      assert.equal(await page.textContent('#vp-top-dong'), 'Đã thả 12.450 xu tuần 3');
      const [strip, frame] = await Promise.all(
        ['#vp-top-ten', '#vp-top'].map(id => page.$eval(id, box => box.clientWidth)),
      );
      // The strip has to take between 30 and 50 percent of the frame's width, even with the long
      // name.
      assert.ok(strip! > frame! * 0.3 && strip! < frame! * 0.5);
      assert.ok(await page.evaluate(crownClearsText), `${kieuTop} ${khungTop}`);
    }
  }
  await comesToRest(); // the clip stands and never ends: its time runs out
});

test('the banner rises into every tier, tells the server, and names nothing as markup', async () => {
  await open();
  // The list is shared by the whole file, so banners from earlier tests are removed first.
  announced.length = 0;
  const ornaments = [];
  // The positions double as tiers: 5 at position 1 is tier 1, 10 is tier 2, and so on to 50 at 6.
  // Level 1 at position 0 is raised to tier 1.
  for (const [index, level] of [1, 5, 10, 20, 30, 40, 50].entries()) {
    play(levelUp('<b>Lan</b>', level, { chuPhong: '/gone.png' }));
    await shows('.tc-san-khau.pha-nap');
    await page.clock.fastForward(1520);
    // The host's picture does not exist, so the default one must have taken its place.
    await shows(`.da-dot-pha[data-bac="${Math.max(1, index)}"] #tc-avt-chu[src$="avt-chu-mac-dinh.svg"]`);
    // Level 1 is a joining, which shows the name in a different element. Reading the tags back as
    // text proves that they were not taken as markup.
    assert.equal(
      await page.locator(level === 1 ? '#tc-gn-ten' : '#tc-ten-thanh-vien').innerText(),
      '<b>Lan</b>',
    );
    assert.deepEqual(await cutTexts(page), []);
    ornaments.push(
      await page
        .locator('.tc-canh-3d.trai, .tc-vuong-mien-dinh')
        .evaluateAll(parts => parts.filter(part => getComputedStyle(part).animationName !== 'none').length),
    );
  }
  // No ornament moves at levels 1 and 5, one of them at 10, and both from 20 on.
  assert.deepEqual(ornaments, [0, 0, 1, 2, 2, 2, 2]);
  assert.equal(await page.$eval('#tc-cum-chinh', cluster => cluster.clientWidth), Math.round(540 * 0.92));
  await comesToRest();
  // Seven banners each report a start and an end, which makes 14 messages in strict turns.
  await until(() => announced.length === 14);
  assert.deepEqual(announced, Array(7).fill([true, false]).flat());
  assert.equal(await has('[data-tc-an]'), false);
});

test('a banner that starts while the app restarts costs the later ones no picture', async () => {
  await open();
  // Lists the pictures a viewer would see as broken: loading is over, nothing came, and the
  // element is not hidden.
  const broken = () =>
    page.$$eval('#tc-san-khau img[src]', images =>
      (images as HTMLImageElement[])
        .filter(image => image.complete && image.naturalWidth === 0 && image.style.visibility !== 'hidden')
        .map(image => image.src),
    );
  // Refusing every picture imitates an app that is not answering while the first banner starts.
  await page.route(/\.(png|webp|svg)$/, route => route.abort());
  play(levelUp('Lan', 20));
  await shows('.tc-san-khau.pha-nap');
  assert.deepEqual(await broken(), []);
  await page.unroute(/\.(png|webp|svg)$/);
  await comesToRest();
  play(levelUp('Minh', 20));
  await reaches('.da-dot-pha');
  // The second banner must ask for its pictures again and also lift the hiding left by the first.
  await until(() =>
    page.$$eval('#tc-san-khau img[src]', images =>
      (images as HTMLImageElement[]).every(image => image.naturalWidth > 0 && !image.style.visibility),
    ),
  );
  await comesToRest();
});

test('a clip starts early enough for its length, and a wide one is shown whole', async () => {
  await open();
  play(entry('Lan', { khung: null, video: clip('/uploads/wide.webm') }));
  await shows('#vp-video-vung.hien .vp-video-top-ngang');
  const { start, muted } = await page.$eval('#vp-video', async (video: HTMLVideoElement) => {
    // The start can be read only once something has been played, and a timeupdate tells when to
    // look again.
    while (video.played.length === 0)
      await new Promise(resolve => video.addEventListener('timeupdate', resolve));
    return { start: Math.round(video.played.start(0)), muted: video.muted };
  });
  // Six seconds must fit into 30, so playing begins at 24 instead of 28. A volume of 0 leaves the
  // video muted.
  assert.deepEqual([start, muted], [24, true]);
  await comesToRest();
});

test('missing files hold nothing, and a frame that hung is tried again', async () => {
  await open();
  let requests = 0;
  // The first request gets no answer at all, neither data nor an error; later ones go through.
  await page.route('**/02_canh_tim.svga*', route => ++requests > 1 && route.continue());
  play(entry('Lan', { khung: 'gone', video: clip('/uploads/gone.webm') }));
  bench.io.emit('vao-phong-luot', entry('Minh', { khung: '02_canh_tim', uuTien: 2000 }));
  bench.io.emit('vao-phong-luot', entry('Hoa', { khung: '02_canh_tim', uuTien: 2000 }));
  const start = await page.evaluate(() => Date.now());
  // The clock moves one millisecond at a time, so the time measured next is close to when the
  // frame was asked for. The entry with missing files may delay it by less than four seconds.
  await until(async () => requests === 1 || page.clock.fastForward(1));
  assert.ok((await page.evaluate(() => Date.now())) - start < 4000);
  // Eight seconds let the page give up on the hung frame. The next entry wants the same one, and
  // only a fresh request, the second, can bring it.
  await page.clock.fastForward(8000);
  await reaches('#vp-khung.hien', 20);
  assert.equal(requests, 2);
});

test('hundreds of entries leave the page no larger', async () => {
  await open();
  const devtools = await page.context().newCDPSession(page);
  const nodesAfter = async (count: number) => {
    for (let index = 0; index < count; index++) {
      // Levels run from 1 to 60 and start over, so neighbouring entries differ and the wait for
      // the number belongs to this turn.
      const cap = 1 + (index % 60);
      play(
        index % 25 === 0
          ? levelUp(`Fan ${index}`, cap)
          : entry(`Fan ${index}`, { timDoi: { ...TITLES.timDoi, cap } }),
      );
      await shows(
        index % 25 === 0 ? '.tc-san-khau.hien' : `#vp-khung.hien .vp-td.hien strong:text-is("${cap}")`,
      );
    }
    await comesToRest();
    // Removed nodes count until they are collected, so collection is forced before the counters
    // are read.
    await devtools.send('HeapProfiler.collectGarbage');
    return devtools.send('Memory.getDOMCounters');
  };
  // The first 60 turns warm the page up, with whatever it keeps for good; the 200 after them may
  // add no more than 20 nodes or listeners.
  const [before, later] = [await nodesAfter(60), await nodesAfter(200)];
  assert.ok(later.nodes <= before.nodes + 20, `${before.nodes} → ${later.nodes} nodes`);
  assert.ok(later.jsEventListeners <= before.jsEventListeners + 20);
});

test('the review mode loops a frame for its parent, and only the latest request answers', async () => {
  // The parent answers "ready" with two requests in a row and writes down each message without its
  // first 14 characters, the common beginning. Time runs normally here, since no clock is
  // installed.
  page = await bench.open(`<iframe src="${PAGE}?xem-danh-hieu=1" width="800" height="500"></iframe><script>
    onmessage = ({ data, source }) => {
      document.body.append(data.loai.slice(14) + (data.ok ?? '') + ' ');
      if (data.loai !== 'vzl-vp-review-ready') return;
      for (const capTimDoi of [5, 45]) source.postMessage({ loai: 'vzl-vp-review', action: 'play', capTimDoi });
    };</script>`);
  await shows('body:has-text("resulttrue")');
  assert.equal(await page.frames()[1]!.locator('.vp-td.hien[data-bac="5"]').count(), 1);
  // A second result would appear in this text, so the request for level 5 must stay unanswered;
  // the plate of tier 5 belongs to level 45.
  assert.equal((await page.innerText('body')).trim(), 'ready resulttrue');
});
