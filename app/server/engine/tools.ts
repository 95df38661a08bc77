import type { Clock } from '../../common/clock.ts';
import type { ControlsState } from '../../types/playback.ts';
import type { EventChannel } from '../core/event-channel.ts';

/** What every part of the engine works with. */
export interface EngineTools {
  io: EventChannel;
  clock: Clock;
  /** The streamer's switches as they stand now. */
  controls: Readonly<ControlsState>;
}
