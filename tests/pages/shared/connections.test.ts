// A browser opens six connections to the app, for all its windows together.
import assert from 'node:assert/strict';
import { randomUUID } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { join } from 'node:path';
import { after, test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Response } from 'express';
import type { Page } from 'playwright-core';
import { STREAMER } from '../../stand-ins/cloud/accounts.ts';
import { launchBrowser } from '../../support/browser.ts';
import { openCloudPages } from '../../support/cloud-pages.ts';
import { openBench } from '../../support/page-bench.ts';
import { listen } from '../../support/ports.ts';
import { RunningServer } from '../../support/running-server.ts';
import { toneWav } from '../../support/tone.ts';
import { until } from '../../support/until.ts';

const pages = await openCloudPages();
const { service, server } = pages;
after(() => pages.close());

const EIGHT = Array.from({ length: 8 }, (_, index) => index + 1);

/**
 * Presses pause from inside the page, so the request has to get one of that browser's connections.
 * It returns the status, or the error as text when five seconds pass without an answer. A
 * comparison with 200 thus fails with a reason.
 */
const press = (page: Page) =>
  page.evaluate(`fetch('/api/controls/pause', {
    method: 'POST', headers: { 'content-type': 'application/json' }, body: '{"paused":true}',
    signal: AbortSignal.timeout(5000),
  }).then(({ status }) => status, String)`);

test('the controls of a show get through while two windows wait for a slow cloud', async () => {
  await pages.signIn(STREAMER);
  for (const number of EIGHT) {
    service.store.addClip(`fx:${number}`, `${number}.webm`, 'clip');
    await server.call('POST /api/hu-qua-ai', { id: randomUUID(), ten: `${number}`, phongCach: 'sen' });
  }
  service.jarDesigns.finish();
  // The three cloud requests hang without end, so what waits for them keeps waiting for the whole
  // test.
  for (const slow of ['GET /store/*', 'GET /hu-qua-ai/*', 'GET /config'])
    service.faults.add(slow, 'hang', Number.POSITIVE_INFINITY);

  const store = await pages.open('/admin/');
  await store.click('[data-kho=cua-hang]');
  // Eight downloads are more than the six connections. If each one held its own, nothing would be
  // left for the controls.
  for (const number of EIGHT) await store.click(`[data-id="fx:${number}"] .store-download`);
  const opened = store.waitForEvent('popup');
  // Opened from the first window, so both belong to the same browser context and compete for the
  // same connections. The closing null keeps the window object from being the result, which could
  // not be handed back to the test.
  await store.evaluate(`open('/likeboard-admin/#hu'); null`);
  const jar = await opened;
  await jar.waitForSelector('[data-jar-id] >> nth=7', { timeout: 90_000 });
  // Both windows must be waiting for the cloud before the controls are pressed, or the presses
  // would prove nothing.
  await until(() => service.seen('GET /store/*').length && service.seen('GET /hu-qua-ai/*').length);
  for (const page of [store, jar]) assert.equal(await press(page), 200);

  // What waits for its turn is not lost with its page, and does not block the other one.
  await store.click('#btn-cloud-list');
  await store.click('#btn-cloud-backup');
  await store.goto('about:blank');
  // The page has left, yet its backup and all eight downloads must still reach the cloud.
  await until(() => service.seen('POST /config').length && service.seen('GET /store/*').length === 8);
  assert.equal(await press(jar), 200);
});

test('changes that wait for a connection, or for each other, are not lost with their page', async () => {
  await pages.signIn(STREAMER);
  service.faults.add('GET /config', 'hang', Number.POSITIVE_INFINITY);
  const opener = await pages.open('/loa-may/');
  const opened = opener.waitForEvent('popup');
  await opener.evaluate(`open('/likeboard-admin/#hu'); null`);
  const page = await opened;
  await page.waitForSelector('#hu-skin .is-active', { timeout: 90_000 });
  // The loop runs once for each of the six characters, and so takes all six connections. Each
  // request hangs because the cloud does not answer.
  await page.evaluate(`for (const _ of '123456') fetch('/api/cloud/backups', { cache: 'no-store' }); null`);
  await until(() => service.seen('GET /config').length >= 6);
  await page.click('#hu-skin [data-skin=luxury]');
  await page.click('#hu-co-them');
  await sleep(1000);
  // Closing a page normally skips its unload handlers. This way they run, as when a user closes
  // the window, and the page can still hand over its waiting changes.
  await page.close({ runBeforeUnload: true });
  await until(async () => {
    const { skin, coQua } = (await server.call('GET /api/lop-phu')).data.config.hu;
    return skin === 'luxury' && coQua > 1.4;
  });
});

