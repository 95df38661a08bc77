import { setTimeout as sleep } from 'node:timers/promises';

/** For work outside the process that has no limit of its own: fails when the time is up. The work may go on. */
export function inTime<Result>(limitMs: number, work: Promise<Result>): Promise<Result> {
  const late = sleep(limitMs, undefined, { ref: false }).then(() => {
    throw new Error(`No answer within ${limitMs} ms`);
  });
  return Promise.race([work, late]);
}
