// The server in front of the stand-in cloud, with every feature switched on or off, or as it ships.
import { FakeCloud } from '../../tests/stand-ins/cloud/index.ts';
import type { RoomMessage } from '../../tests/stand-ins/webcast-frames.ts';
import { switchEverythingOff, switchEverythingOn } from '../../tests/support/every-feature.ts';
import { callerOf, surely } from '../../tests/support/requests.ts';
import { asText } from './busy-room.ts';
import { Child } from './child.ts';
import type { Velmora } from './velmora.ts';

export type Features = 'on' | 'off' | 'as shipped';

export async function openStudio(features: Features) {
  const cloud = await FakeCloud.start();
  const server = await Child.start<Velmora>('velmora.ts', { CLOUD_URL: cloud.url });
  const call = callerOf(server.url);
  if (features === 'on') await switchEverythingOn(call);
  if (features === 'off') await switchEverythingOff(call);
  return {
    cloud,
    server,
    call: surely(call),
    /** One frame of the room. */
    send: (...messages: RoomMessage[]) => server.ask('frame', asText(messages)),
    async close(): Promise<void> {
      await server.stop();
      await cloud.stop();
    },
  };
}

export type Studio = Awaited<ReturnType<typeof openStudio>>;