// Six held requests leave no connection for the press, which is given up after 500 ms. Once the
// six are released, a second request goes out, and it must be the only one that the bench hears.
test('a press that was given up while it waited for a connection does not come later', async t => {
  const bench = await openBench('shared');
  t.after(() => bench.close());
  const [held, heard]: [Response[], string[]] = [[], []];
  bench.app.get('/held', (_req, res) => void held.push(res));
  bench.app.post('/:name', (req, res) => void res.json(heard.push(req.params.name)));
  const script = await bench.script(
    `import { callApi } from './shared/lib/api.ts'; window.callApi = callApi;`,
  );
  const page = await bench.open(`<body><script src="${script}"></script>`);
  await page.evaluate(`for (const _ of '123456') fetch('/held', { cache: 'no-store' }); null`);
  await until(() => held.length === 6);
  const { noAnswer } = await page.evaluate<{ noAnswer: boolean }>(
    `callApi('/press', { method: 'POST', signal: AbortSignal.timeout(500) })`,
  );
  // Chromium tells the page first, and takes the request back in a later turn.
  await page.evaluate(`new Promise(resolve => setTimeout(resolve, 100))`);
  for (const res of held) res.end();
  // Sent last, so a press still waiting in the browser would have been heard by the time this one
  // is answered.
  await page.evaluate(`callApi('/next', { method: 'POST' })`);
  assert.deepEqual([noAnswer, heard], [true, ['next']]);
});

test('eight long sounds that play leave connections free, and play to their end', {
  timeout: 90_000,
}, async () => {
  mkdirSync(join(server.root, 'uploads'), { recursive: true });
  writeFileSync(join(server.root, 'uploads/long.wav'), toneWav(1200));
  const page = await pages.open('/loa-may/');
  // The number in the query gives each sound an address of its own, so the browser cannot serve
  // all eight from one download.
  await page.evaluate(`
    globalThis.sounds = [1, 2, 3, 4, 5, 6, 7, 8].map(number => new Audio('/uploads/long.wav?' + number));
    Promise.all(sounds.map(sound => sound.play())).then(() => null)`);
  assert.equal(await press(page), 200);
  // The sound lasts 1200 seconds. Jumping to 1199 asks for a part far from the beginning, and the
  // end must follow about a second later.
  await page.evaluate(`new Promise(resolve => {
    sounds[7].onended = resolve;
    sounds[7].currentTime = 1199;
  })`);
});

test('the controls of a show get through while six windows and a way into the room wait for a frozen Chrome', async t => {
  // Plays a Chrome that is frozen: it names a socket address, but the upgrade handler does
  // nothing, so the connection to it stays half open. The port is read only when a request comes,
  // after it has been set.
  const chrome = createServer((_req, res) => {
    res.end(JSON.stringify({ webSocketDebuggerUrl: `ws://127.0.0.1:${port}/never-answers` }));
  }).on('upgrade', () => {});
  const port = await listen(chrome);
  const show = await RunningServer.start({ CDP_PORT: String(port) });
  const browser = await launchBrowser();
  // The browser and the server go first. Open connections are then cut, because a server's close
  // waits for them to end.
  t.after(async () => {
    await browser.close();
    await show.stop();
    chrome.closeAllConnections();
    chrome.close();
  });
  const context = await browser.newContext();
  // Eight less the first two makes six windows, one for each connection, all in one context.
  const windows = await Promise.all(EIGHT.slice(2).map(() => context.newPage()));
  await Promise.all(windows.map(page => page.goto(`${show.url}/deck/pad.html`)));
  const [page] = windows;
  await page!.fill('#kn-id', 'https://www.tiktok.com/@lan/live?lang=vi');
  await page!.click('#kn-nut');
  // Waits until the server has taken the name out of the pasted link, which shows that the way
  // into the room has begun.
  await until(async () => (await show.call('GET /api/connection')).data.username === 'lan');
  for (const page of windows) assert.equal(await press(page), 200);
});
