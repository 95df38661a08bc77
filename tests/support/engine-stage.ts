// An engine on a real event channel without a network: the test holds the clock, lets pages come and go and
// reads what was sent.
import './data-folder.ts';
import { Server } from 'socket.io';
import type { EventChannel } from '../../app/server/core/event-channel.ts';
import { TriggerEngine } from '../../app/server/engine/trigger-engine.ts';
import { LiveSession } from '../../app/server/live/live-session.ts';
import type { SwitchOptions } from '../../app/server/obs/index.ts';
import { settings } from '../../app/server/store/index.ts';
import { FakeClock } from './fake-clock.ts';

interface Packet {
  data: [event: string, payload?: unknown];
}

export interface Sent {
  /** "*" is every page. */
  to: string;
  event: string;
  // biome-ignore lint/suspicious/noExplicitAny: tests read the fields that they compare
  payload: any;
}

export class Stage {
  readonly clock = new FakeClock();
  readonly live = new LiveSession({
    settings,
    clock: this.clock,
    onOver: over => this.engine.dropLeftOvers(over),
  });
  readonly io: EventChannel = new Server();
  readonly scenes: [scene: string, seconds: number, SwitchOptions][] = [];
  readonly engine: TriggerEngine;
  private sent: Sent[] = [];

  constructor({ random = (): number => 0 } = {}) {
    const adapter = this.io.sockets.adapter;
    adapter.broadcast = (packet: Packet, { rooms }: { rooms: Set<string> }) => {
      const [event, payload] = packet.data;
      this.sent.push({ to: [...rooms][0] ?? '*', event, payload });
    };
    this.engine = new TriggerEngine(this.io, {
      clock: this.clock,
      live: this.live,
      random,
      chuyenCanh: async (...call) => {
        this.scenes.push(call);
        throw new Error('Chưa kết nối OBS');
      },
    });
  }

  /** A page enters a room. */
  open(room: string, page = room): void {
    this.io.sockets.adapter.addAll(page, new Set([room]));
  }

  /** A page of an overlay channel goes. */
  close(channelId: number, page = `overlay:${channelId}`): void {
    this.io.sockets.adapter.delAll(page);
    this.engine.onOverlayGone(channelId);
  }

  /** Takes the named messages, or all, out of what was sent so far. */
  take(...events: string[]): Sent[] {
    const isWanted = ({ event }: Sent) => events.length === 0 || events.includes(event);
    const wanted = this.sent.filter(isWanted);
    this.sent = this.sent.filter(sent => !isWanted(sent));
    return wanted;
  }
}
