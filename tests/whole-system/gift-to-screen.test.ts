// The main road with real parts at every step: a clip is uploaded, a rule made, the overlay page opened as OBS
// does, and a gift given in a LIVE room that a real Chromium reads.
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { after, before, test } from 'node:test';
import type { Browser, Page } from 'playwright-core';
import { type LiveRoom, startLiveRoom } from '../stand-ins/live-room.ts';
import { GIFTS, gift, LAN } from '../stand-ins/webcast-frames.ts';
import { launchBrowser } from '../support/browser.ts';
import { makeClip } from '../support/clips.ts';
import { formOf } from '../support/requests.ts';
import { RunningServer } from '../support/running-server.ts';
import { until } from '../support/until.ts';

let room: LiveRoom;
let server: RunningServer;
let browser: Browser;

// The room has to be up first, because the server is told at its start which Chrome to run, and
// that path comes from the room.
before(async () => {
  room = await startLiveRoom();
  server = await RunningServer.start({ CHROME_PATH: room.chromePath });
  browser = await launchBrowser();
});
// If `before` fails halfway, the later variables are still unset; the `?.` lets the parts that did
// start be stopped all the same.
after(async () => {
  await browser?.close();
  await server?.stop();
  await room?.stop();
});

/**
 * Makes a clip in the server's own folder, sends it as a form and returns the id that a rule
 * refers to as `video_id`. On a refusal the assertion shows the server's error text.
 */
async function upload(name: string, seconds: number): Promise<number> {
  const path = makeClip(join(server.root, name), { seconds, width: 180, height: 320 });
  const video = new File([readFileSync(path)], name, { type: 'video/webm' });
  const { status, data } = await server.call('POST /api/videos', formOf({ video }));
  assert.equal(status, 201, data.error);
  return data.id;
}

/** A short clip can be over between two looks at the page, so the page itself counts. */
const countClips = (page: Page): Promise<void> =>
  page.evaluate(() => {
    // Media events do not bubble, so a listener on the document hears `playing` only in the
    // capture phase, hence the `true`. Each start leaves one `<i>` in the body.
    document.addEventListener('playing', () => document.body.append(document.createElement('i')), true);
  });
/**
 * The marks live in the page, so a reload would set this count back to zero.
 */
const clipsPlayed = (page: Page): Promise<number> => page.locator('body > i').count();

test('a gift shows its clip at the first press, each further one follows, and the picture ends empty', async () => {
  const video_id = await upload('pháo hoa.webm', 1);
  const rule = { event_type: 'gift', event_value: 'Rose', hanh_dong: 'video', video_id, repeat_combo: true };
  assert.equal((await server.call('POST /api/triggers', { name: 'Hoa hồng', ...rule })).status, 201);

  const overlay = await browser.newPage({ userAgent: 'Chrome/103.0 OBS/30.1' });
  await overlay.goto(`${server.url}/morvantine/hieuung1.live`);
  await countClips(overlay);
  const started: number[] = [];
  const page = server.connect().on('playback-activity', clip => started.push(clip.playId));
  let chromeRuns = false;
  page.on('account-state', account => {
    chromeRuns = account.running;
  });

  const connected = await server.call('POST /api/connection/connect', { username: 'idol' });
  assert.equal(connected.status, 200, connected.data.error);
  // The answer to the connect call is not enough: gifts are sent only after the server has
  // reported a running Chrome.
  await until(() => chromeRuns);

  // Two presses of a streak, whose end message comes only much later.
  room.send(gift(LAN, GIFTS.rose, { count: 1, groupId: 77 }));
  // The second press waits for the first clip, which proves that the clip does not wait for the
  // end of the streak.
  await until(async () => (await clipsPlayed(overlay)) >= 1);
  room.send(gift(LAN, GIFTS.rose, { count: 2, groupId: 77 }));
  await until(() => started.length === 2);
  // The end message repeats the count of 2. It must complete one log entry of 2 gifts and start no
  // third clip, so `started` stays at [1, 2].
  room.send(gift(LAN, GIFTS.rose, { count: 2, groupId: 77, end: true }));
  const log = await until(async () => {
    const { entries } = (await server.call('GET /api/controls/gift-log')).data;
    return entries.length > 0 && entries;
  });
  assert.deepEqual([log.length, log[0].user, log[0].count], [1, 'Lan', 2]);
  await until(async () => (await clipsPlayed(overlay)) >= 2);
  // `detached` is met as soon as no element matches, so the player losing its `visible` class is
  // enough.
  await overlay.locator('#player.visible').waitFor({ state: 'detached' });
  assert.deepEqual(started, [1, 2]);
});
