import assert from 'node:assert/strict';
import { after } from 'node:test';
import { launchBrowser } from './browser.ts';
import { RunningServer } from './running-server.ts';

/** The real server and a browser for one file of tests, which fails when a page has met an error that nobody caught. */
export async function startServerAndBrowser(launch = launchBrowser) {
  const errors: Error[] = [];
  const [server, browser] = await Promise.all([RunningServer.start({ VZL_GIA_LAP: '1' }), launch(errors)]);
  after(async () => {
    await browser.close();
    await server.stop();
    assert.deepEqual(errors, []);
  });
  return { server, browser };
}
