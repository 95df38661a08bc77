import type { FromLive, LiveBegin } from '../types/live.ts';

/** Whether an effect that still waits was set off in an earlier LIVE. */
export const isLeftOver = ({ session }: FromLive, { firstSession }: LiveBegin): boolean =>
  session !== undefined && session < firstSession;
