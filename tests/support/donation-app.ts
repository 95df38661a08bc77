// The real server, signed in at the stand-in cloud, and a browser for its pages.
import assert from 'node:assert/strict';
import type { TestContext } from 'node:test';
import type { DonateState } from '../../app/types/donations.ts';
import { PASSWORD, STREAMER } from '../stand-ins/cloud/accounts.ts';
import { FakeCloud } from '../stand-ins/cloud/index.ts';
import { launchBrowser } from './browser.ts';
import { surely } from './requests.ts';
import { RunningServer } from './running-server.ts';
import { until } from './until.ts';

/** Ends with the test, which fails when a page has met an error that nobody caught. */
export async function openDonationApp(t: TestContext, launch = launchBrowser) {
  const errors: Error[] = [];
  const cloud = await FakeCloud.start();
  const [server, browser] = await Promise.all([
    RunningServer.start({ CLOUD_URL: cloud.url, VZL_GIA_LAP: '1' }),
    launch(errors),
  ]);
  t.after(async () => {
    await browser.close();
    await server.stop();
    await cloud.stop();
    assert.deepEqual(errors, []);
  });
  const call = surely(server.call);
  await call('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
  // The server reads the donor page by itself once: a fault that a test plans is not meant for that.
  await until(async () => (await call<DonateState>('POST /api/donate/sync', {})).profile);
  const page = await browser.newPage({ viewport: { width: 1500, height: 1100 }, locale: 'vi-VN' });
  return { cloud, server, browser, page, account: cloud.donations.of() };
}
