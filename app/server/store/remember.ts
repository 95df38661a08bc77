import { messageOf } from '../../common/message-of.ts';
import { settings } from './settings.ts';

/** The show must go on also when nothing can be stored; then only the next start does not know of it. */
export function remember(key: string, value: string): void {
  try {
    settings.set(key, value);
  } catch (error) {
    console.error(`[settings] ${key} was not stored:`, messageOf(error));
  }
}
