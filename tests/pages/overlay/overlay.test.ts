/*
 * Runs the overlay page in a browser against a bench server and judges it by what it reports over
 * its socket and by what it shows. The tests play the server's part: they emit play, resume or
 * stop and wait until the page has answered. A listener on each connection files the reports in
 * arrays that all tests share; told and payloads are emptied before each test, while shown is
 * emptied by the tests that need it. Pages and browsers are closed after their test, since an emit
 * reaches whatever page is still connected.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, beforeEach, type TestContext, test } from 'node:test';
import { setTimeout } from 'node:timers/promises';
import express from 'express';
import type { Page } from 'playwright-core';
import { pageFile, pageFolder } from '../../../app/server/core/static.ts';
import { createOverlayRouter } from '../../../app/server/routes/overlay-pages.ts';
import { overlayChannels } from '../../../app/server/store/index.ts';
import type { PlaybackStopped, PlayMessage } from '../../../app/types/playback.ts';
import { AS_OBS, openEverydayBrowser } from '../../support/everyday-browser.ts';
import { openObsBench } from '../../support/page-bench.ts';
import { toneMessage, toneWav } from '../../support/tone.ts';
import { until } from '../../support/until.ts';

const channelId = overlayChannels.getDefault()!.id;
const bench = await openObsBench('shared');
after(() => bench.close());

bench.app.use('/overlay-assets', pageFolder('overlay'));
bench.app.use('/overlay', createOverlayRouter());
bench.app.get('/sw-overlay.js', (_req, res) => res.sendFile(pageFile('overlay/sw-overlay.js')));
bench.app.get('/uploads/broken.webm', (_req, res) => void res.type('webm').send('no clip at all'));
bench.app.get('/uploads/silent.webm', () => {}); // never answers
// Announces the length of a whole clip of 60 seconds, writes only its first 270,000 bytes and
// leaves the answer open. The page can begin to play and then runs dry.
bench.app.get('/uploads/half.wav', (_req, res) => {
  const clip = toneWav(60);
  res.type('wav').set('Content-Length', String(clip.length)).write(clip.subarray(0, 270_000));
});
bench.app.get('/uploads/tone.wav', (_req, res) => void res.type('wav').send(toneWav(1)));
bench.app.use('/uploads', express.static(`${import.meta.dirname}/../../fixtures`));

/** What the page told the server, as "event serial". */
const told: string[] = [];
/**
 * Gets an entry for each report, also for the late ones that told leaves out, so the indexes of
 * the two agree only up to the first of those. Entry 0 is the payload of join-overlay.
 */
const payloads: Record<string, unknown>[] = [];
/** Whether its frames are drawn, as the page has told it. */
const shown: boolean[] = [];
bench.io.on('connection', socket =>
  socket.onAny((event, payload) => {
    // Kept apart, so that the exact lists of reports below do not depend on when the page tells
    // this.
    if (event === 'page-shown') return void shown.push(payload.isShown);
    payloads.push(payload);
    // A clip that a test has held tells anew how long it needs.
    const isBehind = payload.secondsLeft < payload.duration;
    // For a payload without these fields the comparison of undefined values is false, so it is
    // noted. Without a playId the event stands alone, as in "join-overlay".
    if (!isBehind) told.push(payload.playId ? `${event} ${payload.playId}` : event);
  }),
);

const play = (playId: number, file = 'alpha.webm', volume = 100) =>
  bench.io.emit('play', { playId, volume, videoUrl: `/uploads/${file}`, masterVolume: 10 } as PlayMessage);

/**
 * Waits for join-overlay, because a play that is emitted before the page has connected would not
 * reach it.
 */
async function openOverlay(t: TestContext, query = ''): Promise<Page> {
  const page = await bench.open(`/overlay${query}`, { width: 320, height: 180 });
  t.after(() => page.close());
  await until(() => told.includes('join-overlay'));
  return page;
}

/** Every clip halts at its start until the server says "resume", so that no check has to be quick. */
const holdClips = (page: Page) =>
  page.evaluate(() => {
    const video = document.querySelector('video')!;
    // Loadstart fires for each new source, so one call holds the later clips too. It has to come
    // before the play that it should hold.
    video.addEventListener('loadstart', () => video.pause());
  });

