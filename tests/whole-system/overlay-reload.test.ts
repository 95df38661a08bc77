// What OBS does to an overlay's page in mid-show, and what becomes of the page when its overlay is deleted.
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { launchObsBrowser } from '../support/browser.ts';
import { makeClip } from '../support/clips.ts';
import { OBS_PAGES } from '../support/every-feature.ts';
import { formOf } from '../support/requests.ts';
import { startServerAndBrowser } from '../support/server-and-browser.ts';
import { until } from '../support/until.ts';

const { server, browser } = await startServerAndBrowser(launchObsBrowser);

async function openSource(path: string): Promise<Page> {
  const page = await browser.newPage({ userAgent: 'Chrome/103.0 OBS/30.1' });
  await page.goto(server.url + path);
  return page;
}

/**
 * Gives the bare file name of the clip on show, comparable with the `filename` from the upload, or
 * undefined when nothing is visible.
 */
const clipOn = (page: Page) =>
  page.evaluate(() => document.querySelector<HTMLVideoElement>('.visible')?.currentSrc.split('/').at(-1));

test('a source that OBS loads anew shows the clip that it was showing, and then those that wait', async () => {
  // Three seconds leave time to reload the page while the first clip is still running.
  const path = makeClip(join(server.root, 'clip.webm'), { seconds: 3, width: 180, height: 320 });
  const video = new File([readFileSync(path)], 'clip.webm', { type: 'video/webm' });
  const { id, filename } = (await server.call('POST /api/videos', formOf({ video }))).data;
  const source = await openSource('/morvantine/hieuung1.live');
  const over: (number | null)[] = [];
  server.connect().on('playback-stopped', ({ playId }) => over.push(playId));
  // Both plays use the same file, so the page cannot tell them apart; only the play ids in `over`
  // can.
  for (let times = 0; times < 2; times++) await server.call('POST /api/connection/test', { video_id: id });
  await until(async () => (await clipOn(source)) === filename);
  await source.reload();
  await until(async () => (await clipOn(source)) === filename);
  // Still empty after the reload, so the clip now showing is the first play taken up again, not
  // the second one moved forward.
  assert.deepEqual(over, []);
  await until(() => over.length === 2);
  assert.deepEqual(over, [1, 2]);
});

test('a source follows its address when its overlay is deleted, and when it is added again', async () => {
  // An evaluation throws while the page is navigating. That becomes null, and `until` simply looks
  // again.
  const idOn = (page: Page) => page.evaluate('window.CHANNEL_ID').catch(() => null);
  const add = async () => (await server.call('POST /api/channels', { name: 'Hai' })).data;
  const second = await add();
  // One page is opened without a name in its address, the other with the slug of the second
  // overlay.
  const [first, named] = [
    await openSource('/overlay.live'),
    await openSource(`/morvantine/${second.slug}.live`),
  ];
  await server.call(`DELETE /api/channels/${second.id}`);
  await named.reload();
  assert.equal((await named.textContent('body'))?.trim(), '', 'nothing stands on air meanwhile');
  // The same name is added again and gets a new id. The open page must pick that id up with no
  // reload from the test.
  const again = await add();
  assert.notEqual(again.id, second.id);
  await until(async () => (await idOn(named)) === again.id);

  await server.call(`DELETE /api/channels/${again.id}`);
  const third = await add();
  await until(async () => (await idOn(named)) === third.id);
  // With the first overlay gone, the page without a name has to move over to the one that is left.
  await server.call('DELETE /api/channels/1');
  await until(async () => (await idOn(first)) === third.id);
});

test('a source that could not load its channel client loads anew by itself', async t => {
  const ownBrowser = await launchObsBrowser();
  t.after(() => ownBrowser.close());
  const recover = async (path: string) => {
    const page = await ownBrowser.newPage();
    // Only the first request is cut off. `io` can therefore appear only if the page loads itself a
    // second time.
    await page.route('**/socket.io.js', route => route.abort(), { times: 1 });
    await page.goto(server.url + path);
    await page.waitForFunction('globalThis.io', undefined, { timeout: 60_000 });
  };
  await Promise.all(Object.values(OBS_PAGES).map(recover));
});
