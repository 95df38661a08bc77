// A viewer enters a LIVE room that a real Chromium reads, and is greeted in the browser that OBS has.
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { barrage, LAN, member } from '../stand-ins/webcast-frames.ts';
import { openRoomOnScreen } from '../support/room-on-screen.ts';
import { until } from '../support/until.ts';

test('an entry gets the frame of its rule with the viewer’s plates, and a level-up its banner', async t => {
  const { room, server, browser, errors } = await openRoomOnScreen(t);
  // Lan enters at level 29 and so meets both rules: the first takes everybody, the second has `tu:
  // 20`. The frame asserted below belongs to the second, so a catch-all at the head of the list
  // must not win.
  const quyTac = [{ loai: 'tat-ca' }, { loai: 'tim-doi', tu: 20, khung: '03_canh_ngoc' }];
  await server.call('POST /api/vao-phong/config', { quyTac });
  const page = await browser.newPage({ viewport: { width: 540, height: 960 } });
  const shows = (selector: string) => until(() => page.locator(selector).count());
  const missing: string[] = [];
  page.on('response', reply => reply.status() === 404 && missing.push(reply.url()));
  await page.goto(`${server.url}/morvantine/vaophong.live`);
  await shows('html[style*="--cach"]');
  assert.equal((await server.call('POST /api/connection/connect', { username: 'idol' })).status, 200);

  // The wait is set up before the entry is sent; a request made in between would otherwise be
  // missed.
  const frame = page.waitForRequest(/\.svga/);
  room.send(member({ ...LAN, fanClubLevel: 29, guardian: true }));
  assert.match((await frame).url(), /03_canh_ngoc/);
  await shows('#vp-khung.hien .vp-td.hien:has-text("LV29")');
  // Two plates: one for the fan club level, one for the guardian.
  assert.equal(await page.locator('.vp-td.hien').count(), 2);

  room.send(barrage(LAN, { msgType: 10, fanClubLevel: 30 }));
  await shows('.da-dot-pha[data-bac="4"] #tc-ten-thanh-vien:text-is("Lan")');
  // Waiting for the banner to end puts the files it asked for while playing into `missing` before
  // the comparison.
  await shows('#tc-san-khau[hidden]');
  assert.deepEqual([missing, errors], [[], []]);
});