const isShown = (page: Page) =>
  page.evaluate(() => document.querySelector('#player')!.classList.contains('visible'));

/** Whether a worker stands by that shows the waiting page while the app is off. */
const isKeptAlive = (page: Page) =>
  page.evaluate(async () => (await navigator.serviceWorker.getRegistrations()).length > 0);

/** Red, green, blue and alpha of two points of the picture as OBS gets it: the clip's box and its empty corner. */
async function pointsOf(page: Page): Promise<number[][]> {
  // Without omitBackground the screenshot would have a white ground, and the alpha of the page
  // could not be read.
  const picture = (await page.screenshot({ omitBackground: true })).toString('base64');
  return page.evaluate(async data => {
    // The picture goes back into the page to be decoded, as the browser can turn a PNG into pixels
    // by itself.
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
    const canvas = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
    canvas.drawImage(image, 0, 0);
    return [
      [90, 90],
      [300, 170],
    ].map(([x, y]) => [...canvas.getImageData(x!, y!, 1, 1).data]);
  }, picture);
}

beforeEach(() => {
  told.length = 0;
  payloads.length = 0;
});

test('a clip plays over a transparent page, the next one follows, and nothing stays', async t => {
  const page = await openOverlay(t);
  await holdClips(page);
  play(1);
  // Alpha 255 means that the clip is fully there; during a fade its colours would still be mixed
  // with nothing.
  await until(async () => (await pointsOf(page))[0]![3] === 255);
  const [box, corner] = await pointsOf(page);
  assert.ok(box![0]! > 200 && box![1]! < 60, `red box, got ${box}`);
  assert.equal(corner![3], 0);
  bench.io.emit('resume');
  await until(() => told.includes('playback-ended 1'));
  play(2);
  await until(() => told.includes('playback-duration 2'));
  bench.io.emit('resume');
  await until(() => told.includes('playback-ended 2'));
  // Slice(1) leaves out join-overlay, which comes first.
  assert.deepEqual(told.slice(1), [
    'playback-duration 1',
    'playback-ended 1',
    'playback-duration 2',
    'playback-ended 2',
  ]);
  const duration = Number(payloads.find(payload => payload['duration'])?.['duration']);
  assert.ok(Math.abs(duration - 1) < 0.05, `${duration}`);
  // A clip is only gone once its src attribute is; hiding the element would keep it loaded.
  await until(() => page.evaluate(() => !document.querySelector('#player')!.hasAttribute('src')));
  // Two points with four channels each give eight zeros: transparent everywhere that is looked at.
  assert.deepEqual((await pointsOf(page)).flat(), Array(8).fill(0));
});

test('a clip that comes while the last one is ending is neither lost nor reported twice', async t => {
  const page = await openOverlay(t);
  await holdClips(page);
  play(1);
  await until(() => isShown(page));
  await page.evaluate(() => {
    const video = document.querySelector('video')!;
    // Does nothing while the class visible is there. As soon as it is taken away, the clip is
    // fading out, and ended is fired right in that gap.
    const endWhileFading = () =>
      video.classList.contains('visible') || video.dispatchEvent(new Event('ended'));
    new MutationObserver(endWhileFading).observe(video, { attributeFilter: ['class'] });
  });
  play(2);
  await until(() => told.includes('playback-duration 2'));
  bench.io.emit('resume');
  await until(() => told.includes('playback-ended 2'));
  // The first clip was replaced and so has no end of its own in the list; the second has each
  // report just once.
  assert.deepEqual(told.slice(1), ['playback-duration 1', 'playback-duration 2', 'playback-ended 2']);
});

test('a broken clip frees the channel at once', async t => {
  await openOverlay(t);
  play(1, 'broken.webm');
  await until(() => told.includes('playback-ended 1'));
  play(2);
  await until(() => told.includes('playback-ended 2'));
  // The fault is told before the end, and the end is what lets the next clip come. Payload 1
  // belongs to the fault, after that of join-overlay.
  assert.deepEqual(told.slice(1, 3), ['playback-loi 1', 'playback-ended 1']);
  const { ly, ma, video } = payloads[1]!;
  assert.deepEqual([ly, ma, video], ['loi-video', 4, '/uploads/broken.webm']);
});

