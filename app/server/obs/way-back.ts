// The way back from a gift's scene. It outlives the app and the line to OBS: nobody else would ever take it.
import { systemClock } from '../../common/clock.ts';
import { asFields } from '../../common/fields.ts';
import { docJson, remember } from '../store/index.ts';

const KEY = 'obs_duong_ve';
/** Whoever is on that scene later has chosen it. */
const LONGEST_AWAY_MS = 60 * 60_000;

export interface WayBack {
  tu: string;
  ve: string;
}

/** Null forgets it. */
export const keepWayBack = (way: WayBack | null): void =>
  remember(KEY, JSON.stringify(way && { ...way, luc: systemClock.now() }));

export function keptWayBack(): WayBack | null {
  const { tu, ve, luc } = asFields(docJson(KEY));
  const isRecent = Math.abs(systemClock.now() - Number(luc)) < LONGEST_AWAY_MS;
  return typeof tu === 'string' && typeof ve === 'string' && isRecent ? { tu, ve } : null;
}
