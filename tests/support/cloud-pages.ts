// The real server in front of the stand-in cloud, and a browser for its setup pages.
import assert from 'node:assert/strict';
import type { BrowserContextOptions, Page } from 'playwright-core';
import { PASSWORD } from '../stand-ins/cloud/accounts.ts';
import { FakeCloud } from '../stand-ins/cloud/index.ts';
import { launchBrowser } from './browser.ts';
import { surely } from './requests.ts';
import { RunningServer } from './running-server.ts';

/**
 * Starts the cloud first, because the server is given its address at launch. Nothing here is tied
 * to a test's end, so the caller has to call close.
 */
export async function openCloudPages() {
  const service = await FakeCloud.start();
  const server = await RunningServer.start({ CLOUD_URL: service.url });
  const errors: Error[] = [];
  const browser = await launchBrowser(errors);
  const options: BrowserContextOptions = {
    viewport: { width: 1400, height: 900 },
    timezoneId: 'Asia/Ho_Chi_Minh',
    permissions: ['clipboard-read', 'clipboard-write'],
  };
  return {
    service,
    server,
    signIn: (username: string) =>
      surely(server.call)('POST /api/cloud/login', { username, password: PASSWORD }),
    async open(path: string): Promise<Page> {
      // Each page made this way gets a browser context of its own: pages share no cookies or
      // storage, and tidy closes them by closing the contexts.
      const page = await browser.newPage(options);
      page.setDefaultTimeout(90_000); // a page with two previews is slow on a busy machine
      // Set before goto, so that the first load is covered too. The pattern looks for the name in
      // the host part alone, not in a path.
      await page.route(/^https:\/\/[^/]*tiktokcdn/, route => route.abort());
      await page.goto(server.url + path);
      return page;
    },
    /** Between two tests. */
    async tidy(): Promise<void> {
      for (const context of browser.contexts()) await context.close();
      service.faults.clear();
      service.requests.length = 0;
    },
    async close(): Promise<void> {
      await browser.close();
      await server.stop();
      await service.stop();
      // Checked last, so that a failure here leaves no browser or server running.
      assert.deepEqual(errors, []);
    },
  };
}
