// Likes given in a LIVE room that a real Chromium reads, up to the board in the browser that OBS has.
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { THEMES } from '../../app/common/likeboard/themes.ts';
import { shownTexts } from '../pages/likeboard/board-page.ts';
import { LAN, like } from '../stand-ins/webcast-frames.ts';
import { openRoomOnScreen } from '../support/room-on-screen.ts';
import { until } from '../support/until.ts';

/**
 * An id of his own keeps Minh's likes apart from Lan's.
 */
const MINH = { id: '7000000000000000002', nickname: 'Minh', displayId: 'minh.test' };

test('likes become a ranked board, and every theme finds its pictures', async t => {
  const { room, server, browser, errors } = await openRoomOnScreen(t);
  const page = await browser.newPage({ viewport: { width: 1080, height: 1920 } });
  const missing: string[] = [];
  // Only the server's own files count here; a picture missing on another host is let through.
  page.on(
    'response',
    reply => reply.status() === 404 && reply.url().includes(server.url) && missing.push(reply.url()),
  );
  await page.goto(`${server.url}/morvantine/lopphu.live`);
  // Both lists become comma-joined strings, so texts and their order must match exactly.
  const shows = (selector: string, ...texts: string[]) =>
    until(async () => `${await shownTexts(page, selector)}` === `${texts}`);
  await shows('#total', '7.081');

  assert.equal((await server.call('POST /api/connection/connect', { username: 'idol' })).status, 200);
  room.send(like(LAN, 15, 3_000_000));
  room.send(like(MINH, 40, 1_900_000));
  // The last argument of `like` is the room's total. Minh's message comes later with the lower
  // 1,900,000, yet the board must stay at 3,000,000. Second place stands before first in the
  // page's order.
  await shows('.podium-slot:not(.empty), #total', '🥈Lan15', '🥇Minh40', '3.000.000');

  for (const theme of THEMES) {
    // Waiting for a quiet network lets each theme's pictures be answered before the next page
    // replaces it.
    await page.goto(`${server.url}/morvantine/lopphu.live?theme=${theme}`, { waitUntil: 'networkidle' });
    assert.equal((await shownTexts(page, `[data-theme="${theme}"] #board`)).length, 1, theme);
  }
  assert.deepEqual([missing, errors], [[], []]);
});
