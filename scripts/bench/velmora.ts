// The server in a process that takes the room's frames from the bench, as its reader takes them from Chrome.
import type { EventEmitter } from 'node:events';
import { setImmediate as turn } from 'node:timers/promises';
import { app, io, modules, start } from '../../app/server/index.ts';
import { tiktokConnection } from '../../app/server/live/reader.ts';
import { RoomMessages } from '../../app/server/live/room-messages.ts';
import { deliver, readFrame } from '../../app/server/live/webcast.ts';
import type { WebcastHandlers } from '../../app/server/live/webcast-records.ts';
import { triggerRules, videos } from '../../app/server/store/index.ts';
import { busyFrames } from './busy-room.ts';
import { answer, clock } from './child.ts';

const FRAMES_IN_TURN = 5;

const room = new RoomMessages(tiktokConnection, { username: () => 'bench', onError: console.error });
const handle = (payloadData: string): void => room.handleFrame({ opcode: 2, payloadData });

const ignore = () => {};
const nobody: WebcastHandlers = {
  gift: ignore,
  member: ignore,
  barrage: ignore,
  chat: ignore,
  follow: ignore,
  share: ignore,
  like: ignore,
  superFan: ignore,
};

function decode(payloadData: string): void {
  for (const message of readFrame(Buffer.from(payloadData, 'base64')) ?? []) deliver(message, nobody);
}

/** What making them has left behind is cleared away before the clock starts. */
function freshFrames(messages: number): string[] {
  const frames = busyFrames(messages);
  globalThis.gc?.();
  return frames;
}

const questions = {
  frame: handle,

  /** Likes and comments reach the temple only while its overlay is open. */
  pretendTempleIsOpen(): void {
    modules.chua.register('bench', { place: {}, send: ignore, sendHieuUng: ignore, sendGoMo: ignore });
  },

  /** Off air, the like board shows a sample instead of the room's viewers. */
  pretendLive(): void {
    const status = { ...tiktokConnection.getStatus(), status: 'connected' } as const;
    tiktokConnection.getStatus = () => status;
  },

  hasPage: (): boolean => io.sockets.sockets.size > 0,

  /** A page whose clock races would take the time between two pings for a lost connection. */
  bearRacingClocks(): void {
    io.engine.opts.pingTimeout = 1e9;
  },

  /** Somebody sets the machine's date. */
  jumpClock(ms: number): void {
    const Before = globalThis.Date;
    globalThis.Date = class extends Before {
      static override now = () => Before.now() + ms;
      constructor(...date: []) {
        super(...((date.length > 0 ? date : [Before.now() + ms]) as []));
      }
    } as DateConstructor;
  },

  async storm(messages: number): Promise<number> {
    const frames = freshFrames(messages);
    const start = clock();
    for (const frame of frames) handle(frame);
    await turn(); // also what waits for the end of the turn
    const duration = clock() - start;
    app.locals['triggerEngine'].clearAll();
    return duration;
  },

  decoding(messages: number): number {
    const frames = freshFrames(messages);
    const start = clock();
    for (const frame of frames) decode(frame);
    return clock() - start;
  },

  /** Goes on with the show for so many messages; gives the heap in MB after a forced collection. */
  async show(messages: number): Promise<number> {
    for (let left = messages; left > 0; left -= 1000) {
      for (const [index, frame] of busyFrames(Math.min(left, 1000)).entries()) {
        handle(frame);
        if (index % FRAMES_IN_TURN === 0) await turn();
      }
      app.locals['triggerEngine'].clearAll();
    }
    await turn();
    globalThis.gc?.();
    return process.memoryUsage().heapUsed / 1e6;
  },

  memory: (): number => process.memoryUsage.rss() / 1e6,

  /** What must not grow in a long show. */
  health(): Record<'heapMegabytes' | 'listeners' | 'openThings' | 'busyEvents' | 'sounds', number> {
    globalThis.gc?.();
    const emitters: EventEmitter[] = [process, tiktokConnection, io.sockets, ...io.sockets.sockets.values()];
    const counts = emitters.flatMap(one => one.eventNames().map(name => one.listenerCount(name)));
    const { triggerEngine } = app.locals;
    return {
      heapMegabytes: process.memoryUsage().heapUsed / 1e6,
      listeners: counts.reduce((sum, count) => sum + count, 0),
      openThings: process.getActiveResourcesInfo().length,
      busyEvents: triggerEngine.getBusyEventIds().size,
      sounds: triggerEngine.getPlayingSoundIds().length,
    };
  },

  /** One rule plays a clip for Galaxy; the others wait for other gifts, values and likes. */
  addRules(count: number): void {
    const { id } = videos.create({ filename: 'bench.webm', original_name: 'bench.webm', kho: null });
    const clip = { hanh_dong: 'video', video_id: id, volume: 80 };
    triggerRules.create({ ...clip, event_type: 'gift', event_value: 'Galaxy' });
    for (let i = 1; i < count; i++) {
      const conditions = [
        { event_type: 'gift', event_value: `Gift ${i}` },
        { event_type: 'gift_range', event_value: `${100_000 + i}-${200_000 + i}` },
        { event_type: 'like', event_value: String(1_000_000_000 + i) },
      ];
      triggerRules.create({ ...clip, ...conditions[i % conditions.length] });
    }
  },
};

export type Velmora = typeof questions;

await start();
answer(questions);
