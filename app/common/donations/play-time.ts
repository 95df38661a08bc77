// How far a donation has played, on the server's clock. A pause moves `startedAt` on, so it does not count.

export interface PlayTimes {
  startedAt: number;
  durationMs: number;
  pausedAt?: number;
}

const REVEAL_POINT = 0.6;
const END_GRACE_MS = 500;

export const playedMs = ({ startedAt, pausedAt }: PlayTimes, now: number): number =>
  (pausedAt ?? now) - startedAt;

/** From here on the server lets the pages know the answer. */
export const isPastReveal = (item: PlayTimes, now: number): boolean =>
  playedMs(item, now) >= item.durationMs * REVEAL_POINT;

/** From here on the server believes a report of the end. */
export const isFrameOver = (item: PlayTimes, now: number): boolean =>
  playedMs(item, now) >= item.durationMs - END_GRACE_MS;
