import { EventEmitter } from 'node:events';
import { RoomMessages } from '../../app/server/live/room-messages.ts';
import type { ReaderEvents } from '../../app/types/live.ts';
import { asDevToolsFrame, frame, heartbeat, type RoomMessage } from '../stand-ins/webcast-frames.ts';
import { FakeClock } from './fake-clock.ts';

type Heard = { [Name in keyof ReaderEvents]: [Name, ...ReaderEvents[Name]] }[keyof ReaderEvents];

const HEARD = [
  'event',
  'combo-buoc',
  'member',
  'len-cap-tim-doi',
  'chu-phong',
  'binh-luan',
  'gifts-updated',
] as const;

/** A reader of one room that takes messages as the socket brings them and notes all that it tells. */
export function liveRoom(username = 'idol') {
  const clock = new FakeClock();
  const events = new EventEmitter<ReaderEvents>();
  const errors: Error[] = [];
  const room = new RoomMessages(events, { username: () => username, onError: e => errors.push(e), clock });
  let heard: Heard[] = [];
  for (const name of HEARD) events.on(name, (payload: unknown) => heard.push([name, payload] as Heard));
  return {
    room,
    events,
    clock,
    errors,
    /** Time passes in a room that goes on sending. */
    pass(seconds: number): void {
      for (let second = 0; second < seconds; second++) {
        clock.tick(1000);
        room.handleFrame(asDevToolsFrame(heartbeat()));
      }
    },
    /** One frame with these messages. */
    send: (...messages: RoomMessage[]) => room.handleFrame(asDevToolsFrame(frame(messages))),
    /** What was told since the last call. */
    heard(): Heard[] {
      const told = heard;
      heard = [];
      return told;
    },
  };
}
