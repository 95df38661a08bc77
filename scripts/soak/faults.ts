import { setTimeout as sleep } from 'node:timers/promises';
import type { PlaybackActivity } from '../../app/types/playback.ts';
import { FakeObs } from '../../tests/stand-ins/obs.ts';
import { until } from '../../tests/support/until.ts';
import type { Audience } from './audience.ts';
import type { Stage } from './stage.ts';

const OBS_AWAY_MS = 3000;
const CLOUD_AWAY_MS = 15_000;
const NEXT_BATCH_LIMIT_MS = 120_000;
const MERIT = 'POST /chua/qua';

/** Each throws its fault and waits until the show is whole again. */
export const FAULTS = {
  async 'socket dropped'(stage: Stage, audience: Audience) {
    audience.disturbed();
    stage.room.dropSocket();
    await sleep(500);
    await stage.isReadingAgain();
  },

  async 'Chrome killed'(stage: Stage, audience: Audience) {
    audience.disturbed();
    stage.killChrome();
    await sleep(500);
    await stage.isReadingAgain();
  },

  async 'OBS gone and back'(stage: Stage) {
    const { port } = stage.obs;
    await stage.obs.stop();
    await sleep(OBS_AWAY_MS);
    stage.obs = await FakeObs.start({ port });
    await stage.isObsBack();
  },

  /** Before it goes, it books a batch of merit whose answer never arrives. */
  async 'cloud gone and back'(stage: Stage) {
    const { cloud } = stage;
    const batches = () => cloud.seen(MERIT).length;
    const before = batches();
    cloud.faults.add(MERIT, 'lose-reply');
    await until(() => batches() > before, NEXT_BATCH_LIMIT_MS);
    await cloud.stop();
    await sleep(CLOUD_AWAY_MS);
    await cloud.listen();
    await stage.isCloudBack();
  },

  async 'overlay reloaded in mid-clip'(stage: Stage) {
    const overlay = stage.overlays[Math.floor(Math.random() * stage.overlays.length)]!;
    const { promise, resolve } = Promise.withResolvers<void>();
    const onClip = ({ channelId }: PlaybackActivity) => void (channelId === overlay.channelId && resolve());
    stage.channel.on('playback-activity', onClip);
    await promise;
    stage.channel.off('playback-activity', onClip);
    await overlay.page.reload();
  },

  async 'server killed'(stage: Stage, audience: Audience) {
    audience.disturbed();
    await stage.server.kill();
    audience.serverKilled();
    await stage.server.ready();
    await stage.connect();
  },
};

export type Fault = keyof typeof FAULTS;
