import type { Clock } from '../../common/clock.ts';
import type { ControlsState } from '../../types/playback.ts';
import type { EventChannel } from '../core/event-channel.ts';
import type { LiveSession } from '../live/live-session.ts';

/** What every part of the engine works with. */
export interface EngineTools {
  io: EventChannel;
  clock: Clock;
  live: LiveSession;
  /** The streamer's switches as they stand now. */
  controls: Readonly<ControlsState>;
}
