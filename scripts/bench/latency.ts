// How long an effect takes from the frame of its gift to the pages that play it.
import { setTimeout as sleep } from 'node:timers/promises';
import { io, type Socket } from 'socket.io-client';
import type { PageHandlers, ServerHandlers } from '../../app/types/channel.ts';
import type { PlayMessage } from '../../app/types/playback.ts';
import { GIFTS, gift } from '../../tests/stand-ins/webcast-frames.ts';
import type { Bare } from './bare.ts';
import { asText, viewer } from './busy-room.ts';
import type { BusyUser } from './busy-user.ts';
import { Child, clock } from './child.ts';
import { type Comparison, compare, median, type Side } from './compare.ts';
import type { Velmora } from './velmora.ts';

type Page = Socket<ServerHandlers, PageHandlers>;

const GIFTS_IN_ROUND = 200;
const PAUSE_MS = 5;

async function openPage(url: string): Promise<Page> {
  const page: Page = io(url, { forceNew: true, transports: ['websocket'] });
  await new Promise<void>(resolve => page.once('connect', resolve));
  page.emit('join-overlay', { channelId: 1 });
  return page;
}

/** Pages of one overlay, and what sets off a clip there. */
class Stage {
  private readonly pages: Page[];
  /** Tells when it began. */
  private readonly fire: () => Promise<number>;
  private last: PlayMessage | undefined;

  constructor(pages: Page[], fire: () => Promise<number>) {
    this.pages = pages;
    this.fire = fire;
  }

  /** The clip that played last. */
  get clip(): PlayMessage | undefined {
    return this.last;
  }

  /** From the moment when the server has the frame until the last page has the clip. */
  private async play(): Promise<number> {
    const received = this.pages.map(
      page => new Promise<number>(resolve => page.once('play', clip => resolve(this.receive(clip)))),
    );
    const enteredAt = await this.fire();
    const latency = Math.max(...(await Promise.all(received))) - enteredAt;
    this.pages[0]?.emit('playback-ended', { channelId: 1, playId: this.last?.playId ?? 0 });
    await sleep(PAUSE_MS);
    return latency;
  }

  private receive(clip: PlayMessage): number {
    this.last = clip;
    return clock();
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

  close(): void {
    for (const page of this.pages) page.disconnect();
  }
}

let gifts = 0;

async function openStage(server: Child<Velmora>, { rules = 10, pages = 1 } = {}): Promise<Stage> {
  await server.ask('addRules', rules);
  const all = await Promise.all(Array.from({ length: pages }, () => openPage(server.url)));
  return new Stage(all, () => {
    gifts += 1;
    return server.ask('gift', asText([gift(viewer(gifts % 300), GIFTS.galaxy)]));
  });
}

async function compareStages(measured: Stage, base: Stage): Promise<Comparison> {
  const sides = [measured, base].map(stage => () => stage.round()) as [Side, Side];
  for (const side of sides) await side(); // to warm up
  const result = await compare(...sides);
  for (const stage of [measured, base]) stage.close();
  return result;
}

/** The channel library alone: a page sends the same message to a bare server and gets it back. */
export async function againstEcho(): Promise<Comparison> {
  const [velmora, bare] = [await Child.start<Velmora>('velmora.ts'), await Child.start<Bare>('bare.ts')];
  const stage = await openStage(velmora);
  const page = await openPage(bare.url);
  const echo = new Stage([page], async () => {
    const sentAt = clock();
    (page as Socket).emit('echo', stage.clip);
    return sentAt;
  });
  const result = await compareStages(stage, echo);
  await Promise.all([velmora.stop(), bare.stop()]);
  return result;
}

/** Two servers that differ only in what stands before them. */
async function betweenStages(more: Parameters<typeof openStage>[1]): Promise<Comparison> {
  const servers = [
    await Child.start<Velmora>('velmora.ts'),
    await Child.start<Velmora>('velmora.ts'),
  ] as const;
  const result = await compareStages(await openStage(servers[0], more), await openStage(servers[1]));
  await Promise.all(servers.map(server => server.stop()));
  return result;
}

export const withManyRules = () => betweenStages({ rules: 1000 });

export const withManyPages = () => betweenStages({ pages: 20 });

export async function withBusyUser(): Promise<Comparison> {
  const server = await Child.start<Velmora>('velmora.ts');
  const user = await Child.start<BusyUser>('busy-user.ts');
  const stage = await openStage(server);
  await stage.round();
  const result = await compare(
    () => stage.round(user.ask('work', server.url)),
    () => stage.round(),
  );
  stage.close();
  await Promise.all([server.stop(), user.stop()]);
  return result;
}
