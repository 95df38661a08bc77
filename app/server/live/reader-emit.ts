import type { EventEmitter } from 'node:events';
import type { ReaderEvents } from '../../types/live.ts';

export type ReaderEmit = <Name extends keyof ReaderEvents>(
  name: Name,
  ...payload: ReaderEvents[Name]
) => void;

/**
 * A listener that fails must cost neither the rest of the message, nor the count of a running streak, nor a
 * connection that stands.
 */
export const carefulEmit =
  (events: EventEmitter<ReaderEvents>): ReaderEmit =>
  (name, ...payload) => {
    try {
      (events as EventEmitter).emit(name, ...payload);
    } catch (error) {
      console.error(`[${name}]`, error);
    }
  };
