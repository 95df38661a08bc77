import type { ControlsState } from '../../types/playback.ts';
import type { EventChannel } from '../core/event-channel.ts';

/** Time and timers of the engine. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  /** Runs once after the delay; the result cancels it. */
  after(delayMs: number, run: () => void): () => void;
}

/** A longer timer would fire at once. */
const LONGEST_DELAY_MS = 2 ** 31 - 1;

export const systemClock: Clock = {
  now: () => Date.now(),
  after(delayMs, run) {
    const timer = setTimeout(run, Math.min(delayMs, LONGEST_DELAY_MS));
    return () => clearTimeout(timer);
  },
};

/** What every part of the engine works with. */
export interface EngineTools {
  io: EventChannel;
  clock: Clock;
  /** The streamer's switches as they stand now. */
  controls: Readonly<ControlsState>;
}
