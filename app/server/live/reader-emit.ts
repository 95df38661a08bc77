import type { ReaderEvents } from '../../types/live.ts';

export type ReaderEmit = <Name extends keyof ReaderEvents>(
  name: Name,
  payload: ReaderEvents[Name][0],
) => void;
