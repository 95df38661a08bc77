// Gifts given in a LIVE room that a real Chromium reads, up to the jar and its game in the browser that OBS has.
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { JarCounts } from '../../app/types/jar.ts';
import { shownTexts } from '../pages/likeboard/board-page.ts';
import { GIFTS } from '../stand-ins/webcast-frames.ts';
import { surely } from '../support/requests.ts';
import { openRoomOnScreen } from '../support/room-on-screen.ts';
import { until } from '../support/until.ts';

const CRANE = { id: 5659, name: 'Paper Crane', diamonds: 99, streaks: true };

test('a streak falls into the jar once, and a call gift turns the next streak into one turn', async t => {
  const { room, server, browser, errors } = await openRoomOnScreen(t);
  const call = surely(server.call);
  const page = await browser.newPage({ viewport: { width: 540, height: 960 } });
  await page.route(/tiktokcdn/, route => route.abort());
  await page.goto(`${server.url}/morvantine/lopphu.live`);
  const holds = (beads: number) => until(() => page.evaluate(`HuQua.soVien() === ${beads}`));
  await call('POST /api/lop-phu/config', { khoi: { hu: { hien: true } } });
  await call('POST /api/connection/connect', { username: 'idol' });

  room.sendGift(CRANE, 5);
  await holds(5);
  // with nothing stolen, the aircraft brings the viewer's own gifts
  room.sendGift(GIFTS.rose);
  room.sendGift(CRANE, 2);
  await until(async () => `${await shownTexts(page, '.tg-nhan')}` === '✈️ Thả tặng 2 món quà vào hủ!');
  await until(async () => (await page.locator('#tc-san > *').count()) === 0);
  await holds(8);

  const { soVien } = await call<JarCounts>('GET /api/lop-phu/hu');
  assert.deepEqual([soVien, await shownTexts(page, '.hu-top-xu'), errors], [8, ['694'], []]);
});
