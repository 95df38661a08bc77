// A paid donation on its whole road: the stand-in cloud, the real server, and the browser that OBS has.
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { launchObsBrowser } from '../../support/browser.ts';
import { openDonationApp } from '../../support/donation-app.ts';
import { until } from '../../support/until.ts';

test('donations play in turn and are spoken to the end, on a page whose clock is off, also after a restart', async t => {
  const { cloud, server, page } = await openDonationApp(t, launchObsBrowser);
  await page.addInitScript(() => {
    const { now } = Date;
    // The minute is longer than either donation, 6 s and 1 s, so a page that went by its own clock
    // would take both for over at once.
    Date.now = () => now() + 60_000;
    const { start } = AudioBufferSourceNode.prototype;
    const played: number[] = [];
    AudioBufferSourceNode.prototype.start = function (at) {
      // The length is noted when a source ends, so a recording that is still sounding is not in
      // the list yet.
      this.addEventListener('ended', () => played.push(Math.round(this.buffer!.duration)));
      start.call(this, at);
    };
    Object.assign(window, { played });
  });
  const paid = [
    cloud.donations.pay('voice', { donorName: 'Lan', tts: true, durationMs: 6000 }),
    cloud.donations.pay('dice', { donorName: 'Huy', durationMs: 1000 }),
  ];
  await page.goto(`${server.url}/morvantine/donate.live`);
  const shows = (selector: string, hasText = '') => until(() => page.locator(selector, { hasText }).count());
  await shows('#donor-name', 'Lan');
  await server.call('POST /api/donate/controls', { paused: true });
  await shows('#queue-label', 'Đang tạm dừng phát');
  await server.call('POST /api/donate/controls', { paused: false });
  // Both objects are read anew on each poll, so the wait relies on the cloud changing these same
  // objects.
  await until(() => paid.every(({ status }) => status === 'completed'), 60_000);
  await shows('#effect[hidden]');
  assert.deepEqual(await page.evaluate('played'), [2]);
  assert.equal(await page.locator('#result').textContent(), 'Tổng 14 điểm');

  await server.kill();
  const waiting = cloud.donations.pay('voice', { tts: true, durationMs: 1000 });
  await server.start();
  await until(() => waiting.status === 'completed', 30_000);
  // An init script runs again on each load, so a reloaded page starts with an empty list, and one
  // more recording of about 2 s makes it [2] again.
  assert.deepEqual(await page.evaluate('played'), [2]);
});
