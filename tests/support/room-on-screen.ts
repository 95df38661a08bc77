import type { TestContext } from 'node:test';
import { startLiveRoom } from '../stand-ins/live-room.ts';
import { launchObsBrowser } from './browser.ts';
import { RunningServer } from './running-server.ts';

/**
 * The stand-in LIVE room, the real server whose Chromium reads it, and the browser that OBS has. All end with the
 * test. What a page throws and nobody catches goes into `errors`.
 */
export async function openRoomOnScreen(t: TestContext) {
  const errors: Error[] = [];
  const room = await startLiveRoom();
  const server = await RunningServer.start({ CHROME_PATH: room.chromePath });
  const browser = await launchObsBrowser(errors);
  t.after(async () => {
    await browser.close();
    await server.stop();
    await room.stop();
  });
  return { room, server, browser, errors };
}
