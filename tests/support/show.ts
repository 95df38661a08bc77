// The whole product with everything switched on: the real server, whose Chromium reads the stand-in LIVE room,
// signed in at the stand-in cloud.
import { FakeCloud } from '../stand-ins/cloud/index.ts';
import { startLiveRoom } from '../stand-ins/live-room.ts';
import { switchEverythingOn } from './every-feature.ts';
import { surely } from './requests.ts';
import { RunningServer } from './running-server.ts';
import { until } from './until.ts';

export async function openShow(streamer: string) {
  const [room, cloud] = await Promise.all([startLiveRoom(), FakeCloud.start()]);
  const server = await RunningServer.start({ CHROME_PATH: room.chromePath, CLOUD_URL: cloud.url });
  const ask = surely(server.call);
  await switchEverythingOn(server.call);
  return {
    room,
    cloud,
    server,
    ask,
    /** From then on the server hears what is sent into the room. */
    async goLive(): Promise<void> {
      await ask('POST /api/connection/connect', { username: streamer });
      await until(() => room.watchers);
    },
    async close(): Promise<void> {
      await server.stop();
      await Promise.all([room.stop(), cloud.stop()]);
    },
  };
}

export type Show = Awaited<ReturnType<typeof openShow>>;
