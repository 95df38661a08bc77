import { guarded } from '../../common/guarded.ts';
import { settings } from './settings.ts';

/** The show must go on also when nothing can be stored; then only the next start does not know of it. */
export const remember = (key: string, value: string): void =>
  guarded(`store ${key}`, () => settings.set(key, value));
