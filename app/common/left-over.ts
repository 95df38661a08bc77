/*
 * Tells by number whether something live belongs to an earlier session; without a session it never
 * does.
 */
import type { FromLive, LiveOver } from '../types/live.ts';

export const isLeftOver = ({ session }: FromLive, { before }: LiveOver): boolean =>
  session !== undefined && session < before;
