// How long an effect takes from the frame of its gift to the pages that play it.
//
// Waking a process takes a tenth of a millisecond on one machine and a whole one on the next, and the longer it
// has slept, the longer. So both sides of a ratio go the same way, from this process to a server and back, and
// they take turns gift by gift, each after the same pause.
import { setTimeout as sleep } from 'node:timers/promises';
import type { PlayMessage } from '../../app/types/playback.ts';
import { GIFTS, gift } from '../../tests/stand-ins/webcast-frames.ts';
import type { Bare } from './bare.ts';
import { asText, viewer } from './busy-room.ts';
import type { BusyUser } from './busy-user.ts';
import { Child, clock } from './child.ts';
import { type Comparison, compare, median } from './compare.ts';
import { type Connection, connectTo } from './connection.ts';
import type { OtherPages } from './other-pages.ts';
import { type Features, openStudio } from './studio.ts';

const WARM_UP_GIFTS = 200;
const GIFTS_IN_ROUND = 200;
const GIFTS_IN_TURNS = 800;
const PAUSE_MS = 5;

interface Server {
  url: string;
  ask(question: 'frame', frame: string): Promise<void>;
}

/** A server and the pages of its one overlay. */
class Stage {
  /** The clip that played last. */
  clip: PlayMessage | undefined;
  readonly server: Server;
  private readonly pages: Connection[];
  private readonly stopServer: () => Promise<void>;
  private gifts = 0;

  private constructor(server: Server, pages: Connection[], stopServer: () => Promise<void>) {
    this.server = server;
    this.pages = pages;
    this.stopServer = stopServer;
  }

  static async open(server: Server, pageCount: number, stopServer: () => Promise<void>): Promise<Stage> {
    const pages = await Promise.all(Array.from({ length: pageCount }, () => connectTo(server.url)));
    for (const page of pages) page.emit('join-overlay', { channelId: 1 });
    return new Stage(server, pages, stopServer);
  }

  /** From the moment when the frame is sent until the last page has the clip. */
  async play(): Promise<number> {
    this.gifts += 1;
    const frame = asText([gift(viewer(this.gifts % 300), GIFTS.galaxy)]);
    const received = this.pages.map(
      page => new Promise<number>(resolve => page.once('play', clip => resolve(this.receive(clip)))),
    );
    await sleep(PAUSE_MS);
    const sentAt = clock();
    await this.server.ask('frame', frame);
    const latency = Math.max(...(await Promise.all(received))) - sentAt;
    this.pages[0]?.emit('playback-ended', { channelId: 1, playId: this.clip?.playId ?? 0 });
    return latency;
  }

  /** Goes on for as long as the work lasts, when there is some. */
  async round(work?: Promise<unknown>): Promise<number> {
    let isWorking = work !== undefined;
    const done = () => {
      isWorking = false;
    };
    work?.then(done, done);
    const latencies: number[] = [];
    while (isWorking || latencies.length < GIFTS_IN_ROUND) latencies.push(await this.play());
    await work;
    return median(latencies);
  }

  async close(): Promise<void> {
    for (const page of this.pages) page.disconnect();
    await this.stopServer();
  }

  private receive(clip: PlayMessage): number {
    this.clip = clip;
    return clock();
  }
}

async function openStage({ rules = 10, pages = 1, features = 'off' as Features } = {}): Promise<Stage> {
  const { server, close } = await openStudio(features);
  await server.ask('addRules', rules);
  return Stage.open(server, pages, close);
}

async function compareStages(measured: Stage, base: Stage): Promise<Comparison> {
  const sides = [() => measured.play(), () => base.play()] as const;
  await compare(...sides, WARM_UP_GIFTS);
  const result = await compare(...sides, GIFTS_IN_TURNS);
  await Promise.all([measured.close(), base.close()]);
  return result;
}

/** The channel library alone: a bare server gets the same frame, and sends the same clip to as many pages. */
export async function againstBare(pages: number): Promise<Comparison> {
  const stage = await openStage({ pages });
  await stage.play();
  const bare = await Child.start<Bare>('bare.ts');
  await bare.ask('learn', stage.clip);
  return compareStages(stage, await Stage.open(bare, pages, () => bare.stop()));
}

export const withManyRules = async (): Promise<Comparison> =>
  compareStages(await openStage({ rules: 1000 }), await openStage());

export async function withEveryFeature(): Promise<Comparison> {
  const stage = await openStage({ features: 'on' });
  const others = await Child.start<OtherPages>('other-pages.ts');
  await others.ask('connect', stage.server.url);
  const result = await compareStages(stage, await openStage());
  await others.stop();
  return result;
}

export async function withBusyUser(): Promise<Comparison> {
  const stage = await openStage();
  const user = await Child.start<BusyUser>('busy-user.ts');
  await stage.round();
  const result = await compare(
    () => stage.round(user.ask('work', stage.server.url)),
    () => stage.round(),
  );
  await Promise.all([stage.close(), user.stop()]);
  return result;
}