test('a clip without a picture that the browser knows is told, and heard to its end', async t => {
  await openOverlay(t);
  play(1, 'tone.wav');
  await until(() => told.includes('playback-ended 1'));
  // The missing picture is reported, yet the clip is not cut short: its sound still runs to a
  // normal end.
  assert.deepEqual(told.slice(1), ['playback-duration 1', 'playback-loi 1', 'playback-ended 1']);
  assert.equal(payloads[2]!['ly'], 'khong-hinh');
});

test('a clip that never loads is given up after eight seconds', async t => {
  const page = await openOverlay(t);
  // Installed before the play, so that the timer of the page runs on the clock that the test
  // moves.
  await page.clock.install();
  play(1, 'silent.webm');
  // The page must have taken the clip before the clock moves, or part of the seven seconds would
  // pass before its wait begins.
  await page.waitForFunction(() => document.querySelector('video')!.hasAttribute('src'));
  await page.clock.runFor(7000);
  // Nothing is told after seven seconds; the eighth, below, completes the wait.
  assert.deepEqual(told, ['join-overlay']);
  await page.clock.runFor(1000);
  await until(() => told.includes('playback-ended 1'));
  assert.deepEqual([payloads[1]!['ly'], payloads[1]!['readyState']], ['khong-nap', 0]);
});

test('a clip that breaks off does not leave its last picture on air', async t => {
  const page = await openOverlay(t);
  await page.evaluate(() => {
    // A newly loaded clip takes its rate from defaultPlaybackRate, so the part that has arrived is
    // used up sixteen times as fast.
    document.querySelector('video')!.defaultPlaybackRate = 16;
  });
  play(1, 'half.wav');
  await until(() => isShown(page));
  // Only from here on does simulated time count; loading and appearing happen in real time.
  await page.clock.install();
  // A readyState of 2 means that there is data for the present position but none beyond it: the
  // clip has run dry.
  await until(() => page.evaluate(() => document.querySelector('video')!.readyState === 2));
  await page.clock.runFor(8000);
  await until(() => told.includes('playback-ended 1'));
  assert.equal(await isShown(page), false);
});

test('a clip that stalls for a moment is not given up, and one that its tab paused goes on', async t => {
  const page = await openOverlay(t);
  await holdClips(page);
  play(1);
  await until(() => isShown(page));
  await page.clock.install();
  await page.evaluate(() => {
    // A stall that begins and is over at once. The wait that "waiting" starts has to be called off
    // by "playing".
    for (const event of ['waiting', 'playing'])
      document.querySelector('video')!.dispatchEvent(new Event(event));
  });
  // Far more than the eight seconds after which a stalled clip is given up.
  await page.clock.runFor(60_000);
  assert.equal(await isShown(page), true);
  // The clip is still paused by holdClips; this event is what makes the page play it again.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await until(() => told.includes('playback-ended 1'));
});

test('what the engine has ended does not come back with its scene, and what still plays then plays on', async t => {
  const page = await openOverlay(t);
  const isOver = (playId: number) => bench.io.emit('playback-stopped', { playId } as PlaybackStopped);
  const isAway = () => page.evaluate(() => !document.querySelector('#player')!.hasAttribute('src'));
  await holdClips(page); // as a browser does with a clip that nobody sees
  play(1);
  await until(() => isShown(page));
  // The clip stands still, so it can go at once, and it goes without a report of its end.
  isOver(1);
  await until(isAway);
  assert.equal(told.includes('playback-ended 1'), false);

  play(2);
  await until(() => isShown(page));
  // A late word about clip 1 must leave clip 2 alone, so the page has to compare the playId.
  isOver(1);
  bench.io.emit('resume');
  await until(() => page.evaluate(() => !document.querySelector('video')!.paused));
  // Clip 2 is really playing now, so it may finish and report its own end.
  isOver(2); // on a slow machine
  await until(() => told.includes('playback-ended 2'));

  play(3);
  await until(() => isShown(page));
  bench.io.emit('resume');
  await until(() => page.evaluate(() => !document.querySelector('video')!.paused));
  isOver(3);
  // Here the word comes while clip 3 plays, and then the clip is paused. When the page looks again
  // it must take the clip away instead of resuming it.
  await page.evaluate(() => document.querySelector('video')!.pause());
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await until(isAway);
  assert.equal(told.includes('playback-ended 3'), false);
});

