import { chuoi } from '../../common/clean.ts';

/** A TikTok gift id from a configuration, which may hold it as a number; null when it names none. */
export const giftIdOf = (value: unknown, longest: number): string | null =>
  chuoi(typeof value === 'number' ? String(value) : value, longest) || null;
