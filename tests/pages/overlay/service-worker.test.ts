/*
 * Loads an overlay page, stops its server and checks that the service worker stands in with a
 * blank waiting page until the server returns. The server is started and stopped through two
 * helpers, the second time on the same port, because a worker belongs to one origin.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { createServer, type Server } from 'node:http';
import { type TestContext, test } from 'node:test';
import express from 'express';
import { pageFile } from '../../../app/server/core/static.ts';
import { openBench } from '../../support/page-bench.ts';
import { listen } from '../../support/ports.ts';

const app = express();
app.get('/sw-overlay.js', (_req, res) => res.sendFile(pageFile('overlay/sw-overlay.js')));
app.get('/morvantine/:slug', (_req, res) => {
  // The title tells the page of the app from the waiting page of the worker.
  res.send("<title>Overlay</title><script>navigator.serviceWorker.register('/sw-overlay.js')</script>");
});

/** The app on its port, any free one at first. */
async function startApp(t: TestContext, port?: number): Promise<{ server: Server; port: number }> {
  const server = createServer(app);
  // May stop a server that the test has stopped already; close then calls back with an error,
  // which is ignored, so the promise still settles.
  t.after(() => stopApp(server));
  return { server, port: await listen(server, port) };
}

function stopApp(server: Server): Promise<void> {
  const { promise, resolve } = Promise.withResolvers<void>();
  server.close(() => resolve());
  // Close alone waits for connections that are still in use, so they are cut.
  server.closeAllConnections();
  return promise;
}

test('an OBS page that is loaded while the app is off waits unseen and comes back by itself', async t => {
  const bench = await openBench();
  t.after(() => bench.close());
  const { server, port } = await startApp(t);
  const address = `http://127.0.0.1:${port}`;
  const context = await bench.browser.newContext();
  const page = await context.newPage();
  await page.goto(`${address}/morvantine/hieuung1.live`);
  // Only a page that the worker controls has its reload answered by it.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await stopApp(server);

  const waiting = await page.reload();
  assert.deepEqual([waiting?.status(), await page.title()], [503, 'Chờ Velmora']);
  assert.equal(await page.evaluate(() => document.body.childElementCount), 0);
  const other = await context.newPage();
  // The worker answers for overlay pages only; other addresses fail as usual.
  await assert.rejects(other.goto(`${address}/admin/`), /ERR_CONNECTION_REFUSED/);

  await startApp(t, port);
  // No reload is asked for here: the waiting page has to notice the server by itself.
  await page.waitForFunction(() => document.title === 'Overlay');
});
