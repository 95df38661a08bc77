/*
 * Keeps a table of faults by name, which the soak run throws one at a time at a running show. Most
 * entries break something on the stage, leave it broken for a while, put it back and then wait on
 * one of the stage's own checks for reading, OBS or the cloud. Those that cut the reader off or
 * end the server first tell the audience, so that what is sent meanwhile isn't held to be surely
 * received.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { PlaybackActivity } from '../../app/types/playback.ts';
import { FakeObs } from '../../tests/stand-ins/obs.ts';
import { until } from '../../tests/support/until.ts';
import type { Audience } from './audience.ts';
import type { Stage } from './stage.ts';

const OBS_AWAY_MS = 3000;
const CLOUD_AWAY_MS = 15_000;
const LINE_AWAY_MS = 90_000;
const [SHORTEST_STALL_MS, LONGEST_STALL_MS] = [25_000, 80_000];
const BAD_CLOUD_MS = 60_000;
const SLOWEST_ANSWER_MS = 12_000;
const WRONG_DATE_MS = 20_000;
const MINUTE_MS = 60_000;
const NEXT_BATCH_LIMIT_MS = 120_000;
const MERIT = 'POST /chua/qua';
/** How many requests reach the cloud before a proxy answers one in its place. */
const PROXY_SPARES = 5;

const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(Math.random() * items.length)]!;

/** Each throws its fault and waits until the show is whole again. */
export const FAULTS = {
  async 'socket dropped'(stage: Stage, audience: Audience) {
    audience.disturbed();
    stage.room.dropSocket();
    // The stage judges by the last status the server told it. Without this pause the old
    // "connected" could still stand, and the wait would end before the drop was noticed.
    await sleep(500);
    await stage.isReadingAgain();
  },

  async 'Chrome killed'(stage: Stage, audience: Audience) {
    audience.disturbed();
    stage.killChrome();
    await sleep(500);
    await stage.isReadingAgain();
  },

  /** The socket stays open, and what was sent meanwhile comes all at once. */
  async 'line stalled'(stage: Stage, audience: Audience) {
    audience.disturbed();
    const resume = stage.room.stall();
    // Between 25 and 80 s: a draw of 0.5 gives 25,000 + 0.5 × 55,000 = 52,500 ms.
    await sleep(SHORTEST_STALL_MS + Math.random() * (LONGEST_STALL_MS - SHORTEST_STALL_MS));
    resume();
    audience.disturbed();
    await stage.isReadingAgain();
  },

  async 'line away for 90 s'(stage: Stage, audience: Audience) {
    audience.disturbed();
    const comeBack = await stage.room.goAway();
    await sleep(LINE_AWAY_MS);
    await comeBack();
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
    // Counted before the fault is set, so that the wait below ends only with a batch sent after
    // this point.
    const before = batches();
    cloud.faults.add(MERIT, 'lose-reply');
    await until(() => batches() > before, NEXT_BATCH_LIMIT_MS);
    await cloud.stop();
    await sleep(CLOUD_AWAY_MS);
    await cloud.listen();
    await stage.isCloudBack();
  },

  async 'proxy answers for the cloud'(stage: Stage) {
    const { faults } = stage.cloud;
    const end = performance.now() + BAD_CLOUD_MS;
    while (performance.now() < end) {
      const before = stage.cloud.seen('*').length;
      // The draw is made anew at each look. One more request is the least that can end the wait,
      // and five more always do.
      await until(() => stage.cloud.seen('*').length > before + Math.random() * PROXY_SPARES, BAD_CLOUD_MS);
      faults.add('*', oneOf(['html', ...[400, 403, 404, 502].map(page => ({ page }))] as const));
    }
    await stage.isCloudBack();
  },

  async 'cloud slow, its answers crossing'(stage: Stage) {
    const end = stage.cloud.faults.add('*', { withinMs: SLOWEST_ANSWER_MS }, Number.POSITIVE_INFINITY);
    await sleep(BAD_CLOUD_MS);
    end();
    await stage.isCloudBack();
  },

  async 'clock set wrong and right'({ server }: Stage) {
    const ms = oneOf([11, -2, 60, -60]) * MINUTE_MS;
    await server.ask('jumpClock', ms);
    await sleep(WRONG_DATE_MS);
    await server.ask('jumpClock', -ms);
    await sleep(WRONG_DATE_MS);
  },

  /** Every rule gets a new id. */
  async 'settings imported'({ call }: Stage) {
    await call('POST /api/settings/import', await call<object>('GET /api/settings/export'));
  },

  async 'overlay reloaded in mid-clip'(stage: Stage) {
    const overlay = stage.overlays[Math.floor(Math.random() * stage.overlays.length)]!;
    const { promise, resolve } = Promise.withResolvers<void>();
    // Clips on other channels are passed over, so the reload hits the chosen overlay while its own
    // clip plays.
    const onClip = ({ channelId }: PlaybackActivity) => void (channelId === overlay.channelId && resolve());
    stage.channel.on('playback-activity', onClip);
    await promise;
    stage.channel.off('playback-activity', onClip);
    await overlay.page.reload();
  },

  async 'server killed'(stage: Stage, audience: Audience) {
    audience.disturbed();
    await stage.server.kill();
    // With false, the gift book also excuses gifts younger than 5.5 s from boards, cards and
    // temple.
    audience.serverEnded({ hasWritten: false });
    await stage.server.ready();
    await stage.connect();
  },

  async 'server restarted'(stage: Stage, audience: Audience) {
    audience.disturbed();
    await stage.server.end();
    audience.serverEnded({ hasWritten: true });
    await stage.server.ready();
    await stage.connect();
  },
};

/**
 * Derived from the table, so the lists in main.ts stop compiling when an entry is renamed or
 * removed.
 */
export type Fault = keyof typeof FAULTS;