test('the page also plays sounds, and it can be loaded while the app is off', async t => {
  const page = await openOverlay(t);
  bench.io.emit('play-sound', toneMessage({ playId: 5 }));
  await until(() => told.includes('sound-ended 5'));
  assert.deepEqual(told.slice(1), ['sound-duration 5', 'sound-ended 5']);
  await until(() => isKeptAlive(page));
});

test('a clip that has fallen behind tells how long it still needs, and one that stands still tells nothing', async t => {
  const page = await openOverlay(t);
  const reports = () => payloads.filter(payload => 'secondsLeft' in payload);
  await holdClips(page);
  play(1);
  await until(() => isShown(page));
  // Real time, longer than the clip itself: while it stands still, only its first report may
  // exist.
  await setTimeout(1500);
  assert.equal(reports().length, 1);
  bench.io.emit('resume');
  await until(() => told.includes('playback-ended 1'));
  // Skips the first report. Without a second one the default {} leaves both values undefined, and
  // the assertion fails with its message instead of a TypeError.
  const [, { duration, secondsLeft } = {}] = reports();
  assert.ok(
    Number(secondsLeft) > 0.3 && Number(secondsLeft) < Number(duration),
    `${secondsLeft} of ${duration}`,
  );
});

test('music that is pressed before its scene begins with the scene; a short sound stays away', async t => {
  const browser = await openEverydayBrowser(AS_OBS);
  t.after(() => browser.close());
  const overlay = await browser.open(`${bench.url}/overlay`, { background: true });
  await until(() => told.includes('join-overlay'));
  // The ids of the connected sockets, here that of the overlay in the background. Sound 5 is told
  // to wait on them; sound 6 is not.
  const pages = [...bench.io.sockets.sockets.keys()];
  bench.io.emit('play-sound', toneMessage({ playId: 5, waitsOn: pages }));
  bench.io.emit('play-sound', toneMessage({ playId: 6, slotId: 8 }));
  // Both sounds spend this time unseen, which only the one that waits may outlast.
  await setTimeout(1500);
  await overlay.show();
  await until(() => told.includes('sound-ended 5') && told.includes('sound-ended 6'));
  const failures = payloads.filter(payload => payload['isFailure']).map(({ playId }) => playId);
  // Both sounds report an end, but only 6 reports it as a failure; a duration for 5 shows that it
  // really began.
  assert.deepEqual([failures, told.includes('sound-duration 5')], [[6], true]);
});

test('a page tells when its scene goes off air, and does not believe a program that only calls it hidden', async t => {
  const browser = await openEverydayBrowser();
  t.after(() => browser.close());
  const overlay = await browser.open(`${bench.url}/overlay`);
  await until(() => told.includes('join-overlay'));
  // Another tab in front is enough to take the overlay off air.
  await browser.open('about:blank');
  await until(() => shown.at(-1) === false);
  await overlay.show();
  await until(() => shown.at(-1) === true);

  // Emptied, so that the true from before cannot pass for the answer to the event below.
  shown.length = 0;
  // Only the property claims that the page is hidden; its frames are still drawn, and those must
  // decide.
  await overlay.evaluate(`
    Object.defineProperty(document, 'hidden', { value: true });
    document.dispatchEvent(new Event('visibilitychange'));
  `);
  await until(() => shown.at(-1) === true);
});

