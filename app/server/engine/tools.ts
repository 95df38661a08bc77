import type { ControlsState } from '../../types/playback.ts';
import type { Clock } from '../core/clock.ts';
import type { EventChannel } from '../core/event-channel.ts';

/** What every part of the engine works with. */
export interface EngineTools {
  io: EventChannel;
  clock: Clock;
  /** The streamer's switches as they stand now. */
  controls: Readonly<ControlsState>;
}
