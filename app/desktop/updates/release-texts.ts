// Reading what an update feed says.
import type { UpdateInfo } from 'electron-updater';

const partsOf = (version: string): number[] => version.split('.').map(part => Number.parseInt(part, 10) || 0);

export function isNewer(candidate: string, current: string): boolean {
  const [offered, running] = [partsOf(candidate), partsOf(current)];
  for (let index = 0; index < Math.max(offered.length, running.length); index++) {
    const difference = (offered[index] ?? 0) - (running[index] ?? 0);
    if (difference !== 0) return difference > 0;
  }
  return false;
}

/** The release notes as plain text. */
export function docGhiChu(notes: UpdateInfo['releaseNotes']): string {
  const text = Array.isArray(notes) ? notes.map(({ note }) => note ?? '').join('\n') : (notes ?? '');
  return text
    .replace(/<br\s*\/?>/gi, '\n')
    .replace(/<[^>]+>/g, '')
    .trim();
}

/** The early feed's address carries an access ticket, and anybody may read the update's state. */
export const withoutQueries = (text: string): string =>
  text.replace(/(https?:\/\/[^\s?"]*)\?[^\s"]*/gi, '$1');