test('a page that OBS draws for no viewer says that it is off air, unless the virtual camera may show it', async t => {
  shown.length = 0;
  const page = await openOverlay(t);
  // Raises the events on window with a detail object, the way the browser source of OBS tells a
  // page about itself. Evaluate passes one argument, hence the pair.
  const obsSays = (event: string, detail = {}) =>
    page.evaluate(([event, detail]) => dispatchEvent(new CustomEvent(event, { detail })), [
      event,
      detail,
    ] as const);
  await obsSays('obsSourceActiveChanged', { active: false });
  await until(() => shown.at(-1) === false);
  // The source is still inactive, but the virtual camera alone is enough to count as on air; when
  // it stops, the page is off air again.
  await obsSays('obsVirtualcamStarted');
  await until(() => shown.at(-1) === true);
  await obsSays('obsVirtualcamStopped');
  await until(() => shown.at(-1) === false);
  await obsSays('obsSourceActiveChanged', { active: true });
  await until(() => shown.at(-1) === true);
  await obsSays('obsSourceVisibleChanged', { visible: true });
  await until(() => shown.at(-1) === false);

  shown.length = 0;
  // The page loads itself anew on this event and must remember that it was off air, or it would
  // call itself shown as soon as frames are drawn.
  bench.io.emit('overlay-moved');
  await until(() => shown.length > 0);
  await setTimeout(500); // frames are drawn by then
  assert.equal(shown.at(-1), false, 'it has loaded itself anew');
  // A reload from outside starts without that memory, so the page comes back as shown.
  await page.reload();
  await until(async () => {
    await obsSays('obsVirtualcamStopped'); // it tells once more
    return shown.at(-1) === true;
  });
});

test('a stopped clip goes without a word, even when it was only about to appear', async t => {
  const page = await openOverlay(t);
  await holdClips(page);
  play(1);
  // Sent right behind the play, before the clip can appear. The stop must cancel clip 1 and still
  // let the following clip 2 through.
  bench.io.emit('stop');
  play(2);
  await until(() => isShown(page));
  bench.io.emit('stop');
  await until(() => page.evaluate(() => !document.querySelector('#player')!.hasAttribute('src')));
  assert.equal(await isShown(page), false);
  // No duration for clip 1 and no end for either: a clip that the server stops is not reported
  // back.
  assert.deepEqual(told, ['join-overlay', 'playback-duration 2']);
});

test('the master volume counts at once; a preview is muted and says that it is one', async t => {
  const page = await openOverlay(t, '?xemTruoc=1');
  assert.deepEqual(payloads[0], { channelId, xemTruoc: true, dangKeu: [] });
  const levels = () =>
    page.evaluate(() => [document.querySelector('video')!.volume, document.querySelector('video')!.muted]);
  await holdClips(page);
  play(1, 'alpha.webm', 80);
  await until(() => isShown(page));
  // A volume of 80 gives 0.8; the masterVolume of 10 that play sends along does not lower it. The
  // master volume of 50 below then makes it 0.8 × 0.5 = 0.4.
  assert.deepEqual(await levels(), [0.8, true]);
  bench.io.emit('master-volume', { volume: 50 });
  await until(async () => (await levels())[0] === 0.4);
  // Not a number, so it must be ignored; the level is still 0.4 at the end.
  bench.io.emit('master-volume', { volume: 'loud' } as never);
  bench.io.emit('resume');
  await until(() => told.includes('playback-ended 1'));
  assert.deepEqual(await levels(), [0.4, true]);
  // A preview does not register the worker that other overlay pages get.
  assert.equal(await isKeptAlive(page), false);
});

test('a clip that ends while the server is away is not reported to the next run of the server', async t => {
  const page = await openOverlay(t);
  await holdClips(page);
  play(1);
  await until(() => isShown(page));
  let attempts = 0;
  // Turns every new connection away until "back" is in told, and counts the attempts. The first
  // one is refused in any case.
  bench.io.engine.opts.allowRequest = (_req, answer) => answer(null, attempts++ > 0 && told.includes('back'));
  // Closes the connections beneath the sockets, which the page sees as a lost server and answers
  // by trying again.
  for (const { conn } of bench.io.sockets.sockets.values()) conn.close();
  // A refused attempt proves that the page is cut off before its clip ends.
  await until(() => attempts > 0);
  await page.evaluate(() => document.querySelector('video')!.dispatchEvent(new Event('ended')));
  // Opens the way for the next attempt and marks the place in told: what comes after it was told
  // to the server that is back.
  told.push('back');
  await until(() => told.at(-1) !== 'back');
  assert.deepEqual(told, ['join-overlay', 'playback-duration 1', 'back', 'join-overlay']);
});
